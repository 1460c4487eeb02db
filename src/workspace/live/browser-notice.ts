import { type NoticePlace, openNotice } from '../../lib/push/open-notice';

export type BrowserNotice = NoticePlace & {
  title: string;
  body: string;
  /** A later notice of the same kind replaces the earlier one. */
  kind?: string;
};

function show({ title, body, kind, url, organization_id }: BrowserNotice) {
  const options = { body, tag: kind };
  try {
    const notice = new Notification(title, options);
    if (!url) return;
    notice.onclick = () => {
      window.focus();
      openNotice({ url, organization_id });
    };
  } catch {
    // Mobile browsers show notifications only through the service worker, which exists once push is set up.
    void navigator.serviceWorker?.ready.then((worker) =>
      worker.showNotification(title, { ...options, data: { kind, url, organization_id } }),
    );
  }
}

/** Shows a system notification, asking for permission if still undecided. Returns whether it is allowed. */
export async function showBrowserNotice(notice: BrowserNotice): Promise<boolean> {
  if (!('Notification' in window)) return false;
  const { permission } = Notification;
  // Some browsers refuse to ask for permission without a user gesture.
  const answer = permission === 'default' ? await Notification.requestPermission().catch(() => permission) : permission;
  if (answer !== 'granted') return false;
  show(notice);
  return true;
}
