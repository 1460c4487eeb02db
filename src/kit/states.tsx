import type { ReactNode } from 'react';
import { SecondaryButton } from './Button';

export const Spinner = ({ size }: { size: number }) => (
  <svg
    width={size}
    height={size}
    viewBox="0 0 24 24"
    fill="none"
    stroke="currentColor"
    strokeWidth={2.5}
    aria-hidden="true"
    className="shrink-0 animate-spin text-accent-ink"
  >
    <circle cx="12" cy="12" r="9" opacity={0.2} />
    <path d="M21 12a9 9 0 0 0-9-9" strokeLinecap="round" />
  </svg>
);

/** A spinner with a label, shown in place of content that is loading. */
export const LoadingState = ({ label }: { label: string }) => (
  <div role="status" className="flex items-center justify-center gap-2.5 py-10 text-sm text-ink-2">
    <Spinner size={16} />
    {label}
  </div>
);

type EmptyStateProps = { title: string; detail?: ReactNode; action?: ReactNode };

/** Shown in place of an empty list: says what belongs there and may offer a first action. */
export const EmptyState = ({ title, detail, action }: EmptyStateProps) => (
  <div className="flex flex-col items-center justify-center rounded-lg border border-edge border-dashed px-6 py-10 text-center [overflow-wrap:anywhere]">
    <p className="font-semibold text-base text-ink">{title}</p>
    {detail && <p className="mt-1 max-w-sm text-balance text-ink-2 text-sm">{detail}</p>}
    {action && <div className="mt-4 flex flex-wrap justify-center gap-2">{action}</div>}
  </div>
);

/** Stands in the place of content that could not be loaded. */
export const FailedState = ({ title, why, onRetry }: { title: string; why: string; onRetry?: () => void }) => (
  <EmptyState
    title={title}
    detail={why}
    action={onRetry && <SecondaryButton onClick={() => onRetry()}>Try again</SecondaryButton>}
  />
);

/** Three dots that pulse in turn, for a flex row. */
export const BreathingDots = () =>
  [0, 150, 300].map((delay) => (
    <span
      key={delay}
      className="size-1.5 animate-breathe rounded-full bg-ink-3"
      style={{ animationDelay: `${delay}ms` }}
    />
  ));

/** The progress card shown while a document is being read to fill a form. */
export const AiExtractReading = ({ fileName, label = 'Reading document…' }: { fileName?: string; label?: string }) => (
  <div
    role="status"
    className="flex flex-col items-center rounded-lg border border-line bg-panel px-6 py-8 text-center"
  >
    <span className="relative inline-flex size-12 items-center justify-center">
      <Spinner size={48} />
      <span className="absolute size-2.5 animate-breathe rounded-full bg-accent" />
    </span>
    <p className="mt-4 font-semibold text-base">{label}</p>
    <p className="mt-1 text-ink-2 text-sm [overflow-wrap:anywhere]">
      {fileName ? `Extracting details from ${fileName}` : 'Filling the form from your document'}
    </p>
    <span aria-hidden="true" className="mt-3 flex gap-1">
      <BreathingDots />
    </span>
  </div>
);
