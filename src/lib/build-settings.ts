// Each setting is named in full: `import.meta.env` as a whole would bring the revision into the script.

/** The API's base URL without trailing slashes. It is empty when the build has no API. */
export const API_BASE_URL = (import.meta.env.PLOVRIN_API_URL ?? '').replace(/\/+$/, '');
export const isApiConfigured = API_BASE_URL !== '';

/** The project of the hosted sign-in service. */
export const SIGN_IN_CONFIG = {
  apiKey: import.meta.env.PLOVRIN_SIGN_IN_API_KEY ?? '',
  authDomain: import.meta.env.PLOVRIN_SIGN_IN_AUTH_DOMAIN ?? '',
  projectId: import.meta.env.PLOVRIN_SIGN_IN_PROJECT_ID ?? '',
  storageBucket: import.meta.env.PLOVRIN_SIGN_IN_STORAGE_BUCKET ?? '',
  messagingSenderId: import.meta.env.PLOVRIN_SIGN_IN_MESSAGING_SENDER_ID ?? '',
  appId: import.meta.env.PLOVRIN_SIGN_IN_APP_ID ?? '',
};
export const signInConfigured = Boolean(SIGN_IN_CONFIG.apiKey && SIGN_IN_CONFIG.authDomain && SIGN_IN_CONFIG.projectId);
/** Whether the stand-in serves the sign-in service from the site's own origin, as under `npm start`. */
export const isSignInLocal = import.meta.env.PLOVRIN_LOCAL_SIGN_IN === '1';
/** Whether the stand-in serves the realtime service from the site's own origin. */
export const isRealtimeLocal = import.meta.env.PLOVRIN_LOCAL_REALTIME === '1';

/** The "mobile" build runs inside the native phone app. */
export const BUILD_TARGET = import.meta.env.PLOVRIN_TARGET === 'mobile' ? 'mobile' : 'web';
export const isMobileBuild = BUILD_TARGET === 'mobile';
/** The full source revision. Its first seven characters are the build id. */
export const REVISION =
  // A built script reads the revision from its page: were it compiled in, every commit would renew the script.
  (import.meta.env.SSR || import.meta.env.DEV
    ? import.meta.env.PLOVRIN_REVISION
    : document.querySelector<HTMLMetaElement>('meta[name="revision"]')?.content) ?? '';
export const BUILD_ID = REVISION.slice(0, 7);

export const ERROR_REPORTS_URL = import.meta.env.PLOVRIN_ERROR_REPORTS_URL ?? '';
/** True on the development server only, never in a build. */
export const isLocalDev = import.meta.env.DEV;
export const ENVIRONMENT = import.meta.env.PLOVRIN_ENVIRONMENT || import.meta.env.MODE || 'development';

export const SUPPORT_EMAIL = import.meta.env.PLOVRIN_SUPPORT_EMAIL ?? '';
/** The address from which mail goes out for a person who has not connected Gmail. */
export const DEFAULT_SENDER_ADDRESS = import.meta.env.PLOVRIN_SENDER_EMAIL ?? '';
/** The script URL of the hosted help chat. When it is empty, help is offered by e-mail instead. */
export const HELP_CHAT_SCRIPT_URL = import.meta.env.PLOVRIN_HELP_CHAT_URL ?? '';
export const SITE_HOST = import.meta.env.PLOVRIN_SITE_HOST ?? '';
export const SITE_WWW_HOST = import.meta.env.PLOVRIN_SITE_WWW_HOST ?? '';
export const SITE_STAGING_HOST = import.meta.env.PLOVRIN_SITE_STAGING_HOST ?? '';
export const ANDROID_APP_ID = import.meta.env.PLOVRIN_ANDROID_APP_ID ?? '';
export const ANDROID_APK_URL = import.meta.env.PLOVRIN_ANDROID_APP_URL ?? '';
export const IOS_APP_URL = import.meta.env.PLOVRIN_IOS_APP_URL ?? '';
export const POSTAL_ADDRESS = {
  street: import.meta.env.PLOVRIN_POSTAL_STREET ?? '',
  city: import.meta.env.PLOVRIN_POSTAL_CITY ?? '',
};
export const SOCIAL_URLS = {
  linkedIn: import.meta.env.PLOVRIN_LINKEDIN_URL ?? '',
  instagram: import.meta.env.PLOVRIN_INSTAGRAM_URL ?? '',
  x: import.meta.env.PLOVRIN_X_URL ?? '',
};

export const BRAND_NAME = 'Plovrin';
export const BRAND_TAGLINE = 'From contract to payment, without the busywork.';
export const SITE_TITLE = 'Plovrin — From contract to payment, without the busywork';
export const BRAND_LOGO_SRC = '/plovrin-mark.png';
