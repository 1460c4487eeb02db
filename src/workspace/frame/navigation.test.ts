import { expect, it } from 'vitest';
import type { State } from '../state';
import { SIDEBAR } from './navigation';

it.each([
  ['view_companies', ['Clients']],
  ['view_bills', []],
  ['view_works', ['Projects']],
])('lists under "Business" what somebody with the right %s may see', (right, labels) => {
  const state = { server: { me: { user: { permissions: [right] } } } } as unknown as State;
  const business = SIDEBAR.workspace.find(({ title }) => title === 'Business');
  expect(business?.entries.filter(({ when }) => when?.(state)).map(({ label }) => label)).toEqual(labels);
});
