/*
 * Pins the exact sentences and tones that sync and import results turn into, and which default
 * account follows from new marks.
 */
import { expect, it } from 'vitest';
import { accountKindsChange, importOutcome, syncOutcome } from './transfer-results';

/**
 * Name and number are the same in each failure, so the cases differ in their details alone.
 */
const reasons = (...details: string[]) => details.map((detail) => ({ detail, name: 'Co', number: '7' }));
const NONE = { created: 0, linked: 0, skipped: 0, failed: 0 };

// In the first case the empty detail uses up one of the three places and leaves no gap in the
// text, so "D." is cut off.
it.each([
  [
    syncOutcome('customer', { synced: [1, 2], failed: reasons('A.', '', 'C.', 'D.') }),
    'error',
    'Synced 2 customers. 4 could not be synced. A. C.',
  ],
  [syncOutcome('bill', { synced: [1], failed: [] }), 'ok', 'Synced 1 bill to QuickBooks.'],
  [syncOutcome('supplier', { synced: [], failed: [] }), 'ok', 'No suppliers to sync.'],
  [
    importOutcome('supplier', { ...NONE, skipped: 4, skipped_vendors: reasons('A.', 'B.', 'C.', 'D.') }),
    'ok',
    'Imported 0 new suppliers. Linked 0. Skipped 4. Failed 0. Co: A. Co: B. Co: C. 1 more were skipped.',
  ],
  [
    importOutcome('invoice', { ...NONE, created: 1, failed: 1, failed_invoices: reasons('Bad.') }),
    'error',
    'Imported 1 new invoice. Already linked 0. Skipped 0. Failed 1. Bad.',
  ],
])('words result %#', (outcome, tone, text) => expect(outcome).toEqual({ tone, text }));

it('makes the lowest account marked Bill the default, unless there is one that stays a Bill', () => {
  // The keys run 8, 90, 100, x. As 8 is an expense, 90 comes out first; sorting them as text would
  // give 100.
  const marks = { x: 'vendor_bill', 90: 'vendor_bill', 100: 'vendor_bill', 8: 'expense_report' } as const;
  expect(accountKindsChange({ bill_account_kinds: { 1: 'vendor_bill' } }, marks)).toEqual({
    bill_account_kinds: { 1: 'vendor_bill', ...marks },
    default_vendor_bill_account_id: '90',
  });
  const defaultAfter = (id: string) =>
    accountKindsChange({ default_vendor_bill_account_id: id }, marks).default_vendor_bill_account_id;
  // Account 1 is not among the new marks and stays, 90 is a Bill and stays, 8 has become an
  // expense and is cleared.
  expect(['1', '90', '8'].map(defaultAfter)).toEqual(['1', '90', null]);
});
