/*
 * Runs `searchWorkspace` on small hand-made records and checks what is found, in which order and
 * how the twelve places are shared out. The projects are put into `lists.works`, while companies,
 * invoices and bills come in through the sample data.
 */
import { expect, it } from 'vitest';
import type { PlatformBill } from '../../state/bill';
import type { PlatformCompany } from '../../state/company';
import type { InvoiceStatus, PlatformInvoice } from '../../state/invoice';
import { PLATFORM_SEED } from '../../state/sample/seed';
import type { PlatformWork } from '../../state/work';
import { createWorkspace } from '../workspace';
import { searchWorkspace } from './search';

const work = { id: '1', name: 'Shop sign', companyName: 'Orvik', stage: 'request', nextAction: 'Call' } as PlatformWork;
const company = { id: '1', name: 'Orvik', industry: 'Retail', type: 'both' } as PlatformCompany;
const invoice = (number: string, status: InvoiceStatus, dueDate: string) =>
  ({ id: number, number, companyName: 'Orvik', status, dueDate }) as PlatformInvoice;
const bills = Array.from(
  { length: 9 },
  (_, n) => ({ id: `${n}`, number: `B-${n}`, supplierName: 'Orvik' }) as PlatformBill,
);

/**
 * A-1 counts as overdue by its status alone. The other dates lie far in the past or the future, so
 * the outcome doesn't depend on the day of the run.
 */
const invoices = [
  invoice('A-1', 'Overdue', '—'),
  invoice('A-2', 'Sent', '2020-01-31'),
  invoice('A-3', 'Sent', '2999-01-31'),
  invoice('', 'Paid', '2020-01-31'),
];
const sample = { ...PLATFORM_SEED, companies: [company], invoices, bills };
const state = createWorkspace({ user: null, me: null, getToken: null }, new URL('https://x.co/app'), sample).getState();
const works = { ...state.lists.works, value: [work] };
const search = (text: string) => searchWorkspace({ ...state, lists: { ...state.lists, works } }, text);

it('finds projects, then companies, invoices and bills, twelve in all', () => {
  const found = search(' ORVIK ');
  // Taking in turn gives one of each kind, then an invoice and a bill three times, which makes 10.
  // Two more bills fill the twelve, so 6 of the 9 are shown.
  expect(found.map(({ type }) => type[0]).join('')).toBe('PCIIIIBBBBBB');
  expect(found[0]).toMatchObject({ label: 'Shop sign', sub: 'Orvik · Agreements' });
  expect(found[5]).toMatchObject({ label: 'Draft', sub: 'Orvik · Paid' });
  expect(search('  ')).toEqual([]);
});

// A-3 is not due yet, and the last invoice is paid, although its date has passed.
it('knows which invoices should have been paid', () =>
  expect(search('unpaid').map(({ label }) => label)).toEqual(['A-1', 'A-2']));

it('finds a client that has a dozen projects, and one whose name was typed on a Mac', () => {
  // These projects alone would fill all twelve places. The company is first in its group, so it
  // displaces the last project.
  const many = Array.from({ length: 12 }, (_, at) => ({ ...work, id: `${at}`, companyName: 'Müller' }));
  const müller = { ...sample, companies: [{ ...company, name: 'Müller'.normalize('NFD') }] };
  const own = createWorkspace({ user: null, me: null, getToken: null }, new URL('https://x.co/app'), müller).getState();
  const lists = { ...own.lists, works: { ...own.lists.works, value: many } };
  const found = searchWorkspace({ ...own, lists }, 'müller');
  expect(found).toHaveLength(12);
  expect(found.filter(({ type }) => type === 'Company')).toHaveLength(1);
});
