import { useEffect, useEffectEvent, useState } from 'react';
import { onQuickBooksResult, readGoogleResult, readQuickBooksResult } from '../../connections/connect-results';
import { type GoogleService, getGoogleStatus } from '../../connections/google-api';
import { getQuickBooksStatus } from '../../connections/quickbooks-api';
import { useGoogleConnect } from '../../connections/use-google-connect';
import type { ShowNotice } from '../../kit/pop-ups/Notice';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { writeAddress } from '../../lib/address-bar';
import type { TokenGetter } from '../../lib/requests/api';
import { failed, GOOGLE_RESULT_MESSAGES, type Outcome, problem, QUICKBOOKS_RESULT_MESSAGES } from './outcome';

/**
 * Gives the result of a connect flow that came back in the app's own window, and takes it out of the address. Google's
 * stays there until Google's status has been read.
 */
function takeReturnedOutcome(isGoogleRead: boolean) {
  const { search, pathname } = window.location;
  const google = isGoogleRead && readGoogleResult(search);
  const quickBooks = readQuickBooksResult(search);
  if (google || quickBooks) writeAddress(pathname, 'replace');
  if (quickBooks) return QUICKBOOKS_RESULT_MESSAGES[quickBooks];
  return google ? GOOGLE_RESULT_MESSAGES[google] : undefined;
}

export type Outside = {
  /** Whether the person may change the organization's own connections. Google is everyone's own. */
  canManage: boolean;
  /** Called after each import from QuickBooks, which may have added records. */
  onImported: () => void;
  /** Tells how something ended whose card is gone by then. */
  showNotice: ShowNotice;
};

/** Keeps what the Google and QuickBooks cards share: both statuses, the status line, and whether a flow is under way. */
export function useIntegrations(getToken: TokenGetter | null, outside: Outside) {
  const [notice, setNotice] = useState<Outcome>();
  function showReturned(isGoogleRead: boolean) {
    const returned = takeReturnedOutcome(isGoogleRead);
    if (returned) setNotice(returned);
  }
  const google = useLoad(getToken && (() => getGoogleStatus(getToken)), [getToken], {
    onLoaded: () => showReturned(true),
    onFailed: () => showReturned(false),
  });
  const quickBooks = useLoad(getToken && (() => getQuickBooksStatus(getToken)), [getToken]);

  function endFlow(outcome?: Outcome) {
    if (outcome) setNotice(outcome);
    google.reload();
    quickBooks.reload();
  }
  const consent = useGoogleConnect(getToken, {
    onResult: (result) => endFlow(GOOGLE_RESULT_MESSAGES[result]),
    onClosed: endFlow,
    onFailed: (why) => endFlow(problem(why)),
  });
  const endQuickBooksFlow = useEffectEvent(endFlow);
  useEffect(() => onQuickBooksResult((result) => endQuickBooksFlow(QUICKBOOKS_RESULT_MESSAGES[result])), []);

  const { busy, save } = useSaving();
  return {
    google,
    quickBooks,
    notice,
    setNotice,
    ...outside,
    busy: busy || consent.isConnecting,
    /** Call it within the press, or the browser blocks the consent window. */
    runGoogleConsent(services: readonly GoogleService[], getUrl?: (popup: boolean) => Promise<string>) {
      setNotice(undefined);
      consent.connect(services, getUrl);
    },
    /** Runs a connect or a disconnect. `attempt` begins the text of its failure, after which both statuses are read again. */
    run: (attempt: string, action: () => Promise<void>) =>
      save(() => {
        setNotice(undefined);
        return action().catch((failure) => endFlow(failed(attempt)(failure)));
      }),
  };
}
export type Integrations = ReturnType<typeof useIntegrations>;
