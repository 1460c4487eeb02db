/*
 * Creates an expense report from each row of REPORTS, with a generated PDF for each receipt. What
 * readReceipt finds becomes the rows of the report's review, and reports that are past review also
 * get a form and approval details.
 */
import type { Business } from '../../data/business.ts';
import { addExpense, placeOf, policyOf, readReceipt, writeForm } from '../../data/expenses.ts';
import { makePdf } from '../../files/make-pdf.ts';
import { storeFile } from '../../files/store.ts';
import { day, moment } from '../days.ts';
import { type Colleague, owned, type Team } from '../team.ts';

/**
 * The total is text, so that it is printed with both decimals, as in '86.40'.
 */
type Receipt = [merchant: string, item: string, total: string];

const REPORTS: [by: Colleague, status: string, daysAgo: number, receipts: Receipt[]][] = [
  ['business', 'paid', 34, [['Quillon Paper', 'Sample sheets and mounting board', '86.40']]],
  ['finance', 'rejected', 21, [['Harbour Car Rent', 'Weekend hire', '212.00']]],
  ['vendor', 'approved', 12, [['Swiftmoor Courier', 'Proofs, same day', '48.00']]],
  [
    'business',
    'approved',
    9,
    [
      ['Hotel Alderwyn', 'Two nights', '378.00'],
      ['Tern Cabs', 'Station to client', '24.50'],
    ],
  ],
  [
    'business',
    'awaiting_approval',
    3,
    [
      ['Skerry Airlines', 'Return flight', '264.80'],
      ['Bistro Ondine', 'Wine 22.00', '94.60'],
    ],
  ],
  [
    'founder',
    'review',
    1,
    [
      ['Cafe Marlin', 'Lunch', '31.20'],
      ['Tern Cabs', 'Studio to the printer', '18.00'],
    ],
  ],
];

export function addExpenses(business: Business, team: Team) {
  for (const [by, status, daysAgo, receipts] of REPORTS) {
    const created_at = moment(-daysAgo);
    const expense = addExpense(business, owned(business, team, by), team[by], created_at);
    const rows = receipts.map(([merchant, item, total]) => {
      // The receipt is dated two days before the report, so a report from 34 days ago has one from
      // 36 days ago. The same lines go into the PDF and to readReceipt, which keeps the reading
      // and the file in agreement.
      const lines = [merchant, day(-daysAgo - 2), item, `Total $${total}`];
      const file = storeFile(business, {
        ...placeOf(expense),
        filename: `${merchant}.pdf`,
        content_type: 'application/pdf',
        bytes: makePdf(lines),
        uploaded_by: team[by].name,
        created_at,
      });
      expense.receipts.push(file);
      return readReceipt(file, lines.join('\n'), policyOf(business));
    });
    // Must be set before writeForm, which is given nothing but the business and this expense.
    expense.review = { mileage: [], manual_entries: [], receipts: rows };
    if (status !== 'review') {
      writeForm(business, expense);
      const approvals = status === 'approved' || status === 'paid' ? 1 : 0;
      Object.assign(expense, { approvers: [team.founder], approvals, submitted_at: created_at });
    }
    // Set last, so that the row's status stands whatever the calls above have set.
    expense.status = status;
  }
}
