import { expect, it } from 'vitest';
import type { PaymentPlan } from '../../state/payment-plan';
import { STAND_ALONE } from '../../work/page/work-form';
import {
  blankProject,
  NEW_CLIENT,
  PROBLEMS,
  type ProjectForm,
  type ProjectPart,
  reconcileClientChoice,
  refusedPart,
  type WorkExtraction,
  withBillingTerms,
  withDocuments,
  withTyped,
  withWorkExtraction,
} from './project-form';

const CLIENTS = [
  { id: 'live-1', name: 'Alder' },
  { id: 'live-2', name: 'Birch ' },
  { id: 'live-3', name: "O'Hara" },
];
const form = (fields: Partial<ProjectForm> = {}) => ({
  ...blankProject(CLIENTS, null, { userId: '1', name: 'Ana', role: 'Administrator' }),
  ...fields,
});
const percents = (...parts: number[]): PaymentPlan => ({
  kind: 'items',
  pricing: 'percent',
  items: parts.map((percent) => ({ label: 'Part', percent })),
});
const READY = { choice: STAND_ALONE, title: 'Menus' };
const NINETY = 'Milestone percents add up to 90. They need to add up to 100.';

it.each<[Partial<ProjectForm>, string, Partial<ProjectForm>]>([
  [{}, 'Choose a client.', { choice: 'live-1' }],
  [{ choice: 'live-9' }, 'Choose a client.', { choice: STAND_ALONE }],
  [{ choice: NEW_CLIENT, newClientName: ' ' }, 'Enter a client name.', { newClientName: 'Cedar' }],
  [{ choice: NEW_CLIENT }, 'Enter a client name.', { choice: STAND_ALONE }],
  [{}, 'Choose a client.', { choice: NEW_CLIENT }],
  [{ choice: STAND_ALONE }, 'Enter a title.', { title: 'Menus' }],
  [
    { ...READY, start: '2031-02-02', end: '2031-02-01', plan: percents(90) },
    'The work end date has to be on or after the start.',
    { end: '' },
  ],
  [
    { ...READY, amount: Number.NaN },
    "Amount can't be read. Write a number such as 1,200 or 12.50.",
    { plan: { kind: 'items', items: [{ label: 'Fee', amount: 5 }] } },
  ],
  [
    { ...READY, plan: percents(50, Number.NaN) },
    "The percent of Part can't be read. Write a number such as 1,200 or 12.50.",
    { plan: percents(50, 50) },
  ],
  [{ ...READY, plan: percents(50, 40) }, NINETY, { plan: percents(50, 50) }],
])('%j is refused with "%s" until it is mended', (fields, problem, mend) => {
  const part = refusedPart(form(fields)) as ProjectPart;
  expect(PROBLEMS[part](form(fields))).toBe(problem);
  expect(PROBLEMS[part](form({ ...fields, ...mend }))).toBeNull();
});

it.each<[Partial<ProjectForm>, string]>([
  [{ choice: NEW_CLIENT, newClientName: ' BIRCH' }, 'live-2'],
  [{ choice: NEW_CLIENT, newClientName: 'O’Hara' }, 'live-3'],
  [{ choice: NEW_CLIENT, newClientName: 'Birch Ltd' }, NEW_CLIENT],
  [{ clients: [], choice: NEW_CLIENT, newClientName: 'Birch Ltd' }, 'live-2'],
  [{ choice: 'live-1', newClientName: 'Birch' }, 'live-1'],
  [{ choice: 'live-9' }, 'live-1'],
  [{ clients: [], choice: NEW_CLIENT }, 'live-1'],
  [{ choice: NEW_CLIENT }, NEW_CLIENT],
  [{ clients: [] }, ''],
])('a new list of clients turns %j into the choice "%s"', (fields, choice) => {
  expect(reconcileClientChoice(form(fields), CLIENTS, 'live-1').choice).toBe(choice);
});

it('a reading fills what it found, and leaves the plan of a contract', () => {
  const found: WorkExtraction = {
    company_name: ' Cedar ',
    suggested_status: 'Unheard of',
    payment_plan: { kind: 'milestone', milestones: [{ label: 'All', percent: 100, amount: 0 }] },
    summary: ['Matched client Cedar Ltd', 'Starts soon'],
  };
  expect(withWorkExtraction(form(READY), found)).toMatchObject({
    title: 'Menus',
    status: 'Agreements',
    choice: NEW_CLIENT,
    newClientName: 'Cedar',
    plan: { pricing: 'percent', items: [{ label: 'All' }] },
    summary: ['New client Cedar', 'Starts soon'],
  });
  const plan = percents(60, 40);
  const withPlan = withBillingTerms(form(), { plan, newClientTerms: {} });
  expect(withWorkExtraction(withPlan, { ...found, company_name: 'birch' })).toMatchObject({ plan, choice: 'live-2' });
});

it.each([
  ['Birch, LLC', 'live-2', 'Matched client Birch '],
  ['Alder Mills', 'live-1', 'Matched client Alder'],
  ['Birchwood', NEW_CLIENT, 'New client Birchwood'],
  ['Alder & Birch', '', 'Several clients match Alder & Birch: choose one'],
])('takes %s for the client "%s", and says so', (company_name, choice, line) => {
  const read = withWorkExtraction(form(), { company_name, summary: ['Matched client Cedar'] });
  expect([read.choice, read.summary]).toEqual([choice, [line]]);
  expect(withWorkExtraction(form({ mayAddClient: false }), { company_name }).choice).not.toBe(NEW_CLIENT);
  const corrected = withTyped(read, { choice: STAND_ALONE });
  expect(withWorkExtraction({ ...corrected, typed: new Set() }, { company_name }).choice).toBe(STAND_ALONE);
});

it('keeps the whole name of a new client when a mail writes it shorter', () => {
  const signed = withWorkExtraction(form(), { company_name: 'Cedar Mills, LLC' });
  expect(withWorkExtraction(signed, { company_name: 'Cedar Mills' }).newClientName).toBe('Cedar Mills, LLC');
});

it('keeps the first of two documents with one name', () => {
  const [first, second] = [new File(['1'], 'a.txt'), new File(['22'], 'a.txt')];
  expect(withDocuments(form(), [first, second]).documents.map(({ size }) => size)).toEqual([1]);
});
