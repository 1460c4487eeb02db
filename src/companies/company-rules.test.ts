/*
 * Checks which companies the filters keep and what order sorting gives, on one shared set of four
 * rows whose names, joined in order, are the expected result.
 */
import { expect, it } from 'vitest';
import { companyColumns } from '../company-screens/company-columns';
import type { PlatformCompany } from '../state/company';
import { type ApiCompany, toPlatformCompany } from './company-list';
import { matchesFilters, NO_FILTERS, sortCompanies } from './company-rules';

/**
 * `row` passes through the API conversion, while `more` overwrites the converted company. The id
 * is the name's length, so ids repeat here: Dunmere and Corvane both get 7.
 */
const company = (name: string, row: Partial<ApiCompany>, more: Partial<PlatformCompany> = {}) => ({
  ...toPlatformCompany({ id: name.length, name, type: 'customer', ...row }),
  ...more,
});
const companies = [
  company('Dunmere', { active: false, owner_name: 'Bea', type: 'both' }, { outstandingAp: 900 }),
  company('Ostby', { industry: 'Books', owner_name: 'Ana' }, { outstandingAp: 0 }),
  company('Corvane', { type: 'supplier' }, { outstandingAp: 1200 }),
  company('Arvik', { owner_name: 'Ana', access: [{ user_id: 2, name: 'Bea', role: 'Owner' }] }),
];
const names = (rows: PlatformCompany[]) => rows.map(({ name }) => name).join(' ');

// Searching "bea" finds Arvik through its access list, but the owner filter compares whole labels,
// so choosing Ana and Bea leaves Arvik out.
it.each([
  [{}, 'Dunmere Ostby Corvane Arvik'],
  [{ search: ' BOOK' }, 'Ostby'],
  [{ search: 'bea' }, 'Dunmere Arvik'],
  [{ statuses: ['inactive'] }, 'Dunmere'],
  [{ statuses: ['active', 'inactive'], owners: ['Ana', 'Bea'] }, 'Dunmere Ostby'],
  [{ owners: ['Ana, Bea'], search: 'x' }, ''],
] as const)('%j leaves %s', (filters, left) => {
  const chosen = { ...NO_FILTERS, ...structuredClone(filters) } as typeof NO_FILTERS;
  expect(names(companies.filter((one) => matchesFilters(one, chosen)))).toBe(left);
});

/**
 * `sortCompanies` takes the first column with a matching key, so a key present in both sets is
 * read from the "all" columns.
 */
const columns = (['all', 'vendors'] as const).flatMap((audience) =>
  companyColumns({ audience, checklists: new Map(), isOwedKnown: true, onOpenChecklist: () => {} }),
);

it.each([
  ['activity', 'desc', 'Ostby Corvane Arvik Dunmere'],
  ['name', 'asc', 'Arvik Corvane Ostby Dunmere'],
  ['type', 'asc', 'Ostby Arvik Corvane Dunmere'],
  ['payables', 'desc', 'Corvane Ostby Arvik Dunmere'],
  ['owner', 'desc', 'Arvik Ostby Corvane Dunmere'],
  ['status', 'desc', 'Dunmere Ostby Corvane Arvik'],
  ['status', 'asc', 'Ostby Corvane Arvik Dunmere'],
] as const)('sorted by %s, %s: %s', (key, dir, order) => {
  // Dunmere is inactive, so its payables of 900 still come after Ostby's 0. Only the status sorts
  // can move it forward.
  expect(names(sortCompanies(companies, { key, dir }, columns))).toBe(order);
});
