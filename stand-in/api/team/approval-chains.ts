/*
 * Reads and replaces the ordered approvers for invoices or expense reports. Stored steps hold the
 * member objects themselves, while the API speaks of names and ids, so answer converts on the way
 * out and the PUT route looks the ids up on the way in.
 */
import { Hono } from 'hono';
import type { ApiApprovalChain } from '../../../src/team/approval-chain-list.ts';
import { audit } from '../../data/audit.ts';
import type { Chain } from '../../data/business.ts';
import { demand } from '../../data/rights.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { type Env, invalid } from '../../routing/answers.ts';
import { readChanges } from '../../routing/changes.ts';

const answer = ({ enabled, steps }: Chain): ApiApprovalChain => ({
  enabled,
  steps: steps.map(({ approver, min_amount }) => ({
    approver_name: approver.name,
    approver_user_id: approver.id,
    min_amount,
  })),
});

/**
 * Two steps read like 'Ann from $500, Bo': a minimum of 0 is left out.
 */
const summaryOf = ({ enabled, steps }: Chain) =>
  enabled
    ? steps.map(({ approver, min_amount }) => approver.name + (min_amount ? ` from $${min_amount}` : '')).join(', ')
    : 'Disabled';

const PATH = '/approval-chains/:kind{invoice|expense_report}';
/**
 * The pattern in PATH lets just two kinds through, so whatever is not 'invoice' is an expense
 * report.
 */
const kindOf = (kind?: string) => (kind === 'invoice' ? 'invoice' : 'expense_report');

/** Routes for the approval chains of invoices and expense reports. */
export const approvalChains = new Hono<Env>()
  .get(PATH, (c) => c.json(answer(businessOf(c.var.organization).chains[kindOf(c.req.param('kind'))])))
  .put(PATH, async (c) => {
    demand(c, 'manage_settings', 'change who approves');
    // A PUT replaces the whole chain. Leaving out enabled switches it off, and leaving out steps
    // empties it.
    const { enabled = false, steps = [] } = await readChanges<ApiApprovalChain>(c, {
      enabled: 'boolean',
      steps: 'list',
    });
    const members = [...c.var.organization.members.keys()];
    // The new chain is complete before it is stored, so one approver who is not a member refuses
    // the request and the old chain stays.
    const chain = {
      enabled,
      steps: steps.map(({ approver_user_id, min_amount }) => ({
        approver: members.find(({ id }) => id === approver_user_id) ?? invalid('steps', 'This person is not a member'),
        min_amount: Number(min_amount) || 0,
      })),
    };
    const { chains } = businessOf(c.var.organization);
    const kind = kindOf(c.req.param('kind'));
    // Both summaries are taken here because the old chain is replaced below.
    const [before, after] = [chains[kind], chain].map(summaryOf);
    audit(c, {
      action: 'Approval chain changed',
      object_label: kind === 'invoice' ? 'Invoices' : 'Expense reports',
      before,
      after,
    });
    chains[kind] = chain;
    return c.json(answer(chain));
  });
