import { GOOGLE_UNAVAILABLE, getGoogleStatus, startGoogleConnect } from '../../connections/google-api';
import { useGoogleConnect } from '../../connections/use-google-connect';
import { useLoad } from '../../kit/use-load';
import type { TokenGetter } from '../../lib/requests/api';
import { ApiError } from '../../lib/requests/api-error';

const isUnavailable = (failure: unknown) => failure instanceof ApiError && failure.status === 503;

/** Whether e-mails go out from the person's own Gmail, and the way to grant that. */
export function useGmailSending(getToken: TokenGetter) {
  // The read never rejects: a failure must also drop a status that was read earlier.
  const status = useLoad(
    () => getGoogleStatus(getToken).catch((failure) => (isUnavailable(failure) ? GOOGLE_UNAVAILABLE : null)),
    [getToken],
  );
  const { connect, error } = useGoogleConnect(getToken, { onResult: status.reload });
  const askAddress = (inPopup: boolean) =>
    startGoogleConnect(['gmail'], getToken, inPopup).catch((failure) => {
      if (isUnavailable(failure)) status.put(GOOGLE_UNAVAILABLE);
      throw failure;
    });
  const isGranted = status.value?.gmail;
  return {
    /** Undefined while the connection can't be read. */
    isGranted,
    /** Where the e-mails go out from without Gmail, or as long as nobody can tell. */
    otherSender: isGranted === undefined ? 'in your name' : 'from Plovrin in your name',
    address: status.value?.email ?? '',
    error: status.value === GOOGLE_UNAVAILABLE ? null : error,
    connectGmailForSending: () => connect(['gmail'], askAddress),
  };
}
export type GmailSending = ReturnType<typeof useGmailSending>;
