import { type Auth, browserPopupRedirectResolver, GoogleAuthProvider, signInWithPopup } from 'firebase/auth';
import { isSignInLocal } from '../lib/build-settings';

/** The library would load Google's script from the internet. The local sign-in service provides a replacement. */
const replacement =
  isSignInLocal &&
  new Promise((resolve) => {
    const script = Object.assign(document.createElement('script'), { src: '/emulator/auth/pop-up.js' });
    script.onload = script.onerror = resolve;
    document.head.append(script);
  });

export async function signInWithGooglePopUp(auth: Auth) {
  if (replacement) await replacement;
  return signInWithPopup(auth, new GoogleAuthProvider(), browserPopupRedirectResolver);
}
