import { initializeApp } from 'firebase/app';
import {
  type Auth,
  browserLocalPersistence,
  browserSessionPersistence,
  connectAuthEmulator,
  indexedDBLocalPersistence,
  initializeAuth,
  onIdTokenChanged,
  sendPasswordResetEmail,
  signInWithEmailAndPassword,
  type User,
} from 'firebase/auth';
import { isMobileBuild, isSignInLocal, SIGN_IN_CONFIG, signInConfigured } from '../lib/settings';

export type SignInUser = Pick<User, 'uid' | 'email' | 'displayName' | 'photoURL' | 'getIdToken'>;

/** What the session asks of the hosted sign-in service. Failures carry a `code`. */
export type SignInClient = {
  currentUser(): SignInUser | null;
  /** Tells who is signed in: once it is known, and after every sign-in, sign-out and token refresh. */
  watch(onUser: (user: SignInUser | null) => void, onFailure: (failure: Error) => void): () => void;
  signInWithPassword(email: string, password: string): Promise<unknown>;
  signInWithGoogle(): Promise<unknown>;
  sendPasswordReset(email: string): Promise<void>;
  signOut(): Promise<void>;
  /** Only in the phone build: ends the phone's own Google sign-in too. */
  signOutNative?(): Promise<void>;
};

let auth: Auth | undefined;

/** The one sign-in client of the page. */
export function getSignInAuth(): Auth {
  if (!signInConfigured) {
    throw new Error(
      'The hosted sign-in is not configured. Set PLOVRIN_SIGN_IN_API_KEY, PLOVRIN_SIGN_IN_AUTH_DOMAIN and PLOVRIN_SIGN_IN_PROJECT_ID for the build.',
    );
  }
  if (!auth) {
    auth = initializeAuth(initializeApp(SIGN_IN_CONFIG), {
      persistence: isMobileBuild
        ? indexedDBLocalPersistence
        : [indexedDBLocalPersistence, browserLocalPersistence, browserSessionPersistence],
    });
    if (isSignInLocal) connectAuthEmulator(auth, window.location.origin, { disableWarnings: true });
  }
  return auth;
}

export function hostedSignIn(): SignInClient {
  const client = getSignInAuth();
  return {
    currentUser: () => client.currentUser,
    watch: (onUser, onFailure) => onIdTokenChanged(client, onUser, onFailure),
    signInWithPassword: (email, password) => signInWithEmailAndPassword(client, email, password),
    signInWithGoogle: async () => {
      if (isMobileBuild) return (await import('./google-native')).signInWithGoogleNative(client);
      return (await import('./google-pop-up')).signInWithGooglePopUp(client);
    },
    sendPasswordReset: (email) => sendPasswordResetEmail(client, email),
    signOut: () => client.signOut(),
    ...(isMobileBuild && { signOutNative: async () => (await import('./google-native')).signOutNative() }),
  };
}
