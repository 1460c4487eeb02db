/*
 * Tests how edits in the work form become the body of a save request, and which problems stop a
 * save. One stored work and the form filled from it serve as the base; each case copies that form
 * with a few changes. Most cases run changedFields and then changedWorkBody, so they cover the
 * pair and not either one alone.
 */
import { expect, it } from 'vitest';
import type { PaymentItem, PaymentPlan } from '../../state/payment-plan';
import type { PlatformWork } from '../../state/work';
import { createWorkRecord } from '../../state/work-updates';
import { changedWorkBody } from '../edited-body';
import { changedFields, formOf, formProblem, STAND_ALONE, type WorkForm } from './work-form';

/**
 * Three clients, of which the work below is linked to the first two. The third is there to be
 * chosen as a new client.
 */
const companies = [1, 2, 3].map((id) => ({ id: `live-${id}`, name: `Client ${id}`, type: 'customer' as const }));
/**
 * Each item is spread over the defaults, so a case states just what matters to it and may replace
 * the label or the billing moment.
 */
const plan = (pricing: PaymentPlan['pricing'], ...items: Partial<PaymentItem>[]): PaymentPlan => ({
  kind: 'items',
  pricing,
  items: items.map((item) => ({ label: 'Part', billWhen: { type: 'confirm' }, ...item })),
});
const work: PlatformWork = {
  ...createWorkRecord({
    name: 'Signs',
    type: 'project',
    owner: 'Ana',
    ownerUserId: '7',
    stage: 'payment',
    value: 900,
    companyId: 'live-1',
    companyName: 'Client 1',
    companies: companies.slice(0, 2),
    dueDate: '2026-05-01',
    skippedStages: ['request'],
  }),
  startDate: '2026-03-01',
  payment: plan('percent', { percent: 50, billWhen: { type: 'end' } }, { percent: 50 }),
};
/**
 * The owner list is empty, so the approver has to come from the work itself, here from ownerUserId
 * '7'.
 */
const form = formOf(work, []);
/**
 * A calendar fee recurs. It must not count towards the work's amount.
 */
const monthly = { amount: 90, billWhen: { type: 'calendar', dayOfMonth: 1 } } as const;
/**
 * The one-time fees add up to 1000 + 500.5 = 1500.5, and the monthly 90 stays out of that sum.
 */
const fees = plan('fee', { amount: 1000 }, { amount: 500.5 }, monthly);
const percents = plan('percent', { percent: 100 });

// A row holds the name of the case, the changed form fields and the exact body expected. The work
// is linked to clients 1 and 2, so choosing 3 replaces 1 and gives [3, 2], while choosing 2 gives
// [2] without a duplicate.
it.each<[string, Partial<WorkForm>, object]>([
  ['nothing', {}, {}],
  ['a title', { title: ' Bags ' }, { name: 'Bags' }],
  ['a description', { description: 'Two' }, { request: { ...work.request, summary: 'Two' } }],
  [
    'a status',
    { status: 'Denied' },
    { stage: 'offer', offer: { ...work.offer, status: 'rejected' }, skipped_stages: [] },
  ],
  ['a client', { companyId: 'live-3' }, { company_ids: [3, 2] }],
  ['a linked company as the client', { companyId: 'live-2' }, { company_ids: [2] }],
  ['no client', { companyId: STAND_ALONE }, { company_ids: [] }],
  [
    'an emptied amount, start and end',
    { amount: undefined, start: '', end: '' },
    { value: 0, start_date: null, due_date: null },
  ],
  ['a start', { start: '2026-04-01' }, { start_date: '2026-04-01' }],
  ['an approver', { approverId: '8' }, { payment: { ...work.payment, approverUserId: '8' } }],
  ['fees, of which only those billed once make the amount', { plan: fees }, { value: 1500.5, payment: fees }],
  ['percents', { plan: percents }, { payment: percents }],
])('changing %s sends nothing else', (_, changes, body) => {
  // toEqual fails on an extra field with a value, which is what proves that nothing else is sent.
  // It does ignore keys whose value is undefined.
  expect(changedWorkBody(changedFields(form, { ...form, ...changes }, companies), work)).toEqual(body);
});

// The first form has no approver in its plan and falls back to the owner, '7'. The second finds
// '8' in the plan.
it('names the approver of the plan, who may be another person than the owner', () => {
  const payment = { ...percents, approverUserId: '8' };
  expect([form, formOf({ ...work, payment }, [])].map(({ approverId }) => approverId)).toEqual(['7', '8']);
});

// The new plan carries no approver of its own, so changedFields has to take '8' from the stored
// work.
it('keeps the approver of a plan whose payments change', () => {
  const shown = formOf({ ...work, payment: { ...percents, approverUserId: '8' } }, []);
  const changes = changedFields(shown, { ...shown, plan: fees }, companies);
  expect(changes.payment).toEqual({ ...fees, approverUserId: '8' });
});

it('checks the dates first, then the plan with one billing moment for all payments', () => {
  // The work ends on 2026-05-01. A start on 05-02 breaks the date order, an empty start passes
  // that check but fails the plan billed at the start, and a start equal to the end passes both.
  const atStart = { ...form, start: '', plan: plan('fee', { amount: 1, billWhen: { type: 'start' } }) };
  expect(formProblem({ ...atStart, start: '2026-05-02' })).toMatch('on or after the start');
  expect(formProblem(atStart)).toMatch('needs a start date');
  expect(formProblem({ ...atStart, start: '2026-05-01' })).toBeNull();
});

it('refuses an unreadable amount, unless the fees of the plan take its place', () => {
  // NaN stands for typed text that is not a number. The base plan has percents and no fees, so the
  // amount counts; with the fees the typed amount is not looked at.
  const unread = { ...form, amount: Number.NaN };
  expect(formProblem(unread)).toMatch("Amount can't be read.");
  expect(formProblem({ ...unread, plan: fees })).toBeNull();
});
