import { type Auth, browserPopupRedirectResolver, GoogleAuthProvider, signInWithPopup } from 'firebase/auth';
import { isSignInLocal } from '../lib/build-settings';

// The library would load Google's script from the internet. The local sign-in service provides a replacement.
if (isSignInLocal) {
  const script = document.createElement('script');
  script.src = '/emulator/auth/pop-up.js';
  document.head.append(script);
}

export const signInWithGooglePopUp = (auth: Auth) =>
  signInWithPopup(auth, new GoogleAuthProvider(), browserPopupRedirectResolver);
