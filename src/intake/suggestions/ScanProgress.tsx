import type { InboxScanStatus } from '../../connections/inbox-scan-api';

export const PulseDot = () => (
  <span aria-hidden="true" className="size-1.5 shrink-0 animate-breathe rounded-full bg-accent" />
);

/** How far a running check is. `total` is 0 while the server is still looking for new mail. */
export function ScanProgress({ scan: { done, total } }: { scan: InboxScanStatus }) {
  const isCounted = total > 0;
  return (
    <div role="status" className="px-4 py-3">
      <p className="figures text-ink-2 text-xs">
        {isCounted ? `Reading email ${Math.min(done + 1, total)} of ${total}…` : 'Looking for new email…'}
      </p>
      <div
        role="progressbar"
        aria-label="Checking your inbox"
        aria-valuemin={0}
        aria-valuemax={isCounted ? total : undefined}
        aria-valuenow={isCounted ? done : undefined}
        className="mt-2 h-1 overflow-hidden rounded-full bg-press"
      >
        <div
          className={`h-full rounded-full bg-accent ${isCounted ? 'transition-[width]' : 'w-1/3 animate-breathe'}`}
          style={isCounted ? { width: `${Math.max(4, 100 * Math.min(1, done / total))}%` } : undefined}
        />
      </div>
    </div>
  );
}
