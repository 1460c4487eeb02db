import { expect, it, vi } from 'vitest';
import { refusals } from './refusals.ts';
import { appCode } from './sign-in/totp.ts';
import { createStandIn } from './stand-in.ts';

/** Simulates a browser with its own sign-in, talking to a new stand-in. */
function browser() {
  const standIn = createStandIn();
  const headers: Record<string, string> = {};
  async function ask(path: string, body?: object) {
    const method = body ? 'POST' : 'GET';
    const url = new URL(path, 'http://site.test');
    const answer = await standIn.fetch(new Request(url, { method, headers, body: JSON.stringify(body) }));
    const text = await answer.text();
    return { status: answer.status, code: undefined, ...(text.startsWith('{') ? JSON.parse(text) : {}) };
  }
  return {
    standIn,
    ask,
    headers,
    async signIn(email: string, password = 'secret1') {
      const answer = await ask('/identitytoolkit.googleapis.com/v1/accounts:signInWithPassword', { email, password });
      headers.Authorization = `Bearer ${answer.idToken}`;
      return answer;
    },
    lastMessage: () => standIn.messages.at(-1)?.content ?? '',
  };
}

it.each([
  [59, '94287082'],
  [1_111_111_109, '07081804'],
  [1_111_111_111, '14050471'],
  [1_234_567_890, '89005924'],
  [2_000_000_000, '69279037'],
  [20_000_000_000, '65353130'],
])('shows the published code of an authenticator app at second %i', (second, code) => {
  expect(appCode('GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ', second * 1000, 8)).toBe(code);
});

it('lets a person sign up only with the confirmed address, and into an organization of their own', async () => {
  const { ask, signIn, lastMessage } = browser();
  expect(await ask('/api/signup', { email: 'eva@x.co', password: 'short' })).toMatchObject({ status: 422 });
  await ask('/api/signup', { email: 'Eva@x.co', password: 'long enough', display_name: 'Eva' });
  expect(await signIn('eva@x.co', 'long enough')).toMatchObject({ status: 400 });
  expect(await signIn('eva@x.co')).toMatchObject({ status: 400 });

  await ask(lastMessage());
  await signIn('eva@x.co', 'long enough');
  expect(await ask('/api/me')).toMatchObject({ status: 403, code: undefined });
  await ask('/api/signup/complete', {});
  await ask('/api/signup/complete', {});
  const me = await ask('/api/me');
  expect(me).toMatchObject({ user: { display_name: 'Eva', role: 'Administrator' }, organizations: [{}] });
  expect(me.organizations).toHaveLength(1);
  expect(await ask('/api/signup', { email: 'eva@x.co', password: 'long enough' })).toMatchObject({ status: 409 });
});

it('holds back everything else until this sign-in has passed two-step verification', async () => {
  const { ask, signIn, headers } = browser();
  await signIn('ana@x.co');
  const { secret } = await ask('/api/me/mfa/enroll', {});
  expect(await ask('/api/me/mfa/enroll/confirm', { code: '12' })).toMatchObject({ status: 400 });
  const typed = appCode(secret).replace(/^.../, '$& ');
  const set = await ask('/api/me/mfa/enroll/confirm', { code: typed, remember_device: true });

  expect(await ask('/api/organization')).toMatchObject({ status: 403, code: 'mfa_required' });
  expect(await ask('/api/me/mfa/enroll', {})).toMatchObject({ status: 403, code: 'mfa_required' });
  headers['X-MFA-Proof'] = set.proof;
  expect(await ask('/api/organization')).toMatchObject({ status: 200 });

  const recovery_code = set.recovery_codes[0];
  expect(await ask('/api/me/mfa/recover', { recovery_code })).toMatchObject({ status: 200 });
  expect(await ask('/api/me/mfa/recover', { recovery_code })).toMatchObject({ status: 400 });
  expect(await ask('/api/me')).toMatchObject({ mfa: { verified: true, recovery_codes_left: 9 } });

  const { device_token } = set;
  expect(await ask('/api/me/mfa/verify', { device_token })).toMatchObject({ status: 200 });
  headers['X-MFA-Proof'] = (await ask('/api/me/mfa/forget-devices', {})).proof;
  expect(await ask('/api/me/mfa/verify', { device_token })).toMatchObject({ status: 403 });
  expect(await ask('/api/organization')).toMatchObject({ status: 200 });
});

it.each([
  ['required', { status: 200 }],
  ['overdue', { status: 403, code: 'mfa_enrollment_required' }],
  ['check', { status: 403, code: 'sign_in_check_required' }],
  ['two-step+check', { status: 403, code: 'mfa_required' }],
  ['uninvited', { status: 403, code: undefined }],
])('answers %s+ana@x.co with %o', async (words, expected) => {
  const { ask, signIn } = browser();
  await signIn(`${words}+ana@x.co`);
  expect(await ask('/api/organization')).toMatchObject(expected);
});

it('asks for a mailed code even on a trusted device when the sign-in is unusual', async () => {
  const { ask, signIn, headers, lastMessage } = browser();
  await signIn('check+ana@x.co');
  expect(await ask('/api/me/mfa/verify', { device_token: 'any' })).toMatchObject({ code: 'mfa_code_needed' });
  await ask('/api/me/sign-in-check/send', {});
  headers['X-MFA-Proof'] = (await ask('/api/me/sign-in-check/verify', { code: lastMessage() })).proof;
  expect(await ask('/api/me')).toMatchObject({ mfa: { sign_in_check: false } });
});

it('puts people into the organization of the address behind the "+", and refuses others', async () => {
  const { ask, signIn, headers } = browser();
  await signIn('ana@x.co');
  const ana = await ask('/api/me');
  await signIn('vendor+ana@x.co');
  const vendor = await ask('/api/me');
  expect(vendor).toMatchObject({ user: { role: 'Vendor', organization_id: ana.user.organization_id } });
  expect(await ask(`/api/members/${ana.user.id}/mfa/reset`, {})).toMatchObject({ status: 403 });

  await signIn('ben@x.co');
  headers['X-Organization-Id'] = `${ana.user.organization_id}`;
  expect(await ask('/api/organization')).toMatchObject({ status: 403 });
  expect(await ask('/api/companies', { name: 'Harbour Press' })).toMatchObject({ status: 403 });
  expect(await ask('/api/me')).toMatchObject({ organizations: [{ name: "Ben's Studio" }] });
  expect(await ask('/api/realtime/token')).toMatchObject({ status: 200 });
  expect(await ask('/api/organizations', { name: 'Second' })).toMatchObject({ status: 201 });
});

it('loses its data in a restart, but not who is signed in', async () => {
  const before = browser();
  before.standIn.signIn.setPassword(before.standIn.signIn.add({ email: 'eva@x.co' }), 'long enough');
  const { idToken } = await before.signIn('eva@x.co', 'long enough');
  const after = browser();
  after.headers.Authorization = `Bearer ${idToken}`;
  const lookup = '/identitytoolkit.googleapis.com/v1/accounts:lookup';
  expect(await after.ask(lookup, { idToken })).toMatchObject({ users: [{ email: 'eva@x.co' }] });
  expect(await after.ask('/api/me')).toMatchObject({ status: 200 });
  after.standIn.signIn.setPassword(after.standIn.signIn.add({ email: 'eva@x.co', session: 1 }), 'a new password');
  expect(await after.ask(lookup, { idToken })).toMatchObject({ error: { message: 'TOKEN_EXPIRED' } });
});

it('tells of a request that it refuses, with the reason', async () => {
  const tell = vi.spyOn(refusals, 'tell');
  await browser().ask('/api/signup', { email: 'eva@x.co' });
  const reason = '{"detail":[{"type":"value_error","loc":["body","password"],"msg":"Field required"}]}';
  expect(tell.mock.calls).toEqual([[`POST /api/signup 422 ${reason}`]]);
});

it('gives trouble once, to the path that was named', async () => {
  const { ask, signIn, standIn } = browser();
  await signIn('ana@x.co');
  standIn.next('/api/me', { status: 401 });
  expect(await ask('/api/organization')).toMatchObject({ status: 200 });
  expect(await ask('/api/me')).toMatchObject({ status: 401 });
  expect(await ask('/api/me')).toMatchObject({ status: 200 });

  standIn.next('/api/organizations', 'lost');
  await expect(ask('/api/organizations', { name: 'Second' })).rejects.toThrow('Failed to fetch');
  expect((await ask('/api/me')).organizations).toHaveLength(2);
});
