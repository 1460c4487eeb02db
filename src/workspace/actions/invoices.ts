import type { ArPanelRequest } from '../../invoices/ar-panel-request';
import { deleteInvoice, getInvoice } from '../../invoices/invoice-api';
import { invoiceRowFromApi } from '../../invoices/invoice-list';
import type { TokenGetter } from '../../lib/requests/api';
import { asShown } from '../../lib/requests/same-record';
import { ifThere } from '../../lib/requests/writes';
import type { PlatformData } from '../../state/data';
import type { InvoiceStatus } from '../../state/invoice';
import { showFound } from '../lists/change-list';
import { personMay } from '../person';
import { go } from '../place/go';
import { openMoneyTab } from '../place/steps';
import type { State, Workspace } from '../state';

export const mayManageInvoices = (state: State) => personMay(state, 'manage_invoices');

export function openNewInvoice(w: Workspace) {
  go(w, openMoneyTab('receivables'));
  w.setState({ invoicePanel: { mode: 'create' } });
}

export const editInvoice = (w: Workspace, invoiceId: string) =>
  w.setState({ invoicePanel: { mode: 'edit', invoiceId } });

/** Deletes an invoice of the list, unless a colleague has changed it since it was shown there. */
export function invoiceDeletion(w: Workspace, id: string) {
  const shown = w.getState().lists.invoices.value.find((row) => row.id === id);
  return async (number: number, getToken: TokenGetter) => {
    if (shown) {
      await asShown({
        shown,
        read: () => ifThere(getInvoice(number, getToken).then(invoiceRowFromApi)),
        sees: ({ companyId, amount, status }) => [companyId, amount, status],
        show: (now) => showFound(w, 'invoices', id, now),
        what: 'This invoice',
      });
    }
    await deleteInvoice(number, getToken);
  };
}

const PANEL_MODES = { send_invoice: 'send', remind_invoice: 'remind', mark_invoice_paid: 'pay' } as const;
const EDITABLE: (InvoiceStatus | undefined)[] = ['Draft', 'Changes requested', 'Rejected'];

/** The panel that an action on an invoice opens. A simulated invoice that is not ready to be sent is written first. */
export function invoicePanelFor(data: PlatformData, type: keyof typeof PANEL_MODES, id: string): ArPanelRequest {
  const invoice = data.invoices.find((one) => one.id === id);
  if (type !== 'send_invoice' || !invoice) return { mode: PANEL_MODES[type], invoiceId: id };
  if (EDITABLE.includes(invoice.status)) return { mode: 'edit', invoiceId: id };
  if (invoice.status !== 'Needs Invoice') return { mode: 'send', invoiceId: id };
  const { companyId } = invoice;
  const workId = data.ar?.sources.find((source) => source.companyId === companyId)?.workId ?? invoice.workId;
  return { mode: 'create', companyId, workId, opportunityId: id };
}
