import type { TaskItem, TaskLane } from './tasks';

export const LANE_LABELS: Record<TaskLane, string> = {
  approval: 'Milestone approval',
  send: 'Ready to send',
  waiting: 'Waiting',
  payment: 'Bill payment',
};

const partsOf = (text: string) =>
  text
    .split('·')
    .map((part) => part.trim())
    .filter(Boolean);

function subtitleOf({ target, lane, detail, when }: TaskItem): string {
  if (target.kind === 'bill') return 'Vendor bill';
  if (target.kind === 'vendor') return 'Ask for their bill';
  if (target.kind === 'invoice_report') return detail || 'Ready to review';
  if (lane === 'send') return 'Ready to send';
  if (lane === 'payment') return 'Collect payment';
  return lane === 'approval' && when === 'Needs a decision' ? 'Needs your decision' : when;
}

function actionOf({ id, target, lane }: TaskItem): string {
  if (target.kind === 'invoice_report') return 'Review report';
  // An approval task also targets an invoice, but that invoice has not been sent yet.
  if (target.kind === 'invoice' && lane === 'waiting' && !id.startsWith('approval-')) return 'Awaiting payment';
  if (target.kind === 'invoice' && lane === 'payment') return 'Confirm payment';
  return LANE_LABELS[lane];
}

/** The texts of a task's table row. */
export function taskRow(item: TaskItem) {
  const { title, detail, target, lane } = item;
  const [first = title, ...rest] = partsOf(title);
  // A report covers many customers, so it has no party.
  const party = target.kind === 'invoice_report' ? '' : (detail.split('·')[0]?.trim() ?? '');
  const isVendor = target.kind === 'bill' || target.kind === 'vendor' || (lane === 'payment' && /bill/i.test(detail));
  return {
    title: first,
    subtitle: rest.join(' · ') || subtitleOf(item),
    party: { name: party, kind: isVendor ? ('Vendor' as const) : ('Customer' as const) },
    action: actionOf(item),
  };
}
