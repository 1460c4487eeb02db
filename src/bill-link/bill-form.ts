/*
 * Holds the rules of the bill's form apart from its display. `startingForm` merges the link and a
 * draft into the form, `firstObstacle` tells what still stops it, and `billSubmitBody` turns it
 * into the request. The last relies on the check before it, since it does not test amounts itself.
 * Bank details travel inside the bill's note, so the functions that compose the note and take it
 * apart must stay exact opposites in format.
 */
import { roundToCents } from '../lib/formats/cents';
import { readTypedNumber, unreadableNumber } from '../lib/formats/typed-number';
import { addressFromApi, addressToApi, BLANK_COMPANY_ADDRESS } from '../records/address/address-fields';
import type { Address } from '../state/company';
import { PAYMENT_TERMS_OPTIONS } from '../state/terms-options';
import type { BillLinkState } from './bill-link';
import type { BillSubmitBody, SentLine } from './bill-link-api';
import { BANK_DETAILS } from './payment-note';

/** The amount is NaN while its text is unreadable. */
export type BillLine = { key: number; description: string; amount?: number };
export type PayHow = 'direct_ach' | 'stripe';

/** Everything that the vendor can type or choose. */
export type BillForm = Record<'contactName' | 'companyName' | 'paymentTerms' | 'notes' | 'achNotes', string> & {
  payHow: PayHow;
  billing: Address;
  shipping: Address;
  lines: BillLine[];
};
/**
 * The way of payment may be missing, for a draft that holds no known value; `startingForm` then
 * chooses one.
 */
export type BillDraft = Omit<BillForm, 'payHow'> & { payHow?: PayHow };

export const BILL_TERMS_LABELS: string[] = PAYMENT_TERMS_OPTIONS.flatMap(({ id, label }) =>
  id === 'custom' ? [] : label,
);

/**
 * Ignores case and outer spaces, so " net 30 " becomes "Net 30" if that is an option. Terms
 * outside the list are kept, only trimmed.
 */
export const canonicalPaymentTerms = (text: string) =>
  BILL_TERMS_LABELS.find((label) => label.toLowerCase() === text.trim().toLowerCase()) ?? text.trim();

/**
 * One counter for all lines, so that lines from a file, a draft and the form never share a key
 * while the page lives.
 */
let lastKey = 0;
/** Makes a line of what a file, a stored bill or a draft holds. */
export function newBillLine(description?: string | null, amount?: string | number | null): BillLine {
  // Null and undefined are read as an empty text. The `&&` below passes an undefined, zero or NaN
  // result on without rounding, so "nothing typed" and "unreadable" remain distinct.
  const number = readTypedNumber(`${amount ?? ''}`);
  return { key: ++lastKey, description: description ?? '', amount: number && roundToCents(number) };
}

/**
 * A NaN or zero amount counts as content. Such a line therefore reaches `firstObstacle` and is
 * refused, instead of being dropped silently.
 */
export const hasContent = ({ description, amount }: BillLine) => description.trim() !== '' || amount !== undefined;
/**
 * An empty amount adds zero, but a single NaN makes the whole sum NaN, which is shown as a dash
 * rather than as a wrong total.
 */
export function totalOf(lines: BillLine[]) {
  const total = lines.reduce((sum, { amount = 0 }) => sum + amount, 0);
  return Number.isNaN(total) ? '—' : total.toFixed(2);
}

export const isFilled = (address: Address) => Object.values(address).some((part) => part?.trim());

/**
 * Takes one address whole and never mixes the parts of two, which could make a place that does not
 * exist.
 */
const firstFilledAddress = (first: Address | undefined, second = BLANK_COMPANY_ADDRESS) =>
  first && isFilled(first) ? first : second;

/**
 * The `\s*` lets a blank line hold spaces or a carriage return, so notes with Windows line ends
 * are split too.
 */
const BLANK_LINE = /\n\s*\n/;

/** The bank details stand at the start of a bill's note, up to the first blank line. */
function composeBillNotes({ payHow, achNotes, notes }: BillForm) {
  // Folds blank lines inside the details: "Bank 1\n\nAccount 2" becomes "Bank 1\nAccount 2". When
  // the note is read back, the first blank line ends the details. With Stripe, or with empty
  // details, the heading is left out as well.
  const details = payHow === 'direct_ach' && achNotes.trim().split(BLANK_LINE).join('\n');
  return [details && `${BANK_DETAILS}\n${details}`, notes.trim()].filter(Boolean).join('\n\n');
}

function takeApartBillNotes(composed: string): Pick<BillForm, 'achNotes' | 'notes'> {
  if (!composed.startsWith(BANK_DETAILS)) return { achNotes: '', notes: composed };
  // Without a blank line the whole text is bank details, and the notes come out empty.
  const end = composed.search(BLANK_LINE);
  const details = end < 0 ? composed : composed.slice(0, end);
  return { achNotes: details.slice(BANK_DETAILS.length).trim(), notes: composed.slice(details.length).trim() };
}

/** The form as the page opens: what was typed before the bank's round trip, else what the organization has on file. */
export function startingForm(link: BillLinkState, draft?: BillDraft): BillForm {
  // Old notes and lines are taken only for a revision. Below, `||` lets an empty name or empty
  // terms in the draft fall back to the link, while `??` keeps notes that the vendor has emptied.
  const stored = takeApartBillNotes((link.revising && link.notes) || '');
  const storedLines = link.revising ? link.lines.map((line) => newBillLine(line.description, line.amount)) : [];
  return {
    contactName: draft?.contactName || link.contact_name || '',
    companyName: draft?.companyName || link.supplier_name || '',
    paymentTerms: draft?.paymentTerms || canonicalPaymentTerms(link.payment_terms ?? ''),
    notes: draft?.notes ?? stored.notes,
    achNotes: draft?.achNotes ?? stored.achNotes,
    payHow: draft?.payHow ?? (link.payouts_ready && !stored.achNotes ? 'stripe' : 'direct_ach'),
    billing: firstFilledAddress(draft?.billing, addressFromApi(link, 'billing')),
    shipping: firstFilledAddress(draft?.shipping, addressFromApi(link, 'shipping')),
    lines: draft?.lines ?? (storedLines.length > 0 ? storedLines : [newBillLine()]),
  };
}

/** Why a bill can't be sent yet. `mendIn` names the part of the page to open or focus. */
type Obstacle = { text?: string; mendIn?: 'billing' | 'ach' | 'stripe' };

/**
 * Returns the first obstacle only, in the order of the checks. Stripe without a ready bank gives
 * no text: the form then clears its error line and opens the prompt instead.
 */
export function firstObstacle(form: BillForm, isLogging: boolean, isBankReady: boolean): Obstacle | undefined {
  if (!form.paymentTerms.trim()) return { text: 'Choose payment terms for this bill.' };
  if (!isLogging && !form.billing.line1.trim()) {
    return { text: 'Add a billing address before sending the bill.', mendIn: 'billing' };
  }
  // Empty lines are skipped before counting, so the numbers in the messages run over the lines
  // that would be sent.
  const lines = form.lines.filter(hasContent);
  if (lines.length === 0) return { text: 'Add at least one line item.' };
  for (const [at, { description, amount = 0 }] of lines.entries()) {
    if (!description.trim()) return { text: `Line ${at + 1} needs a description.` };
    // Must come before the comparisons: NaN is neither below zero nor equal to it, so an
    // unreadable amount would pass both.
    const unreadable = unreadableNumber({ [`The amount of line ${at + 1}`]: amount });
    if (unreadable) return { text: unreadable };
    if (amount < 0) {
      return { text: `Line ${at + 1} is below zero. Take a discount off the line that it belongs to.` };
    }
    if (amount === 0) return { text: `Line ${at + 1} needs an amount.` };
  }
  // A logged bill needs no payment details, so the checks below concern only bills that a vendor
  // sends.
  if (isLogging) return undefined;
  if (form.payHow === 'stripe') return isBankReady ? undefined : { mendIn: 'stripe' };
  if (!form.achNotes.trim()) return { text: 'Add your bank details for Direct ACH, or choose Stripe.', mendIn: 'ach' };
}

/**
 * Sends the amount as a text with two decimals: 12.5 becomes "12.50". NaN would become "NaN",
 * which `firstObstacle` prevents.
 */
const lineToSend = ({ description, amount = 0 }: BillLine): SentLine => ({
  description: description.trim(),
  amount: amount.toFixed(2),
});

/**
 * The number comes from the link, as the form has no field for it. Lines are filtered just as in
 * `firstObstacle`, so what was checked is what is sent.
 */
export const billSubmitBody = (form: BillForm, { number }: Pick<BillLinkState, 'number'>): BillSubmitBody => ({
  contact_name: form.contactName.trim(),
  company_name: form.companyName.trim(),
  number: number?.trim() ?? '',
  payment_terms: form.paymentTerms.trim(),
  lines: form.lines.filter(hasContent).map(lineToSend),
  notes: composeBillNotes(form),
  // Only a logged bill gets here without a billing address. The vendor's stored addresses then stay as they are.
  ...(form.billing.line1.trim() && {
    ...addressToApi('billing', form.billing),
    ...addressToApi('shipping', form.shipping),
  }),
});
