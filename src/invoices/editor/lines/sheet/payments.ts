import { isPayment, nameIn, nameOf } from './row-names';
import { billedBy, type ReadRow } from './sheet-rows';

/** "Booking deposit", "First half", "50% down", "Payment 1" or "1st instalment". */
const FIRST_PAYMENT =
  /^(?:[\d%. ]|first|1st|initial|down|booking|advance|up ?front|non-?refundable)*(?:payment|deposit|instal+ment|up ?front|advance|down|retainer|anzahlung|acompte|anticipo|aanbetaling|due|half|%)/i;
/** What may stand behind it: "(50%)" or "due at signing", but not the "gateway setup" of "Payment gateway setup". */
const DUE_NOW =
  /^(?: \([^)]*\))?[\W\d]*(?:$|due$|required$|(?:due )?(?:on|upon|at|by|for|to(?!.date)|now|today|bei|bij)\b|del? \d)/i;
/** The first step, which has the name of no payment. */
const START = /^(?:(?:at|on|upon|contract) )?(?:signing|kick-?off)$/i;

/** "Balance on delivery" or "Due after installation". Behind a first payment that is the rest, and otherwise a sum. */
const DUE_AT_STEP =
  /^(?!total).*\b(?:balance|due)\b.* (?:completion|delivery|approval|acceptance|installation|launch|handover|event|wrap)\b/i;
/** "Due at closing" or "Balance due 7 days before the wedding", but not "Balance due for the wedding". */
const DUE_AT_DAY =
  /^(?!.*\b(?:total|now|today)\b).*\b(?:balance|due)\b.* (?:on|at|by|before|prior to|after|when|day of)(?: (?!for\b)\w+){0,2} (?:closing|wedding|(?:complete|finished)$)/i;
/** "Due at framing", but not "Due at signing". As the first row, it is the first payment. */
const DUE_AT_ANY_STEP = /^due (?:at|when|after) (?!signing|booking|order)/i;
/** "Project balance (50%)", but not "Balance due now (50%)". */
const ONLY_BALANCE = /^(?!.*\btotal\b).*\bbalance(?:[\W\d]|due)*$/i;

const isDueAtEvent = (name: string) => DUE_AT_STEP.test(name) || DUE_AT_DAY.test(name);

/** Whether a row is the first of several payments. */
export function isFirstPayment(found: ReadRow) {
  const name = nameIn(found.written) ?? '';
  const isFirst = START.test(name) || (FIRST_PAYMENT.test(name) && DUE_NOW.test(name.replace(FIRST_PAYMENT, '')));
  return isFirst && billedBy(found.row) > 0 && !isDueAtEvent(name);
}

/** Whether a payment is due at a later event, which may have a column of its own beside "Balance". */
export function isDueLater({ written }: ReadRow) {
  const name = nameIn(written) ?? '';
  return DUE_AT_ANY_STEP.test(name) || isDueAtEvent(/^balance$/i.test(name) ? written.join(' ') : name);
}

export const isCalledPayment = (found: ReadRow) => isPayment(found) || isFirstPayment(found) || isDueLater(found);

/** Whether a row is called a balance, and is the share that it says of itself and the payments above it. */
export function isShareOfWhole(found: ReadRow, above: number) {
  const name = nameOf(found) ?? '';
  const shareCell = found.written.find((cell) => /^[\d.]+ ?%$/.test(cell)) ?? name;
  const share = Number(/([\d.]+) ?%/.exec(shareCell)?.[1]) / 100;
  const amount = billedBy(found.row);
  return ONLY_BALANCE.test(name) && Math.abs(amount / (above + amount) - share) < 0.005;
}
