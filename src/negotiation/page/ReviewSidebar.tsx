import { useRef, useState } from 'react';
import { FileButton } from '../../files/FileButton';
import { LinkButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError, fieldClass } from '../../kit/fields/Field';
import { Note } from '../../kit/Note';
import { useUnsaved } from '../../kit/use-unsaved';
import { ReviewComments, ReviewSection, VersionOrigin } from '../review-lists';
import { isApproved, REVIEW_FILE_TYPES } from '../review-records';
import { KeyPointsPanel } from './KeyPointsPanel';
import { type ReviewPage, useReviewActions } from './use-review-actions';

type ReviewSidebarProps = ReviewPage & {
  onView: (id: number) => void;
  /** `onOpenEditor` is given where the editor has no room beside the sidebar. */
  onOpenEditor?: () => void;
};

export function ReviewSidebar(props: ReviewSidebarProps) {
  const { state, openId, shownId, saving, onOpen, onView, onOpenEditor } = props;
  const { filename, ball, message, summary } = state;
  const [authorName, setAuthorName] = useState(state.counterparty_name ?? '');
  const [comment, setComment] = useState('');
  const { busy, error, ...actions } = useReviewActions(props, authorName, comment);
  const heading = useRef<HTMLHeadingElement>(null);
  const commentField = useRef<HTMLTextAreaElement>(null);
  const approved = isApproved(state);
  /** How the review stood when the page was opened. Only what has changed since is read out. */
  const [opened] = useState({ approved, ball });
  useUnsaved(!approved && comment.trim() !== '');
  // What was typed is on its way into the version that would be submitted, approved or replaced.
  const mustWait = busy || saving.busy;
  const turn = ball === 'them' ? 'Your turn to review' : 'Waiting on the organization';

  async function post() {
    // The button is disabled once the field is empty, and could not keep the focus.
    commentField.current?.focus({ preventScroll: true });
    // What was typed while the comment was on its way stays.
    if (await actions.comment(comment)) setComment((now) => (now === comment ? '' : now));
  }
  /** The pressed button is disabled or removed, so the focus moves to the heading, above the outcome. */
  function decide(send: () => unknown) {
    heading.current?.focus({ preventScroll: true });
    send();
  }
  function view(id: number) {
    if (id === state.file_id) onOpen(id);
    else onView(id);
    onOpenEditor?.();
  }

  return (
    <div className="mx-auto flex max-w-2xl flex-col gap-4 p-4 sm:p-5">
      <div>
        <p className="caps text-ink-3">Agreement review</p>
        <h1
          ref={heading}
          tabIndex={-1}
          title={filename}
          className="mt-1 line-clamp-2 font-semibold text-lg outline-none [overflow-wrap:anywhere]"
        >
          {filename}
        </h1>
        <p className="text-ink-2 text-xs">{`${approved ? 'Approved' : turn} · v${state.version_number}`}</p>
        {message && <p className="mt-3 whitespace-pre-wrap text-ink-2 [overflow-wrap:anywhere]">{message}</p>}
      </div>
      {approved ? (
        <Note tone="success" role={opened.approved ? undefined : 'alert'}>
          This agreement is approved.
        </Note>
      ) : (
        <>
          {ball !== 'them' && (
            <Note role={ball === opened.ball ? undefined : 'alert'}>Submitted — waiting on the organization.</Note>
          )}
          {openId !== state.file_id && (
            <Note tone="warning">
              Version {state.version_number} has arrived. Save what you have typed before you open it.{' '}
              <LinkButton onClick={() => view(state.file_id)}>Open version {state.version_number}</LinkButton>
            </Note>
          )}
          <div className="grid grid-cols-2 gap-2">
            <PrimaryButton size="lg" disabled={mustWait} onClick={() => decide(actions.submit)}>
              Submit
            </PrimaryButton>
            <SecondaryButton size="lg" disabled={mustWait} onClick={() => decide(actions.approve)}>
              Approve
            </SecondaryButton>
          </div>
        </>
      )}
      {error && (
        // The error sticks to the top: the control that failed may be far down the column.
        <div className="sticky top-16 z-sticky lg:top-2">
          <FormError>{error}</FormError>
        </div>
      )}
      {onOpenEditor && (
        <SecondaryButton size="lg" onClick={onOpenEditor}>
          {state.editor_available ? 'Open document editor' : 'Open document'}
        </SecondaryButton>
      )}
      <ReviewSection
        title="Key points"
        action={
          <SecondaryButton
            size="sm"
            className="max-md:tap"
            disabled={busy}
            busy={actions.isSummaryBusy}
            onClick={actions.refreshSummary}
          >
            {summary?.present && !summary.stale ? 'Refresh' : 'Regenerate'}
          </SecondaryButton>
        }
      >
        <KeyPointsPanel summary={summary} />
      </ReviewSection>
      <ReviewSection title="Discussion">
        <ReviewComments comments={state.comments} empty="No comments yet." />
        {!approved && (
          <div className="grid gap-2">
            <input
              aria-label="Your name"
              placeholder="Your name"
              autoComplete="name"
              value={authorName}
              onChange={({ target }) => setAuthorName(target.value)}
              className={fieldClass}
            />
            <textarea
              ref={commentField}
              aria-label="Comment or request a change"
              placeholder="Comment or request a change"
              rows={3}
              value={comment}
              onChange={({ target }) => setComment(target.value)}
              className={`${fieldClass} h-auto! py-2`}
            />
            <SecondaryButton className="justify-self-end" disabled={busy || !comment.trim()} onClick={post}>
              Post comment
            </SecondaryButton>
          </div>
        )}
      </ReviewSection>
      {!approved && (
        <ReviewSection
          title="Upload a marked-up version"
          detail="PDF or Word. Becomes your latest draft — use Submit when it should go to the organization."
        >
          <FileButton
            label="Choose a file"
            accept={REVIEW_FILE_TYPES}
            disabled={mustWait}
            onFiles={([file]) => actions.upload(file)}
          />
        </ReviewSection>
      )}
      <ReviewSection
        title="Versions"
        detail="Click a version to preview it here."
        action={
          <SecondaryButton size="sm" className="max-md:tap" disabled={busy} onClick={actions.reload}>
            Refresh
          </SecondaryButton>
        }
      >
        <Versions state={state} shownId={shownId} onView={view} />
      </ReviewSection>
    </div>
  );
}

const Versions = ({ state, shownId, onView }: Pick<ReviewSidebarProps, 'state' | 'shownId' | 'onView'>) => (
  <ul className="-mx-2">
    {state.versions.map((version) => (
      <li key={version.id}>
        <button
          type="button"
          title={version.filename}
          aria-current={version.id === shownId}
          onClick={() => onView(version.id)}
          className="w-full rounded-md p-2 text-left transition-colors hover:bg-hover aria-[current=true]:bg-accent-soft"
        >
          <span className="figures font-medium">v{version.version_number}</span>{' '}
          {version.id === state.file_id && <span className="ml-1 font-medium text-2xs text-accent-ink">current</span>}
          <VersionOrigin version={version} />
        </button>
      </li>
    ))}
  </ul>
);
