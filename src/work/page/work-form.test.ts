import { expect, it } from 'vitest';
import type { PlatformWork } from '../../state/work';
import { createWorkRecord } from '../../state/work-updates';
import { editedWorkBody } from '../edited-body';
import { editedWork, formOf, formProblem, STAND_ALONE, type WorkForm } from './work-form';

const companies = [1, 2, 3].map((id) => ({ id: `live-${id}`, name: `Client ${id}`, type: 'customer' as const }));
const work: PlatformWork = createWorkRecord({
  ...{ name: 'Signs', type: 'project', owner: 'Ana', ownerUserId: '7', stage: 'payment', value: 900 },
  ...{ companyId: 'live-1', companyName: 'Client 1', companies: companies.slice(0, 2), dueDate: '2026-05-01' },
  skippedStages: ['request'],
});
const form = formOf(work, []);
const items = [1000, 500.5].map((amount) => ({ label: 'Part', amount, percent: 50 }));

it.each<[string, Partial<WorkForm>, object]>([
  ['an untouched status', {}, { stage: 'payment', skipped_stages: ['request'], company_ids: undefined }],
  ['a new status', { status: 'Denied' }, { stage: 'offer', offer: { status: 'rejected' }, skipped_stages: [] }],
  ['a new client', { companyId: 'live-3' }, { company_ids: [3, 2] }],
  ['a linked company as the client', { companyId: 'live-2' }, { company_ids: [2] }],
  ['no client', { companyId: STAND_ALONE }, { company_ids: [] }],
  ['an empty amount and end', { amount: undefined, end: '' }, { value: 0, due_date: null }],
  ['an unreadable amount', { amount: Number.NaN }, { value: 900 }],
  ['fees', { plan: { kind: 'items', pricing: 'fee', items } }, { value: 1500.5, payment: { approverUserId: '7' } }],
  ['percents', { plan: { kind: 'items', pricing: 'percent', items } }, { value: 900 }],
])('saves %s', (_, changes, body) => {
  expect(editedWorkBody(editedWork(work, { ...form, ...changes }, companies, form.status), work)).toMatchObject(body);
});

it('checks the dates first, then the plan with one billing moment for all payments', () => {
  const plan = { kind: 'items' as const, items: [{ label: 'A', amount: 1, billWhen: { type: 'start' as const } }] };
  expect(formProblem({ ...form, plan, start: '2026-05-02' })).toMatch('on or after the start');
  expect(formProblem({ ...form, plan })).toMatch('needs a start date');
  expect(formProblem({ ...form, plan, start: '2026-05-01' })).toBeNull();
});
