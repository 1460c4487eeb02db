import { addressWithinSite } from '../../lib/untrusted/site-address';

export type BrowserNotice = {
  title: string;
  body: string;
  /** A later notice of the same kind takes the place of the earlier one. */
  kind?: string;
  /** Where a click leads. */
  url?: string;
};

function show({ title, body, kind, url }: BrowserNotice) {
  const options = { body, tag: kind };
  try {
    const notice = new Notification(title, options);
    if (!url) return;
    notice.onclick = () => {
      window.focus();
      window.location.assign(addressWithinSite(url));
    };
  } catch {
    // Browsers of phones leave it to the service worker, which is there once push has been set up.
    void navigator.serviceWorker?.ready.then((worker) =>
      worker.showNotification(title, { ...options, data: { kind, url } }),
    );
  }
}

/** Shows a notice beside the page. Yields whether the person allows it; they are asked until they have decided. */
export async function showBrowserNotice(notice: BrowserNotice): Promise<boolean> {
  if (!('Notification' in window)) return false;
  const { permission } = Notification;
  // Some browsers refuse to ask unless something was just pressed.
  const answer = permission === 'default' ? await Notification.requestPermission().catch(() => permission) : permission;
  if (answer !== 'granted') return false;
  show(notice);
  return true;
}
