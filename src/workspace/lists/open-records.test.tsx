import { afterEach, expect, it, vi } from 'vitest';
import { asked, openWorkspace, settled } from '../../../tests/open-workspace';
import { patchCompany } from '../../companies/company-api';
import { toPlatformCompany } from '../../companies/company-list';
import { liveId, liveNumber } from '../../state/ids';
import { createWork } from '../../work/work-api';
import { takeCompany } from '../actions/companies';
import { go } from '../place/go';
import { openWork } from '../place/steps';
import { reload } from './loader';
import { missingRecord, openWorkShown } from './shown';

afterEach(() => void vi.useRealTimers());

it('finds a record that is newer than its list', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/work');
  const getToken = w.getState().server?.getToken as () => Promise<string>;
  const { id } = await createWork({ name: 'Menus', company_id: null }, getToken);
  go(w, openWork(liveId(id)));
  expect(w.getState().lists.works.state).toBe('loading');
  await settled();
  expect(openWorkShown(w.getState())?.name).toBe('Menus');
});

it('says that a record is missing only after a second look, two seconds later', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/work');
  const looks = () => asked.filter((request) => request === 'GET /works').length;
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  asked.length = 0;
  go(w, openWork('live-999999'));
  await settled();
  // Whatever loads the list meanwhile does not end the wait.
  reload(w, 'works');
  await settled();
  expect([looks(), missingRecord(w.getState())]).toEqual([2, undefined]);
  vi.advanceTimersByTime(2000);
  await settled();
  expect([looks(), missingRecord(w.getState())?.name]).toEqual([3, 'project']);
});

it('finds a record that the server lists a moment after it was created', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/work');
  const [newest] = w.getState().lists.works.value;
  const answerOf = fetch;
  let isBehind = true;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const answer = await answerOf(path, ask);
    if (path !== '/works' || !isBehind) return answer;
    return Response.json((await answer.json()).filter(({ id }: { id: number }) => liveId(id) !== newest?.id));
  });
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  go(w, openWork(newest?.id ?? ''));
  reload(w, 'works');
  await settled();
  expect(missingRecord(w.getState())).toBeUndefined();
  isBehind = false;
  vi.advanceTimersByTime(2000);
  await settled();
  expect(openWorkShown(w.getState())?.name).toBe(newest?.name);
});

it('shows a list at once to whoever goes back to it from a record that is being looked for', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/work');
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  go(w, openWork('live-999999'));
  await settled();
  go(w, { openWorkId: null });
  expect(w.getState().lists.works.state).toBe('ready');
});

it('shows the new name of a client on its projects and invoices', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/work');
  const getToken = w.getState().server?.getToken as () => Promise<string>;
  const companyId = w.getState().lists.invoices.value[0]?.companyId ?? '';
  const saved = await patchCompany(liveNumber(companyId), { name: 'Wren Oy' }, getToken);
  takeCompany(w, toPlatformCompany(saved));
  await settled();
  const { works, invoices } = w.getState().lists;
  const names = [...works.value, ...invoices.value]
    .filter((row) => row.companyId === companyId)
    .map(({ companyName }) => companyName);
  expect(new Set(names)).toEqual(new Set(['Wren Oy']));
});
