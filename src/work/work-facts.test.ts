import { expect, it } from 'vitest';
import type { PlatformInvoice } from '../state/invoice';
import { createWorkRecord } from '../state/work-updates';
import { amountCurrency, invoicesOfWork } from './work-facts';

it('an invoice that names a project only in its notes belongs to it, unless the client has two of that name', () => {
  const menus = createWorkRecord({ name: 'Menus', type: 'project', companyId: '7', companyName: 'Orvik', owner: '' });
  const invoice = { companyId: '7', notes: 'From Menus — deposit' } as PlatformInvoice;
  expect(invoicesOfWork(menus, [invoice], [menus])).toEqual([invoice]);
  expect(invoicesOfWork(menus, [invoice], [menus, { ...menus, id: 'other' }])).toEqual([]);
});

it.each<[string, Partial<PlatformInvoice>[], string]>([
  ['its client', [], 'EUR'],
  [
    'its newest invoice',
    [
      { createdAt: '2026-03-01', currency: 'GBP' },
      { createdAt: '2026-05-01', currency: 'USD' },
      { createdAt: '2026-04-01', currency: 'GBP' },
    ],
    'USD',
  ],
  ['its client again, once its only invoice is void', [{ currency: 'USD', status: 'Void' }], 'EUR'],
])('the amount of a project has the currency of %s', (_, invoices, currency) => {
  const menus = createWorkRecord({ name: 'Menus', type: 'project', companyId: '7', companyName: 'Orvik', owner: '' });
  const clients = [{ id: '7', name: 'Orvik', currency: 'EUR' }];
  expect(amountCurrency(menus, invoices as PlatformInvoice[], clients)).toBe(currency);
});
