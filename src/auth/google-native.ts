import { type Auth, GoogleAuthProvider, signInWithCredential } from 'firebase/auth';

// Never return the plugin itself from an async function: its proxy answers to `then`, so it would pass for a promise.
const load = () => import('@capacitor-firebase/authentication');

/** Signs in through the phone's native Google sign-in. Resolves to false when the user cancels. */
export async function signInWithGoogleNative(signInClient: Auth): Promise<boolean> {
  let idToken: string | undefined;
  try {
    // Only the credential is needed, because the web view holds the session, not the native layer.
    const { FirebaseAuthentication } = await load();
    const { credential } = await FirebaseAuthentication.signInWithGoogle({ skipNativeAuth: true });
    idToken = credential?.idToken;
  } catch (failure) {
    if (failure instanceof Error && /cancel/i.test(failure.message)) return false;
    throw failure;
  }
  if (!idToken) return false;
  await signInWithCredential(signInClient, GoogleAuthProvider.credential(idToken));
  return true;
}

export async function signOutNative(): Promise<void> {
  const { FirebaseAuthentication } = await load();
  await FirebaseAuthentication.signOut();
}
