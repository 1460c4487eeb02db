import { expect, it, vi } from 'vitest';
import { openWorkspace, settled, standIn } from '../../../tests/open-workspace';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { getRecordChat, startRecordChat } from '../../chat/chat-api';
import { createCompany } from '../../companies/company-api';
import { liveId, liveNumber } from '../../state/ids';
import { createWorkspace } from '../workspace';
import { saveCompanyAccess } from './companies';

it('says that a chat may still be open to its people when that can not be read', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/companies');
  const { id = '', name } = w.getState().lists.directory.value.companies[0] ?? {};
  standIn.next(`/api/chat/records/company/${liveNumber(id)}/sync`, { status: 500 });
  await saveCompanyAccess(w, id, { visibility: 'private', access: [] });
  await settled();
  const notice = `The chat of ${name} could not be checked. The people in it, if it has one, can still read it.`;
  expect(w.getState().notice?.message).toBe(notice);
});

it('after a change of many records, each chat is asked about in turn', async () => {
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
