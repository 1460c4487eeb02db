import { PrimaryButton, SecondaryButton } from '../kit/Button';
import { FormError, TextArea, TextField } from '../kit/fields/Field';
import { Dialog } from '../kit/pop-ups/Dialog';
import { FormDialog } from '../kit/pop-ups/FormDialog';
import { CopyLinkButton, LinkText, shownLink } from './ReviewLink';
import { isApproved, type Negotiation } from './review-records';
import { reviewStatusLine } from './review-status';

export type ReviewTexts = Record<'email' | 'name' | 'subject' | 'note', string>;
/** What became of the last link that was sent. */
export type ReviewOutcome = { link: string; emailSent: boolean; email: string };

type AskForReviewDialogProps = {
  review: Negotiation | null;
  /** The id of the version that the page shows. */
  shownId: number;
  texts: ReviewTexts;
  outcome: ReviewOutcome | null;
  busy: boolean;
  /** The host's error line lies behind the dialog, so the dialog repeats it. */
  error: string | null;
  onTexts: (texts: ReviewTexts) => void;
  onClose: () => void;
  onStart: () => void;
  onResend: () => void;
  onAccept: () => void;
  onEnd: () => void;
};

const TITLE = 'Ask for review';

export function AskForReviewDialog(props: AskForReviewDialogProps) {
  const { review, outcome, onClose } = props;
  if (outcome) return <Requested {...outcome} link={shownLink(outcome.link || review?.link)} onClose={onClose} />;
  return review ? <Running {...props} review={review} /> : <AskForm {...props} />;
}

const Requested = ({ link, emailSent, email, onClose }: ReviewOutcome & { onClose: () => void }) => (
  <Dialog
    title="Review requested"
    label={TITLE}
    detail={
      emailSent
        ? `We emailed ${email}. Copy the link below if you want to share it another way — you can close this and keep working.`
        : `Email could not be sent. Copy this link and send it to ${email} yourself.`
    }
    onClose={onClose}
    footer={
      <>
        {link && <CopyLinkButton link={link} />}
        <PrimaryButton onClick={onClose}>Done</PrimaryButton>
      </>
    }
  >
    {link && <LinkText link={link} />}
  </Dialog>
);

const Running = ({
  review,
  shownId,
  busy,
  error,
  onClose,
  onResend,
  onAccept,
  onEnd,
}: AskForReviewDialogProps & { review: Negotiation }) => (
  <Dialog
    title={TITLE}
    detail={reviewStatusLine(review, shownId)}
    busy={busy}
    onClose={onClose}
    footer={
      <>
        <SecondaryButton onClick={onClose}>Done</SecondaryButton>
        <SecondaryButton disabled={busy} onClick={onResend}>
          Resend link
        </SecondaryButton>
        {!isApproved(review) && (
          <PrimaryButton disabled={busy} onClick={onAccept}>
            Accept
          </PrimaryButton>
        )}
        <SecondaryButton disabled={busy} onClick={onEnd}>
          End review
        </SecondaryButton>
      </>
    }
  >
    {error && <FormError>{error}</FormError>}
  </Dialog>
);

function AskForm({ texts, busy, error, onTexts, onClose, onStart }: AskForReviewDialogProps) {
  const bind = (name: keyof ReviewTexts) => ({
    value: texts[name],
    onChange: ({ target }: { target: { value: string } }) => onTexts({ ...texts, [name]: target.value }),
  });
  return (
    <FormDialog
      title={TITLE}
      detail="Email a link so people can comment or upload a marked-up version. You can close this after sending — they work on the same link."
      saveLabel={TITLE}
      busyLabel={TITLE}
      canSave={texts.email.trim() !== ''}
      onSave={onStart}
      busy={busy}
      error={error}
      onClose={onClose}
    >
      <TextField
        label="Emails"
        placeholder="Emails, comma-separated"
        hint="Add more than one address with commas. Everyone gets the same review link; Reply-All reaches them all."
        inputMode="email"
        autoCapitalize="none"
        {...bind('email')}
      />
      <TextField label="Name" placeholder="Name (optional)" {...bind('name')} />
      <TextField label="Subject" {...bind('subject')} />
      <TextArea label="Note" placeholder="Included in the email" rows={3} {...bind('note')} />
    </FormDialog>
  );
}
