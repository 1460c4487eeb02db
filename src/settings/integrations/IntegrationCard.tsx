/*
 * Draws the shared frame of a service card, a labelled value row for its body, and the line that
 * tells how an action ended. A card spreads a catalogue entry into the frame and adds its own
 * connection state, buttons and body. Nothing here holds state, so what appears follows from the
 * props alone, apart from the scrolling that an outcome line can do as it mounts.
 */
import { Children, type ReactNode } from 'react';
import { IconButton, LinkButton } from '../../kit/Button';
import { AlertCircleIcon, CheckCircleIcon, XIcon } from '../../kit/icons';
import { StatusPill } from '../../kit/StatusPill';
import { Surface } from '../../kit/Surface';
import type { Outcome } from './outcome';

export type Integration = { name: string; category: string; description: string; mark: ReactNode };

const ConnectionBadge = ({ connected }: { connected: boolean }) => (
  <span className={`inline-flex items-center gap-1.5 font-medium text-xs ${connected ? 'text-success' : 'text-ink-3'}`}>
    <span className="size-1.5 rounded-full bg-current" />
    {connected ? 'Connected' : 'Not connected'}
  </span>
);

type IntegrationCardProps = Integration & {
  /** Without a value the card shows no badge. */
  connected?: boolean;
  actions?: ReactNode;
  children?: ReactNode;
};

/**
 * The section's label makes the card a region that can be found by service name. Children.toArray
 * drops null, undefined and booleans, and some(Boolean) also passes over empty text and 0. A card
 * whose conditional children all come to nothing thus gets no bordered, empty body.
 */
export function IntegrationCard({
  name,
  category,
  description,
  mark,
  connected,
  actions,
  children,
}: IntegrationCardProps) {
  return (
    <section aria-label={name}>
      <Surface className="text-sm">
        <div className="flex flex-wrap items-start gap-3 p-4">
          <span className="flex size-10 shrink-0 items-center justify-center rounded-md border border-line">
            {mark}
          </span>
          <div className="min-w-0 flex-1 basis-60">
            <div className="flex flex-wrap items-center gap-x-2.5 gap-y-1">
              <h2 className="font-semibold text-base text-ink">{name}</h2>
              <StatusPill>{category}</StatusPill>
              {connected !== undefined && <ConnectionBadge connected={connected} />}
            </div>
            <p className="mt-1 max-w-xl text-ink-2">{description}</p>
          </div>
          {actions && <div className="flex flex-wrap gap-2">{actions}</div>}
        </div>
        {Children.toArray(children).some(Boolean) && (
          <div className="space-y-4 border-line border-t p-4 text-ink-2">{children}</div>
        )}
      </Surface>
    </section>
  );
}

/**
 * A long value is cut to one line by truncate, so the title carries it in full.
 */
export const IntegrationDetailRow = ({ icon, label, value }: { icon: ReactNode; label: string; value: string }) => (
  <div className="flex max-w-md items-center gap-2.5 rounded-md border border-line px-3 py-2 text-ink-3">
    {icon}
    <span className="caps">{label}</span>
    <span title={value} className="min-w-0 flex-1 truncate font-medium text-ink">
      {value}
    </span>
  </div>
);

/**
 * React calls this ref with the element on mounting and with null on unmounting, hence the
 * optional call. It must keep one identity: an inline function would be a new ref at each render
 * and scroll the page each time.
 */
const reveal = (element: HTMLElement | null) => element?.scrollIntoView({ behavior: 'smooth', block: 'nearest' });

type OutcomeLineProps = { outcome: Outcome; comesIntoView?: boolean; onRetry?: () => void; onDismiss?: () => void };

/**
 * The buttons appear only with their handlers, so a caller offers a retry by passing onRetry.
 */
export function OutcomeLine({ outcome: { tone, text }, comesIntoView, onRetry, onDismiss }: OutcomeLineProps) {
  const Icon = tone === 'ok' ? CheckCircleIcon : AlertCircleIcon;
  return (
    <div
      ref={comesIntoView ? reveal : undefined}
      role="alert"
      className={`flex scroll-mb-40 gap-2.5 rounded-md px-3 py-2.5 text-sm ${tone === 'ok' ? 'bg-success-soft text-success' : 'bg-danger-soft text-danger'}`}
    >
      <Icon size={16} className="mt-0.5 shrink-0" />
      <p className="min-w-0 flex-1 text-ink [overflow-wrap:anywhere]">
        {text} {onRetry && <LinkButton onClick={onRetry}>Try again</LinkButton>}
      </p>
      {onDismiss && (
        <IconButton name="Dismiss" className="-my-0.5 size-6" onClick={onDismiss}>
          <XIcon size={14} />
        </IconButton>
      )}
    </div>
  );
}
