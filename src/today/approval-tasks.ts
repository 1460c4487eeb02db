/*
 * Turns a feed's approvals into task items. Approvals that are no longer pending, that ask for
 * nothing or that the feed calls inactive are dropped first. Milestones then take one path and the
 * rest another, because a milestone can be taken over from an approver who has left. Both paths
 * return one task or an empty array, which `flatMap` removes. `sort` is roughly a number of days,
 * and lower numbers come first.
 */
import { invoiceDisplayTitle } from '../invoices/invoice-rules';
import { dueInLabel, dueTone } from '../lib/formats/due';
import type { Approval } from '../state/data';
import { isLiveId, liveNumber } from '../state/ids';
import type { PlatformInvoice } from '../state/invoice';
import type { Feed } from './feed';
import type { TaskItem } from './tasks';

/**
 * For these kinds `objectId` is looked up among the feed's invoices. The invoice may still not be
 * found, so the code below has to cope with `undefined`.
 */
export const isAboutInvoice = ({ objectType }: Approval) =>
  objectType === 'invoice' || objectType === 'invoice_confirm' || objectType === 'milestone';

/** A bill's approval shows as the bill instead. An estimated date asks for nothing that could be done. */
const NO_TASK: Approval['objectType'][] = ['bill', 'billing_event'];

/** Tasks for the approvals that the person may decide or has requested, and for those whose approver has left. */
export const approvalTasks = (feed: Feed): TaskItem[] =>
  feed.approvals.flatMap((approval) => {
    const { status, objectType, requestedByMe, canDecide, companyName, objectId } = approval;
    const invoice = isAboutInvoice(approval) ? feed.invoices.find(({ id }) => id === objectId) : undefined;
    if (status !== 'pending' || NO_TASK.includes(objectType) || feed.isInactive(companyName, invoice?.companyId))
      return [];
    if (objectType === 'milestone') return milestoneTask(approval, invoice, feed);
    // Only an explicit `false` counts as not being allowed to decide. In that case the task
    // remains just for the person who made the request.
    return requestedByMe || canDecide !== false ? decisionTask(approval, invoice, feed) : [];
  });

/**
 * `canDecide` alone sets the lane, and `decisionTask` reads it back from there. For the work, `||`
 * also passes over an empty string on the approval and falls back to the invoice.
 */
const common = (approval: Approval, invoice?: PlatformInvoice) => ({
  id: `approval-${approval.id}`,
  isApproval: true,
  party: approval.companyName,
  lane: approval.canDecide === false ? ('waiting' as const) : ('approval' as const),
  workId: isAboutInvoice(approval) ? approval.workId || invoice?.workId || undefined : undefined,
});

function milestoneTask(approval: Approval, invoice: PlatformInvoice | undefined, feed: Feed): TaskItem | [] {
  const { objectId, objectLabel, steps, requestedByMe, canDecide } = approval;
  const approver = steps.find(({ status }) => status === 'pending')?.approverName || 'the approver';
  // The owner stands in when the invoice names no approver. Without an invoice nobody counts as
  // having left, so no takeover is offered.
  const isLeftBehind = invoice !== undefined && feed.hasLeft(invoice.approverUserId ?? invoice.ownerUserId);
  const task = {
    ...common(approval, invoice),
    title: invoiceDisplayTitle(invoice, objectLabel),
    target: { kind: 'invoice', id: objectId },
  } as const;
  // While the approver is still there, the requester sees whom the milestone waits on, and others
  // who cannot decide see nothing.
  if (canDecide === false && !isLeftBehind) {
    const when = `Waiting on ${approver}`;
    return requestedByMe ? { ...task, detail: when, when, tone: 'neutral', sort: 40 } : [];
  }
  // The lane is set again, because `common` gives "waiting" to a takeover, which does need the
  // person. A due date in 3 days sorts at 3, a missing one at 5, and `??` keeps a 0 as it is.
  return {
    ...task,
    lane: 'approval',
    detail: 'Approve this milestone',
    when: canDecide === false ? `Take over from ${approver}` : 'Needs your decision',
    tone: canDecide === false ? 'warning' : 'neutral',
    sort: feed.daysTo(invoice?.dueDate) ?? 5,
  };
}

function submittedLabel(age: number): string {
  if (age <= 0) return 'Submitted today';
  return age === 1 ? 'Submitted yesterday' : `Submitted ${age} days ago`;
}

/** For how many days a request that waits for somebody else is listed. */
const RECENT = 7;

function decisionTask(approval: Approval, invoice: PlatformInvoice | undefined, feed: Feed): TaskItem | [] {
  const { forecastDate, version, steps, reason, objectLabel } = approval;
  const task = common(approval, invoice);
  const isWaiting = task.lane === 'waiting';
  const forecast = feed.daysTo(forecastDate);
  const age = feed.daysSince(version);
  // There is no lower bound: a forecast of -3 is near too, and sorts above one of 10.
  const isNear = forecast !== undefined && forecast <= 14;
  const isRecent = age !== undefined && age <= RECENT;
  // Only what waits for somebody else grows old.
  if (isWaiting && !isNear && !isRecent) return [];

  const approvers = steps.map(({ approverName }) => approverName).filter(Boolean);
  const request = {
    ...task,
    title: invoice ? invoiceDisplayTitle(invoice, objectLabel) : objectLabel,
    detail: isWaiting && approvers.length ? `Waiting on ${approvers.join(', ')}` : reason,
    target: targetOf(approval),
  };
  // A near date wins over the age. A waiting request with a forecast of 10 and an age of 9 is
  // listed at 10; with a forecast of 20 it was dropped above.
  if (isNear) return { ...request, when: dueInLabel(forecast), tone: dueTone(forecast), sort: forecast };
  // An unknown age sorts at 40, ahead of the submitted ones: an age of 3 gives 53, and 30 is
  // capped at 57.
  if (age === undefined) {
    return { ...request, when: isWaiting ? 'Waiting' : 'Needs your decision', tone: 'neutral', sort: 40 };
  }
  // However old, a request stays above what is due in months.
  return { ...request, when: submittedLabel(age), tone: 'neutral', sort: 50 + Math.min(age, RECENT) };
}

/**
 * An expense report is opened directly only if its id is a live one, which has to be checked
 * before `liveNumber` converts it. What has no page to open here leads to the approvals.
 */
function targetOf({ objectType, objectId }: Approval): TaskItem['target'] {
  if (objectType === 'expense_report' && isLiveId(objectId)) return { kind: 'expense', id: liveNumber(objectId) };
  return objectType === 'invoice' ? { kind: 'invoice', id: objectId } : { kind: 'approvals' };
}
