import { setUsageTokenGetter } from '../lib/reports/usage';
import type { TokenGetter } from '../lib/requests/api';
import { ApiError, describeApiError, isForbidden, UNREACHABLE } from '../lib/requests/api-error';
import type { ShownOrganization } from '../lib/requests/current-organization';
import { needsMfaGate, setProof } from '../lib/requests/two-step';
import type { MeRecord } from './me';
import type { SignInClient, SignInUser } from './sign-in-client';
import { failureCode, signInErrorMessage } from './texts';

const SIGN_IN_LIMIT = 5_000;
const ME_LIMIT = 8_000;
const END_NOTICES_LIMIT = 3_000;
const STILL_WAITING = 'Still waiting to load your account. Check the connection and try again';
const SESSION_END_CODES = ['auth/user-token-expired', 'auth/user-disabled'];

/** The session's dependencies. Tests pass a fake sign-in service, device and server. */
export type Surroundings = {
  /** Creates the sign-in client, and may throw. Null when sign-in is not configured. */
  signIn: (() => SignInClient) | null;
  /** Whether a user may be signed in on this device, so that the page should wait for the sign-in service. */
  mayBeSignedIn(): boolean;
  /** Loads the /me record. Null when the build has no API. */
  getMe: ((getToken: TokenGetter) => Promise<MeRecord>) | null;
  /** Completes the sign-up that is under way on this device, if any. */
  finishSignup: (getToken: TokenGetter) => Promise<void>;
  organization: {
    /** Forgets the organization that the next page load opens, in this tab and in new ones. */
    forget(): void;
    forgetInTab(): void;
    /** Selects the organization named in the URL, and removes the parameter. Without one, the tab keeps its own. */
    adoptFromAddress(): void;
    /** The organization that the page shows, and that its requests name. Null until the /me record has named it. */
    shown(): ShownOrganization;
    show(organization: ShownOrganization): void;
  };
  /** Ends push notifications to this phone, which needs the user's token. */
  endNotices: (getToken: TokenGetter) => Promise<void>;
  /** Ends push notifications to this browser, unless they are this person's. */
  endPushOfOthers: (userId?: string) => void;
  /** Navigates with a full page load. */
  openPage(href: string): void;
};

export type SessionState = {
  user: SignInUser | null;
  /** True until the sign-in service first reports the user, or times out. */
  loading: boolean;
  /** The error message of the last failed sign-in or sign-out. */
  error: string | null;
  /** The getter keeps its identity for as long as the same user is signed in. */
  getToken: TokenGetter | null;
  me: MeRecord | null;
  meLoading: boolean;
  meError: string | null;
  notInvited: boolean;
  /** The two-step error code with which the server refused /me itself. */
  meRefusal: string | null;
};

const NO_ME = { me: null, meError: null, notInvited: false, meRefusal: null };
export const NO_SESSION = { user: null, error: null, getToken: null, meLoading: false, ...NO_ME };

export type Session = ReturnType<typeof createSession>;

export function createSession(world: Surroundings) {
  let client: SignInClient | undefined;
  const signInClient = () => {
    if (!world.signIn) throw new Error('Sign-in is not configured');
    client ??= world.signIn();
    return client;
  };

  let state: SessionState = { ...NO_SESSION, loading: world.signIn !== null && world.mayBeSignedIn() };
  const listeners = new Set<() => void>();
  function set(changes: Partial<SessionState>) {
    const next = { ...state, ...changes };
    next.meLoading = Boolean(next.user && world.getMe && !next.me && next.meError === null);
    state = next;
    for (const changed of listeners) changed();
  }

  // Each sign-in keeps one getter, because writes that got no answer are remembered under their token getter.
  const getters = new WeakMap<SignInUser, TokenGetter>();
  function sessionTokenGetter(user = state.user): TokenGetter {
    if (!user) throw new Error('Not signed in');
    const getToken = getters.get(user) ?? createTokenGetter(user);
    getters.set(user, getToken);
    return getToken;
  }

  /**
   * The getter fails once its person is no longer the current one: a late 401 must not send their request again. The
   * first time the sign-in service ends their session, it leads to the login page.
   */
  function createTokenGetter(user: SignInUser): TokenGetter {
    let ended = false;
    function demandCurrent() {
      if (state.user?.uid !== user.uid) throw new Error('Not signed in');
    }
    return async (forceRefresh) => {
      demandCurrent();
      const token = await user.getIdToken(forceRefresh).catch((failure) => {
        // The service may report that nobody is signed in before it tells why.
        const isOwnSession = state.user === user || state.user === null;
        if (!ended && isOwnSession && SESSION_END_CODES.includes(failureCode(failure))) {
          ended = true;
          setProof(null);
          const noToken = () => Promise.reject(failure);
          const leave = () => world.openPage('/login?expired=1');
          endSession(noToken).then(leave, leave);
        }
        // Not an `ApiError`, which would say that a write may have been saved: without a token, nothing was sent.
        if (failureCode(failure) === 'auth/network-request-failed') throw new Error(UNREACHABLE);
        throw failure;
      });
      demandCurrent();
      return token;
    };
  }

  /** Stands for the latest load of /me. What an earlier one brings is dropped. */
  let currentLoad: object | undefined;
  let signup: Promise<void> | undefined;

  async function loadMe(user: SignInUser) {
    if (!world.getMe) return;
    const load = {};
    currentLoad = load;
    const getToken = sessionTokenGetter(user);
    // A pending sign-up is completed before /me is requested, or the server would answer that the user is not invited.
    signup ??= within(ME_LIMIT, world.finishSignup(getToken)).finally(() => {
      signup = undefined;
    });
    const signupFailure: unknown = await signup.then(
      () => undefined,
      (failure) => failure,
    );
    if (load !== currentLoad) return;
    const answer = await within(ME_LIMIT, world.getMe(getToken)).then(
      (me) => ({ ...NO_ME, me }),
      (failure) => failedMe(failure, signupFailure),
    );
    if (load !== currentLoad) return;
    if (answer.me && !settleOrganization(answer.me)) return;
    set(answer);
  }

  /**
   * The page shows the organization that its first /me record names. A later record names another one when the person
   * was removed from it, or when it was deleted: then the page loads anew, and this gives false.
   */
  function settleOrganization({ user }: MeRecord) {
    const id = user.organization_id ?? undefined;
    const shown = world.organization.shown();
    if (shown && shown.id !== id) {
      world.openPage('/app');
      return false;
    }
    world.organization.show({ id });
    return true;
  }

  /** Who was last signed in on this page. */
  let lastUid: string | undefined;

  function report(user: SignInUser | null) {
    world.endPushOfOthers(user?.uid);
    // A session can end without `signOut`: in another tab, or while the page was closed.
    if (!user || (state.user && state.user.uid !== user.uid)) setProof(null);
    if (user === state.user) return set({ loading: false });
    const isSamePerson = user !== null && user.uid === state.user?.uid;
    if (state.user && !isSamePerson) world.organization.show(null);
    // The next person may belong to other organizations. Whoever signs in again goes on in the same one.
    if (user && lastUid && user.uid !== lastUid) world.organization.forgetInTab();
    lastUid = user?.uid ?? lastUid;
    setUsageTokenGetter(user && (() => user.getIdToken()));
    const signedIn = { user, loading: false, getToken: user && sessionTokenGetter(user) };
    set(isSamePerson ? signedIn : { ...signedIn, ...NO_ME });
    currentLoad = undefined;
    if (user) void loadMe(user);
  }

  /** Subscribes to the sign-in service, and returns a function that unsubscribes. */
  function start(): () => void {
    if (!world.signIn) return () => {};
    // A visitor who is sent to the login page with it would be sent back by a page load, and so on without end.
    world.organization.adoptFromAddress();
    let stopWatching = () => {};
    const tooLong = setTimeout(() => set({ loading: false }), SIGN_IN_LIMIT);
    const soon = setTimeout(() => {
      try {
        stopWatching = signInClient().watch(report, (failure) => set({ error: failure.message, loading: false }));
      } catch (failure) {
        set({ error: failure instanceof Error ? failure.message : 'Could not start sign-in', loading: false });
      }
    }, 0);
    return () => {
      clearTimeout(tooLong);
      clearTimeout(soon);
      stopWatching();
      currentLoad = undefined;
      world.organization.show(null);
    };
  }

  /** Reloads /me, keeping the old record until the response arrives. */
  function refreshMe() {
    if (state.user) void loadMe(state.user);
  }
  /** Clears the /me record and loads it again. */
  function reloadMe() {
    set(NO_ME);
    refreshMe();
  }

  /** Puts the current organization's new name into the /me record, from which the workspace's frame takes it. */
  function showOrganizationName({ name }: { name?: string }) {
    const { me } = state;
    if (!me || !name) return;
    const organizations = me.organizations.map((one) => (one.id === me.user.organization_id ? { ...one, name } : one));
    set({ me: { ...me, organizations } });
  }

  async function attempt(step: () => Promise<unknown>) {
    set({ error: null });
    try {
      await step();
    } catch (failure) {
      if (!['auth/popup-closed-by-user', 'auth/cancelled-popup-request'].includes(failureCode(failure))) {
        set({ error: signInErrorMessage(failure) });
      }
    }
  }

  async function endSession(getToken: TokenGetter) {
    // Signing out must succeed even if this request fails or hangs, because the device may be shared.
    await within(END_NOTICES_LIMIT, world.endNotices(getToken)).catch(() => {});
    await signInClient().signOut();
  }

  async function signOut() {
    set({ error: null });
    try {
      if (state.user) await endSession(sessionTokenGetter());
      setProof(null);
      await signInClient().signOutNative?.();
      world.organization.forget();
    } catch (failure) {
      set({ error: failure instanceof Error ? failure.message : String(failure) });
    }
  }

  return {
    world,
    configured: world.signIn !== null,
    getState: () => state,
    subscribe(changed: () => void) {
      listeners.add(changed);
      return () => void listeners.delete(changed);
    },
    start,
    signInClient,
    sessionTokenGetter,
    refreshMe,
    reloadMe,
    showOrganizationName,
    endSession,
    signOut,
    signInWithPassword: (email: string, password: string) =>
      attempt(() => signInClient().signInWithPassword(email.trim(), password)),
    signInWithGoogle: () => attempt(() => signInClient().signInWithGoogle()),
    /** An unknown address counts as success, so that nobody can find out who has an account. */
    async sendPasswordReset(email: string) {
      try {
        await signInClient().sendPasswordReset(email.trim());
      } catch (failure) {
        if (failureCode(failure) !== 'auth/user-not-found') throw new Error(signInErrorMessage(failure));
      }
    },
  };
}

function failedMe(failure: unknown, signupFailure: unknown) {
  const failed = { ...NO_ME, meError: describeApiError(failure) };
  if (failure instanceof ApiError && failure.code && needsMfaGate(failure.code)) {
    return { ...failed, meRefusal: failure.code };
  }
  if (!isForbidden(failure)) return failed;
  // Without a finished sign-up nobody is invited yet, so the person is told why it failed.
  if (signupFailure) return { ...failed, meError: describeApiError(signupFailure) };
  return { ...failed, notInvited: true };
}

/** Rejects with `STILL_WAITING` when `work` takes longer than `limit` milliseconds. */
function within<T>(limit: number, work: Promise<T>): Promise<T> {
  let timer: ReturnType<typeof setTimeout>;
  const late = new Promise<never>((_, fail) => {
    timer = setTimeout(() => fail(new Error(STILL_WAITING)), limit);
  });
  return Promise.race([work, late]).finally(() => clearTimeout(timer));
}
