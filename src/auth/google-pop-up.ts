import {
  type Auth,
  browserPopupRedirectResolver,
  connectAuthEmulator,
  GoogleAuthProvider,
  initializeAuth,
  signInWithPopup,
  updateCurrentUser,
} from 'firebase/auth';
import { isSignInLocal } from '../lib/build-settings';
import { openProject } from './hosted-sign-in-project';

/** The library would load Google's script from the internet. The local sign-in service provides a replacement. */
const replacement =
  isSignInLocal &&
  new Promise((resolve) => {
    const script = Object.assign(document.createElement('script'), { src: '/emulator/auth/pop-up.js' });
    script.onload = script.onerror = resolve;
    document.head.append(script);
  });

/**
 * Makes a sign-in client for the pop-up alone. The library opens the pop-up only once Google's frame has loaded, which
 * is too late for Safari, unless the client was made with this resolver. The page's own client can't have it: every page
 * would wait for the frame. Without `persistence`, this client keeps nothing on the device.
 */
async function createPopUpClient() {
  if (replacement) await replacement;
  const client = initializeAuth(openProject('pop-up'), { popupRedirectResolver: browserPopupRedirectResolver });
  if (isSignInLocal) connectAuthEmulator(client, window.location.origin, { disableWarnings: true });
  return client;
}

const popUpClient = createPopUpClient();

/** Signs in on the page's own client. Import this file before the press, so that Google's frame is there by then. */
export async function signInWithGooglePopUp(pageClient: Auth) {
  const { user } = await signInWithPopup(await popUpClient, new GoogleAuthProvider());
  await updateCurrentUser(pageClient, user);
}
