import { expect, it } from 'vitest';
import { type MoneyView, moneyOutline } from './money-outline';

const VIEW: MoneyView = {
  tab: 'receivables',
  tabs: ['receivables', 'bills', 'payables'],
  directory: null,
  offeredDirectory: null,
  mayViewBills: true,
};

it.each<[Partial<MoneyView>, string, string]>([
  [{}, 'Receivables', ''],
  [{ offeredDirectory: 'clients' }, 'Invoices', 'Invoices Clients'],
  [{ tab: 'bills', offeredDirectory: 'vendors', directory: 'vendors' }, 'Vendors', 'Expenses Bills Vendors'],
  [{ tab: 'payables', mayViewBills: false }, 'Expenses', 'Expenses Bills'],
  [{ tab: 'bills', tabs: ['bills'], mayViewBills: false }, 'Money', ''],
  [{ tab: 'approvals' }, 'Tasks', ''],
])('%j is headed %s, with the links "%s"', (view, heading, links) => {
  const outline = moneyOutline({ ...VIEW, ...view });
  expect([outline.heading, outline.links.map(({ label }) => label).join(' ')]).toEqual([heading, links]);
});
