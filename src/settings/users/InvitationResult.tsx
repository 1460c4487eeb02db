import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { Note } from '../../kit/Note';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { copyText } from '../../lib/device/copy-text';
import { linkOnThisOrigin } from '../../lib/untrusted/token-link';
import type { InvitationOutcome } from '../../team/member-api';

type InvitationResultProps = { result: InvitationOutcome; kind: 'invite' | 'resend'; onClose: () => void };

function messageOf({ member: { email }, ...result }: InvitationOutcome, isResend: boolean) {
  if (result.setup_link) {
    return `The email could not be sent. Send ${email} this link yourself — it lets them choose their password, works once and expires in 7 days.`;
  }
  if (isResend) return `We've emailed ${email} a new link to choose their password. The old one no longer works.`;
  if (result.account_created) {
    return `We've emailed ${email} a link to choose their password. It works once and expires in 7 days.`;
  }
  return result.email_sent
    ? `${email} already has an account; we've let them know they can now switch to this organization.`
    : `${email} already has an account and can now switch to this organization.`;
}

/** Says what became of an invitation. When its e-mail failed, the dialog shows the link to pass on by hand. */
export function InvitationResult({ result, kind, onClose }: InvitationResultProps) {
  const [isCopied, setIsCopied] = useState(false);
  const link = linkOnThisOrigin(result.setup_link ?? '', '/invite/');
  const firstTitle = result.account_created ? 'Invited' : 'Added';
  return (
    <Dialog
      title={kind === 'resend' ? 'Invitation resent' : firstTitle}
      detail={messageOf(result, kind === 'resend')}
      onClose={onClose}
      firstFocus={(dialog) => dialog.querySelector<HTMLElement>(link ? '[name=copy]' : '[name=done]')}
      footer={
        <>
          {link && (
            <SecondaryButton name="copy" aria-live="polite" onClick={() => copyText(link).then(setIsCopied)}>
              {isCopied ? 'Copied' : 'Copy link'}
            </SecondaryButton>
          )}
          <PrimaryButton name="done" onClick={onClose}>
            Done
          </PrimaryButton>
        </>
      }
    >
      {link && (
        <div className="grid gap-3">
          <p className="select-all break-all rounded-md bg-sunken px-3 py-2">{link}</p>
          <Note tone="warning">
            Anyone with this link can choose the password, so send it only to them. If it is lost, use Resend on their
            row.
          </Note>
        </div>
      )}
    </Dialog>
  );
}
