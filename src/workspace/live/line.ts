import type { ConnectionStateChange, InboundMessage, TokenDetails } from 'ably';
import { BaseRealtime, FetchRequest, Rest, WebSocketTransport, XHRPolling } from 'ably/modular';
import Push from 'ably/push';
import { isRealtimeLocal } from '../../lib/build-settings';
import { enableNativePush } from '../../lib/push/phone-push';
import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { SERVICE_WORKER } from '../../lib/untrusted/site-address';
import type { Workspace } from '../state';
import { showBrowserNotice } from './browser-notice';
import { newsOf, readNotice } from './news';

/** The stand-in speaks only this, under the site's own address. */
const localServer = () => ({
  endpoint: window.location.hostname,
  port: Number(window.location.port),
  tls: false,
  transports: ['web_socket' as const],
});

const textOf = (failure: unknown) => (failure instanceof Error ? failure.message : String(failure));

/** A line that is being closed refuses what is still under way: nothing that anybody has to know. */
async function attempt(what: string, step: () => unknown) {
  try {
    await step();
  } catch (failure) {
    if (!/^Connection clos(ed|ing)$/.test(textOf(failure))) console.error(`realtime ${what} failed:`, failure);
  }
}

/** The person's own line to the realtime service: notices and news about chat. Gives back the way to close it. */
export function openLine(w: Workspace): () => void {
  const { server } = w.getState();
  if (!server) return () => {};
  const getToken: TokenGetter = (forceRefresh) => (w.getState().server ?? server).getToken(forceRefresh);
  void enableNativePush(getToken);

  const client = new BaseRealtime({
    plugins: { WebSocketTransport, XHRPolling, FetchRequest, Rest, Push },
    pushServiceWorkerUrl: SERVICE_WORKER,
    // A link to a mail, or a person who stays after all, would close it too: for good.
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

  let isPushOn = false;
  /** From the first notice that may be shown on, notices come also while the page is closed. */
  async function activatePush() {
    if (isPushOn || !('serviceWorker' in navigator && 'PushManager' in window)) return;
    isPushOn = true;
    try {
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
    if (notice.row) news.addNotice(notice.row);
    void enableNativePush(getToken);
    if (notice.popup && (await showBrowserNotice(notice))) await activatePush();
  }
  const onChat = ({ data }: InboundMessage) => news.takeChatEvent(data);

  let isDropped = false;
  function onState({ current }: ConnectionStateChange) {
    if (current === 'disconnected' || current === 'suspended') isDropped = true;
    if (current !== 'connected' || !isDropped) return;
    isDropped = false;
    news.resync();
  }

  client.connection.on(onState);
  void attempt('subscribe', () => channel.subscribe('notification', onNotice));
  void attempt('subscribe', () => channel.subscribe('chat', onChat));
  return () => {
    news.stop();
    void attempt('unsubscribe', () => {
      channel.unsubscribe();
      client.connection.off(onState);
    });
    void attempt('close', () => client.close());
  };
}
