import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { LoadFailure } from '../../kit/LoadFailure';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { copyText } from '../../lib/device/copy-text';
import { linkOnThisOrigin } from '../../lib/untrusted/token-link';
import { type CreatedBillRequest, linkOfRequest } from '../bill-request-api';

function teamNote({ already_member, invited }: CreatedBillRequest, wasInviteAsked: boolean) {
  if (already_member) return 'They are already on the team.';
  if (invited) return 'They were added as a Vendor, so later they can sign in and log bills themselves.';
  if (!wasInviteAsked) return undefined;
  return 'They were not added to the team. Invite them from Settings → Users if you still want that.';
}

function outcomeOf(request: CreatedBillRequest, wasInviteAsked: boolean) {
  const { email_sent, setup_link, reason } = request;
  // After a lost answer the request is read from the list, which tells nothing about the e-mail or the invitation.
  if (email_sent === undefined) {
    const saved = ['The request was saved.', reason, 'If its email does not arrive, send this link yourself.'];
    return saved.filter(Boolean).join(' ');
  }
  const email = email_sent
    ? 'The link was emailed. You can also copy it.'
    : 'The email could not be sent. Copy this link and send it yourself.';
  const setup =
    setup_link &&
    `Their sign-in email did not send. Send them this link to choose a password: ${linkOnThisOrigin(setup_link, '/invite/')}`;
  return [email, teamNote(request, wasInviteAsked), setup].filter(Boolean).join(' ');
}

type RequestedLinkDialogProps = {
  request: CreatedBillRequest;
  wasInviteAsked: boolean;
  /** The files for the vendor are being attached. */
  busy: boolean;
  /** Names the files that could not be attached. */
  error: string | null;
  onRetry: () => void;
  onClose: () => void;
};

/** Says what became of a request for a bill, and shows its link. */
export function RequestedLinkDialog(props: RequestedLinkDialogProps) {
  const { request, wasInviteAsked, busy, error, onRetry, onClose } = props;
  const [isCopied, setIsCopied] = useState<boolean>();
  const link = linkOfRequest(request);
  return (
    <Dialog
      title="Request bill"
      detail={outcomeOf(request, wasInviteAsked)}
      busy={busy}
      onClose={onClose}
      footer={
        <>
          <SecondaryButton aria-live="polite" onClick={() => copyText(link).then(setIsCopied)}>
            {isCopied ? 'Copied' : 'Copy link'}
          </SecondaryButton>
          <PrimaryButton busy={busy} onClick={onClose}>
            Done
          </PrimaryButton>
        </>
      }
    >
      <div className="grid gap-3">
        <p className="select-all break-all rounded-md bg-sunken px-3 py-2">{link}</p>
        {error && <LoadFailure onRetry={onRetry}>{error}</LoadFailure>}
        <FormError>{isCopied === false && 'Select the link and copy it.'}</FormError>
      </div>
    </Dialog>
  );
}
