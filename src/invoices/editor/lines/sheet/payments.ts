import { isPayment, nameIn, nameOf } from './row-names';
import { billedBy, type ReadRow } from './sheet-rows';

/** "Booking deposit", "First half", "50%" or "Payment 1". */
const FIRST_PAYMENT =
  /^(?:[\d%. ]|first|initial|down|booking|advance)*(?:payment|deposit|up ?front|retainer|anzahlung|acompte|due|half|%)/i;
/** What may stand behind it: "(50%)" or "due at signing", but not the "gateway setup" of "Payment gateway setup". */
const DUE_NOW = /^(?: \([^)]*\))?[\W\d]*(?:$|(?:due )?(?:on|upon|at|for|to(?!.date)|now|today)\b)/i;

/** "Balance on delivery" or "Due after installation". Behind a first payment that is the rest, and otherwise a sum. */
const DUE_AT_STEP =
  /^(?!total).*\b(?:balance|due)\b.* (?:completion|delivery|approval|acceptance|installation|launch|handover|event|wrap)\b/i;
/** "Due at closing" or "Balance due 7 days before the wedding", but not "Balance due for the wedding". */
const DUE_AT_DAY =
  /^(?!.*\b(?:total|now|today)\b).*\b(?:balance|due)\b.* (?:on|at|by|before|prior to|after|when|day of)(?: (?!for\b)\w+){0,2} (?:closing|wedding|(?:complete|finished)$)/i;
/** "Project balance (50%)", but not "Balance due now (50%)". */
const ONLY_BALANCE = /^(?!.*\btotal\b).*\bbalance(?:[\W\d]|due)*$/i;

const isDueAtEvent = (name: string) => DUE_AT_STEP.test(name) || DUE_AT_DAY.test(name);

/** Whether a row is the first of several payments. */
export function isFirstPayment(found: ReadRow) {
  const name = nameIn(found.written) ?? '';
  const isFirst = FIRST_PAYMENT.test(name) && DUE_NOW.test(name.replace(FIRST_PAYMENT, ''));
  return isFirst && billedBy(found.row) > 0 && !isDueAtEvent(name);
}

/** Whether a payment is due at a later event, which may have a column of its own beside "Balance". */
export function isDueLater({ written }: ReadRow) {
  const name = nameIn(written) ?? '';
  return isDueAtEvent(/^balance$/i.test(name) ? written.join(' ') : name);
}

/** Whether a row is called a balance, and is the share that it says of itself and the payments above it. */
export function isShareOfWhole(found: ReadRow, above: number) {
  const name = nameOf(found) ?? '';
  const shareCell = found.written.find((cell) => /^[\d.]+ ?%$/.test(cell)) ?? name;
  const share = Number(/([\d.]+) ?%/.exec(shareCell)?.[1]) / 100;
  const amount = billedBy(found.row);
  return ONLY_BALANCE.test(name) && Math.abs(amount / (above + amount) - share) < 0.005;
}

/** "Deposit", "Payment 1" or "Due at signing", but not "Due at framing", which may follow "Signing". */
const FIRST_OF_ALL =
  /^(?:down|first|initial|booking|payment 1$)|deposit|retainer|up ?front|anzahlung|acompte|\b(?:signing|order|to start|now|today)\b/i;

/** Whether a row pays the first part of the one above it. */
export function isFirstPaymentOf(above: ReadRow, found: ReadRow) {
  if (isPayment(above) || isFirstPayment(above)) return false;
  return isFirstPayment(found) && FIRST_OF_ALL.test(nameOf(found) ?? '');
}
