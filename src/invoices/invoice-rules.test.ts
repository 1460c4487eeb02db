import { expect, it } from 'vitest';
import { invoiceDisplayTitle } from './invoice-rules';

it.each([
  [{ milestoneName: ' Kickoff ', notes: 'Scheduled from milestone: Kickoff' }, 'INV-1', 'Kickoff'],
  [{ milestoneName: 'Kickoff', notes: 'scheduled from milestone:Phase 1' }, 'INV-1', 'Kickoff · Phase 1'],
  [{ milestoneName: 'Kickoff of the shop', notes: 'Kickoff' }, 'INV-1', 'Kickoff of the shop'],
  [{ notes: 'Autumn signs' }, 'INV-1', 'Autumn signs'],
  [{ milestoneName: '', notes: ' ' }, 'INV-1', 'INV-1'],
  [undefined, 'Draft', 'Invoice'],
  [undefined, 'Draft invoice', 'Invoice'],
  [undefined, '', 'Invoice'],
])('%j is titled with the fallback "%s"', (invoice, fallback, title) =>
  expect(invoiceDisplayTitle(invoice, fallback)).toBe(title),
);
