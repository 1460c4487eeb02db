import type { ArPanelRequest } from '../../invoices/ar-panel-request';
import type { PlatformData } from '../../state/data';
import type { InvoiceStatus } from '../../state/invoice';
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

const PANEL_MODES = { send_invoice: 'send', remind_invoice: 'remind', mark_invoice_paid: 'pay' } as const;
const EDITABLE: (InvoiceStatus | undefined)[] = ['Draft', 'Changes requested', 'Rejected'];

/** The panel that an action on an invoice opens. A simulated invoice that is not ready to be sent is written first. */
export function invoicePanelFor(data: PlatformData, type: keyof typeof PANEL_MODES, id: string): ArPanelRequest {
  const invoice = type === 'send_invoice' ? data.invoices.find((one) => one.id === id) : undefined;
  if (invoice?.status !== 'Needs Invoice') {
    return { mode: EDITABLE.includes(invoice?.status) ? 'edit' : PANEL_MODES[type], invoiceId: id };
  }
  const { companyId } = invoice;
  const workId = data.ar?.sources.find((source) => source.companyId === companyId)?.workId ?? invoice.workId;
  return { mode: 'create', companyId, workId, opportunityId: id };
}
