import { describe, expect, it } from 'vitest';
import type { ApiComment } from '../records/comments/comment-list';
import type { PlatformContact } from '../state/company';
import { type ApiBill, billFromApi } from './bill-list';
import { billRequestFromApi } from './bill-request-list';
import { canSubmitBillFor } from './bill-rules';

const bill = {
  id: 5,
  supplier_id: 6,
  supplier_name: 'Promo',
  amount: 120,
  created_at: '2026-03-07T12:00:00',
  status: 'Ready to Pay',
} satisfies ApiBill;
const entry = { at: new Date().toISOString(), actor: 'Ana', label: '', visibility: 'supplier', kind: 'note' };

it('reads a bill', () => {
  expect(billFromApi(bill)).toMatchObject({
    id: 'live-5',
    number: 'Draft',
    workId: '',
    workName: '—',
    dueDate: '—',
    issuedDate: '2026-03-07',
    status: 'Ready to Pay',
    relatedPo: undefined,
    match: undefined,
    lines: [],
    canDelete: false,
  });
  const full = billFromApi({
    ...bill,
    work_id: 12,
    related_po_id: 3,
    match: { po_amount: 100, received: 'All', invoice_amount: 120, matches: false, exception_reason: 'Too much' },
    activity: [
      { ...entry, id: 1 },
      { ...entry, id: 2 },
    ],
    lines: [{ id: 9, amount: 120 }],
    revise_link: ' ',
    qbo_bill_id: ' 77 ',
  });
  expect(full).toMatchObject({
    relatedPo: 'live-3',
    match: { poAmount: 100, matches: false, exceptionReason: 'Too much' },
    activity: [{ id: 'bill-activity-2', workId: 'live-12', visibility: 'supplier' }, { id: 'bill-activity-1' }],
    lines: [{ id: 'bill-line-9', description: '', amount: 120 }],
    requestLink: undefined,
    qboBillId: '77',
  });
});

/** A bill with something in every field that the server may leave out. */
const FULL: Omit<Required<ApiBill>, keyof typeof bill> = {
  number: 'B-1',
  description: 'Shelves',
  notes: 'Bank 7',
  contact_name: 'Ida',
  vendor_email: 'ida@x.co',
  supplier_address: ['4 Mill Lane'],
  organization_name: 'Elm',
  organization_address: ['5 Mill Lane'],
  related_po_id: 3,
  work_id: 12,
  work_name: 'Tap room',
  due_date: '2026-04-01',
  owner_name: 'Ana',
  owner_user_id: 1,
  approver_user_id: 2,
  visibility: 'private',
  access: [{ user_id: 4, name: 'Bo', role: 'Access' }],
  can_delete: true,
  revise_link: '/bill/t',
  payouts_ready: true,
  payment_expected_on: '2026-04-02',
  payment_expected_by_stripe: true,
  payment_debit_on: '2026-04-03',
  qbo_bill_id: '77',
  match: { po_amount: 100, received: 'All', invoice_amount: 120, matches: false },
  activity: [{ ...entry, id: 1 }],
  comments: [{ id: 1 } as ApiComment],
  lines: [{ id: 9, amount: 120 }],
  evidence: [{ id: 1, filename: 'oak.pdf' }],
};
it('leaves nothing out that the server tells of a bill', () => {
  const full = { ...bill, ...FULL };
  const shown = (answer: ApiBill) => JSON.stringify(billFromApi(answer));
  expect(Object.keys(FULL).filter((field) => shown({ ...full, [field]: undefined }) === shown(full))).toEqual([]);
});

it('reads a bill of which the server leaves out all that it can', () => {
  const empty = { supplier_name: null, amount: null, access: null, activity: null, comments: null, evidence: null };
  const sparse = { ...bill, ...empty, supplier_address: null, organization_address: null };
  expect(billFromApi({ ...sparse, lines: null })).toMatchObject({ supplierName: '', amount: 0, access: [], lines: [] });
  expect(billFromApi({ ...sparse, lines: [{ id: 1, amount: null }] }).lines).toMatchObject([{ amount: 0 }]);
});

it.each(['Pending', 'a newer status', ''])('a bill with the status "%s" from the server has none', (status) => {
  expect(billFromApi({ ...bill, status }).status).toBeUndefined();
});

it('shows an open request among the bills', () => {
  const request = { id: 8, email: 'ira@y.co', purpose: 'March', expired: true, number: ' ', company_name: '' };
  expect(billRequestFromApi(request)).toMatchObject({
    id: 'pending-8',
    number: 'BILL-8',
    supplierId: '',
    supplierName: 'ira@y.co',
    status: 'Pending',
    requestExpired: true,
  });
});

describe('logging a bill for a vendor', () => {
  const contacts = [{ companyId: 'live-6', email: 'Ira@Y.co ' }] as PlatformContact[];
  it.each([
    ['by one of its people', { email: ' ira@y.co', role: 'Vendor' }, 'live-6', true],
    ['by somebody of another vendor', { email: 'ira@y.co', role: 'Vendor' }, 'live-7', false],
    ['by somebody without an address', { email: '', role: 'Vendor' }, 'live-6', false],
    ['with the permission', { email: '', role: 'Finance' }, 'live-7', true],
  ])('%s', (_, person, companyId, may) => {
    expect(canSubmitBillFor(person, companyId, [...contacts, { companyId, email: '' } as PlatformContact])).toBe(may);
  });
});
