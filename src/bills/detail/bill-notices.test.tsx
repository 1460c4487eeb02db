import { render } from '@testing-library/react';
import { expect, it } from 'vitest';
import type { PlatformBill } from '../../state/bill';
import { MissingBankNotice, QuickBooksRecord } from './bill-notices';

const BILL = { number: 'B-1', supplierName: 'Oak & Iron', vendorEmail: 'ida@x.co' } as PlatformBill;

it.each<[Partial<PlatformBill>, string]>([
  [{ notes: 'Payment (Direct ACH):\nBank 7' }, 'The note on the bill says how they want to be paid.'],
  [{ notes: 'Thank you!' }, 'The note on the bill may say how to pay them.'],
  [{ evidence: [{ id: 1, filename: 'oak.pdf' }] }, 'Check its documents for how to pay them.'],
  [{}, 'The bill has no note and no documents.'],
])('with %j, a vendor without a bank is paid by what the bill says', (bill, expected) => {
  const { container } = render(<MissingBankNotice bill={{ ...BILL, ...bill }} />);
  expect(container.textContent).toContain(`Oak & Iron has no bank account in Plovrin`);
  expect(container.textContent).toContain(expected);
});

it.each<[PlatformBill['status'], string]>([
  ['Needs Approval', 'This bill is not approved yet. Schedule no payment'],
  ['Scheduled', 'then choose Schedule payment'],
  ['Payment Processing', 'This bill is being paid. Schedule no payment'],
  ['Paid', 'This bill is paid. Schedule no payment'],
  ['Voided', 'This bill is voided. Schedule no payment'],
])('the record in QuickBooks of a bill that is "%s" says: %s', (status, expected) => {
  const { container } = render(<QuickBooksRecord bill={{ ...BILL, status, qboBillId: '7' }} />);
  expect(container.textContent).toContain(expected);
});
