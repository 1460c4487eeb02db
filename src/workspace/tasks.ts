import { downloadReadyStatusReport, markStatusReportReviewed } from '../invoices/status-report-api';
import { localToday } from '../lib/formats/now';
import { describeApiError } from '../lib/requests/api-error';
import { buildTaskItems } from '../today/feed';
import type { TaskItem } from '../today/tasks';
import { derived } from './derived';
import { showAndReload } from './lists/loader';
import { approvalsShown, billsShown, companiesShown, invoicesShown, isArriving } from './lists/shown';
import { closeNotice, showNotice } from './notice';
import { goFromRow } from './place/go';
import { openBill, openCompany, openExpense, openInvoice, openMoneyTab, type Step } from './place/steps';
import type { ListName, State, Workspace } from './state';

/** Notifies the store's subscribers when the date changes, because due dates depend on it. */
export function watchDay(w: Workspace): () => void {
  let day = localToday();
  const timer = setInterval(() => {
    if (day === localToday()) return;
    day = localToday();
    w.setState({});
  }, 20_000);
  return () => clearInterval(timer);
}

/** The current tasks, shared by Home, Money and the phone's badge. */
export const tasks = derived(
  [
    localToday,
    ({ server }) => server && String(server.me.user.id),
    ({ lists, data }) => (lists.members.state === 'ready' ? data.teamMembers : undefined),
    approvalsShown,
    invoicesShown,
    billsShown,
    ({ lists }) => lists.billReminders.value,
    ({ lists }) => lists.statusReports.value,
    companiesShown,
  ],
  (today, viewerId, members, approvals, invoices, bills, billReminders, statusReports, companies) =>
    buildTaskItems({
      today,
      viewerId: viewerId ?? undefined,
      members,
      approvals,
      invoices,
      bills,
      billReminders,
      statusReports,
      companies,
    }),
);

/** The lists that must load for the tasks to be complete. */
export const TASK_LISTS: ListName[] = ['approvals', 'invoices', 'bills', 'directory', 'statusReports'];
/** Whether to wait before showing tasks. Showing sources one by one would move rows under the pointer. */
export const areTasksArriving = (state: State) => !state.isTaskSourceSlow && isSourceMissing(state);

const isSourceMissing = (state: State) =>
  // Reminders are not requested for everybody, so they count only while loading.
  isArriving(state, ...TASK_LISTS) || state.lists.billReminders.state === 'loading';

const LONGEST_WAIT = 10_000;

/** Ends the wait for the tasks ten seconds after all their sources have been asked: one that hangs must not hide the rest. */
export function watchTaskSources(w: Workspace): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const check = (state: State) => {
    const areAllAsked = TASK_LISTS.every((name) => state.lists[name].state !== 'waiting');
    if (areAllAsked && isSourceMissing(state)) {
      timer ??= setTimeout(() => w.setState({ isTaskSourceSlow: true }), LONGEST_WAIT);
      return;
    }
    clearTimeout(timer);
    timer = undefined;
    if (state.isTaskSourceSlow) w.setState({ isTaskSourceSlow: false });
  };
  const unsubscribe = w.subscribe(() => check(w.getState()));
  check(w.getState());
  return () => {
    clearTimeout(timer);
    unsubscribe();
  };
}

function placeOf(target: Exclude<TaskItem['target'], { kind: 'invoice_report' }>): Step {
  switch (target.kind) {
    case 'invoice':
      return openInvoice(target.id);
    case 'bill':
      return openBill(target.id);
    case 'expense':
      return openExpense(target.id);
    case 'vendor':
      return { ...openCompany(target.id), companyTab: 'financials', companyType: 'vendors' };
    case 'approvals':
      return openMoneyTab('approvals');
  }
}

export function openTaskItem(w: Workspace, { id, target }: TaskItem) {
  if (target.kind === 'invoice_report') return void fetchReport(w, target.id);
  goFromRow(w, id, placeOf(target));
}

const underWay = new Set<number>();

/** Downloads a finished report and marks it as reviewed. */
async function fetchReport(w: Workspace, id: number) {
  const { server, lists } = w.getState();
  if (!server || underWay.has(id)) return;
  const name = lists.statusReports.value.find((report) => report.id === id)?.filename ?? `invoice-status-report-${id}`;
  underWay.add(id);
  showNotice(w, 'Downloading the report…');
  try {
    const file = await downloadReadyStatusReport(id, server.getToken);
    const { saveBlobToDevice } = await import('../lib/device/save-file');
    const place = await saveBlobToDevice(file, name);
    // Saving was cancelled, so the report must not be marked as reviewed.
    if (place === null) return closeNotice(w);
    await markStatusReportReviewed(id, server.getToken);
    // Until the list has loaded again, a click on the report's row would request a report that is gone.
    showAndReload(w, 'statusReports', (reports) => reports.filter((report) => report.id !== id));
    showNotice(w, place ? `Saved ${name} to ${place}` : 'Invoice report downloaded', 'success');
  } catch (failure) {
    showNotice(w, describeApiError(failure), 'error');
  } finally {
    underWay.delete(id);
  }
}
