// The copy of the form that outlives the page: a phone may drop it, and the bank's page replaces it. It stays in this tab,
// and goes when the bill is sent.
import { readStored, writeStored } from '../lib/device/stored';
import type { Address } from '../state/company';
import { type BillDraft, type BillForm, canonicalPaymentTerms, newBillLine } from './bill-form';

const billDraftKey = (token: string) => `plovrin-bill-${token}`;

export function writeBillDraft(token: string, form: BillForm, serverNumber: string) {
  // As a text, because JSON would turn an unreadable amount into an empty one.
  const lines = form.lines.map(({ description, amount }) => ({ description, amount: `${amount ?? ''}` }));
  const draft = { ...form, lines, number: serverNumber.trim(), serverNumber };
  writeStored(billDraftKey(token), JSON.stringify(draft), 'sessionStorage');
}

export const removeBillDraft = (token: string) => writeStored(billDraftKey(token), null, 'sessionStorage');

type Fields = Record<string, unknown>;
const isObject = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const fieldsOf = (value: unknown) => (isObject(value) ? value : {});
const text = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? `${value}` : '');

const readAddress = ({ line1, line2, city, state, postalCode, country }: Fields): Address => ({
  line1: text(line1),
  line2: text(line2),
  city: text(city),
  state: text(state),
  postalCode: text(postalCode),
  country: text(country),
});

function parse(json: string | null): unknown {
  try {
    return JSON.parse(json ?? '');
  } catch {
    return undefined;
  }
}

export function readBillDraft(token: string): BillDraft | undefined {
  const draft = parse(readStored(billDraftKey(token), 'sessionStorage'));
  if (!isObject(draft)) return undefined;
  // An older draft has `supplierName`, and its one line's fields at the top.
  const lines = Array.isArray(draft.lines) && draft.lines.length > 0 ? draft.lines.map(fieldsOf) : [draft];
  return {
    contactName: text(draft.contactName),
    companyName: text(draft.companyName ?? draft.supplierName),
    paymentTerms: canonicalPaymentTerms(text(draft.paymentTerms)),
    notes: text(draft.notes),
    achNotes: text(draft.achNotes),
    payHow: draft.payHow === 'direct_ach' || draft.payHow === 'stripe' ? draft.payHow : undefined,
    billing: readAddress(fieldsOf(draft.billing)),
    shipping: readAddress(fieldsOf(draft.shipping)),
    lines: lines.map(({ description, amount }) => newBillLine(text(description), text(amount))),
  };
}
