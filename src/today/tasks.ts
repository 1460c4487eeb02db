import type { DueTone } from '../lib/formats/due';
import { pluralize } from '../lib/formats/plural';

/** The action that a task needs from the person; "waiting" means that somebody else has to act. */
export type TaskLane = 'approval' | 'send' | 'payment' | 'waiting';

/** One thing to do, and the record that it opens. */
export type TaskItem = {
  id: string;
  title: string;
  /** The name of the customer or vendor. A report covers many customers, so it has none. */
  party?: string;
  /** What is asked, or what a report holds. */
  detail: string;
  /** Whether the task comes from an approval. One for an invoice opens the invoice, which has not been sent yet. */
  isApproval?: boolean;
  /** The due date or status, as text. */
  when: string;
  tone: DueTone;
  lane: TaskLane;
  /** The sort key, ascending: the days until the task is due, if it has a date. */
  sort: number;
  target:
    | { kind: 'invoice' | 'bill' | 'vendor'; id: string }
    | { kind: 'expense'; id: number }
    | { kind: 'invoice_report'; id: number }
    | { kind: 'approvals' };
  workId?: string;
};

// Both lists keep the order of the feed, which `buildTaskItems` has sorted.
export const needsYouItems = (items: TaskItem[]) => items.filter(({ lane }) => lane !== 'waiting');
export const waitingItems = (items: TaskItem[]) => items.filter(({ lane }) => lane === 'waiting');

const LANE_LIMIT = 20;
const WORK_LIMIT = 2;

/** The tasks that the home draws: some of each lane, and of each project's approvals, so that none crowds out the others. */
export function withinLimits(items: TaskItem[]): TaskItem[] {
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

const andList = new Intl.ListFormat('en-US');

/** A summary such as "1 report to review, 2 milestone approvals, and 1 bill payment". */
export function taskSummarySentence(needing: TaskItem[]): string {
  const isReport = ({ target }: TaskItem) => target.kind === 'invoice_report';
  const count = (isMeant: (item: TaskItem) => boolean) => needing.filter(isMeant).length;
  const phrases: [number, string, string][] = [
    [count(isReport), 'report to review', 'reports to review'],
    [count((item) => item.lane === 'approval' && !isReport(item)), 'milestone approval', 'milestone approvals'],
    [count(({ lane }) => lane === 'send'), 'ready to send', 'ready to send'],
    [count(({ lane }) => lane === 'payment'), 'bill payment', 'bill payments'],
  ];
  const said = phrases.filter(([number]) => number > 0).map((phrase) => pluralize(...phrase));
  return said.length ? `${andList.format(said)}.` : 'Nothing needs you right now.';
}

export const waitingSentence = (count: number) =>
  count ? `${pluralize(count, 'item')} waiting on someone else.` : 'Nothing is with someone else.';
