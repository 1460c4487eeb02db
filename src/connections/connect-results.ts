/** The outcome of a service's consent flow, as it stands in a return address and travels between windows. */
function resultsOf<const Result extends string>(service: string, results: Result[]) {
  const channelName = `plovrin-${service}-connect`;
  const known = (value: unknown) => results.find((result) => result === value);
  const openChannel = () => (typeof BroadcastChannel === 'undefined' ? null : new BroadcastChannel(channelName));
  return {
    read: (query: string) => known(new URLSearchParams(query).get(service)),
    announce(result: Result) {
      const channel = openChannel();
      channel?.postMessage({ result });
      channel?.close();
    },
    /** Gives back the function that stops listening. */
    listen(listener: (result: Result) => void) {
      const channel = openChannel();
      channel?.addEventListener('message', ({ data }) => {
        const result = known(data?.result);
        if (result) listener(result);
      });
      return () => channel?.close();
    },
  };
}

export type QuickBooksConnectResult = 'connected' | 'denied' | 'error';
/** "read_denied": Google is connected, but reading e-mail was asked for and not granted. */
export type GoogleConnectResult = QuickBooksConnectResult | 'read_denied';

export const {
  read: readGoogleResult,
  announce: announceGoogleResult,
  listen: onGoogleResult,
} = resultsOf<GoogleConnectResult>('google', ['connected', 'denied', 'error', 'read_denied']);

export const {
  read: readQuickBooksResult,
  announce: announceQuickBooksResult,
  listen: onQuickBooksResult,
} = resultsOf<QuickBooksConnectResult>('quickbooks', ['connected', 'denied', 'error']);
