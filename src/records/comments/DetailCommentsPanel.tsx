import { type ComponentProps, type MouseEvent, useEffect, useRef, useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { isFocusLost } from '../../kit/focus';
import { askConfirm } from '../../kit/pop-ups/ask';
import { useSaving } from '../../kit/use-saving';
import { useTyped } from '../../kit/use-typed';
import { isolate } from '../../lib/formats/names';
import { useTimeAgo } from '../../lib/formats/now';
import { duringPress } from '../../lib/requests/presses';
import { Initials } from '../Initials';
import { MentionTextarea } from './MentionTextarea';

export type DetailComment = {
  id: string;
  /** The comment's id in the API. A comment without `commentId` can't be edited or deleted. */
  commentId?: number;
  authorUserId?: number | null;
  author: string;
  /** A time, or a text to show for it. */
  at: string;
  /** The work that the comment is about, where comments on several stand together. */
  workName?: string;
  body: string;
};

/** A comment that is being typed or posted, and the older one that is being edited. */
export type CommentDraft = {
  text: string;
  isPosting: boolean;
  edited: { id: string; text: string; isChanged: boolean } | null;
};
export const NO_DRAFT: CommentDraft = { text: '', isPosting: false, edited: null };
/** Changes the draft as it is by then: the person may go on typing while a comment is on its way. */
export type ChangeDraft = (change: (now: CommentDraft) => CommentDraft) => void;

/** The draft on a record, such as "work live-7". It waits for its writer, who may look at something else meanwhile. */
export const useCommentDraft = (record: string) =>
  useTyped(`comment on ${record}`, NO_DRAFT, ({ text, edited }) => text.trim() !== '' || edited?.isChanged === true);

type DetailCommentsPanelProps = {
  comments: DetailComment[];
  /** The parent holds the draft, so that it survives leaving the panel and can't be posted twice. */
  draft: CommentDraft;
  onDraft: ChangeDraft;
  /**
   * Posts the trimmed text. It must report a failure itself and then reject; the draft is cleared only on success.
   * Without `onSubmit`, there is no field for a new comment.
   */
  onSubmit?: (body: string) => Promise<unknown>;
  /** Like `onSubmit`, both must report a failure themselves and then reject, so that the panel keeps the typed text. */
  onEditComment?: (commentId: number, body: string) => Promise<unknown>;
  onDeleteComment?: (commentId: number) => Promise<unknown>;
  placeholder?: string;
  viewerUserId?: number | null;
};

/** The internal comments on a record. In a container of fixed height, the list scrolls and the input stays in view. */
export function DetailCommentsPanel({
  comments,
  draft: { text, isPosting, edited },
  onDraft,
  onSubmit,
  placeholder = 'Add an internal comment… Type @ to mention a teammate',
  viewerUserId,
  onEditComment,
  onDeleteComment,
}: DetailCommentsPanelProps) {
  /** The comments that existed at the last post. They tell which comment is the new one. */
  const [older, setOlder] = useState<DetailComment[]>();
  const newComment = useRef<HTMLTextAreaElement>(null);
  const form = useRef({});

  const post = async (press: MouseEvent) => {
    keepKeyboard(press, newComment.current);
    onDraft((now) => ({ ...now, isPosting: true }));
    setOlder(comments);
    try {
      await duringPress(form.current, () => onSubmit?.(text.trim()));
      form.current = {};
      onDraft((now) => ({ ...now, text: '', isPosting: false }));
    } catch {
      // The text stays for another try.
      onDraft((now) => ({ ...now, isPosting: false }));
    }
  };

  /** Closes the editor only if it still shows this comment: the user may have opened another meanwhile. */
  const closeEditor = (id: string) => onDraft((now) => (now.edited?.id === id ? { ...now, edited: null } : now));

  function saverOf({ id, commentId }: DetailComment) {
    if (commentId === undefined || !onEditComment) return undefined;
    return async (body: string) => {
      await onEditComment(commentId, body);
      closeEditor(id);
    };
  }

  function removerOf({ id, commentId }: DetailComment) {
    if (commentId === undefined || !onDeleteComment) return undefined;
    return async (press: MouseEvent) => {
      keepKeyboard(press, newComment.current);
      await onDeleteComment(commentId);
      closeEditor(id);
    };
  }

  return (
    <div className="flex min-h-0 flex-1 flex-col gap-4">
      {comments.length === 0 ? (
        <p className="text-ink-3">No comments yet.</p>
      ) : (
        <ul aria-label="Comments" className="-m-1 min-h-0 flex-1 space-y-4 overflow-y-auto overscroll-contain p-1">
          {comments.map((comment) => {
            const { id, authorUserId } = comment;
            const isOwn = viewerUserId != null && authorUserId === viewerUserId;
            return (
              <Comment
                key={id}
                comment={comment}
                isOwn={isOwn}
                editedText={id === edited?.id ? edited.text : null}
                isNew={isOwn && older !== undefined && !older.some((one) => one.id === id)}
                onEdit={(next) => {
                  const edited = next === null ? null : { id, text: next, isChanged: next !== comment.body };
                  onDraft((now) => ({ ...now, edited }));
                }}
                onSave={isOwn ? saverOf(comment) : undefined}
                onDelete={isOwn ? removerOf(comment) : undefined}
              />
            );
          })}
        </ul>
      )}
      {onSubmit && (
        <div className="shrink-0">
          <MentionTextarea
            ref={newComment}
            rows={3}
            aria-label="New comment"
            placeholder={placeholder}
            value={text}
            onValueChange={(typed) => onDraft((now) => ({ ...now, text: typed }))}
            readOnly={isPosting}
          />
          <PrimaryButton className="mt-2 w-full" disabled={!text.trim()} busy={isPosting} onClick={post}>
            {isPosting ? 'Posting…' : 'Comment'}
          </PrimaryButton>
        </div>
      )}
    </div>
  );
}

/** Focuses `field` after a keyboard press, because the pressed button is about to be disabled or removed. */
function keepKeyboard({ detail }: MouseEvent, field: HTMLElement | null) {
  if (detail === 0) field?.focus();
}

type CommentProps = {
  comment: DetailComment;
  isOwn: boolean;
  /** The new text while the comment is being edited, else null. */
  editedText: string | null;
  /** Whether the viewer has just posted this comment. */
  isNew: boolean;
  onEdit: (text: string | null) => void;
  onSave: ((body: string) => Promise<void>) | undefined;
  onDelete: ((press: MouseEvent) => Promise<void>) | undefined;
};

function Comment({ comment, isOwn, editedText, isNew, onEdit, onSave, onDelete }: CommentProps) {
  const { author, at, workName, body } = comment;
  const timeAgo = useTimeAgo();
  const isEdited = editedText !== null;
  // The parent component shows why a change failed.
  const { busy: isBusy, save } = useSaving();
  const row = useRef<HTMLLIElement>(null);
  const wasEdited = useRef(false);
  useEffect(() => {
    // Closing the editor loses the focus, so it moves to the comment's first button.
    if (wasEdited.current && !isEdited && isFocusLost()) {
      row.current?.querySelector('button')?.focus();
    }
    wasEdited.current = isEdited;
  }, [isEdited]);

  useEffect(() => {
    // In a long list, a new comment may be added out of view.
    if (isNew) row.current?.scrollIntoView?.({ block: 'nearest' });
  }, [isNew]);

  const remove = async (press: MouseEvent) => {
    const isSure = await askConfirm({
      title: 'Delete comment?',
      message: 'This removes it for everyone. If it was mirrored to chat or Slack, that copy goes too.',
      confirmLabel: 'Delete',
      tone: 'danger',
    });
    if (isSure) await save(() => onDelete?.(press));
  };

  return (
    <li ref={row} className="flex gap-2.5">
      <Initials name={author} look={isOwn ? 'accent' : 'plain'} />
      <div className="min-w-0 flex-1">
        {isEdited && onSave ? (
          <CommentEditor
            text={editedText}
            onText={onEdit}
            isBusy={isBusy}
            onSave={(text) => save(() => onSave(text))}
            onCancel={() => onEdit(null)}
          />
        ) : (
          <>
            <p className="whitespace-pre-wrap text-ink [overflow-wrap:anywhere]">{body}</p>
            <p className="mt-0.5 text-ink-3 text-xs">
              {isolate(author)} · {timeAgo(at)}
              {workName && ` · on ${isolate(workName)}`}
              {onSave && (
                <>
                  {'\u00a0· '}
                  <ChangeButton disabled={isBusy} onClick={() => onEdit(body)}>
                    Edit
                  </ChangeButton>
                </>
              )}
              {onDelete && (
                <>
                  {'\u00a0· '}
                  <ChangeButton disabled={isBusy} onClick={remove}>
                    Delete
                  </ChangeButton>
                </>
              )}
            </p>
          </>
        )}
      </div>
    </li>
  );
}

type CommentEditorProps = {
  text: string;
  onText: (text: string) => void;
  isBusy: boolean;
  onSave: (body: string) => void;
  onCancel: () => void;
};

function CommentEditor({ text, onText, isBusy, onSave, onCancel }: CommentEditorProps) {
  const field = useRef<HTMLTextAreaElement>(null);
  useEffect(() => {
    // The pressed "Edit" is gone. Somebody who comes back to the panel keeps the focus where it is.
    if (!isFocusLost()) return;
    field.current?.focus();
    field.current?.setSelectionRange(field.current.value.length, field.current.value.length);
  }, []);
  const save = (press: MouseEvent) => {
    keepKeyboard(press, field.current);
    onSave(text.trim());
  };
  return (
    <>
      <MentionTextarea
        ref={field}
        rows={3}
        aria-label="Edit comment"
        value={text}
        onValueChange={onText}
        readOnly={isBusy}
      />
      <div className="mt-2 flex gap-2">
        <PrimaryButton size="sm" disabled={!text.trim()} busy={isBusy} onClick={save}>
          {isBusy ? 'Saving…' : 'Save'}
        </PrimaryButton>
        <SecondaryButton size="sm" disabled={isBusy} onClick={onCancel}>
          Cancel
        </SecondaryButton>
      </div>
    </>
  );
}

const ChangeButton = (props: ComponentProps<'button'>) => (
  <button
    type="button"
    className="-m-1 p-1 hover:text-ink hover:underline disabled:pointer-events-none disabled:opacity-45"
    {...props}
  />
);
