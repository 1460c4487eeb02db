import { may } from '../person';
import { go } from '../place/go';
import { openMoneyTab } from '../place/steps';
import type { State, Workspace } from '../state';

export const mayManageInvoices = (state: State) => may(state, 'manage_invoices');

export function createInvoice(w: Workspace) {
  go(w, openMoneyTab('receivables'));
  w.setState({ invoicePanel: { mode: 'create' } });
}

export const editInvoice = (w: Workspace, invoiceId: string) =>
  w.setState({ invoicePanel: { mode: 'edit', invoiceId } });
