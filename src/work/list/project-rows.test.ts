import { expect, it } from 'vitest';
import { sortRows } from '../../kit/list/sort';
import type { PlatformWork, WorkStage } from '../../state/work';
import { createWorkRecord } from '../../state/work-updates';
import {
  deriveWorkStatus,
  NO_PROJECT_FILTERS,
  type ProjectFilters,
  passesFilters,
  projectRows,
  type WorkInvoice,
} from './project-rows';

const work = (name: string, stage?: WorkStage) =>
  createWorkRecord({ name, stage, companyId: '', companyName: '', type: 'engagement', owner: 'Ana' });

it.each<[WorkStage, WorkInvoice['status'][], string]>([
  ['request', [], 'Agreements'],
  ['agreement', ['Draft', 'Scheduled'], 'Accepted'],
  ['request', ['Draft', 'Sent'], 'In progress'],
  ['request', ['Paid', 'Draft'], 'In progress'],
  ['request', ['Paid', 'Void'], 'Completed'],
  ['offer', ['Closed'], 'Proposal'],
  ['completed', ['Draft'], 'Completed'],
])('a work at %s with the invoices %j is %s', (stage, statuses, shown) => {
  const own = work('Menus', stage);
  const invoices = statuses.map((status) => ({ workId: own.id, status }));
  expect(deriveWorkStatus(own, [...invoices, { workId: 'other', status: 'Sent' }])).toBe(shown);
});

it.each<[string, WorkStage, string]>([
  ['2999-12-31', 'fulfillment', 'In progress'],
  ['2999-12-31', 'completed', 'Completed'],
  ['2020-12-31', 'fulfillment', 'Completed'],
])('a retainer until %s at %s is %s once its first month is paid', (endDate, stage, shown) => {
  const fee = { label: 'Care', billWhen: { type: 'calendar' as const }, hasEndDate: true, endDate };
  const care = { ...work('Care', stage), payment: { kind: 'items' as const, items: [{ label: 'Setup' }, fee] } };
  expect(deriveWorkStatus(care, [{ workId: care.id, status: 'Paid' }])).toBe(shown);
});

it.each<[Partial<ProjectFilters>, string]>([
  [{ statuses: ['Completed'] }, 'Menus'],
  [{ statuses: ['Completed', 'In progress'] }, 'Menus Signs'],
  [{ clients: ['Elm'] }, 'Signs'],
  [{ owners: ['Ana'] }, 'Menus'],
])('the filters %j leave the projects %s', (filters, names) => {
  const works = [work('Menus'), { ...work('Signs'), companyName: 'Elm', owner: 'Bea' }];
  const invoices = works.flatMap(({ id: workId, name }): WorkInvoice[] => [
    { workId, status: name === 'Signs' ? 'Sent' : 'Paid' },
    { workId, status: 'Paid' },
  ]);
  const left = projectRows(works, invoices).filter((row) => passesFilters(row, { ...NO_PROJECT_FILTERS, ...filters }));
  expect(left.map(({ name }) => name).join(' ')).toBe(names);
});

it('orders the last edits by their moment, and works without one last', () => {
  function edited(name: string, at?: string): PlatformWork {
    const record = work(name);
    return { ...record, activity: at ? record.activity.map((entry) => ({ ...entry, at })) : [] };
  }
  const comment = { id: 'c', workId: '', author: '', body: '', mentions: [], at: '2025-01-01T12:00:00Z' };
  const commented = { ...edited('commented'), comments: [comment] };
  const works = [
    edited('never'),
    edited('December', '2024-12-02T12:00:00Z'),
    commented,
    edited('January', '2025-01-15T12:00:00Z'),
  ];
  const rows = sortRows(projectRows(works, []), { key: 'last', dir: 'desc' }, ({ editedAt }) => editedAt);
  expect(rows.map(({ name }) => name)).toEqual(['January', 'commented', 'December', 'never']);
});
