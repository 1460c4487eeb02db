/*
 * Lists the documents attached to a work and lets the viewer open, delete, upload or tick them for
 * an e-signature. The document list belongs to the parent: an upload or a delete is reported
 * through a callback, and the rows change when a new work comes in. Two kinds of id are in play,
 * the document's own string id and the numeric file id that fileIdOf derives from it. Ticks are
 * kept as file ids and are checked against the current documents on each render.
 */
import { use, useState } from 'react';
import { AuthContext } from '../../auth/AuthProvider';
import { RequestSignatureContext } from '../../esign/signature-contexts';
import { signatureStatusLabel, signatureStatusTone } from '../../esign/signature-labels';
import { FileButton } from '../../files/FileButton';
import { uploadFile } from '../../files/file-api';
import { uploadInTurn } from '../../files/upload-in-turn';
import { SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { TickBox } from '../../kit/fields/TickBox';
import { UploadCloudIcon } from '../../kit/icons';
import { RowActions } from '../../kit/pop-ups/RowActions';
import { StatusPill } from '../../kit/StatusPill';
import { useSaving } from '../../kit/use-saving';
import { isApiConfigured } from '../../lib/build-settings';
import type { TokenGetter } from '../../lib/requests/api';
import { isLiveId, liveNumber } from '../../state/ids';
import type { PlatformWork, WorkDocument } from '../../state/work';

export type WorkDocumentActions = {
  /**
   * Takes the numeric file id, unlike onDeleteDocument, which takes the document's own string id.
   */
  onOpenDocument?: (fileId: number) => void;
  onDeleteDocument?: (documentId: string) => void;
  /** Also called after a failed upload, because the files before the failed one are stored. */
  onDocumentUploaded?: (outcome: { isComplete: boolean }) => void;
};

/** The id of a document's file on the server. A sample document has none. */
const fileIdOf = ({ id }: WorkDocument) => (/^\d+$/.test(id) && Number(id)) || null;

/**
 * canManage governs uploading alone. Deleting depends on each document's canDelete, and opening on
 * whether a handler was given.
 */
export function WorkDocumentsPanel(props: WorkDocumentActions & { work: PlatformWork; canManage: boolean }) {
  const { work, canManage, onOpenDocument, onDeleteDocument, onDocumentUploaded } = props;
  const { documents } = work;
  // The panel also renders without an auth provider. getToken is then undefined, which turns
  // uploading off.
  const { getToken } = use(AuthContext) ?? {};
  const requestSignature = use(RequestSignatureContext);
  const { busy, error, save } = useSaving();
  // Holds file ids, not positions, so that the ticks stay with their documents when the list is
  // reordered.
  const [ticked, setTicked] = useState<number[]>([]);
  // A ticked document may have been deleted since.
  const fileIds = ticked.filter((id) => documents.some((document) => fileIdOf(document) === id));
  // Uploading needs the right to manage, a configured API, a token getter and a work that exists
  // on the server. Having getToken in this chain also lets TypeScript treat it as defined where
  // the upload button uses it.
  const canUpload = canManage && isApiConfigured && getToken && isLiveId(work.id);

  // Takes the token getter as an argument, because getToken may be undefined in this scope and is
  // known to exist only behind canUpload.
  const upload = async (files: File[], token: TokenGetter) => {
    // Ties the files to this work. liveNumber needs a live id, which canUpload has checked before
    // the button is shown. `as const` keeps the strings as literal types.
    const target = { purpose: 'work_attachment', subjectType: 'work', subjectId: liveNumber(work.id) } as const;
    // save wraps the whole batch, so busy and error cover all files of one choice together, and
    // its result tells whether the batch went through.
    const isComplete = await save(() => uploadInTurn(files, (file) => uploadFile(file, target, token)));
    onDocumentUploaded?.({ isComplete });
  };

  // The signature request sends fileIds, not ticked, so a file deleted after it was ticked is left
  // out. The button is disabled while nothing valid is ticked. Changes to a tick box also start
  // from fileIds, which drops stale ids from the state at the next click.
  return (
    <div className="grid grid-cols-1 gap-3 p-4">
      <div className="flex flex-wrap justify-end gap-2 empty:hidden">
        {documents.length > 0 && (
          <SecondaryButton disabled={fileIds.length === 0} onClick={() => requestSignature({ fileIds })}>
            Send for e-signature
          </SecondaryButton>
        )}
        {canUpload && (
          <FileButton multiple label="Upload documents" busy={busy} onFiles={(files) => upload(files, getToken)}>
            <UploadCloudIcon size={14} className="text-ink-3" />
            {busy ? 'Uploading…' : 'Upload'}
          </FileButton>
        )}
      </div>
      <FormError>{error}</FormError>
      {documents.length === 0 ? (
        <p className="py-6 text-center text-ink-3">
          {canUpload ? 'No documents yet. Upload a file to attach it to this project.' : 'No documents yet.'}
        </p>
      ) : (
        <ul aria-label="Documents" className="-mb-2 divide-y divide-line">
          {documents.map((document) => {
            // id stays a string here, for the list key and for deleting.
            const { id, name, type, date, signatureStatus, canDelete } = document;
            // An id of digits alone gives a number, so "42" becomes 42, while "doc-1" gives null.
            // With null the row has no tick box and its name is plain text, not a button.
            const fileId = fileIdOf(document);
            // May be empty, in which case the row shows no status pill.
            const signature = signatureStatusLabel(signatureStatus);
            return (
              <li key={id} className="flex min-h-13 items-center gap-3 py-2">
                {fileId && (
                  <label className="-m-2 flex p-2">
                    <TickBox
                      name={`Select ${name}`}
                      checked={fileIds.includes(fileId)}
                      onChange={(isOn) =>
                        setTicked(isOn ? [...fileIds, fileId] : fileIds.filter((one) => one !== fileId))
                      }
                    />
                  </label>
                )}
                <div className="min-w-0 flex-1 [overflow-wrap:anywhere]">
                  {fileId && onOpenDocument ? (
                    <button
                      type="button"
                      className="text-left font-medium hover:underline"
                      onClick={() => onOpenDocument(fileId)}
                    >
                      {name}
                    </button>
                  ) : (
                    <p className="font-medium">{name}</p>
                  )}
                  <p className="flex flex-wrap items-center gap-x-2 text-ink-2 text-xs">
                    {type} · {date}
                    {signature && <StatusPill tone={signatureStatusTone(signatureStatus)}>{signature}</StatusPill>}
                  </p>
                </div>
                <RowActions
                  name={name}
                  actions={[
                    canDelete &&
                      onDeleteDocument && { label: 'Delete', danger: true, onClick: () => onDeleteDocument(id) },
                  ]}
                />
              </li>
            );
          })}
        </ul>
      )}
    </div>
  );
}
