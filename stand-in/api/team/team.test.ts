import { expect, it, vi } from 'vitest';
import { TEST_ORIGIN, testSession } from '../../../tests/session.ts';
import { createStandIn } from '../../stand-in.ts';

/**
 * Fetches the token once and uses it for all later requests, so a changed right has to take effect
 * within a running session. Without something to send, JSON.stringify gives undefined and the
 * request has no body, as GET requires.
 */
async function signedIn(standIn: ReturnType<typeof createStandIn>, email: string) {
  const headers = { Authorization: `Bearer ${await (await testSession(standIn, email)).getToken()}` };
  return async (method: string, path: string, sent?: object) => {
    const answer = await standIn.fetch(
      new Request(`${TEST_ORIGIN}/api${path}`, { method, headers, body: JSON.stringify(sent) }),
    );
    // An answer without a JSON body, such as a 204, gives null here instead of failing the test.
    return { status: answer.status, body: await answer.json().catch(() => null) };
  };
}

it('refuses a right that was taken away, keeps those outside the matrix, and logs what people did', async () => {
  const standIn = createStandIn();
  const ana = await signedIn(standIn, 'ana@x.co');
  const finn = await signedIn(standIn, 'finance+ana@x.co');
  expect((await finn('GET', '/invoices')).status).toBe(200);
  // Creating and deleting a company leaves two entries for the audit log check at the end.
  const { body: company } = await ana('POST', '/companies', { name: 'Orvik', type: 'customer' });
  await ana('DELETE', `/companies/${company.id}`);
  const { grants } = (await ana('GET', '/roles/permission-matrix')).body;
  // All four roles are sent, because a role left out counts as removed. Role 2 keeps just the chat
  // right, and the others get back what they had.
  const roles = [1, 2, 3, 4].map((role_id) => ({
    role_id,
    permissions: role_id === 2 ? ['use_chat'] : grants[role_id],
  }));
  expect((await finn('PUT', '/roles/permission-matrix', { roles })).status).toBe(403);
  // Without role 1 the request asks for its removal, which is refused.
  expect((await ana('PUT', '/roles/permission-matrix', { roles: roles.slice(1) })).status).toBe(409);
  await ana('PUT', '/roles/permission-matrix', { roles });
  expect((await finn('GET', '/invoices')).status).toBe(403);
  // This right was not sent for role 2, but it lies outside the matrix, so saving kept it.
  expect((await finn('GET', '/me')).body.user.permissions).toContain('view_vendors');
  // The newest entry comes first. The three roles sent back unchanged and the two refused requests
  // have left no entries above it.
  expect((await ana('GET', '/audit-log')).body.slice(0, 3)).toMatchObject([
    { actor: 'Ana', action: 'Permissions changed', object_label: 'Finance' },
    { action: 'Company deleted', object_label: 'Orvik' },
    { action: 'Company created', object_label: 'Orvik' },
  ]);
});

it('lets people in wherever the workspace offers them a way', async () => {
  const standIn = createStandIn();
  const ana = await signedIn(standIn, 'ana@x.co');
  const bea = await signedIn(standIn, 'business+ana@x.co');
  const { grants } = (await ana('GET', '/roles/permission-matrix')).body;
  // Each call replaces the matrix rights of role 3 with the given ones, so rights from an earlier
  // call don't add up.
  const letBea = (...permissions: string[]) =>
    ana('PUT', '/roles/permission-matrix', {
      roles: [1, 2, 3, 4].map((role_id) => ({ role_id, permissions: role_id === 3 ? permissions : grants[role_id] })),
    });

  const { body: vendor } = await bea('POST', '/companies', { name: 'Lumo Press', type: 'supplier' });
  expect(await bea('POST', `/companies/${vendor.id}/contacts`, { name: 'Lu Ito' })).toMatchObject({ status: 201 });

  await letBea('view_companies');
  const { body: companies } = await bea('GET', '/companies');
  const corvane = companies.find(({ name }: { name: string }) => name === 'Corvane Brewing');
  const commentsFor = async (person: typeof bea) => (await person('GET', `/companies/${corvane.id}/comments`)).body;
  // The same company shows Ana a comment on a work too, while Bea, who now has the right to view
  // companies but not works, gets just the one on the company.
  expect(await commentsFor(ana)).toMatchObject([{ subject_type: 'company' }, { subject_type: 'work' }]);
  expect(await commentsFor(bea)).toMatchObject([{ subject_type: 'company' }]);

  await letBea('view_bills');
  const { body: reports } = await ana('GET', '/expense-reports');
  // The right to view bills is enough to see as many expense reports as Ana does.
  expect((await bea('GET', '/expense-reports')).body).toHaveLength(reports.length);
});

it('takes a removed member out of all chats but direct messages, and sends them nothing more', async () => {
  const standIn = createStandIn();
  const ana = await signedIn(standIn, 'ana@x.co');
  const finn = (await (await signedIn(standIn, 'finance+ana@x.co'))('GET', '/me')).body.user.id;
  const { body: direct } = await ana('POST', '/chat/dms', { user_ids: [finn] });
  const publish = vi.spyOn(standIn.realtime, 'publish');
  // Keeps the events, the third argument of publish, whose first argument is Finn's id. The empty
  // array makes flatMap drop the others.
  const toldFinn = () => publish.mock.calls.flatMap(([to, , event]) => (to === finn ? event : []));
  await ana('DELETE', `/members/${finn}`);
  expect(toldFinn()).toContainEqual(expect.objectContaining({ type: 'conversation.updated' }));
  // Forgets the events of the removal, so the last check sees just what the new messages cause.
  publish.mockClear();
  const { body: conversations } = await ana('GET', '/chat/conversations');
  const holdsFinn = ({ members }: typeof direct) =>
    members.some(({ user_id }: { user_id: number }) => user_id === finn);
  expect(conversations.filter(holdsFinn)).toMatchObject([{ id: direct.id }]);

  const sent = { body: '@Finn Berg, are you there?', mention_ids: [finn] };
  // Writes to each conversation, the direct one included, and mentions Finn, which gives every
  // path a chance to notify him.
  for (const { id } of conversations) await ana('POST', `/chat/conversations/${id}/messages`, sent);
  // Without this, the next check would also pass if nothing had been published at all.
  expect(publish).toHaveBeenCalled();
  expect(toldFinn()).toEqual([]);
});

it('lets whoever removes an approver decide about the expense reports that waited for them, also private ones', async () => {
  const standIn = createStandIn();
  const ana = await signedIn(standIn, 'ana@x.co');
  const ada = await signedIn(standIn, 'admin+ana@x.co');
  const waiting = async () =>
    (await ada('GET', '/expense-reports')).body.filter(
      ({ status }: { status: string }) => status === 'awaiting_approval',
    );
  const [report] = await waiting();
  expect(report).toMatchObject({ can_decide: false, approvers: ['Ana'] });
  // A private report shows that the new approver gains access to it, not just the power to decide.
  await ana('PUT', `/expense-reports/${report.id}/access`, { visibility: 'private' });
  await ada('DELETE', `/members/${(await ana('GET', '/me')).body.user.id}`);
  expect(await waiting()).toMatchObject([{ can_decide: true, approvers: ['Ada Novak'] }]);
  expect((await ada('POST', `/expense-reports/${report.id}/approve`)).body).toMatchObject({ status: 'approved' });
});

it('lets only the newest link choose the password, and only once', async () => {
  const standIn = createStandIn();
  const ana = await signedIn(standIn, 'ana@x.co');
  const first = (await ana('POST', '/invitations', { email: 'ben@x.invalid', role_id: 3 })).body;
  const second = (await ana('POST', `/members/${first.member.id}/resend-invitation`)).body;
  const choose = async ({ setup_link }: { setup_link: string }) => {
    const body = new URLSearchParams({ password: 'long enough' });
    return (await standIn.fetch(new Request(setup_link, { method: 'POST', body }))).status;
  };
  expect(standIn.signIn.accounts.get('ben@x.invalid')).not.toHaveProperty('password');
  // The elements are awaited from left to right: the replaced link is gone, the newest one works,
  // and using it again fails.
  expect([await choose(first), await choose(second), await choose(second)]).toEqual([410, 303, 410]);
});
