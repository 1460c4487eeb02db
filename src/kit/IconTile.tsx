import type { ReactNode } from 'react';

const TONES = {
  accent: 'bg-accent-soft text-accent-ink',
  sky: 'bg-info-soft text-info',
  emerald: 'bg-success-soft text-success',
  amber: 'bg-warning-soft text-warning',
  violet: 'bg-violet-soft text-violet',
  indigo: 'bg-indigo-soft text-indigo',
  red: 'bg-danger-soft text-danger',
  slate: 'bg-press text-ink-2',
};
const SIZES = { sm: 'size-8 rounded-sm', md: 'size-9 rounded-md', lg: 'size-11 rounded-lg' };
type TileTone = keyof typeof TONES;

type IconTileProps = {
  children: ReactNode;
  tone?: TileTone;
  size?: keyof typeof SIZES;
};

/** A decorative icon on a tinted tile, for greetings, record kinds and empty states. */
export const IconTile = ({ children, tone = 'accent', size = 'md' }: IconTileProps) => (
  <span aria-hidden="true" className={`inline-flex shrink-0 items-center justify-center ${SIZES[size]} ${TONES[tone]}`}>
    {children}
  </span>
);
