import type { ReactNode } from 'react';
import { AlertTriangleIcon, CheckCircleIcon, InfoIcon } from './icons';

const TONES = {
  neutral: { box: 'bg-press', ink: 'text-ink-2', Icon: InfoIcon },
  success: { box: 'bg-success-soft', ink: 'text-success', Icon: CheckCircleIcon },
  warning: { box: 'bg-warning-soft', ink: 'text-warning', Icon: AlertTriangleIcon },
};

/** A tinted box with an icon, for a hint or warning inside a page. */
export function Note({ tone = 'neutral', children }: { tone?: keyof typeof TONES; children: ReactNode }) {
  const { box, ink, Icon } = TONES[tone];
  return (
    <div role="status" className={`flex gap-2.5 rounded-md px-3 py-2.5 text-sm text-ink ${box}`}>
      <Icon size={16} className={`mt-0.5 shrink-0 ${ink}`} />
      <p className="min-w-0 [overflow-wrap:anywhere]">{children}</p>
    </div>
  );
}
