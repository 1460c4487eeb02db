// Shows push notifications while the site is closed or in the background. It caches and fetches nothing.

self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()));

self.addEventListener('push', (event) => {
  if (!event.data) return;
  const { notification, data } = event.data.json() ?? {};
  const title = notification?.title || 'Plovrin';
  event.waitUntil(
    self.registration.showNotification(title, { body: notification?.body, tag: data?.kind, data: data ?? {} }),
  );
});

self.addEventListener('notificationclick', (event) => {
  event.notification.close();
  event.waitUntil(open(addressWithinSite(event.notification.data?.url)));
});

async function open(address) {
  // Only windows that this worker controls can be navigated. A click may focus just one window, so others are skipped.
  const windows = await self.clients.matchAll({ type: 'window' });
  for (const one of windows) {
    const focused = await one.focus().catch(() => null);
    if (focused) return focused.navigate(address).catch(() => self.clients.openWindow(address));
  }
  return self.clients.openWindow(address);
}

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
