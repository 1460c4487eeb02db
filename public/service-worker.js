// Shows push notifications while the site is closed or in the background. It caches and fetches nothing.

self.addEventListener('push', (event) => {
  if (!event.data) return;
  const { notification, data: ownData } = event.data.json() ?? {};
  const title = notification?.title || 'Plovrin';
  // Ably moves a push's data into its notification for browsers. A push that comes by another way has it beside that.
  const data = { ...notification?.data, ...ownData };
  event.waitUntil(self.registration.showNotification(title, { body: notification?.body, tag: data.kind, data }));
});

self.addEventListener('notificationclick', (event) => {
  event.notification.close();
  event.waitUntil(open(event.notification.data ?? {}));
});

/** An open workspace shows the page itself: a page load would throw away what is half typed there. */
async function open(data) {
  const address = new URL(addressWithinSite(data.url));
  if (data.organization_id && !address.searchParams.has('org')) {
    address.searchParams.set('org', data.organization_id);
  }
  const openNew = () => self.clients.openWindow(address.href);
  const windows = await self.clients.matchAll({ type: 'window', includeUncontrolled: true });
  for (const one of windows) {
    if (new URL(one.url).pathname.startsWith('/app') && (await takes(one, data))) return one.focus().catch(openNew);
  }
  return openNew();
}

const ANSWER_MS = 500;

/** Whether the window has taken the notice. One that is asleep, or where nobody is signed in, does not answer. */
const takes = (window, data) =>
  new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => resolve(true);
    setTimeout(resolve, ANSWER_MS, false);
    window.postMessage(data, [port2]);
  });

/** A copy of the rule in src/lib/untrusted/site-address.ts, whose tests run both. */
function addressWithinSite(address) {
  const { origin, host, searchParams } = new URL(self.location.href);
  try {
    const to = new URL(String(address || '/app'), origin);
    const hosts = (searchParams.get('hosts') ?? '').split(',').filter(Boolean);
    if ([host, ...hosts].includes(to.host)) return origin + to.pathname + to.search + to.hash;
  } catch {
    // An invalid URL falls through to the workspace.
  }
  return `${origin}/app`;
}
