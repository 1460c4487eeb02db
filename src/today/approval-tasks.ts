import { invoiceDisplayTitle } from '../invoices/invoice-rules';
import { dueInLabel, dueTone } from '../lib/formats/due';
import type { Approval } from '../state/data';
import { isLiveId, liveNumber } from '../state/ids';
import type { PlatformInvoice } from '../state/invoice';
import type { Feed } from './feed';
import type { TaskItem } from './tasks';

export const isAboutInvoice = ({ objectType }: Approval) =>
  objectType === 'invoice' || objectType === 'invoice_confirm' || objectType === 'milestone';

/** Tasks for the approvals that the person may decide or has requested. A bill's approval shows as the bill instead. */
export const approvalTasks = (feed: Feed): TaskItem[] =>
  feed.approvals.flatMap((approval) => {
    const { status, objectType, requestedByMe, canDecide, companyName, objectId } = approval;
    if (status !== 'pending' || objectType === 'bill' || !(requestedByMe || canDecide !== false)) return [];
    const invoice = isAboutInvoice(approval) ? feed.invoices.find(({ id }) => id === objectId) : undefined;
    if (feed.isInactive(companyName, invoice?.companyId)) return [];
    return objectType === 'milestone' ? milestoneTask(approval, invoice, feed) : decisionTask(approval, invoice, feed);
  });

const common = (approval: Approval, invoice?: PlatformInvoice) => ({
  id: `approval-${approval.id}`,
  isApproval: true,
  party: approval.companyName,
  lane: approval.canDecide === false ? ('waiting' as const) : ('approval' as const),
  workId: isAboutInvoice(approval) ? approval.workId || invoice?.workId || undefined : undefined,
});

function milestoneTask(approval: Approval, invoice: PlatformInvoice | undefined, { daysTo }: Feed): TaskItem {
  const { objectId, objectLabel, steps } = approval;
  const task = common(approval, invoice);
  const decides = task.lane === 'approval';
  const approver = steps.find(({ status }) => status === 'pending')?.approverName || 'the approver';
  return {
    ...task,
    title: invoiceDisplayTitle(invoice, objectLabel),
    detail: decides ? 'Approve this milestone' : `Waiting on ${approver}`,
    when: decides ? 'Needs your decision' : `Waiting on ${approver}`,
    tone: 'neutral',
    sort: decides ? (daysTo(invoice?.dueDate) ?? 5) : 40,
    target: { kind: 'invoice', id: objectId },
  };
}

function submittedLabel(age: number): string {
  if (age <= 0) return 'Submitted today';
  return age === 1 ? 'Submitted yesterday' : `Submitted ${age} days ago`;
}

function decisionTask(approval: Approval, invoice: PlatformInvoice | undefined, feed: Feed): TaskItem | [] {
  const { forecastDate, version, steps, reason, objectLabel } = approval;
  const task = common(approval, invoice);
  const isWaiting = task.lane === 'waiting';
  const forecast = feed.daysTo(forecastDate);
  const age = feed.daysSince(version);
  const isNear = forecast !== undefined && forecast <= 14;
  const isRecent = age !== undefined && age <= 7;
  const isUndated = forecast === undefined && age === undefined;
  if (!isNear && !isRecent && (isWaiting || !isUndated)) return [];

  const approvers = steps.map(({ approverName }) => approverName).filter(Boolean);
  const standing = isWaiting ? 'Waiting' : 'Needs your decision';
  return {
    ...task,
    title: invoice ? invoiceDisplayTitle(invoice, objectLabel) : objectLabel,
    detail: isWaiting && approvers.length ? `Waiting on ${approvers.join(', ')}` : reason,
    ...(isNear
      ? { when: dueInLabel(forecast), tone: dueTone(forecast), sort: forecast }
      : {
          when: age === undefined ? standing : submittedLabel(age),
          tone: 'neutral',
          sort: age === undefined ? 40 : 50 + age,
        }),
    target: targetOf(approval),
  };
}

function targetOf({ objectType, objectId, workId }: Approval): TaskItem['target'] {
  if (objectType === 'expense_report' && isLiveId(objectId)) return { kind: 'expense', id: liveNumber(objectId) };
  if (objectType === 'billing_event' && workId) return { kind: 'work', id: workId };
  return objectType === 'invoice' ? { kind: 'invoice', id: objectId } : { kind: 'approvals' };
}
