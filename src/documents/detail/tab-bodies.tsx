import { type ReactNode, use } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { SignatureRecipients } from '../../esign/SignatureRecipients';
import { FileButton } from '../../files/FileButton';
import { FailedState, LoadingState } from '../../kit/states';
import type { Load } from '../../kit/use-load';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { addComment, deleteComment, editComment } from '../../records/comments/comment-api';
import { toPlatformComment } from '../../records/comments/comment-list';
import { type ChangeDraft, type CommentDraft, DetailCommentsPanel } from '../../records/comments/DetailCommentsPanel';
import { MentionMembersContext } from '../../records/comments/mention-members';
import { mentionedNames } from '../../records/comments/mentioned-names';
import { DetailActivityList } from '../../records/page/DetailActivityList';
import { SignaturePill } from '../library/document-cells';
import { documentDateTime } from '../library/document-labels';
import type { DetailActions } from './use-document-actions';
import type { DocumentData } from './use-document-data';

/** Keeps a list that is loading or has failed from reading as an empty one. */
export function Loaded<T>({
  load,
  what,
  children,
}: {
  load: Load<T>;
  what: string;
  children: (value: T) => ReactNode;
}) {
  if (load.value !== undefined) return children(load.value);
  if (!load.error) return <LoadingState label={`Loading ${what}…`} />;
  return <FailedState title={`The ${what} could not be loaded`} why={load.error} onRetry={load.reload} />;
}

export const ActivityBody = ({ fileId, data }: { fileId: number; data: DocumentData }) => (
  <div className="grid grid-cols-1 gap-4">
    <SignatureRecipients fileId={fileId} signature={data.signature} onResent={data.refresh} />
    <Loaded load={data.activity} what="activity">
      {(items) => (
        <DetailActivityList
          items={items.map(({ id, label, detail, actor, via, created_at }) => ({
            id: String(id),
            label,
            detail: detail || undefined,
            actor: actor || 'Plovrin',
            via: via ?? undefined,
            at: documentDateTime(created_at),
          }))}
        />
      )}
    </Loaded>
  </div>
);

export type BodyProps = { fileId: number; data: DocumentData; actions: DetailActions };

export const VersionsBody = ({ fileId, data, actions: { busy, uploadVersion, openVersion } }: BodyProps) => (
  <div className="grid gap-3">
    <FileButton label="Upload new version" busy={busy} onFiles={([file]) => uploadVersion(file)}>
      {busy ? 'Uploading…' : 'Upload new version'}
    </FileButton>
    <Loaded load={data.history} what="versions">
      {({ versions }) => (
        <ul className="-mx-2">
          {versions.map((version) => (
            <li key={version.id}>
              <button
                type="button"
                aria-current={version.id === fileId}
                onClick={() => openVersion(version)}
                className="w-full rounded-md px-2 py-2 text-left transition-colors hover:bg-hover aria-[current=true]:bg-accent-soft"
              >
                <span className="flex items-center justify-between gap-2 font-medium">
                  Version {version.version_number} <SignaturePill status={version.signature_status} />
                </span>
                <span className="figures block text-ink-2 text-xs">{documentDateTime(version.created_at)}</span>
              </button>
            </li>
          ))}
        </ul>
      )}
    </Loaded>
  </div>
);

export function CommentsBody({
  fileId,
  data: { history, activity },
  actions: { setError },
  ...draft
}: BodyProps & { draft: CommentDraft; onDraft: ChangeDraft }) {
  const { me, getToken } = useAuth();
  const members = use(MentionMembersContext);

  /** The panel keeps the typed text when this rejects. */
  async function send(write: (getToken: TokenGetter) => Promise<unknown>) {
    if (!getToken) throw new Error('Not signed in');
    setError(null);
    await write(getToken).catch((failure) => {
      setError(describeApiError(failure));
      throw failure;
    });
    history.reload();
    activity.reload();
  }

  return (
    <Loaded load={history} what="comments">
      {({ comments }) => (
        <DetailCommentsPanel
          {...draft}
          comments={comments.map((comment) => toPlatformComment(comment))}
          viewerUserId={me?.user.id}
          onSubmit={(body) => send((token) => addComment('file', fileId, body, token, mentionedNames(body, members)))}
          onEditComment={(id, body) => send((token) => editComment(id, body, token, mentionedNames(body, members)))}
          onDeleteComment={(id) => send((token) => deleteComment(id, token))}
        />
      )}
    </Loaded>
  );
}
