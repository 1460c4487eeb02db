import { expect, it } from 'vitest';
import type { PlatformInvoice } from '../state/invoice';
import { createWorkRecord } from '../state/work-updates';
import { invoicesOfWork } from './work-facts';

it('an invoice that names a project only in its notes belongs to it, unless the client has two of that name', () => {
  const menus = createWorkRecord({ name: 'Menus', type: 'project', companyId: '7', companyName: 'Orvik', owner: '' });
  const invoice = { companyId: '7', notes: 'From Menus — deposit' } as PlatformInvoice;
  expect(invoicesOfWork(menus, [invoice], [menus])).toEqual([invoice]);
  expect(invoicesOfWork(menus, [invoice], [menus, { ...menus, id: 'other' }])).toEqual([]);
});
