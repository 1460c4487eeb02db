import { nameIn, nameOf } from './row-names';
import { billedBy, type ReadRow } from './sheet-rows';

/** "Booking deposit", "50% due at signing" or "Payment 1", but not "Payment gateway setup". */
const FIRST_PAYMENT =
  /^(?:(?:(?!after|less|minus)[\w-]+ ){0,2}deposit|(?:[\d%. ]|1st|first|initial|down|advance)*(?:payment|deposit|advance|upfront|retainer|anzahlung|acompte|due|half|%))(?: \([^)]*\))?[\W\d]*(?:$|(?:due )?(?:on|upon|at|for|now|today)\b)/i;
/** "Balance on delivery" or "Due after the wedding". Behind a first payment that is the rest, and otherwise a sum. */
const REST =
  /^(?!.*\btotal\b).*\b(?:balance|due)\b.*\b(?:on|upon|at|by|of|before|prior to|after|when|once)(?: the| your)?(?: (?!for\b)\w+)? (?:complet\w*|finished|delivery|approval|acceptance|installation|launch|handover|event|wrap|closing|wedding)\b/i;
/** "Remaining balance (50%)", but not "Balance due now (50%)". */
const ONLY_BALANCE = /^(?:[\W\d]|remaining|final)*balance(?:[\W\d]|due)*$/i;

/** Whether a row is the first of several payments. */
export function isFirstPayment(found: ReadRow) {
  const name = nameIn(found.written) ?? '';
  return billedBy(found.row) > 0 && FIRST_PAYMENT.test(name) && !REST.test(name);
}

/** Whether a payment is due at a later event, which may have a column of its own beside "Balance". */
export function isDueLater({ written }: ReadRow) {
  const name = nameIn(written) ?? '';
  return REST.test(/^balance$/i.test(name) ? written.join(' ') : name);
}

/** Whether a row is called a balance, and is the share that it says of itself and the payments above it. */
export function isShareOfWhole(found: ReadRow, above: number) {
  const name = nameOf(found) ?? '';
  const shareCell = found.written.find((cell) => /^[\d.]+ ?%$/.test(cell)) ?? name;
  const share = Number(/([\d.]+) ?%/.exec(shareCell)?.[1]) / 100;
  const amount = billedBy(found.row);
  return ONLY_BALANCE.test(name) && Math.abs(amount / (above + amount) - share) < 0.005;
}
