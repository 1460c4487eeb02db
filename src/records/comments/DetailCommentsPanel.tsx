import { type ComponentProps, type MouseEvent, useEffect, useRef, useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { askConfirm } from '../../kit/pop-ups/ask';
import { Initials } from '../Initials';
import { MentionTextarea } from './MentionTextarea';

export type DetailComment = {
  id: string;
  /** The server's own id: without one it can't be changed. */
  commentId?: number;
  authorUserId?: number | null;
  author: string;
  /** As it is shown. */
  at: string;
  body: string;
};

/** A comment that is being written, or is on its way to the server. */
export type CommentDraft = { text: string; isPosting: boolean };
export const NO_DRAFT: CommentDraft = { text: '', isPosting: false };

type Changes = {
  /** Both tell of a failure themselves and reject: what was typed then stays. */
  onEditComment?: (commentId: number, body: string) => Promise<unknown>;
  onDeleteComment?: (commentId: number) => Promise<unknown>;
};

type DetailCommentsPanelProps = Changes & {
  comments: DetailComment[];
  /** Kept by the owner: who goes away and comes back finds it again, and can't send it twice. */
  draft: CommentDraft;
  onDraft: (draft: CommentDraft) => void;
  /** Sends the trimmed text. Resolved, the draft is emptied; it tells of a failure itself and rejects. */
  onSubmit: (body: string) => Promise<unknown>;
  placeholder?: string;
  viewerUserId?: number | null;
};

/** The internal comments on a record. In a box with a height the list scrolls and the field for a new one stays. */
export function DetailCommentsPanel({
  comments,
  draft: { text, isPosting },
  onDraft,
  onSubmit,
  placeholder = 'Add an internal comment… Type @ to mention a teammate',
  viewerUserId,
  ...changes
}: DetailCommentsPanelProps) {
  /** What there was when a comment was last sent. */
  const [older, setOlder] = useState<DetailComment[]>();
  const [editedId, setEditedId] = useState<string | null>(null);
  const [busyId, setBusyId] = useState<string | null>(null);
  const newComment = useRef<HTMLTextAreaElement>(null);

  const post = async (press: MouseEvent) => {
    keepKeyboard(press, newComment.current);
    onDraft({ text, isPosting: true });
    setOlder(comments);
    try {
      await onSubmit(text.trim());
      onDraft(NO_DRAFT);
    } catch {
      // The text stays for another try.
      onDraft({ text, isPosting: false });
    }
  };
  const change = async (id: string, send: () => Promise<unknown> | undefined) => {
    setBusyId(id);
    try {
      await send();
      // Another comment may have been opened meanwhile.
      setEditedId((now) => (now === id ? null : now));
    } catch {
      // The editor stays open, the comment in the list.
    }
    setBusyId((now) => (now === id ? null : now));
  };

  return (
    <div className="flex min-h-0 flex-1 flex-col gap-4">
      {comments.length === 0 ? (
        <p className="text-ink-3">No comments yet.</p>
      ) : (
        <ul aria-label="Comments" className="-mx-1 min-h-0 flex-1 space-y-4 overflow-y-auto overscroll-contain px-1">
          {comments.map((comment) => {
            const { id, commentId, authorUserId } = comment;
            const isOwn = viewerUserId != null && authorUserId === viewerUserId;
            return (
              <Comment
                key={id}
                comment={comment}
                isOwn={isOwn}
                isBusy={id === busyId}
                isEdited={id === editedId}
                isNew={isOwn && older !== undefined && !older.some((one) => one.id === id)}
                onEdit={setEditedId}
                onSave={
                  isOwn && commentId !== undefined && changes.onEditComment
                    ? (body) => change(id, () => changes.onEditComment?.(commentId, body))
                    : undefined
                }
                onDelete={
                  isOwn && commentId !== undefined && changes.onDeleteComment
                    ? (press) => {
                        keepKeyboard(press, newComment.current);
                        return change(id, () => changes.onDeleteComment?.(commentId));
                      }
                    : undefined
                }
              />
            );
          })}
        </ul>
      )}
      <div className="shrink-0">
        <MentionTextarea
          ref={newComment}
          rows={3}
          aria-label="New comment"
          placeholder={placeholder}
          value={text}
          onValueChange={(typed) => onDraft({ text: typed, isPosting })}
          readOnly={isPosting}
        />
        <PrimaryButton className="mt-2 w-full" disabled={!text.trim()} busy={isPosting} onClick={post}>
          {isPosting ? 'Posting…' : 'Comment'}
        </PrimaryButton>
      </div>
    </div>
  );
}

/** Working disables or removes the pressed button. Who pressed it by keyboard would lose their place on the page. */
function keepKeyboard({ detail }: MouseEvent, field: HTMLElement | null) {
  if (detail === 0) field?.focus();
}

type CommentProps = {
  comment: DetailComment;
  isOwn: boolean;
  isBusy: boolean;
  isEdited: boolean;
  /** Just written by the viewer. */
  isNew: boolean;
  onEdit: (id: string | null) => void;
  onSave: ((body: string) => void) | undefined;
  onDelete: ((press: MouseEvent) => void) | undefined;
};

function Comment({ comment, isOwn, isBusy, isEdited, isNew, onEdit, onSave, onDelete }: CommentProps) {
  const { id, author, at, body } = comment;
  const row = useRef<HTMLLIElement>(null);
  const wasEdited = useRef(false);
  useEffect(() => {
    // The editor took the focus away with it.
    if (wasEdited.current && !isEdited && document.activeElement === document.body) {
      row.current?.querySelector('button')?.focus();
    }
    wasEdited.current = isEdited;
  }, [isEdited]);

  useEffect(() => {
    // In a long list it may arrive out of sight.
    if (isNew) row.current?.scrollIntoView?.({ block: 'nearest' });
  }, [isNew]);

  const remove = async (press: MouseEvent) => {
    const isSure = await askConfirm({
      title: 'Delete comment?',
      message: 'This removes it for everyone. If it was mirrored to chat or Slack, that copy goes too.',
      confirmLabel: 'Delete',
      tone: 'danger',
    });
    if (isSure) onDelete?.(press);
  };

  return (
    <li ref={row} className="flex gap-2.5">
      <Initials name={author} look={isOwn ? 'accent' : 'plain'} />
      <div className="min-w-0 flex-1">
        {isEdited && onSave ? (
          <CommentEditor body={body} isBusy={isBusy} onSave={onSave} onCancel={() => onEdit(null)} />
        ) : (
          <>
            <p className="whitespace-pre-wrap text-ink [overflow-wrap:anywhere]">{body}</p>
            <p className="mt-0.5 text-ink-3 text-xs">
              {author} · {at}
              {onSave && (
                <>
                  {'\u00a0· '}
                  <ChangeButton disabled={isBusy} onClick={() => onEdit(id)}>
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

type CommentEditorProps = { body: string; isBusy: boolean; onSave: (body: string) => void; onCancel: () => void };

function CommentEditor({ body, isBusy, onSave, onCancel }: CommentEditorProps) {
  const [text, setText] = useState(body);
  const field = useRef<HTMLTextAreaElement>(null);
  useEffect(() => {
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
        onValueChange={setText}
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
