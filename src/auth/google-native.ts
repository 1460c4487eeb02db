import { type Auth, GoogleAuthProvider, signInWithCredential } from 'firebase/auth';

const plugin = async () => (await import('@capacitor-firebase/authentication')).FirebaseAuthentication;

/** The phone's own Google sign-in. False when the person gave up. */
export async function signInWithGoogleNative(signInClient: Auth): Promise<boolean> {
  let idToken: string | undefined;
  try {
    // Only the credential is wanted: the web view holds the sign-in, not the phone.
    const { credential } = await (await plugin()).signInWithGoogle({ skipNativeAuth: true });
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
  await (await plugin()).signOut();
}
