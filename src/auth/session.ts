import { setUsageTokenGetter } from '../lib/reports/usage';
import type { TokenGetter } from '../lib/requests/api';
import { ApiError, describeApiError } from '../lib/requests/api-error';
import { needsMfaGate, setProof } from '../lib/requests/two-step';
import type { MeRecord } from './me';
import type { SignInClient, SignInUser } from './sign-in-client';
import { failureCode, signInErrorMessage } from './texts';

const SIGN_IN_LIMIT = 5_000;
const ME_LIMIT = 8_000;
const END_NOTICES_LIMIT = 3_000;
const STILL_WAITING = 'Still waiting to load your account. Check the connection and try again';
const SESSION_END_CODES = ['auth/user-token-expired', 'auth/user-disabled'];

/** What the session stands in. A test brings a sign-in service, a device and a server of its own. */
export type Surroundings = {
  /** Null: sign-in is not configured. Making the client may fail. */
  signIn: (() => SignInClient) | null;
  /** Whether it is worth waiting for the service to tell who is there. */
  mayBeSignedIn(): boolean;
  /** Null: there is no API, and nobody is asked who the person is. */
  getMe: ((getToken: TokenGetter) => Promise<MeRecord>) | null;
  /** Completes the sign-up that is under way on this device, if any. */
  finishSignup: (getToken: TokenGetter) => Promise<void>;
  organization: {
    current(): number | undefined;
    choose(id: number): void;
    forget(): void;
    /** Makes the organization that the address names the current one, and tidies the address. */
    adoptFromAddress(): void;
  };
  /** Ends pushed notices to this device, which needs the person's token. */
  endNotices: (getToken: TokenGetter) => Promise<void>;
  /** Loads a page in full. */
  openPage(href: string): void;
};

export type SessionState = {
  user: SignInUser | null;
  /** Until the sign-in service first tells who is there, or has taken too long. */
  loading: boolean;
  /** The text of the last failed sign-in or sign-out. */
  error: string | null;
  /** The same function for as long as the same person is signed in. */
  getToken: TokenGetter | null;
  me: MeRecord | null;
  meLoading: boolean;
  meError: string | null;
  notInvited: boolean;
  /** The two-step code with which the me record itself was refused. */
  meRefusal: string | null;
};

const NO_ME = { me: null, meError: null, notInvited: false, meRefusal: null };

export type Session = ReturnType<typeof createSession>;

export function createSession(world: Surroundings) {
  let client: SignInClient | undefined;
  const signIn = () => {
    if (!world.signIn) throw new Error('Sign-in is not configured');
    client ??= world.signIn();
    return client;
  };

  let state: SessionState = {
    user: null,
    loading: world.signIn !== null && world.mayBeSignedIn(),
    error: null,
    getToken: null,
    meLoading: false,
    ...NO_ME,
  };
  const listeners = new Set<() => void>();
  function set(changes: Partial<SessionState>) {
    const next = { ...state, ...changes };
    next.meLoading = Boolean(next.user && world.getMe && !next.me && next.meError === null);
    state = next;
    for (const changed of listeners) changed();
  }

  /** A fresh getter for the signed-in person. The first time the sign-in service ends the session, it leads to the login page. */
  function sessionTokenGetter(user = state.user): TokenGetter {
    if (!user) throw new Error('Not signed in');
    let ended = false;
    return async (forceRefresh) => {
      try {
        return await user.getIdToken(forceRefresh);
      } catch (failure) {
        if (!ended && SESSION_END_CODES.includes(failureCode(failure))) {
          ended = true;
          const leave = () => world.openPage('/login?expired=1');
          endSession(() => Promise.reject(failure)).then(leave, leave);
        }
        throw failure;
      }
    };
  }

  let run = 0; // an answer counts only while no later load has begun
  let signup: Promise<void> | undefined;

  async function loadMe(user: SignInUser) {
    if (!world.getMe) return;
    const mine = ++run;
    const getToken = sessionTokenGetter(user);
    // A new account has no access before its sign-up is complete: asked first, the server would call it not invited.
    signup ??= within(ME_LIMIT, world.finishSignup(getToken)).finally(() => {
      signup = undefined;
    });
    const signupFailure = await signup.then(
      () => null,
      (failure) => ({ failure }),
    );
    if (mine !== run) return;
    world.organization.adoptFromAddress();
    const organization = world.organization.current();
    const answer = await within(ME_LIMIT, world.getMe(getToken)).then(
      (me) => ({ ...NO_ME, me }),
      (failure) => failedMe(failure, signupFailure),
    );
    if (mine !== run || world.organization.current() !== organization) return;
    const theirs = answer.me?.user.organization_id;
    if (theirs && theirs !== organization) world.organization.choose(theirs);
    set(answer);
  }

  function report(user: SignInUser | null) {
    if (user === state.user) return set({ loading: false });
    const samePerson = user && user.uid === state.user?.uid;
    setUsageTokenGetter(user && (() => user.getIdToken()));
    set({ user, loading: false, getToken: user && sessionTokenGetter(user), ...(samePerson ? {} : NO_ME) });
    run++;
    if (user) void loadMe(user);
  }

  /** Follows the sign-in service until stopped. */
  function start(): () => void {
    if (!world.signIn) return () => {};
    let stopWatching = () => {};
    const tooLong = setTimeout(() => set({ loading: false }), SIGN_IN_LIMIT);
    const soon = setTimeout(() => {
      try {
        stopWatching = signIn().watch(report, (failure) => set({ error: failure.message, loading: false }));
      } catch (failure) {
        set({ error: failure instanceof Error ? failure.message : 'Could not start sign-in', loading: false });
      }
    }, 0);
    return () => {
      clearTimeout(tooLong);
      clearTimeout(soon);
      stopWatching();
      run++;
    };
  }

  /** Loads the me record again; the old one stays until the answer is there. */
  const refreshMe = () => void (state.user && loadMe(state.user));
  /** Forgets the me record and loads it again. */
  function reloadMe() {
    set(NO_ME);
    refreshMe();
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
    // Whatever the server does: who leaves a shared device must get out.
    await within(END_NOTICES_LIMIT, world.endNotices(getToken)).catch(() => {});
    await signIn().signOut();
  }

  async function signOut() {
    set({ error: null });
    try {
      if (state.user) await endSession(sessionTokenGetter());
      setProof(null);
      await signIn().signOutNative?.();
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
    signIn,
    sessionTokenGetter,
    refreshMe,
    reloadMe,
    endSession,
    signOut,
    signInWithPassword: (email: string, password: string) =>
      attempt(() => signIn().signInWithPassword(email.trim(), password)),
    signInWithGoogle: () => attempt(() => signIn().signInWithGoogle()),
    /** An unknown address counts as done: nobody is told who has an account. */
    async sendPasswordReset(email: string) {
      try {
        await signIn().sendPasswordReset(email.trim());
      } catch (failure) {
        if (failureCode(failure) !== 'auth/user-not-found') throw new Error(signInErrorMessage(failure));
      }
    },
  };
}

function failedMe(failure: unknown, signupFailure: { failure: unknown } | null) {
  const error = failure instanceof ApiError ? failure : undefined;
  const refusal = needsMfaGate(error?.code) ? (error?.code ?? null) : null;
  const notInvited = error?.status === 403 && !refusal;
  // Who could not finish signing up is told why, not that they have no access.
  const why = notInvited && signupFailure ? signupFailure.failure : failure;
  return {
    ...NO_ME,
    meError: describeApiError(why),
    notInvited: notInvited && !signupFailure,
    meRefusal: refusal,
  };
}

/** Fails with the waiting text when the work takes longer than that. */
function within<T>(limit: number, work: Promise<T>): Promise<T> {
  let timer: ReturnType<typeof setTimeout>;
  const late = new Promise<never>((_, fail) => {
    timer = setTimeout(() => fail(new Error(STILL_WAITING)), limit);
  });
  return Promise.race([work, late]).finally(() => clearTimeout(timer));
}
