import { type Auth, GoogleAuthProvider, signInWithCredential } from 'firebase/auth';

// Never hand the plugin itself out of an async function: it answers to any name, also to the `then` of a promise.
const load = () => import('@capacitor-firebase/authentication');

/** The phone's own Google sign-in. False when the person gave up. */
export async function signInWithGoogleNative(signInClient: Auth): Promise<boolean> {
  let idToken: string | undefined;
  try {
    // Only the credential is wanted: the web view holds the sign-in, not the phone.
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
