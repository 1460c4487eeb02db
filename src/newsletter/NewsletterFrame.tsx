import type { ReactNode } from 'react';
import { SecondaryButton } from '../kit/Button';
import { useAddress } from '../lib/address-bar';
import { BrandLink } from '../site-frame/BrandLink';
import { PlovrinFooter } from '../site-frame/PlovrinFooter';

export const TEXT_LINK = 'rounded-sm font-medium text-accent-ink underline underline-offset-2';

/** The trimmed value of a query parameter, or null until the address can be read. */
export function useQueryValue(name: string) {
  const address = useAddress();
  return address && (address.searchParams.get(name) ?? '').trim();
}

export const NewsletterFrame = ({ action, children }: { action?: ReactNode; children: ReactNode }) => (
  <div className="bg-panel">
    <header className="sticky top-0 z-header h-14 border-line border-b bg-panel/95">
      <div className="mx-auto flex h-full max-w-6xl items-center justify-between px-4 sm:px-6">
        <BrandLink priority />
        {action}
      </div>
    </header>
    <main className="mx-auto flex min-h-[80dvh] max-w-md flex-col gap-6 px-4 py-14 sm:py-24">{children}</main>
    <PlovrinFooter productLinksAbsolute />
  </div>
);

export const TryAgain = ({ onRetry }: { onRetry: () => void }) => (
  <SecondaryButton size="lg" className="self-start" onClick={onRetry}>
    Try again
  </SecondaryButton>
);

export const Headline = ({ title, children }: { title: string; children: ReactNode }) => (
  <div aria-live="polite">
    <h1 className="font-semibold text-2xl text-ink">{title}</h1>
    <p className="mt-2 text-ink-2 text-lg [overflow-wrap:anywhere]">{children}</p>
  </div>
);
