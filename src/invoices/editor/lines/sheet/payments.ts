import { nameIn, nameOf } from './row-names';
import { billedBy, type ReadRow } from './sheet-rows';

/** "Booking deposit", but not "Less deposit". */
const DEPOSIT = /^(?:(?!after|less|minus)[\w-]+ ){0,2}deposit/i;
/** "50%", "First half" or "Payment 1". */
const FIRST_SHARE =
  /^(?:[\d%. ]|1st|first|initial|down|advance)*(?:payment|deposit|advance|up ?front|retainer|anzahlung|acompte|due|half|%)/i;
/** What may stand behind these: "(50%)" or "due at signing", but not the "gateway setup" of "Payment gateway setup". */
const DUE_NOW = /^(?: \([^)]*\))?[\W\d]*(?:$|(?:due )?(?:on|upon|at|for|now|today)\b)/i;

const EVENT =
  'completion|(?:completed?|finished)(?! \\w)|delivery|approval|acceptance|installation|launch|handover|event|wrap|closing|wedding';
/** "Balance on delivery" or "Due after the wedding". Behind a first payment that is the rest, and otherwise a sum. */
const REST = new RegExp(
  `^(?!.*\\btotal\\b).*\\b(?:balance|due)\\b.*\\b(?:on|upon|at|by|of|before|prior to|after|when|once)(?: the| your)?(?: (?!for\\b)\\w+){0,2} (?:${EVENT})\\b`,
  'i',
);
/** "Project balance (50%)", but not "Balance due now (50%)". */
const ONLY_BALANCE = /^(?!.*\btotal\b).*\bbalance(?:[\W\d]|due)*$/i;

/** Whether a row is the first of several payments. */
export function isFirstPayment(found: ReadRow) {
  const name = nameIn(found.written) ?? '';
  const isFirst = [DEPOSIT, FIRST_SHARE].some((first) => first.test(name) && DUE_NOW.test(name.replace(first, '')));
  return isFirst && billedBy(found.row) > 0 && !REST.test(name);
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
