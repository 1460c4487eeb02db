/*
 * Runs the account actions against a hand-made session whose client, page opening and organization
 * store are mocks, while requests go through a stubbed `fetch`. The tests therefore cover the real
 * request code as well as the order of steps: the server's answer first, then signing out,
 * forgetting and leaving the page.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isAnythingAtStake, setAtStake } from '../lib/leaving';
import { changePassword, createOrganization, deleteAccount, deleteCurrentOrganization } from './account';
import type { Session } from './session';

const fetched = vi.fn<typeof fetch>();
const client = { signInWithPassword: vi.fn(async () => {}), signOut: vi.fn(async () => {}) };
const world = { organization: { forget: vi.fn() }, openPage: vi.fn() };
const reloadMe = vi.fn();
/**
 * Holds only the members that the account actions touch, hence the cast. An action that starts to
 * use another one needs it added here.
 */
const session = {
  world,
  signInClient: () => client,
  sessionTokenGetter: () => async () => 'token',
  // Forwards to the client's `signOut`, so one mock can make the end of the session fail.
  endSession: () => client.signOut(),
  getState: () => ({ user: { email: 'ana@x.co' } }),
  reloadMe,
} as unknown as Session;

/**
 * Builds a new response per call, because a response body can be read only once.
 */
const answers = (status: number, body: unknown = {}) =>
  fetched.mockImplementation(async () => Response.json(body, { status }));
/**
 * Lists each request as its method and body; trimming leaves a bare "GET" when there is no body.
 */
const asked = () => fetched.mock.calls.map(([, ask]) => `${ask?.method} ${ask?.body ?? ''}`.trim());

beforeEach(() => vi.stubGlobal('fetch', fetched));
afterEach(() => void vi.resetAllMocks());

it('creates an organization under its trimmed name and opens it', async () => {
  answers(200, { id: 12 });
  await createOrganization(session, '  Fern Hollow ');
  expect(asked()).toEqual(['GET', 'POST {"name":"Fern Hollow"}']);
  expect(world.openPage).toHaveBeenCalledWith('/app?org=12');
});

// The refusal rejects the first awaited request, so none of the later steps may have run.
it('leaves everything as it was when the server refuses to delete', async () => {
  answers(403, { detail: 'Only the owner can delete it' });
  await expect(deleteCurrentOrganization(session)).rejects.toThrow('Only the owner can delete it');
  await expect(deleteAccount(session)).rejects.toThrow('Only the owner can delete it');
  expect(client.signOut).not.toHaveBeenCalled();
  expect(world.organization.forget).not.toHaveBeenCalled();
  expect(world.openPage).not.toHaveBeenCalled();
});

it('signs out of a deleted account even when the sign-in service is away', async () => {
  answers(200, { purge_after: '2027-01-02' });
  // `deleteAccount` swallows this failure and goes on, since the account is already marked as
  // deleted on the server.
  client.signOut.mockRejectedValue(new Error('offline'));
  vi.stubGlobal('window', new EventTarget());
  // Marks something as unsaved first; otherwise the check for false below would pass even if
  // `giveUpAll` were not called.
  setAtStake({}, true);
  await deleteAccount(session);
  expect(isAnythingAtStake()).toBe(false);
  expect(world.organization.forget).toHaveBeenCalled();
  expect(world.openPage).toHaveBeenCalledWith('/login?deleted=1');
});

it('leaves a deleted organization without a question about what was typed there', async () => {
  answers(200);
  vi.stubGlobal('window', new EventTarget());
  setAtStake({}, true);
  await deleteCurrentOrganization(session);
  expect(isAnythingAtStake()).toBe(false);
  expect(world.organization.forget).toHaveBeenCalled();
  expect(world.openPage).toHaveBeenCalledWith('/app');
});

it('signs in with the new password, or leads to the login page', async () => {
  answers(200);
  await changePassword(session, ' new secret ');
  // Unlike an organization's name, a password keeps its outer spaces, both in the request and in
  // the sign-in after it.
  expect(asked()).toEqual(['POST {"new_password":" new secret "}']);
  expect(client.signInWithPassword).toHaveBeenCalledWith('ana@x.co', ' new secret ');
  expect(reloadMe).toHaveBeenCalled();
  expect(world.openPage).not.toHaveBeenCalled();

  client.signInWithPassword.mockRejectedValue(new Error('offline'));
  // The fallback calls `.catch` on the result of `signOut`, so the mock has to return a promise.
  client.signOut.mockResolvedValue();
  await changePassword(session, 'another one');
  expect(world.openPage).toHaveBeenCalledWith('/login?changed=1');
});
