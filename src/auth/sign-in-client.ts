import type { User } from 'firebase/auth';
import { readStored, writeStored } from '../lib/device/stored';

export type SignInUser = Pick<User, 'uid' | 'email' | 'displayName' | 'photoURL' | 'getIdToken'>;

/** The operations that the session needs from the hosted sign-in service. Failures carry a `code`. */
export type SignInClient = {
  /** Reports the signed-in user once known, and again after every sign-in, sign-out and token refresh. */
  watch(onUser: (user: SignInUser | null) => void, onFailure: (failure: Error) => void): () => void;
  signInWithPassword(email: string, password: string): Promise<unknown>;
  signInWithGoogle(): Promise<unknown>;
  sendPasswordReset(email: string): Promise<void>;
  signOut(): Promise<void>;
  /** Ends the phone's native Google sign-in. Only the phone build has this method. */
  signOutNative?(): Promise<void>;
};

const SIGNED_IN_KEY = 'plovrin.signed-in';

/**
 * Whether a user was last signed in on this device. If not, the login form can show without waiting for the service.
 */
export const mayBeSignedIn = () => readStored(SIGNED_IN_KEY) === '1';

/** The client of the hosted sign-in service. Its library is large, so it loads in parallel with the first view. */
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
