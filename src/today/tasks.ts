import type { DueTone } from '../lib/formats/due';

/** Who has to act, and how: decide, send, pay; or somebody else. */
export type TaskLane = 'approval' | 'send' | 'payment' | 'waiting';

/** One thing to do, and the record that it opens. */
export type TaskItem = {
  id: string;
  title: string;
  /** The party's name, a dot and what is asked. */
  detail: string;
  /** How soon it is due, or how it stands. */
  when: string;
  tone: DueTone;
  lane: TaskLane;
  /** Smaller comes first: the days until it is due, where there is a date. */
  sort: number;
  target:
    | { kind: 'invoice' | 'bill' | 'vendor' | 'work'; id: string }
    | { kind: 'expense' | 'invoice_report'; id: number }
    | { kind: 'approvals' };
  workId?: string;
};

export const needsYouItems = (items: TaskItem[]) => items.filter(({ lane }) => lane !== 'waiting');
export const waitingItems = (items: TaskItem[]) => items.filter(({ lane }) => lane === 'waiting');

export const pluralize = (count: number, one: string, many: string) => `${count} ${count === 1 ? one : many}`;

const andList = new Intl.ListFormat('en-US');

/** 1 report to review, 2 milestone approvals, and 1 bill payment. */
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
  count ? `${pluralize(count, 'item', 'items')} waiting on someone else.` : 'Nothing is with someone else.';
