import { afterEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { getRecordChat, startRecordChat } from '../../chat/chat-api';
import { createCompany } from '../../companies/company-api';
import { liveId } from '../../state/ids';
import { createWorkspace } from '../workspace';
import { saveCompanyAccess } from './companies';

afterEach(() => vi.unstubAllGlobals());

it('after a change of many records, each chat is asked about in turn', async () => {
  const standIn = createStandIn();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
  );
  const { getToken, getMe } = await testSession(standIn, 'ana@x.co');
  const me = await getMe();
  const colleague = (await (await testSession(standIn, 'finance+ana@x.co')).getMe()).user.id;
  const w = createWorkspace({ user: null, me, getToken }, new URL(`${TEST_ORIGIN}/app`));
  const ids: number[] = [];
  for (const name of ['Without a chat', 'First', 'Second']) {
    const { id } = await createCompany({ name, type: 'customer' }, getToken);
    if (name !== 'Without a chat') await startRecordChat('company', id, [colleague], getToken);
    await saveCompanyAccess(w, liveId(id), { visibility: 'private', access: [] });
    ids.push(id);
  }

  for (const answer of [null, { add: [], remove: [colleague], keep: [] }]) {
    const request = await vi.waitUntil(() => w.getState().recordChatRequest);
    if (request.kind !== 'sync') throw new Error('Nothing offers to start a chat');
    expect(request.preview.to_remove).toMatchObject([{ id: colleague }]);
    request.receive(answer);
    w.setState({ recordChatRequest: null });
  }
  const memberCount = async (id: number) => (await getRecordChat('company', id, getToken)).conversation?.member_count;
  await vi.waitFor(async () => expect(await Promise.all(ids.map(memberCount))).toEqual([undefined, 2, 1]));
  expect(w.getState()).toMatchObject({ recordChatRequest: null, notice: null });
});
