import type { ReactNode } from 'react';

const TONES = {
  neutral: 'bg-press text-ink-2',
  accent: 'bg-accent-soft text-accent-ink',
  success: 'bg-success-soft text-success',
  warning: 'bg-warning-soft text-warning',
  danger: 'bg-danger-soft text-danger',
  ai: 'bg-press text-ink',
  info: 'bg-info-soft text-info',
  violet: 'bg-violet-soft text-violet',
};
export type PillTone = keyof typeof TONES;

type StatusPillProps = {
  children: ReactNode;
  tone?: PillTone;
};

/** A short status label. Its text must carry the meaning; the colour only repeats it. */
export const StatusPill = ({ children, tone = 'neutral' }: StatusPillProps) => (
  <span
    className={`inline-flex h-5 shrink-0 items-center gap-1.5 whitespace-nowrap rounded-sm px-1.5 font-medium text-2xs ${TONES[tone] ?? ''}`}
  >
    {children}
  </span>
);
