import type { BillReminder } from '../bills/bill-request-list';
import type { ReadyStatusReport } from '../invoices/status-report-api';
import { localDay } from '../lib/formats/dates';
import { daysBetween, isoDay } from '../lib/formats/due';
import type { PlatformBill } from '../state/bill';
import type { PlatformCompany } from '../state/company';
import type { Approval, TeamMember } from '../state/data';
import type { PlatformInvoice } from '../state/invoice';
import { navShell } from '../state/roles';
import { hasLeft } from '../state/sharing';
import { approvalTasks } from './approval-tasks';
import { billTasks, invoiceTasks, reminderTasks, reportTasks } from './record-tasks';
import type { TaskItem } from './tasks';

/** The lists that tasks come from. */
export type TaskSources = {
  /** The day on this device, as YYYY-MM-DD. */
  today: string;
  /** The signed-in person. Without one, everybody's invoices and bills are listed. */
  viewerId?: string;
  /** Undefined while they are not known. */
  members?: TeamMember[];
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
  /** Whether nobody with this id works here any more. */
  hasLeft: (userId?: string) => boolean;
  /** Whether a member is a vendor, who pays and checks no bills. */
  isVendor: (userId?: string) => boolean;
  /** Whether a record is on the person's list. Everybody has what was left behind, or nobody would do it. */
  isMine: (ownerId?: string) => boolean;
  /** The name counts only for a record without a company id, such as most approvals: two companies may share a name. */
  isInactive: (name: string, id?: string) => boolean;
};

/** Builds the list of all tasks, most urgent first. */
export function buildTaskItems(sources: TaskSources): TaskItem[] {
  const inactive = sources.companies.filter(({ active }) => active === false);
  const ids = new Set(inactive.map(({ id }) => id));
  const names = new Set(inactive.map(({ name }) => name));
  const { viewerId, members } = sources;
  const feed: Feed = {
    ...sources,
    hasLeft: (userId) => hasLeft(members, userId),
    isVendor: (userId) => members?.some(({ id, role }) => id === userId && navShell({ role }) === 'vendor') ?? false,
    isMine: (ownerId) => !viewerId || ownerId === viewerId || hasLeft(members, ownerId),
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
  return items.sort((a, b) => a.sort - b.sort || a.title.localeCompare(b.title));
}
