/*
 * Turns a task into the texts of its table row. `taskRow` splits the title at its dots, and
 * `subtitleOf` is used only when no second part is left.
 */
import type { TaskItem, TaskLane } from './tasks';

export const LANE_LABELS: Record<TaskLane, string> = {
  approval: 'Milestone approval',
  send: 'Ready to send',
  waiting: 'Waiting',
  payment: 'Bill payment',
};

function subtitleOf({ target, lane, detail, when }: TaskItem): string {
  if (target.kind === 'bill') return 'Vendor bill';
  if (target.kind === 'vendor') return 'Ask for their bill';
  if (target.kind === 'invoice_report') return detail || 'Ready to review';
  if (lane === 'send') return 'Ready to send';
  return lane === 'payment' ? 'Collect payment' : when;
}

/**
 * Reports share the approval lane, so the record's kind is tested before the lane label applies.
 * An invoice waiting on an approver is not yet awaiting payment.
 */
function actionOf({ isApproval, target, lane }: TaskItem): string {
  if (target.kind === 'invoice_report') return 'Review report';
  if (target.kind === 'invoice' && lane === 'waiting' && !isApproval) return 'Awaiting payment';
  if (target.kind === 'invoice' && lane === 'payment') return 'Confirm payment';
  return LANE_LABELS[lane];
}

/** The texts of a task's table row. */
export function taskRow(item: TaskItem) {
  // A title with nothing between its dots leaves no parts, so the raw title is kept.
  const [title = item.title, ...rest] = item.title
    .split('·')
    .map((part) => part.trim())
    .filter(Boolean);
  const isVendor = item.target.kind === 'bill' || item.target.kind === 'vendor';
  return {
    title,
    subtitle: rest.join(' · ') || subtitleOf(item),
    party: { name: item.party ?? '', kind: isVendor ? ('Vendor' as const) : ('Customer' as const) },
    action: actionOf(item),
  };
}
