import { expect, it } from 'vitest';
import type { TeamMember } from '../../state/data';
import type { ExpenseReport } from '../expense-report';
import { approvalDraft, chainPeopleOf, emailOf } from './notice-drafts';

const report = { number: 'EXP-1', status: 'ready', total_usd: '1000', claimant_name: '<b>Kim</b>' } as ExpenseReport;
const steps = [2000, '500', 5000].map((min_amount, at) => ({
  approver_name: `P${at}`,
  approver_user_id: at,
  min_amount,
}));

it('asks the first approver always, and later ones from their amount', () => {
  expect(chainPeopleOf(report, { enabled: true, steps }).map(({ name }) => name)).toEqual(['P0', 'P1']);
  expect(chainPeopleOf(report, { enabled: false, steps })).toEqual([]);
});

it('asks again only those who have not decided yet', () => {
  const approval_steps = (['approved', 'pending', 'rejected'] as const).map((status, at) => ({
    approver_name: `P${at}`,
    status,
  }));
  const people = chainPeopleOf({ ...report, status: 'awaiting_approval', approval_steps });
  expect(people.map(({ name }) => name)).toEqual(['P1']);
});

it.each([
  [{ name: 'Bo' }, 'bo@x.co'],
  [{ name: 'Bo', userId: '3' }, 'other@x.co'],
  [undefined, ''],
])('finds the address of %j among the members', (person, email) => {
  const members = [
    { id: '1', name: 'Ana', email: 'ana@x.co' },
    { id: '2', name: 'Bo', email: 'bo@x.co' },
    { id: '3', name: 'Bo', email: 'other@x.co' },
  ] as TeamMember[];
  expect(emailOf(person, members)).toBe(email);
});

it('keeps a name with markup as text in the e-mail', () => {
  expect(approvalDraft(report).message).toContain('&lt;b&gt;Kim&lt;/b&gt; submitted expense report EXP-1');
});
