import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { MeRecord } from '../../auth/me';
import type { ListName } from '../state';
import { createWorkspace } from '../workspace';
import { afterFirstLists } from './after-first-lists';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const me: MeRecord = {
  user: { id: 1, email: 'ana@x.co', display_name: 'Ana', role: 'Administrator', permissions: [], organization_id: 1 },
  organizations: [],
  platform_admin: false,
};

it.each([
  ['at once when everything has come', 1],
  ['all the same when one list hangs', 10_000],
])('lets the rest begin %s', (_, after) => {
  const w = createWorkspace({ user: null, me, getToken: async () => '' }, new URL('http://site.test/app'));
  const set = (name: ListName, state: 'loading' | 'ready') =>
    w.setState(({ lists }) => ({ lists: { ...lists, [name]: { ...lists[name], state } } }));
  const act = vi.fn();
  afterFirstLists(w, act);
  set('works', 'loading');
  set('members', 'ready');
  vi.advanceTimersByTime(after - 1);
  expect(act).not.toHaveBeenCalled();
  if (after === 1) set('works', 'ready');
  expect(act, 'before the lists are drawn').not.toHaveBeenCalled();
  vi.advanceTimersByTime(2);
  set('works', 'ready');
  expect(act).toHaveBeenCalledOnce();
});
