import { useAuth } from '../auth/AuthProvider';
import { LockIcon } from '../kit/icons';
import { StatusPill } from '../kit/StatusPill';
import { maySeeSensitive } from './sensitive';

/** Marks a file that holds a taxpayer or bank account number. Without `locked`, the person's rights decide. */
export function SensitiveBadge({ locked }: { locked?: boolean }) {
  const { me } = useAuth();
  const isLocked = locked ?? !maySeeSensitive(me);
  const title = isLocked
    ? "Holds a taxpayer or bank account number. Your role can't open it."
    : 'Holds a taxpayer or bank account number. Opening it is recorded in the audit log.';
  return (
    <span title={title} className="inline-flex shrink-0">
      <StatusPill tone={isLocked ? 'warning' : 'neutral'}>
        <LockIcon size={11} />
        {isLocked ? 'Locked' : 'Sensitive'}
      </StatusPill>
    </span>
  );
}
