import { type Auth, browserPopupRedirectResolver, GoogleAuthProvider, signInWithPopup } from 'firebase/auth';
import { isSignInLocal } from '../lib/build-settings';

// The library looks for Google's own script on the internet; the local sign-in service brings its own.
if (isSignInLocal) {
  const script = document.createElement('script');
  script.src = '/emulator/auth/pop-up.js';
  document.head.append(script);
}

export const signInWithGooglePopUp = (auth: Auth) =>
  signInWithPopup(auth, new GoogleAuthProvider(), browserPopupRedirectResolver);
