// Shows pushed notices while the site is closed or in the background. It loads nothing.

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
  // Only these can be sent elsewhere. Any other would use up the one window that a click may bring up, and stay as it is.
  const windows = await self.clients.matchAll({ type: 'window' });
  for (const one of windows) {
    const focused = await one.focus().catch(() => null);
    if (focused) return focused.navigate(address).catch(() => self.clients.openWindow(address));
  }
  return self.clients.openWindow(address);
}

/** The same rule as in src/lib/untrusted/site-address.ts; its tests run both. */
function addressWithinSite(address) {
  const { origin, host, searchParams } = new URL(self.location.href);
  try {
    const to = new URL(String(address || '/app'), origin);
    const hosts = (searchParams.get('hosts') ?? '').split(',').filter(Boolean);
    if ([host, ...hosts].includes(to.host)) return origin + to.pathname + to.search + to.hash;
  } catch {
    // Not an address at all.
  }
  return `${origin}/app`;
}
