import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ApiError, UNREACHABLE } from '../lib/requests/api-error';
import type { ShownOrganization } from '../lib/requests/current-organization';
import { proofHeaders, setProof } from '../lib/requests/two-step';
import type { MeRecord } from './me';
import { createSession, type Surroundings } from './session';
import type { SignInClient, SignInUser } from './sign-in-client';

type Answer = { resolve: (me: MeRecord) => void; reject: (failure: unknown) => void };

const coded = (code: string) => Object.assign(new Error(code), { code });
const person = (uid: string): SignInUser => ({
  uid,
  email: `${uid}@x.co`,
  displayName: null,
  photoURL: null,
  getIdToken: vi.fn(async () => `token-${uid}`),
});
const record = (name: string, organizationId: number | null = null): MeRecord => ({
  user: { id: 1, email: '', display_name: name, role: '', permissions: [], organization_id: organizationId },
  organizations: [],
  platform_admin: false,
});

/** Creates a session with a fake sign-in service, device and server. */
function stage(changes: Partial<Surroundings> = {}) {
  let tell: (user: SignInUser | null) => void = () => {};
  let shown: ShownOrganization = null;
  const organization = { adoptFromAddress: vi.fn(), forget: vi.fn(), forgetInTab: vi.fn() };
  const asked: Answer[] = [];
  const pages: string[] = [];
  const client = {
    watch: vi.fn<SignInClient['watch']>((onUser) => {
      tell = onUser;
      return () => {};
    }),
    signInWithPassword: vi.fn(async (_email: string, _password: string): Promise<unknown> => undefined),
    signInWithGoogle: vi.fn(async (): Promise<unknown> => undefined),
    sendPasswordReset: vi.fn(async (_email: string) => {}),
    signOut: vi.fn(async () => {}),
  };
  const session = createSession({
    signIn: () => client,
    mayBeSignedIn: () => true,
    getMe: () => new Promise((resolve, reject) => asked.push({ resolve, reject })),
    finishSignup: async () => {},
    organization: {
      ...organization,
      shown: () => shown,
      show: (now) => {
        shown = now;
      },
    },
    endNotices: async () => {},
    endPushOfOthers: () => {},
    openPage: (href) => pages.push(href),
    ...changes,
  });
  session.start();
  const later = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
  const report = async (user: SignInUser | null) => {
    await later();
    tell(user);
    await later();
  };
  return {
    session,
    client,
    asked,
    pages,
    later,
    report,
    state: session.getState,
    organization: { ...organization, shown: () => shown },
  };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('who is signed in', () => {
  it('waits for nothing on a device where nobody was, and still hears of somebody', async () => {
    const { state, report } = stage({ mayBeSignedIn: () => false });
    expect(state()).toMatchObject({ loading: false, user: null });
    await report(person('ana'));
    expect(state().user?.uid).toBe('ana');
  });

  it('gives up waiting for a silent sign-in service after 5 seconds', async () => {
    const { state, later, organization } = stage();
    // The address must have lost its organization before the person is sent to the login page.
    expect(organization.adoptFromAddress).toHaveBeenCalledOnce();
    await later(4_999);
    expect(state().loading).toBe(true);
    await later(1);
    expect(state()).toMatchObject({ loading: false, user: null, error: null });
  });

  it('ends the push notifications of everybody else at each report, but not for want of one', async () => {
    const endPushOfOthers = vi.fn();
    const { report, later } = stage({ endPushOfOthers });
    await later(5_000);
    expect(endPushOfOthers).not.toHaveBeenCalled();
    await report(null);
    await report(person('ana'));
    await report(person('ben'));
    expect(endPushOfOthers.mock.calls).toEqual([[undefined], ['ana'], ['ben']]);
  });

  it('has nothing to wait for without a sign-in service', () => {
    expect(stage({ signIn: null }).state()).toMatchObject({ loading: false, user: null });
  });

  it('says why the sign-in service could not be started', async () => {
    const { state, later } = stage({
      signIn: () => {
        throw new Error('No storage');
      },
    });
    await later();
    expect(state()).toMatchObject({ loading: false, error: 'No storage' });
  });

  it('keeps one token getter for as long as one person is signed in', async () => {
    const { state, report } = stage();
    const ana = person('ana');
    await report(ana);
    const { getToken } = state();
    await report(ana);
    expect(state().getToken).toBe(getToken);
    await report(null);
    expect(state()).toMatchObject({ getToken: null, me: null, meLoading: false });
  });
});

describe('the me record', () => {
  it('belongs to the person who asked: a late answer and an earlier sign-in never show', async () => {
    const { state, report, asked, later } = stage();
    await report(person('ana'));
    await report(null);
    await report(person('ben'));
    asked[0]?.resolve(record('Ana'));
    await later();
    expect(state()).toMatchObject({ me: null, meLoading: true });
    asked[1]?.resolve(record('Ben'));
    await later();
    expect(state().me?.user.display_name).toBe('Ben');
    // When the same user signs in again, only the response for the new sign-in counts.
    await report(null);
    await report(person('ben'));
    expect(state().me).toBeNull();
  });

  it('takes the new name of the organization that is shown, and leaves the others theirs', async () => {
    const { session, state, report, asked, later } = stage();
    await report(person('ana'));
    const named = (id: number, name: string) => ({
      id,
      name,
      role: '',
      can_change_roles: false,
      can_delete_org: false,
    });
    asked[0]?.resolve({
      ...record('Ana', 2),
      organizations: [named(1, 'First'), named(2, 'Second'), named(3, 'Third')],
    });
    await later();
    session.showOrganizationName({ name: 'New' });
    expect(state().me?.organizations.map(({ name }) => name)).toEqual(['First', 'New', 'Third']);
  });

  it('is given up after 8 seconds, and can be asked for again', async () => {
    const { session, state, report, asked, later } = stage();
    await report(person('ana'));
    await later(7_999);
    expect(state().meLoading).toBe(true);
    await later(1);
    expect(state().meError).toBe('Still waiting to load your account. Check the connection and try again');
    session.reloadMe();
    expect(state()).toMatchObject({ meLoading: true, meError: null });
    await later();
    asked[1]?.resolve(record('Ana'));
    await later();
    expect(state().me?.user.display_name).toBe('Ana');
  });

  it('stays in place while it is refreshed', async () => {
    const { session, state, report, asked, later } = stage();
    await report(person('ana'));
    asked[0]?.resolve(record('Old'));
    await later();
    session.refreshMe();
    await later();
    expect(state()).toMatchObject({ meLoading: false, me: { user: { display_name: 'Old' } } });
    asked[1]?.resolve(record('New'));
    await later();
    expect(state().me?.user.display_name).toBe('New');
  });

  it('decides which organization the page shows, and the tab keeps it until somebody else signs in', async () => {
    const { report, asked, later, organization } = stage();
    await report(person('ana'));
    asked[0]?.resolve(record('Ana', 9));
    await later();
    expect(organization.shown()).toEqual({ id: 9 });

    await report(null);
    expect(organization.shown()).toBeNull();
    await report(person('ana'));
    expect(organization.forgetInTab).not.toHaveBeenCalled();
    await report(null);
    await report(person('ben'));
    expect(organization.forgetInTab).toHaveBeenCalledOnce();
  });

  it.each([
    { names: 'the same organization', first: 7, second: 7, pages: [] },
    { names: 'another one, as the person was removed', first: 7, second: 9, pages: ['/app'] },
    { names: 'none any more', first: 7, second: null, pages: ['/app'] },
    { names: 'none, as before', first: null, second: null, pages: [] },
    { names: 'the first one', first: null, second: 9, pages: ['/app'] },
  ])('that comes later and names $names', async ({ first, second, pages }) => {
    const { session, report, asked, later, pages: opened, organization } = stage();
    await report(person('ana'));
    asked[0]?.resolve(record('Ana', first));
    await later();
    session.refreshMe();
    await later();
    asked[1]?.resolve(record('Ana', second));
    await later();
    expect(organization.adoptFromAddress).toHaveBeenCalledOnce();
    expect(opened).toEqual(pages);
    expect(organization.shown()).toEqual({ id: first ?? undefined });
  });

  it.each([
    [new ApiError(403, 'No access'), { notInvited: true, meRefusal: null, meError: 'No access' }],
    [new ApiError(403, 'Verify', 'mfa_required'), { notInvited: false, meRefusal: 'mfa_required' }],
    [new ApiError(500, 'Down'), { notInvited: false, meError: 'Down' }],
  ])('tells from the failure %o what is missing', async (failure, expected) => {
    const { state, report, asked, later } = stage();
    await report(person('ana'));
    asked[0]?.reject(failure);
    await later();
    expect(state()).toMatchObject(expected);
  });

  it('is asked for only after a sign-up under way is complete', async () => {
    let finish = () => {};
    const finishSignup = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)));
    const { report, asked, later } = stage({ finishSignup });
    await report(person('ana'));
    expect(asked).toHaveLength(0);
    finish();
    await later();
    expect(asked).toHaveLength(1);
  });

  it('tells a person whose sign-up failed why, not that they are not invited', async () => {
    const finishSignup = () => Promise.reject(new ApiError(409, 'This address is taken'));
    const { state, report, asked, later } = stage({ finishSignup });
    await report(person('ana'));
    asked[0]?.reject(new ApiError(403, 'No access'));
    await later();
    expect(state()).toMatchObject({ notInvited: false, meError: 'This address is taken' });
  });
});

describe('tokens', () => {
  it('lead to the login page once when the session has ended, however many calls fail', async () => {
    const endNotices = vi.fn(async () => {});
    const { state, client, pages, report, later } = stage({ endNotices });
    const ana = person('ana');
    await report(ana);
    vi.mocked(ana.getIdToken).mockRejectedValue(coded('auth/user-token-expired'));
    client.signOut.mockRejectedValueOnce(new Error('offline'));
    const getToken = state().getToken;
    await Promise.allSettled([getToken?.(false), getToken?.(true)]);
    await expect(getToken?.(false)).rejects.toMatchObject({ code: 'auth/user-token-expired' });
    await later();
    expect(endNotices).toHaveBeenCalledOnce();
    expect(client.signOut).toHaveBeenCalledOnce();
    expect(pages).toEqual(['/login?expired=1']);
  });

  it.each([
    ['gives a token', async () => 'token-ana'],
    ['says that it has expired', () => Promise.reject(coded('auth/user-token-expired'))],
  ])('of the former person fail and end nothing, also when the service then %s', async (_, answer) => {
    const { state, client, pages, report, later } = stage();
    const ana = person('ana');
    await report(ana);
    const { getToken } = state();
    let goOn = () => {};
    vi.mocked(ana.getIdToken).mockReturnValueOnce(new Promise<void>((resolve) => (goOn = resolve)).then(answer));
    const underWay = getToken?.(true);
    await report(person('ben'));
    goOn();
    await expect(underWay).rejects.toThrow();
    await expect(getToken?.(true)).rejects.toThrow('Not signed in');
    await later();
    expect(client.signOut).not.toHaveBeenCalled();
    expect(pages).toEqual([]);
  });

  it('take the two-step proof with them when the session ends by itself', async () => {
    const { state, report } = stage();
    const ana = person('ana');
    await report(ana);
    setProof('passed');
    vi.mocked(ana.getIdToken).mockRejectedValue(coded('auth/user-disabled'));
    await expect(state().getToken?.(false)).rejects.toThrow();
    expect(proofHeaders()).toEqual({});

    setProof('passed');
    await report(null);
    expect(proofHeaders()).toEqual({});
  });

  it('leave the person signed in when only the connection is gone', async () => {
    const { state, pages, report } = stage();
    const ana = person('ana');
    await report(ana);
    vi.mocked(ana.getIdToken).mockRejectedValue(coded('auth/network-request-failed'));
    // An `ApiError` without an answer would say that a write may have been saved.
    await expect(state().getToken?.(false)).rejects.toMatchObject({ name: 'Error', message: UNREACHABLE });
    expect(pages).toEqual([]);
  });
});

describe('signing in and out', () => {
  it.each([
    ['auth/wrong-password', 'The email or password is incorrect.'],
    ['auth/popup-closed-by-user', null],
    ['auth/something-new', 'auth/something-new'],
  ])('answers %s with %s', async (code, error) => {
    const { session, client, state } = stage();
    client.signInWithPassword.mockRejectedValue(coded(code));
    await session.signInWithPassword(' ana@x.co ', ' secret ');
    expect(client.signInWithPassword).toHaveBeenCalledWith('ana@x.co', ' secret ');
    expect(state().error).toBe(error);
  });

  it('never tells whether an address has an account', async () => {
    const { session, client } = stage();
    client.sendPasswordReset.mockRejectedValueOnce(coded('auth/user-not-found'));
    await expect(session.sendPasswordReset('who@x.co')).resolves.toBeUndefined();
    client.sendPasswordReset.mockRejectedValueOnce(coded('auth/invalid-email'));
    await expect(session.sendPasswordReset('who')).rejects.toThrow('The email or password is incorrect.');
  });

  it('ends the notices in the name of the person, and forgets the organization last', async () => {
    const order: string[] = [];
    const { session, client, organization, report } = stage({
      endNotices: async (getToken) => void order.push(await getToken(false)),
    });
    await report(person('ana'));
    client.signOut.mockImplementation(async () => void order.push('out'));
    organization.forget.mockImplementation(() => order.push('forgotten'));
    await session.signOut();
    expect(order).toEqual(['token-ana', 'out', 'forgotten']);

    client.signOut.mockRejectedValue(new Error('Could not sign out'));
    await session.signOut();
    expect(session.getState().error).toBe('Could not sign out');
    expect(organization.forget).toHaveBeenCalledOnce();
  });

  it.each([
    ['refuses', () => Promise.reject(new Error('offline'))],
    ['keeps silent', () => new Promise<void>(() => {})],
  ])('signs out although the server %s when the notices are to end', async (_, endNotices) => {
    const { session, client, report, later } = stage({ endNotices });
    await report(person('ana'));
    void session.signOut();
    await later(3_000);
    expect(client.signOut).toHaveBeenCalledOnce();
  });
});
