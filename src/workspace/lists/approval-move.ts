import type { ApprovalRule, PlatformData } from '../../state/data';
import { getApprovalChain } from '../../team/approval-chain-list';
import { getInvoiceTemplateSettings } from '../../templates/invoice-template-list';
import type { Server } from '../state';

type Change = (data: PlatformData) => PlatformData;

export const withRule =
  (rule: ApprovalRule): Change =>
  (data) => ({
    ...data,
    approvalRules: data.approvalRules.some(({ id }) => id === rule.id)
      ? data.approvalRules.map((one) => (one.id === rule.id ? rule : one))
      : [...data.approvalRules, rule],
  });

/** The progress of each organization's migration since the page was loaded. */
const moves = new Map<number | null, 'chain saved' | 'done'>();
/** Migrations in progress, so that two loads in quick succession don't both save the chain. */
const running = new Map<number | null, Promise<Change>>();

/**
 * Migrates the invoice approver from the invoice defaults, where it used to be stored, to the approval chain, and
 * clears the old settings.
 */
async function move(rule: ApprovalRule, { me, getToken }: Server): Promise<Change> {
  const organization = me.user.organization_id;
  let moved = rule;
  if (!moves.has(organization)) {
    const hasApprover = rule.steps.some(({ approverUserId }) => approverUserId);
    const old = hasApprover ? undefined : await getInvoiceTemplateSettings(getToken);
    if (!old?.require_approval || old.default_approver_id === null) {
      moves.set(organization, 'done');
      return withRule(rule);
    }
    const approver = { approverName: '', approverUserId: String(old.default_approver_id), required: true };
    const { saveApprovalChain } = await import('../../team/approval-chain-api');
    moved = await saveApprovalChain('invoice', { ...rule, enabled: true, steps: [approver] }, getToken);
    // If clearing fails, the retry must resume here: from the start it would find an approver and skip the clearing.
    moves.set(organization, 'chain saved');
  }
  const cleared = { require_approval: false, default_approver_id: null, approval_threshold: null };
  try {
    const { patchInvoiceTemplateSettings } = await import('../../templates/invoice-template-api');
    await patchInvoiceTemplateSettings(cleared, getToken);
  } catch {
    return withRule(moved);
  }
  moves.set(organization, 'done');
  return (data) => ({
    ...withRule(moved)(data),
    invoiceTemplate: {
      ...data.invoiceTemplate,
      requireApproval: false,
      defaultApproverId: '',
      approvalThreshold: null,
    },
  });
}

/** Loads the chain of invoice approvers. A failed migration is silent and is retried on the next load. */
export async function loadInvoiceApprovals(server: Server): Promise<Change> {
  const organization = server.me.user.organization_id;
  const rule = await getApprovalChain('invoice', server.getToken);
  if (moves.get(organization) === 'done') return withRule(rule);
  const moving = running.get(organization) ?? move(rule, server).finally(() => running.delete(organization));
  running.set(organization, moving);
  return moving.catch(() => withRule(rule));
}
