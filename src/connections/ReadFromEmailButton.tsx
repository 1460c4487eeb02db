import { useState } from 'react';
import { SecondaryButton } from '../kit/Button';
import { MailIcon } from '../kit/icons';
import { isApiConfigured } from '../lib/build-settings';
import type { TokenGetter } from '../lib/requests/api';
import { GmailAttachmentPicker } from './gmail/GmailAttachmentPicker';

type ReadFromEmailButtonProps = {
  getToken: TokenGetter | null | undefined;
  disabled?: boolean;
  /** The form reads one document only. */
  readsOne?: boolean;
  onFiles: (files: File[]) => void;
};

/** Takes documents from the person's Gmail, wherever they could also be uploaded. */
export function ReadFromEmailButton({ getToken, disabled, readsOne, onFiles }: ReadFromEmailButtonProps) {
  const [isOpen, setIsOpen] = useState(false);
  if (!getToken || !isApiConfigured) return null;
  const pick = (files: File[]) => {
    setIsOpen(false);
    onFiles(files);
  };
  return (
    <>
      <SecondaryButton disabled={disabled} onClick={() => setIsOpen(true)}>
        <MailIcon size={14} />
        Read from email
      </SecondaryButton>
      {isOpen && (
        <GmailAttachmentPicker
          getToken={getToken}
          readsOne={readsOne}
          onPick={pick}
          onCancel={() => setIsOpen(false)}
        />
      )}
    </>
  );
}
