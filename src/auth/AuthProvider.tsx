/*
 * Builds the page's session and shares it through React context. `pageSession` hands
 * `createSession` what it needs from the browser and the build: sign-in, stored organization, push
 * and navigation. State flows from the session through `useSyncExternalStore` to the components
 * that call `useAuth`, and their calls go back to the session through `operations`. The session
 * does nothing visible here until the effect starts it, which `waits` can put off.
 */
import { createContext, type ReactNode, use, useEffect, useState, useSyncExternalStore } from 'react';
import { isApiConfigured, isMobileBuild, signInConfigured } from '../lib/build-settings';
import { endPushOfOthers } from '../lib/push/web-push';
import {
  clearCurrentOrganizationId,
  clearTabOrganizationId,
  getShownOrganization,
  getStoredOrganizationId,
  keepInTab,
  organizationIdFromSearch,
  setCurrentOrganizationId,
  setShownOrganization,
  stripOrganizationFromUrl,
} from '../lib/requests/current-organization';
import { MFA_GATE_EVENT } from '../lib/requests/two-step';
import {
  changePassword,
  createOrganization,
  deleteAccount,
  deleteCurrentOrganization,
  switchOrganization,
} from './account';
import { getMe } from './me';
import { createSession, NO_SESSION, type Session, type SessionState } from './session';
import { hostedSignIn, mayBeSignedIn } from './sign-in-client';
import { finishSignup } from './signup';

/**
 * The session's own functions are handed on detached, so they must work without the session as
 * `this`. The account actions get the session bound in as first argument.
 */
function operations(session: Session) {
  return {
    configured: session.configured,
    reloadMe: session.reloadMe,
    showOrganizationName: session.showOrganizationName,
    signOut: session.signOut,
    signInWithPassword: session.signInWithPassword,
    signInWithGoogle: session.signInWithGoogle,
    sendPasswordReset: session.sendPasswordReset,
    changePassword: (newPassword: string) => changePassword(session, newPassword),
    switchOrganization: (id: number) => switchOrganization(session, id),
    createOrganization: (name: string) => createOrganization(session, name),
    deleteCurrentOrganization: () => deleteCurrentOrganization(session),
    deleteAccount: () => deleteAccount(session),
  };
}

export type AuthContextValue = SessionState & ReturnType<typeof operations>;

export const AuthContext = createContext<AuthContextValue | null>(null);

/**
 * The context's default is null, so a component outside the provider fails at once here, not later
 * on a missing field.
 */
export function useAuth(): AuthContextValue {
  const session = use(AuthContext);
  if (!session) throw new Error('useAuth must be used inside <AuthProvider>');
  return session;
}

/**
 * A null for `signIn` or `getMe` tells the session that this build has no sign-in or no API.
 */
const pageSession = () =>
  createSession({
    signIn: signInConfigured ? hostedSignIn : null,
    mayBeSignedIn,
    getMe: isApiConfigured ? getMe : null,
    finishSignup,
    organization: {
      forget: clearCurrentOrganizationId,
      forgetInTab: clearTabOrganizationId,
      adoptFromAddress() {
        const id = organizationIdFromSearch(window.location.search);
        // A new tab keeps what it finds, or a press in another one could change it while this one is loading.
        if (!id) return keepInTab(getStoredOrganizationId());
        // The id is stored before the parameter leaves the address, since afterwards the address
        // no longer tells which organization was meant.
        setCurrentOrganizationId(id);
        stripOrganizationFromUrl();
      },
      shown: getShownOrganization,
      show: setShownOrganization,
    },
    async endNotices(getToken) {
      // The import sits behind the check, so a web build does not load the phone's push code.
      if (isMobileBuild) await (await import('../lib/push/phone-push')).disableNativePush(getToken);
    },
    endPushOfOthers(userId) {
      // A failure is made up for at the next report, and before the next person subscribes.
      if (!isMobileBuild) endPushOfOthers(userId).catch(() => {});
    },
    openPage: (href) => window.location.assign(href),
  });

/** What a pre-built page was drawn with. Hydration must start from it too, whatever this device remembers. */
const PREBUILT: SessionState = { ...NO_SESSION, loading: signInConfigured };

/** Provides the page's single session to everything inside. While it `waits`, the large sign-in library is not loaded. */
export function AuthProvider({ waits = false, children }: { waits?: boolean; children: ReactNode }) {
  // The initializer form keeps one session across renders. Calling `pageSession()` directly would
  // build another at each render.
  const [session] = useState(pageSession);
  const [actions] = useState(() => operations(session));
  const state = useSyncExternalStore(session.subscribe, session.getState, () => PREBUILT);

  // When `waits` turns false, the effect runs again and starts the session that already exists.
  // Its cleanup stops the session and removes the listener, which works because both calls pass
  // the same `refreshMe` reference.
  useEffect(() => {
    if (waits) return;
    const stop = session.start();
    window.addEventListener(MFA_GATE_EVENT, session.refreshMe);
    return () => {
      stop();
      window.removeEventListener(MFA_GATE_EVENT, session.refreshMe);
    };
  }, [session, waits]);

  return <AuthContext value={{ ...state, ...actions }}>{children}</AuthContext>;
}
