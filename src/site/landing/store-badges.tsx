/**
 * Draws the two download badges, which share one look and one layout for their two lines of text.
 */
const BADGE =
  'inline-flex h-12 min-w-42 items-center gap-3 rounded-lg bg-invert px-4 text-on-invert transition-colors hover:bg-ink-2';

/**
 * The space between the spans takes no room in the grid, but keeps the words apart in the link's
 * text.
 */
const Lines = ({ small, large }: { small: string; large: string }) => (
  <span className="grid">
    <span className="text-2xs/3.5">{small}</span> <span className="font-medium text-lg/5">{large}</span>
  </span>
);

/**
 * The store opens in a new tab, and `noopener` gives that page no handle on this one.
 */
export const AppStoreBadge = ({ href }: { href: string }) => (
  <a href={href} target="_blank" rel="noopener noreferrer" className={BADGE}>
    <svg viewBox="0 0 24 24" aria-hidden="true" className="size-6 fill-current">
      <path d="M12 7.6c1.3 0 2-.9 3.7-.9 1.4 0 2.7.7 3.5 1.9-2.7 1.7-2.4 5.6.6 6.9-1 2.7-2.7 5.5-4.5 5.5-1.3 0-1.8-.8-3.2-.8s-2 .8-3.2.8C6.6 21 4.2 16.4 4.2 12.7c0-3.8 2.3-6 4.6-6 1.4 0 2.2.9 3.2.9ZM11.9 6.3c-.1-2.2 1.7-4.1 3.8-4.3.2 2.3-1.7 4.3-3.8 4.3Z" />
    </svg>
    <Lines small="Download on the" large="App Store" />
  </a>
);

/**
 * Browsers honour `download` only for an address of the same origin. The strokes of length .01
 * show as dots because of their round caps.
 */
export const AndroidApkBadge = ({ href }: { href: string }) => (
  <a href={href} download title="Download the Plovrin app for Android (APK)" className={BADGE}>
    <svg viewBox="0 0 24 24" aria-hidden="true" className="size-6">
      <path d="M1.5 18a10.55 10.55 0 0 1 21 0Z" fill="#3ddc84" />
      <path d="m7.5 10-2.5-4.5M16.5 10 19 5.5" stroke="#3ddc84" strokeWidth={1.25} strokeLinecap="round" />
      <path d="M7.5 14.25h.01M16.5 14.25h.01" strokeWidth={2} strokeLinecap="round" className="stroke-invert" />
    </svg>
    <Lines small="Download for" large="Android" />
  </a>
);
