/*
 * Checks the task list through a workspace opened by the shared helper: what pressing a task
 * requests, which tasks an address gives, and how they follow the team and the date. A test acts
 * on its own store, waits with `settled` where requests follow, and then calls `tasks` again on
 * the current state. `asked` is one array shared with the helper, so it is emptied in place rather
 * than replaced.
 */
import { expect, it, vi } from 'vitest';
import { asked, openWorkspace, settled, stop } from '../../tests/open-workspace';
import { saveBlobToDevice } from '../lib/device/save-file';
import { removeMember } from '../team/member-api';
import { reload } from './lists/loader';
import { areTasksArriving, openTaskItem, tasks, watchDay } from './tasks';

// With `spy`, the real function still runs and its calls are recorded, so one test can save for
// real and another can override a single answer.
vi.mock('../lib/device/save-file', { spy: true });

it('fetches a finished report once, however often it is pressed', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app');
  const reports = () => tasks(w.getState()).filter(({ target }) => target.kind === 'invoice_report');
  const [first, ...others] = reports();
  if (!first) throw new Error('There is no report');
  const saved = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
  asked.length = 0;
  openTaskItem(w, first);
  // The first press puts the id in `underWay` before its first `await`, so this one returns
  // without a request.
  openTaskItem(w, first);
  await settled();
  expect(saved).toHaveBeenCalledOnce();
  saved.mockRestore();
  const path = '/invoices/status-report/ready';
  const id = first.id.replace('invoice-report-', '');
  expect(asked).toEqual([`GET ${path}/${id}/download`, `POST ${path}/${id}/reviewed`, `GET ${path}`]);
  expect(reports()).toEqual(others);
  expect(w.getState().notice).toMatchObject({ message: 'Invoice report downloaded', tone: 'success' });
});

it('keeps a report whose download was cancelled', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app');
  const reports = () => tasks(w.getState()).filter(({ target }) => target.kind === 'invoice_report');
  const before = reports();
  // `null` means that saving was cancelled. `fetchReport` then closes its notice and returns
  // before it marks the report as reviewed.
  vi.mocked(saveBlobToDevice).mockResolvedValueOnce(null);
  for (const report of before.slice(0, 1)) openTaskItem(w, report);
  await settled();
  expect(saveBlobToDevice).toHaveBeenCalled();
  expect(reports()).toEqual(before);
  expect(w.getState().notice).toBeNull();
});

it('loads the same tasks for the home and for the Tasks tab, when either is opened by its address', async () => {
  const tasksAt = async (path: string) => {
    const { w } = await openWorkspace('ana@x.co', path);
    stop();
    // A list that the tasks wait for, but that nothing loads here, would hide them for ever.
    expect(areTasksArriving(w.getState())).toBe(false);
    return tasks(w.getState()).map(({ title, detail }) => `${title}: ${detail}`);
  };
  const atHome = await tasksAt('/app');
  expect(atHome.join()).toContain('Ask them to send their bill');
  expect(await tasksAt('/app/money?section=approvals')).toEqual(atHome);
});

it('gives everybody the tasks of a member who has just been removed', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app');
  const { server, data } = w.getState();
  const finance = data.teamMembers.find(({ role }) => role === 'Finance');
  if (!server || !finance) throw new Error('Nobody is in finance');
  const before = tasks(w.getState());
  // This goes straight to the API, so the store keeps the old team until `members` is reloaded.
  await removeMember(Number(finance.id), server.getToken);
  reload(w, 'members');
  await settled();
  const added = tasks(w.getState()).filter(({ id }) => !before.some((task) => task.id === id));
  // Finance owned the first, and was to approve the second.
  expect(added.map(({ title, detail }) => `${title}: ${detail}`)).toEqual(['SP-3374: Pay bill', 'MP-27: Pay bill']);
});

it('looks again at what is due when a day has passed', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app');
  const mostUrgent = () => tasks(w.getState())[0]?.sort ?? 0;
  const before = mostUrgent();
  stop();
  // Must come before `watchDay`, whose interval and date would otherwise be the real ones.
  vi.useFakeTimers();
  const stopWatching = watchDay(w);
  const seen: number[] = [];
  w.subscribe(() => seen.push(mostUrgent()));
  // One day holds 4,320 checks of 20 seconds, but subscribers hear of the one that finds a new
  // date.
  vi.advanceTimersByTime(86_400_000);
  stopWatching();
  vi.useRealTimers();
  expect(seen).toEqual([before - 1]);
});
