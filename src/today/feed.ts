import type { BillReminder } from '../bills/bill-request-list';
import type { ReadyStatusReport } from '../invoices/status-report-api';
import { localDay } from '../lib/formats/dates';
import { daysBetween, isoDay } from '../lib/formats/due';
import type { PlatformBill } from '../state/bill';
import type { PlatformCompany } from '../state/company';
import type { Approval } from '../state/data';
import type { PlatformInvoice } from '../state/invoice';
import { approvalTasks } from './approval-tasks';
import { billTasks, invoiceTasks, reminderTasks, reportTasks } from './record-tasks';
import type { TaskItem, TaskLane } from './tasks';

/** The lists that tasks come from. */
export type TaskSources = {
  /** The day on this device, as YYYY-MM-DD. */
  today: string;
  /** The signed-in person. Without one, everybody's invoices and bills are listed. */
  viewerId?: string;
  approvals: Approval[];
  invoices: PlatformInvoice[];
  bills: PlatformBill[];
  billReminders: BillReminder[];
  statusReports: ReadyStatusReport[];
  companies: PlatformCompany[];
};

export type Feed = TaskSources & {
  /** Days from today to a date; undefined if the text is not a date. */
  daysTo: (date?: string) => number | undefined;
  /** Days since a timestamp's local day. In UTC, this evening could already be tomorrow. */
  daysSince: (moment?: string) => number | undefined;
  /** The name counts only for a record without a company id, such as most approvals: two companies may share a name. */
  isInactive: (name: string, id?: string) => boolean;
};

/** Builds the task list, most urgent first. */
export function buildTaskItems(sources: TaskSources): TaskItem[] {
  const inactive = sources.companies.filter(({ active }) => active === false);
  const ids = new Set(inactive.map(({ id }) => id));
  const names = new Set(inactive.map(({ name }) => name));
  const feed: Feed = {
    ...sources,
    daysTo: (date) => {
      const day = isoDay(date);
      return day === undefined ? undefined : daysBetween(sources.today, day);
    },
    daysSince: (moment) => {
      const day = localDay(moment);
      return day === undefined ? undefined : daysBetween(day, sources.today);
    },
    isInactive: (name, id) => (id ? ids.has(id) : names.has(name)),
  };
  const items = [approvalTasks, invoiceTasks, billTasks, reminderTasks, reportTasks].flatMap((tasks) => tasks(feed));
  return withinLimits(items.sort((a, b) => a.sort - b.sort || a.title.localeCompare(b.title)));
}

const LANE_LIMIT = 20;
const WORK_LIMIT = 2;

/** Limits the tasks per lane, and the approvals per project, so that one project can't crowd out the others. */
function withinLimits(items: TaskItem[]): TaskItem[] {
  const kept = new Map<TaskLane | `work ${string}`, number>();
  return items.filter(({ lane, workId }) => {
    const work = lane === 'approval' && workId ? (`work ${workId}` as const) : undefined;
    const inLane = kept.get(lane) ?? 0;
    const ofWork = work ? (kept.get(work) ?? 0) : 0;
    if (inLane >= LANE_LIMIT || ofWork >= WORK_LIMIT) return false;
    kept.set(lane, inLane + 1);
    if (work) kept.set(work, ofWork + 1);
    return true;
  });
}
