import { lockedLine, type SensitiveReadiness } from '../../files/sensitive';
import { PrimaryButton } from '../../kit/Button';
import { LockIcon } from '../../kit/icons';

const TEXTS: Partial<Record<SensitiveReadiness, string>> = {
  ready: 'This document holds a taxpayer or bank account number. Opening it is recorded in the audit log.',
  no_permission:
    'This document holds a taxpayer or bank account number. Your role can’t open it; an administrator can tick “View sensitive documents” for a role in Settings → Roles.',
};

/** Stands in the place of a sensitive document until it is opened. */
export const SensitiveLock = ({ readiness, onOpen }: { readiness: SensitiveReadiness; onOpen: () => void }) => (
  <div className="flex h-full flex-col items-center justify-center gap-3 p-6 text-center">
    <LockIcon size={24} className="text-ink-3" />
    <p className="max-w-sm text-ink-2">{TEXTS[readiness] ?? lockedLine(readiness)}</p>
    {readiness === 'ready' && (
      <PrimaryButton size="sm" className="max-md:tap" onClick={onOpen}>
        Open document
      </PrimaryButton>
    )}
  </div>
);
