/*
 * Turns requests for approval into new platform data. `requestOfferApproval` and
 * `submitPurchaseRequest` settle who must approve, from the caller's list, a rule or a fallback,
 * and use `addApproval` to store the record and notify. Each update takes the result of the one
 * before, so passing `data` instead of `next` midway would lose the earlier changes.
 */
import type { Approval, ApprovalRule, ApprovalStep, PlatformData, PurchaseRequest } from './data';
import { makeId } from './ids';
import { addWorkActivity, appendAudit, currentUserName, JUST_NOW, pushNotification, updateWork } from './updates';

/**
 * Steps are copied so that changing the result leaves the rule alone. A rule without steps uses
 * its `approverChain`, and one with neither gives an empty list.
 */
export const approvalStepsOf = ({ steps, approverChain = [] }: ApprovalRule): ApprovalStep[] =>
  steps.length
    ? steps.map((step) => ({ ...step }))
    : approverChain.map((approverName) => ({ approverName, required: true }));

/** Picks the approval rule for a record type and amount, with a label to show for it. */
export function pickApprovalPolicy(rules: ApprovalRule[], objectType: string, amount = 0) {
  const open = rules.filter((rule) => rule.enabled && rule.objectType === objectType);
  // The limit is exclusive: 10,000 takes the ordinary way, 10,001 looks for the large rule. That
  // rule is known by its id or label text, so rewording them can change the choice.
  const large =
    objectType === 'purchase_request' && amount > 10_000
      ? open.find((rule) => rule.id.includes('large') || rule.conditionLabel.includes('10,000'))
      : undefined;
  // Labels are matched as text and their conditions are not evaluated. Apart from the large rule,
  // one that begins with "if" and does not mention "default" is chosen only when nothing better is
  // enabled; among equals the first wins.
  const rule =
    large ??
    open.find(({ conditionLabel }) => /default/i.test(conditionLabel)) ??
    open.find(({ conditionLabel }) => !/^if/i.test(conditionLabel)) ??
    open[0];
  if (!rule) return { rule, steps: [], policyName: 'team policy' };
  return {
    rule,
    steps: approvalStepsOf(rule),
    policyName: `${large ? rule.name.toLowerCase() : rule.name} policy`,
  };
}

/** The approval step used in the sample when no rule names an approver. */
const fallbackStep = (data: PlatformData, memberId: string, role: string): ApprovalStep => ({
  approverName: data.teamMembers.find(({ id }) => id === memberId)?.name ?? 'Administrator',
  role,
  required: true,
});

const namesOf = (steps: ApprovalStep[]) => steps.map((step) => step.approverName).join(' → ');

function addApproval(
  data: PlatformData,
  steps: ApprovalStep[],
  about: Omit<Approval, 'id' | 'requestedBy' | 'requestedAt' | 'ageLabel' | 'status' | 'steps'>,
  notice: { title: string; body: string },
): PlatformData {
  // Only the name and role of a step are carried over, and the approvers all start as pending.
  const approval: Approval = {
    ...about,
    id: makeId('apr'),
    requestedBy: currentUserName(data),
    requestedAt: JUST_NOW,
    ageLabel: JUST_NOW,
    status: 'pending',
    steps: steps.map(({ approverName, role }) => ({ id: makeId('aps'), approverName, role, status: 'pending' })),
  };
  // The notification refers to the approval by id, so the record is made first.
  return pushNotification(
    { ...data, approvals: [approval, ...data.approvals] },
    { kind: 'approval_requested', ...notice, workId: about.workId, approvalId: approval.id },
  );
}

export function requestOfferApproval(data: PlatformData, workId: string, given?: ApprovalStep[]): PlatformData {
  const work = data.works.find(({ id }) => id === workId);
  // An unknown work changes nothing and notifies nobody.
  if (!work) return data;
  const { offer } = work;
  const option = offer.options.find(({ id }) => id === offer.selectedOptionId) ?? offer.options[0];
  // Only a missing list asks the rules. An empty one goes straight to the fallback step, unlike in
  // `submitPurchaseRequest`, where an empty list asks the rules as well.
  const asked = given ?? pickApprovalPolicy(data.approvalRules, 'offer').steps;
  const steps = asked.length ? asked : [fallbackStep(data, 'tm-2', 'Business')];
  const reason = 'Internal approval before sharing with customer';

  let next = updateWork(data, workId, (current) => ({
    ...current,
    offer: { ...current.offer, status: 'pending_approval' },
    nextAction: 'Waiting on offer approval',
    attention: 'attention',
  }));
  next = addWorkActivity(next, workId, {
    actor: currentUserName(data),
    label: 'Offer approval requested',
    detail: reason,
    visibility: 'internal',
    kind: 'approval',
  });
  next = addApproval(
    next,
    steps,
    {
      objectType: 'offer',
      objectId: offer.id,
      objectLabel: `Quote for ${work.name}`,
      companyName: work.companyName,
      workId,
      workName: work.name,
      amount: work.value,
      marginPct: option?.marginPct,
      reason,
      aiSummary: `Quote total ${work.value}. Waiting on ${namesOf(steps)}.`,
    },
    { title: 'Offer approval needed', body: `${work.name} · ${reason}` },
  );
  return appendAudit(next, {
    action: 'Offer approval requested',
    objectType: 'offer',
    objectLabel: work.name,
    source: 'user',
  });
}

export function submitPurchaseRequest(
  data: PlatformData,
  fields: Omit<PurchaseRequest, 'id' | 'approvalStatus'>,
  given: ApprovalStep[] = [],
): PlatformData {
  const request: PurchaseRequest = { ...fields, id: makeId('pr'), approvalStatus: 'Pending' };
  // Looked up even when the caller names approvers, because the rule's label also serves as the
  // reason.
  const policy = pickApprovalPolicy(data.approvalRules, 'purchase_request', request.estimatedCost);
  const asked = given.length ? given : policy.steps;
  // The request is stored whether or not it needs an approval.
  let next: PlatformData = { ...data, purchaseRequests: [request, ...data.purchaseRequests] };

  // A small purchase needs no approval unless a rule or the requester names an approver.
  if (asked.length || request.estimatedCost >= 1000) {
    // With no approver named, a cost of 999 skips this block and 1000 gets the fallback step; a
    // cost of 50 with a named approver comes here too.
    const steps = asked.length ? asked : [fallbackStep(data, 'tm-3', 'Manager')];
    next = addApproval(
      next,
      steps,
      {
        objectType: 'purchase_request',
        objectId: request.id,
        objectLabel: request.description,
        companyName: request.supplierName,
        workId: request.workId,
        workName: request.workName,
        amount: request.estimatedCost,
        reason: policy.rule?.conditionLabel ?? 'Purchase request requires approval',
        aiSummary: `${request.requester} requests ${request.description} from ${request.supplierName}. Approvers: ${namesOf(steps)}.`,
      },
      { title: 'Purchase approval needed', body: `${request.description} · ${namesOf(steps)}` },
    );
  }
  // Runs on both ways, so the work's activity also shows purchases that needed no approval.
  return addWorkActivity(next, request.workId, {
    actor: currentUserName(data),
    label: 'Purchase request submitted',
    detail: request.description,
    visibility: 'internal',
    kind: 'purchase_request',
  });
}
