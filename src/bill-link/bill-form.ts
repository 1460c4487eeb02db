import { addressFromApi, addressToApi, BLANK_COMPANY_ADDRESS } from '../records/address/address-fields';
import type { Address } from '../state/company';
import { PAYMENT_TERMS_OPTIONS } from '../state/terms-options';
import type { BillLinkState, OpenedBillLink } from './bill-link';
import type { BillSubmitBody, SentLine } from './bill-link-api';

export type BillLine = SentLine & { key: number };
export type PayHow = 'direct_ach' | 'stripe';

/** Everything that the vendor can type or choose. */
export type BillForm = Record<'contactName' | 'companyName' | 'paymentTerms' | 'notes' | 'achNotes', string> & {
  payHow: PayHow;
  billing: Address;
  shipping: Address;
  lines: BillLine[];
};
export type BillDraft = Omit<BillForm, 'payHow'> & { payHow?: PayHow };

export const BILL_TERMS_LABELS: string[] = PAYMENT_TERMS_OPTIONS.flatMap(({ id, label }) =>
  id === 'custom' ? [] : label,
);

export const canonicalPaymentTerms = (text: string) =>
  BILL_TERMS_LABELS.find((label) => label.toLowerCase() === text.trim().toLowerCase()) ?? text.trim();

const DECIMAL = /^[+-]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[+-]?\d+)?$/i;

function readAmount(text: string) {
  const bare = text.trim().replaceAll(',', '');
  return DECIMAL.test(bare) && Number.isFinite(Number(bare)) ? Number(bare) : undefined;
}

/** Writes a typed amount with two decimals. A text that is no number stays as it is. */
export const normalizeAmount = (text: string) => readAmount(text)?.toFixed(2) ?? text;

const worthOf = (amount: string) => readAmount(normalizeAmount(amount)) ?? 0;
export const totalOf = (lines: SentLine[]) => lines.reduce((sum, { amount }) => sum + worthOf(amount), 0).toFixed(2);

let lastKey = 0;
export const newBillLine = (description = '', amount = ''): BillLine => ({
  key: ++lastKey,
  description,
  amount: normalizeAmount(amount),
});

export const hasContent = ({ description, amount }: SentLine) => description.trim() !== '' || amount.trim() !== '';
export const isFilled = (address: Address) => Object.values(address).some((part) => part?.trim());

const firstFilledAddress = (first: Address | undefined, second = BLANK_COMPANY_ADDRESS) =>
  first && isFilled(first) ? first : second;

/** The form as the page opens: what was typed before the bank's round trip, else what the organization has on file. */
export function startingForm({ link, isBackFromBank }: OpenedBillLink, draft?: BillDraft): BillForm {
  const revised = link.revising && !isBackFromBank ? link : undefined;
  const revisedLines = revised?.lines.map(({ description, amount }) => newBillLine(description ?? '', `${amount}`));
  return {
    contactName: draft?.contactName || link.contact_name || '',
    companyName: draft?.companyName || link.supplier_name || '',
    paymentTerms: draft?.paymentTerms || canonicalPaymentTerms(link.payment_terms ?? ''),
    notes: revised?.notes || draft?.notes || '',
    achNotes: draft?.achNotes ?? '',
    payHow: draft?.payHow ?? (link.payouts_ready ? 'stripe' : 'direct_ach'),
    billing: firstFilledAddress(draft?.billing, addressFromApi(link, 'billing')),
    shipping: firstFilledAddress(draft?.shipping, addressFromApi(link, 'shipping')),
    lines: revisedLines?.length ? revisedLines : (draft?.lines ?? [newBillLine()]),
  };
}

const linesToSend = (lines: BillLine[]): SentLine[] =>
  lines
    .filter(hasContent)
    .map(({ description, amount }) => ({ description: description.trim(), amount: normalizeAmount(amount.trim()) }));

/** Why a bill can't be sent yet. `mendIn` names the part of the page to open or focus. */
type Obstacle = { text?: string; mendIn?: 'billing' | 'ach' | 'stripe' };

export function firstObstacle(form: BillForm, isLogging: boolean, isBankReady: boolean): Obstacle | undefined {
  if (!form.paymentTerms.trim()) return { text: 'Choose payment terms for this bill.' };
  if (!isLogging && !form.billing.line1.trim()) {
    return { text: 'Add a billing address before sending the bill.', mendIn: 'billing' };
  }
  const lines = linesToSend(form.lines);
  if (lines.length === 0) return { text: 'Add at least one line item.' };
  for (const [at, { description, amount }] of lines.entries()) {
    if (!description) return { text: `Line ${at + 1} needs a description.` };
    if (worthOf(amount) <= 0) return { text: `Line ${at + 1} needs an amount.` };
  }
  if (isLogging) return undefined;
  if (form.payHow === 'stripe') return isBankReady ? undefined : { mendIn: 'stripe' };
  if (!form.achNotes.trim()) return { text: 'Add your bank details for Direct ACH, or choose Stripe.', mendIn: 'ach' };
}

function composeBillNotes({ payHow, achNotes, notes }: BillForm) {
  const bankDetails = payHow === 'direct_ach' && achNotes.trim() && `Payment (Direct ACH):\n${achNotes.trim()}`;
  return [bankDetails, notes.trim()].filter(Boolean).join('\n\n');
}

export const billSubmitBody = (form: BillForm, { number }: Pick<BillLinkState, 'number'>): BillSubmitBody => ({
  contact_name: form.contactName.trim(),
  company_name: form.companyName.trim(),
  number: number?.trim() ?? '',
  payment_terms: form.paymentTerms.trim(),
  lines: linesToSend(form.lines),
  notes: composeBillNotes(form),
  // Only a logged bill gets here without a billing address. The vendor's stored addresses then stay as they are.
  ...(form.billing.line1.trim() && {
    ...addressToApi('billing', form.billing),
    ...addressToApi('shipping', form.shipping),
  }),
});
