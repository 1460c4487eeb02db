import type { ChannelStateChange, InboundMessage, TokenDetails } from 'ably';
import { BaseRealtime, FetchRequest, Rest, WebSocketTransport, XHRPolling } from 'ably/modular';
import Push from 'ably/push';
import { isRealtimeLocal } from '../../lib/build-settings';
import { takePressedNotices } from '../../lib/push/open-notice';
import { enableNativePush } from '../../lib/push/phone-push';
import { startPushFor } from '../../lib/push/web-push';
import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { SERVICE_WORKER } from '../../lib/untrusted/site-address';
import { FRESH_MS } from '../lists/loader';
import type { Workspace } from '../state';
import { showBrowserNotice } from './browser-notice';
import { newsOf, readNotice } from './news';

/** Connection options for the stand-in, which serves realtime on the site's own host and port. */
const localServer = () => ({
  endpoint: window.location.hostname,
  port: Number(window.location.port),
  tls: false,
  transports: ['web_socket' as const],
});

const textOf = (failure: unknown) => (failure instanceof Error ? failure.message : String(failure));

/** A closing connection rejects its pending calls, which is harmless. */
const isBenignRealtimeError = (failure: unknown) =>
  ['Connection closed', 'Connection closing'].includes(textOf(failure));

/** Runs a step without throwing. A failure is logged with `label` in front. */
async function attempt(label: string, step: () => unknown) {
  try {
    await step();
  } catch (failure) {
    if (!isBenignRealtimeError(failure)) console.error(label, failure);
  }
}

/** Opens the person's realtime connection, for notices and chat events. Returns a function that closes it. */
export function openConnection(w: Workspace): () => void {
  const { server } = w.getState();
  if (!server) return () => {};
  const getToken: TokenGetter = (forceRefresh) => (w.getState().server ?? server).getToken(forceRefresh);
  void enableNativePush(getToken);

  const client = new BaseRealtime({
    plugins: { WebSocketTransport, XHRPolling, FetchRequest, Rest, Push },
    pushServiceWorkerUrl: SERVICE_WORKER,
    // `beforeunload` also fires for mailto links and cancelled navigations, and would close the connection for good.
    closeOnUnload: false,
    authCallback: (_, answer) => {
      apiGet<TokenDetails>('/realtime/token', getToken).then(
        (token) => answer(null, { ...token, clientId: token.clientId ?? undefined }),
        (failure) => answer(textOf(failure), null),
      );
    },
    ...(isRealtimeLocal && localServer()),
  });
  const channel = client.channels.get(`notify:user-${server.me.user.id}`);
  const news = newsOf(w);
  const stopTaking = takePressedNotices();

  const closing = new AbortController();
  let isPushOn = false;
  /** Subscribes to push, so that notices also arrive while the page is closed. */
  async function activatePush() {
    if (isPushOn || !('serviceWorker' in navigator && 'PushManager' in window)) return;
    isPushOn = true;
    try {
      const { user } = w.getState();
      if (user) await startPushFor(user.uid);
      await client.push.activate();
      await channel.push.subscribeDevice();
    } catch (failure) {
      isPushOn = false;
      console.error('push activation/subscription failed:', failure);
    }
  }

  async function onNotice({ data }: InboundMessage) {
    const notice = readNotice(data);
    if (!notice) return;
    if (notice.row) news.addNotificationRow(notice.row);
    void enableNativePush(getToken);
    if (notice.popup && (await showBrowserNotice(notice, closing.signal))) await activatePush();
  }
  const onChat = ({ data }: InboundMessage) => news.takeChatEvent(data);

  // A resumed channel brings what was missed. Any other tells only what happens from now on.
  let isStart = true;
  channel.on(['attached', 'update'], ({ resumed }: ChannelStateChange) => {
    if (!resumed) news.resync(isStart);
    isStart = false;
  });
  let readAt = Date.now();
  function onVisible() {
    if (document.visibilityState !== 'visible') return;
    // The line tells a person only of what concerns them. What else the open screen shows may have changed too.
    if (client.connection.state === 'connected') {
      w.setState(({ timesBackInSight }) => ({ timesBackInSight: timesBackInSight + 1 }));
      return;
    }
    // An ad blocker or a company's network can block the line. A page that wakes the next morning would show yesterday.
    if (Date.now() - readAt < FRESH_MS) return;
    readAt = Date.now();
    news.resync(false);
  }
  document.addEventListener('visibilitychange', onVisible);
  void attempt('realtime subscribe failed:', () => channel.subscribe('notification', onNotice));
  void attempt('realtime subscribe failed:', () => channel.subscribe('chat', onChat));
  return () => {
    closing.abort();
    document.removeEventListener('visibilitychange', onVisible);
    news.stop();
    stopTaking();
    void attempt('realtime unsubscribe failed:', () => channel.unsubscribe());
    void attempt('realtime close failed:', () => client.close());
  };
}
