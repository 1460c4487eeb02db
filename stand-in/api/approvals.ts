/*
 * Lists what waits for a decision in the current organization, and records the decisions. Both
 * routes start from waitingIn, so an entry that it no longer returns cannot be decided and gets a
 * 409. The decide route finds the entry by the same id that the list gave out, then hands over to
 * the entry's own `decide`.
 */
import { Hono } from 'hono';
import type { ApiApproval } from '../../src/team/approval-list.ts';
import { audit } from '../data/audit.ts';
import { type Decision, mayDecide, type Waiting, waitingIn } from '../data/decisions.ts';
import type { Person } from '../data/people.ts';
import { may } from '../data/rights.ts';
import { businessOf } from '../demo-data/make-business.ts';
import { type Env, invalid, read, refuse } from '../routing/answers.ts';
import { type Call, isOpenTo } from '../routing/records.ts';

const DECISIONS: Decision[] = ['approved', 'rejected', 'changes_requested'];

/**
 * Owners of the record see an entry without any further right. Everybody else needs both the right
 * in `see` and access to the record itself. The list leaves `withUnasked` off, while deciding
 * turns it on.
 */
const waitingFor = (c: Call, withUnasked = false) =>
  waitingIn(businessOf(c.var.organization), c.var.organization, withUnasked).filter(
    ({ record, see }) => record.owners.includes(c.var.person) || (may(c, see) && isOpenTo(record, c.var.person)),
  );
/**
 * The type is part of the id because two kinds of object can share a number: type `bill` with id
 * 12 gives `bill-12`.
 */
const idOf = ({ object_type, object_id }: Waiting) => `${object_type}-${object_id}`;

function answer(waiting: Waiting, person: Person): ApiApproval {
  // These fields are taken out so that the record, the people and the `decide` function do not
  // reach the JSON through `row`.
  const { record, see, approved, waitsFor, isForAny, decide, ...row } = waiting;
  const step = (status: 'approved' | 'pending') => (approver: Person) => ({ approver_name: approver.name, status });
  return {
    ...row,
    id: idOf(waiting),
    status: 'pending',
    steps: [...approved.map(step('approved')), ...waitsFor.map(step('pending'))],
    can_decide: mayDecide(waiting, person),
    requested_by_me: record.owners.includes(person),
  };
}

export const approvals = new Hono<Env>()
  .get('/approvals', (c) => c.json(waitingFor(c).map((waiting) => answer(waiting, c.var.person))))
  .post('/approvals/:id/decide', async (c) => {
    const optional = { comment: 'string', forecast_date: 'string', version: 'string' } as const;
    const { decision, comment = '', version, forecast_date } = await read(c, { decision: 'string' }, optional);
    // Taking the value from the list, not from the request, gives it the type Decision without a
    // cast.
    const known = DECISIONS.find((one) => one === decision);
    if (!known) return invalid('decision', `Input should be ${DECISIONS.map((one) => `'${one}'`).join(', ')}`);
    const waiting = waitingFor(c, true).find((one) => idOf(one) === c.req.param('id'));
    if (!waiting) return refuse(409, 'Somebody has already decided about this.');
    if (!mayDecide(waiting, c.var.person)) refuse(403, `This waits for ${waiting.waitsFor[0]?.name}.`);
    // The version is the `requested_at` that the client was shown. A request without a version
    // skips this check.
    if (version && version !== waiting.requested_at)
      refuse(409, 'This has changed since you opened it. Look at it again.');
    waiting.decide(known, c.var.person, comment, forecast_date);
    audit(c, {
      action: 'Approval decided',
      object_label: waiting.object_label,
      before: 'pending',
      after: known.replace('_', ' '),
    });
    return c.json({ status: known });
  });
