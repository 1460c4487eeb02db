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

/** The question that the browser is showing. All notices that wait for its answer share it. */
let question: Promise<NotificationPermission> | undefined;

function ask() {
  question ??= Notification.requestPermission()
    .catch(() => Notification.permission)
    .finally(() => {
      question = undefined;
    });
  return question;
}

/** Firefox and Safari show the question only within a press. */
const askAtNextClick = (signal: AbortSignal) =>
  new Promise<NotificationPermission>((resolve) => {
    window.addEventListener('click', () => resolve(ask()), { once: true, signal });
  });

/**
 * Shows a system notification. If that is still undecided, the next click asks the person first, unless `signal` has
 * ended the wait. Returns whether notifications are allowed.
 */
export async function showBrowserNotice(notice: BrowserNotice, signal: AbortSignal): Promise<boolean> {
  if (!('Notification' in window)) return false;
  const { permission } = Notification;
  const answer = permission === 'default' ? await askAtNextClick(signal) : permission;
  if (answer !== 'granted' || signal.aborted) return false;
  show(notice);
  return true;
}
