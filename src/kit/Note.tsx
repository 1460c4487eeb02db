import type { ReactNode } from 'react';
import { AlertTriangleIcon, CheckCircleIcon, InfoIcon } from './icons';

const TONES = {
  neutral: { box: 'bg-press', ink: 'text-ink-2', Icon: InfoIcon },
  success: { box: 'bg-success-soft', ink: 'text-success', Icon: CheckCircleIcon },
  warning: { box: 'bg-warning-soft', ink: 'text-warning', Icon: AlertTriangleIcon },
};

type NoteProps = {
  tone?: keyof typeof TONES;
  /** An answer to what the person has just done is an alert. A status that comes with its text is not read out. */
  role?: 'status' | 'alert';
  children: ReactNode;
};

/** A tinted box with an icon, for a hint or warning inside a page. */
export function Note({ tone = 'neutral', role = 'status', children }: NoteProps) {
  const { box, ink, Icon } = TONES[tone];
  return (
    <div role={role} className={`flex gap-2.5 rounded-md px-3 py-2.5 text-sm text-ink ${box}`}>
      <Icon size={16} className={`mt-0.5 shrink-0 ${ink}`} />
      <p className="min-w-0 [overflow-wrap:anywhere]">{children}</p>
    </div>
  );
}
