import { StatusPill } from '../../kit/StatusPill';
import type { ConfidenceLevel } from './intake-draft';

const BADGES = {
  high: { tone: 'success', label: 'High' },
  medium: { tone: 'warning', label: 'Check' },
  low: { tone: 'neutral', label: 'Low' },
} as const;

/** Says how sure the reading is of a field. It takes no height, so that fields with and without one line up. */
export const ConfidenceBadge = ({ level }: { level?: ConfidenceLevel }) =>
  level && (
    <span className="mr-auto -ml-1 flex h-0 items-center self-center">
      <StatusPill tone={BADGES[level].tone}>{BADGES[level].label}</StatusPill>
    </span>
  );
