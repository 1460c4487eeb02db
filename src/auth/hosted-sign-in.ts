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
} from 'firebase/auth';
import { isMobileBuild, isSignInLocal, signInConfigured } from '../lib/build-settings';
import { openProject } from './hosted-sign-in-project';
import type { SignInClient } from './sign-in-client';

let auth: Auth | undefined;

/** Returns the page's sign-in client, creating it on first use. */
export function getSignInAuth(): Auth {
  if (!signInConfigured) {
    throw new Error(
      'The hosted sign-in is not configured. Set PLOVRIN_SIGN_IN_API_KEY, PLOVRIN_SIGN_IN_AUTH_DOMAIN and PLOVRIN_SIGN_IN_PROJECT_ID for the build.',
    );
  }
  if (!auth) {
    auth = initializeAuth(openProject(), {
      // In Safari, a page may wait for a database for ever, so on the web the session is in none.
      persistence: isMobileBuild ? indexedDBLocalPersistence : [browserLocalPersistence, browserSessionPersistence],
    });
    if (isSignInLocal) connectAuthEmulator(auth, window.location.origin, { disableWarnings: true });
    window.addEventListener('pageshow', followOtherTabs);
  }
  return auth;
}

/**
 * The library hears of sign-ins and sign-outs in other tabs by the storage event. A page that Back restores from the
 * browser's cache has missed those events. One without a key makes the library look at its session again.
 */
function followOtherTabs({ persisted }: PageTransitionEvent) {
  if (persisted) window.dispatchEvent(new StorageEvent('storage'));
}

export function hostedSignIn(): SignInClient {
  const client = getSignInAuth();
  return {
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
