import { downloadReadyStatusReport, markStatusReportReviewed } from '../invoices/status-report-api';
import { describeApiError } from '../lib/api-error';
import { localDay } from '../lib/dates';
import { saveBlobToDevice } from '../lib/files';
import { buildTaskItems } from '../today/feed';
import type { TaskItem } from '../today/tasks';
import { derived } from './derived';
import { reload } from './lists/loader';
import { approvalsShown, billsShown, companiesShown, invoicesShown } from './lists/shown';
import { showNotice } from './notice';
import { go } from './place/go';
import { openBill, openCompany, openExpense, openInvoice, openMoneyTab, openWork, type Step } from './place/steps';
import type { Workspace } from './state';

/** What is to be done now. Home, Money and the phone's badge show the same. */
export const tasks = derived(
  [
    () => localDay(new Date().toISOString()) ?? '',
    ({ server }) => server && String(server.me.user.id),
    approvalsShown,
    invoicesShown,
    billsShown,
    ({ lists }) => lists.billReminders.value,
    ({ lists }) => lists.statusReports.value,
    companiesShown,
  ],
  (today, viewerId, approvals, invoices, bills, billReminders, statusReports, companies) =>
    buildTaskItems({
      today,
      viewerId: viewerId ?? undefined,
      approvals,
      invoices,
      bills,
      billReminders,
      statusReports,
      companies,
    }),
);

function placeOf({ target }: TaskItem): Step {
  switch (target.kind) {
    case 'invoice':
      return openInvoice(target.id);
    case 'bill':
      return openBill(target.id);
    case 'expense':
      return openExpense(target.id);
    case 'work':
      return openWork(target.id);
    case 'vendor':
      return { ...openCompany(target.id), companyTab: 'financials', companyType: 'vendors' };
    default:
      return openMoneyTab('approvals');
  }
}

export function openTaskItem(w: Workspace, item: TaskItem) {
  if (item.target.kind === 'invoice_report') void fetchReport(w, item.target.id);
  else go(w, placeOf(item));
}

/** Saves a finished report; then it needs nobody any more. */
async function fetchReport(w: Workspace, id: number) {
  const { server, lists } = w.getState();
  if (!server) return;
  const name = lists.statusReports.value.find((report) => report.id === id)?.filename ?? `invoice-status-report-${id}`;
  try {
    const file = await downloadReadyStatusReport(id, server.getToken);
    const place = await saveBlobToDevice(file, name);
    await markStatusReportReviewed(id, server.getToken);
    reload(w, 'statusReports');
    showNotice(w, place ? `Saved ${name} to ${place}` : 'Invoice report downloaded', 'success');
  } catch (failure) {
    showNotice(w, describeApiError(failure), 'error');
  }
}
