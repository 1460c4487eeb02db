/*
 * Drives the home through a slow start on fake timers, with no server behind it. The test writes
 * list states straight into the store while the real watcher of the task sources runs, then checks
 * what the screen says just before and just after the ten-second limit.
 */
import { act, render, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { MeRecord } from '../../auth/me';
import type { ListName, Lists } from '../state';
import { TASK_LISTS, watchTaskSources } from '../tasks';
import { createWorkspace, WorkspaceProvider } from '../workspace';
import { HomeSection } from './HomeSection';

const me: MeRecord = {
  user: { id: 1, email: 'ana@x.co', display_name: 'Ana', role: 'Administrator', permissions: [], organization_id: 1 },
  organizations: [],
  platform_admin: false,
};

it('waits ten seconds for a source that hangs, then shows the tasks that it has', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const w = createWorkspace({ user: null, me, getToken: async () => '' }, new URL('http://site.test/app'));
  // Merges the changes into one list and keeps its other fields. Running inside act lets React
  // render the result before the next check.
  const set = <Name extends ListName>(name: Name, changes: Partial<Lists[Name]>) =>
    act(() => w.setState(({ lists }) => ({ lists: { ...lists, [name]: { ...lists[name], ...changes } } })));
  const wait = (time: number) => act(() => void vi.advanceTimersByTime(time));
  // The watcher hands back its own stop function, which runs when the test finishes.
  onTestFinished(watchTaskSources(w));
  // Time spent in a section that asks for no tasks does not count.
  wait(60_000);
  render(
    <WorkspaceProvider value={w}>
      <HomeSection />
    </WorkspaceProvider>,
  );
  // The count starts here. 5000 ms plus 4999 ms leaves it one short of 10,000, and the lists that
  // become ready halfway must not start it again while the bills still load.
  for (const name of TASK_LISTS) set(name, { state: 'loading' });
  wait(5000);
  for (const name of TASK_LISTS.filter((one) => one !== 'bills')) set(name, { state: 'ready' });
  wait(4999);
  expect(screen.queryByText('Some tasks are still loading…')).toBeNull();
  screen.getByRole('tab', { name: 'Needs you …' });

  wait(1);
  screen.getByText('Some tasks are still loading…');
  expect(screen.queryByText('Nothing needs you right now.')).toBeNull();
  // A task from a list that has arrived must show although the bills are still out.
  set('statusReports', { value: [{ id: 1, filename: 'r.pdf', invoiceCount: 2, createdAt: '', format: 'pdf' }] });
  screen.getByRole('button', { name: /Invoice status report/ });

  set('bills', { state: 'ready' });
  expect(screen.queryByText('Some tasks are still loading…')).toBeNull();
});
