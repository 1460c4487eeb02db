import type { User } from 'firebase/auth';
import { readStored, writeStored } from '../lib/device/stored';

export type SignInUser = Pick<User, 'uid' | 'email' | 'displayName' | 'photoURL' | 'getIdToken'>;

/** What the session asks of the hosted sign-in service. Failures carry a `code`. */
export type SignInClient = {
  /** Tells who is signed in: once it is known, and after every sign-in, sign-out and token refresh. */
  watch(onUser: (user: SignInUser | null) => void, onFailure: (failure: Error) => void): () => void;
  signInWithPassword(email: string, password: string): Promise<unknown>;
  signInWithGoogle(): Promise<unknown>;
  sendPasswordReset(email: string): Promise<void>;
  signOut(): Promise<void>;
  /** Only in the phone build: ends the phone's own Google sign-in too. */
  signOutNative?(): Promise<void>;
};

const SIGNED_IN_KEY = 'plovrin.signed-in';

/** Where nobody was signed in last, the sign-in form need not wait for the service to say so. */
export const mayBeSignedIn = () => readStored(SIGNED_IN_KEY) === '1';

/** The hosted service. Its library is large and comes beside the first view. */
export function hostedSignIn(): SignInClient {
  const loaded = import('./hosted-sign-in').then(
    ({ hostedSignIn }) => hostedSignIn(),
    () => {
      throw new Error('Could not load the sign-in. Check your connection, then reload the page.');
    },
  );
  return {
    watch(onUser, onFailure) {
      let stop: (() => void) | null = () => {};
      const onReport = (user: SignInUser | null) => {
        writeStored(SIGNED_IN_KEY, user && '1');
        onUser(user);
      };
      loaded.then((hosted) => {
        if (stop) stop = hosted.watch(onReport, onFailure);
      }, onFailure);
      return () => {
        stop?.();
        stop = null;
      };
    },
    signInWithPassword: async (email, password) => (await loaded).signInWithPassword(email, password),
    signInWithGoogle: async () => (await loaded).signInWithGoogle(),
    sendPasswordReset: async (email) => (await loaded).sendPasswordReset(email),
    signOut: async () => (await loaded).signOut(),
    signOutNative: async () => (await loaded).signOutNative?.(),
  };
}
