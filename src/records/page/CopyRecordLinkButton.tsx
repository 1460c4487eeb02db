/*
 * Renders a button that copies the full address of a record and briefly confirms it in place of
 * its label. A successful copy stores the time, which switches the label and starts the timer that
 * switches it back.
 */
import { useEffect, useState } from 'react';
import { SecondaryButton } from '../../kit/Button';
import { LinkIcon } from '../../kit/icons';
import { copyText } from '../../lib/device/copy-text';
import { getCurrentOrganizationId } from '../../lib/requests/current-organization';
import { publicOrigin } from '../../lib/untrusted/token-link';
import { type RecordKind, recordPath } from './record-link';

type CopyRecordLinkButtonProps = {
  kind: RecordKind;
  id: number | string;
  size?: 'sm' | 'md';
  label?: string;
  className?: string;
};

export function CopyRecordLinkButton({
  kind,
  id,
  size = 'md',
  label = 'Share',
  className = '',
}: CopyRecordLinkButtonProps) {
  /** The time of the last copy. It returns to 0 when the confirmation ends. */
  const [copiedAt, setCopiedAt] = useState(0);
  // A second copy within the two seconds changes `copiedAt`, so the old timer is cleared and the
  // confirmation lasts two seconds from the latest copy. The cleanup also stops the timer on
  // unmount.
  useEffect(() => {
    if (!copiedAt) return;
    const timer = setTimeout(() => setCopiedAt(0), 2000);
    return () => clearTimeout(timer);
  }, [copiedAt]);

  const copy = async () => {
    const isCopied = await copyText(publicOrigin() + recordPath(kind, id, getCurrentOrganizationId()));
    // After a failed copy the label stays as it is.
    if (isCopied) setCopiedAt(Date.now());
  };
  return (
    <SecondaryButton
      size={size}
      title="Copy a link teammates can open in Plovrin"
      onClick={copy}
      className={`max-md:tap ${className}`}
    >
      <LinkIcon size={size === 'sm' ? 12 : 14} className="text-ink-3" />
      <span aria-live="polite">{copiedAt ? 'Copied' : label}</span>
    </SecondaryButton>
  );
}
