/*
 * Checks which Money tab opens for a person with a single right, and whether receivables is among
 * the tabs offered. The two can differ: a link to an invoice shows receivables even where the tab
 * is not offered.
 */
import { expect, it } from 'vitest';
import type { PermissionKey } from '../../state/roles';
import type { State } from '../state';
import { effectiveMoneyTab, visibleMoneyTabs } from './money-tabs';

it.each<[PermissionKey, string | null, string, boolean]>([
  ['view_invoices', null, 'receivables', true],
  ['manage_invoices', null, 'receivables', true],
  ['view_bills', null, 'bills', false],
  ['view_bills', 'live-2', 'receivables', false],
])('with the right %s and the invoice %s, Money shows %s', (right, selectedInvoiceId, shown, isOffered) => {
  // The cast allows a state with only the parts needed here.
  const state = {
    server: { me: { user: { permissions: [right] } } },
    navigationPreview: 'real',
    data: { workspace: { capabilities: { customer_invoices: true, supplier_bills: true } } },
    place: { moneyTab: 'receivables', selectedInvoiceId },
  } as unknown as State;
  expect([effectiveMoneyTab(state), visibleMoneyTabs(state).includes('receivables')]).toEqual([shown, isOffered]);
});
