import { FileButton } from '../files/FileButton';
import { SecondaryButton } from '../kit/Button';
import { fieldClass } from '../kit/fields/Field';
import { CopyLinkButton, LinkText, shownLink } from './ReviewLink';
import { ReviewComments, ReviewSection, VersionOrigin } from './review-lists';
import { isApproved, isReviewOpen, type Negotiation, REVIEW_FILE_TYPES } from './review-records';
import { acceptedBeside, reviewHeading, reviewStatusLine } from './review-status';

type ReviewPanelProps = {
  review: Negotiation;
  /** The id of the version that the page shows. */
  shownId: number;
  busy: boolean;
  onResend: () => void;
  onAccept: () => void;
  onEnd: () => void;
  onRefresh: () => void;
  onUploadVersion: (file: File) => void;
  /** The comment that is being typed. The parent holds it, because the panel is drawn anew in another place. */
  reply: string;
  onReply: (text: string) => void;
  onComment: () => void;
};

function toneOf(review: Negotiation, shownId: number) {
  if (review.status === 'awaiting_us') return 'bg-accent-soft';
  if (isApproved(review) && !acceptedBeside(review, shownId)) return 'bg-success-soft';
  return 'bg-press';
}

const SMALL = { size: 'sm', className: 'max-md:tap' } as const;

/** The organization's side of a review. */
export function ReviewPanel(props: ReviewPanelProps) {
  const { review, shownId, busy, reply, onReply, onComment } = props;
  const { onResend, onAccept, onEnd, onRefresh, onUploadVersion } = props;
  const { comments, versions, counterparty_email } = review;
  const link = shownLink(review.link);
  const isOpen = isReviewOpen(review);

  return (
    <div className="grid grid-cols-1 gap-4">
      <div role="status" className={`rounded-md px-3 py-2.5 [overflow-wrap:anywhere] ${toneOf(review, shownId)}`}>
        <h2 className="font-semibold">{reviewHeading(review, shownId)}</h2>
        <p className="mt-0.5">{reviewStatusLine(review, shownId)}</p>
        {counterparty_email && <p className="mt-1 text-ink-2 text-xs">{counterparty_email}</p>}
      </div>
      {link ? (
        <div>
          <div className="mb-1.5 flex items-center justify-between gap-3 font-medium text-xs">
            Link <CopyLinkButton {...SMALL} link={link} />
          </div>
          <LinkText link={link} />
        </div>
      ) : (
        <p className="text-ink-2 text-xs">Resend to email a fresh link (and copy it from the confirmation).</p>
      )}
      <div className="flex flex-wrap gap-2">
        <SecondaryButton {...SMALL} disabled={busy} onClick={onResend}>
          Resend link
        </SecondaryButton>
        {isOpen && (
          <SecondaryButton {...SMALL} disabled={busy} onClick={onAccept}>
            Accept
          </SecondaryButton>
        )}
        <SecondaryButton {...SMALL} disabled={busy} onClick={onEnd}>
          End review
        </SecondaryButton>
        <SecondaryButton {...SMALL} onClick={onRefresh}>
          Refresh
        </SecondaryButton>
      </div>
      {isOpen && (
        <ReviewSection title="Upload new version" detail="PDF or Word. Becomes the draft they review next.">
          <FileButton
            label="Upload new version"
            accept={REVIEW_FILE_TYPES}
            busy={busy}
            onFiles={([file]) => onUploadVersion(file)}
          >
            {busy ? 'Uploading…' : 'Upload new version'}
          </FileButton>
        </ReviewSection>
      )}
      <ReviewSection title="Discussion">
        <ReviewComments comments={comments} empty="No comments yet. Shared with the reviewer on their link." />
        {isOpen && (
          <>
            <textarea
              aria-label="Comment for the reviewer"
              placeholder="Comment for the reviewer"
              rows={3}
              disabled={busy}
              value={reply}
              onChange={(event) => onReply(event.target.value)}
              className={`${fieldClass} h-auto! py-2`}
            />
            <SecondaryButton className="justify-self-end" disabled={busy || !reply.trim()} onClick={onComment}>
              Post comment
            </SecondaryButton>
          </>
        )}
      </ReviewSection>
      {versions.length > 0 && (
        <ReviewSection title="Versions in play">
          <ul className="grid grid-cols-1 gap-2">
            {versions.map((version) => (
              <li key={version.id} title={version.filename}>
                <span className="figures font-medium">v{version.version_number}</span>
                <VersionOrigin version={version} />
              </li>
            ))}
          </ul>
        </ReviewSection>
      )}
    </div>
  );
}
