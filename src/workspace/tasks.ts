import { downloadReadyStatusReport, markStatusReportReviewed } from '../invoices/status-report-api';
import { saveBlobToDevice } from '../lib/device/save-file';
import { localToday } from '../lib/formats/now';
import { describeApiError } from '../lib/requests/api-error';
import { buildTaskItems } from '../today/feed';
import type { TaskItem } from '../today/tasks';
import { derived } from './derived';
import { reload } from './lists/loader';
import { approvalsShown, billsShown, companiesShown, invoicesShown, isArriving } from './lists/shown';
import { closeNotice, showNotice } from './notice';
import { goFromRow } from './place/go';
import { openBill, openCompany, openExpense, openInvoice, openMoneyTab, openWork, type Step } from './place/steps';
import type { ListName, State, Workspace } from './state';

/** A new day changes what is due though nothing else has changed: whoever shows it has to look again. */
export function watchDay(w: Workspace): () => void {
  let day = localToday();
  const timer = setInterval(() => {
    if (day === localToday()) return;
    day = localToday();
    w.setState({});
  }, 20_000);
  return () => clearInterval(timer);
}

/** What is to be done now. Home, Money and the phone's badge show the same. */
export const tasks = derived(
  [
    localToday,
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

/** Without these, tasks are missing. */
export const TASK_LISTS: ListName[] = ['approvals', 'invoices', 'bills', 'directory', 'statusReports'];
/** Counted and shown one source at a time, the numbers would climb and the rows move away under the pointer. */
export const areTasksArriving = (state: State) =>
  // Not everybody gets the reminders.
  isArriving(state, ...TASK_LISTS) || state.lists.billReminders.state === 'loading';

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
  if (item.target.kind === 'invoice_report') return void fetchReport(w, item.target.id);
  goFromRow(w, item.id, placeOf(item));
}

const underWay = new Set<number>();

/** Saves a finished report; then it needs nobody any more. */
async function fetchReport(w: Workspace, id: number) {
  const { server, lists } = w.getState();
  if (!server || underWay.has(id)) return;
  const name = lists.statusReports.value.find((report) => report.id === id)?.filename ?? `invoice-status-report-${id}`;
  underWay.add(id);
  showNotice(w, 'Downloading the report…');
  try {
    const file = await downloadReadyStatusReport(id, server.getToken);
    const place = await saveBlobToDevice(file, name);
    // Marked as reviewed, it would be gone without anybody having it.
    if (place === null) return closeNotice(w);
    await markStatusReportReviewed(id, server.getToken);
    dropReport(w, id);
    reload(w, 'statusReports');
    showNotice(w, place ? `Saved ${name} to ${place}` : 'Invoice report downloaded', 'success');
  } catch (failure) {
    showNotice(w, describeApiError(failure), 'error');
  } finally {
    underWay.delete(id);
  }
}

/** Until the fresh list arrives, a press on its row would ask for a report that is gone. */
const dropReport = (w: Workspace, id: number) =>
  w.setState(({ lists }) => {
    const value = lists.statusReports.value.filter((report) => report.id !== id);
    return { lists: { ...lists, statusReports: { ...lists.statusReports, value } } };
  });
