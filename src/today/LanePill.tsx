import { type PillTone, StatusPill } from '../kit/StatusPill';
import type { TaskLane } from './tasks';

const TONES: Record<TaskLane, PillTone> = {
  approval: 'violet',
  send: 'info',
  waiting: 'neutral',
  payment: 'warning',
};

/** A pill with the action that a task needs. Its dot distinguishes it from a status pill. */
export const LanePill = ({ lane, label }: { lane: TaskLane; label: string }) => (
  <StatusPill tone={TONES[lane]}>
    <span className="size-1.5 rounded-full bg-current" />
    {label}
  </StatusPill>
);
