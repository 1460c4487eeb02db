/*
 * Manages the documents of one employee: listing, uploading, typing, marking as sensitive,
 * deleting and sending for signature. The list comes from the server and is never edited locally:
 * uploads, type changes, marks and deletions go through one helper that reports a failure and then
 * loads the list again. Ticked rows are kept as ids beside the list and compared with it on each
 * render. The signature request itself is handed to a function from context, and a change of the
 * signature revision from context is tied to a reload.
 */
import { use, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { RequestSignatureContext, SignatureRevisionContext } from '../../esign/signature-contexts';
import { signatureStatusLabel, signatureStatusTone } from '../../esign/signature-labels';
import { FileButton } from '../../files/FileButton';
import {
  deleteFile,
  listFiles,
  openStoredFile,
  type StoredFile,
  setDocumentKind,
  setFileSensitive,
  uploadFile,
} from '../../files/file-api';
import { SensitiveBadge } from '../../files/SensitiveBadge';
import {
  describeSensitiveError,
  EMPLOYEE_DOCUMENT_KINDS,
  employeeKindLabel,
  maySeeSensitive,
} from '../../files/sensitive';
import { uploadInTurn } from '../../files/upload-in-turn';
import { PrimaryButton } from '../../kit/Button';
import { AppSelect } from '../../kit/fields/AppSelect';
import { FormError } from '../../kit/fields/Field';
import { RowCheckbox } from '../../kit/list/RowCheckbox';
import { askConfirm, confirmDelete } from '../../kit/pop-ups/ask';
import { RowActions } from '../../kit/pop-ups/RowActions';
import { StatusPill } from '../../kit/StatusPill';
import { Surface } from '../../kit/Surface';
import { EmptyState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { useOnChange } from '../../kit/use-on-change';
import { useUnseenWrites } from '../../kit/use-unseen-writes';
import { formatDate } from '../../lib/formats/dates';
import { documentSizeLabel } from '../../lib/formats/file-sizes';
import { isolate } from '../../lib/formats/names';
import { TabHeading, type TabProps, TabRows } from './tab-parts';

/**
 * The empty value stands for a document without a kind. It is turned into null for an upload and
 * into "none" for a change of an existing file, because the two calls express it differently.
 */
const EMPLOYEE_DOCUMENT_TYPE_OPTIONS = [
  { value: '', label: 'Other document' },
  ...EMPLOYEE_DOCUMENT_KINDS.map(({ id, label }) => ({ value: id, label })),
];

/**
 * Needed only in this direction: marking a file as sensitive happens without a question, while
 * unmarking opens it to more people.
 */
const confirmUnmark = ({ filename }: StoredFile) =>
  askConfirm({
    title: `Unmark ${isolate(filename)}?`,
    message: 'It will be stored unencrypted and anyone in People can open it.',
    confirmLabel: 'Unmark',
    tone: 'accent',
  });

/**
 * Two separate rights apply here. canManage opens uploading and the choice of type, while marking
 * as sensitive depends on what maySeeSensitive says of the signed-in user. Ticking, downloading
 * and sending are offered without either.
 */
export function EmployeeDocumentsTab({ employee, getToken, canManage }: TabProps & { canManage: boolean }) {
  const { me } = useAuth();
  const requestSignature = use(RequestSignatureContext);
  const files = useLoad(() => listFiles('employee', employee.id, getToken), [employee.id, getToken]);
  useUnseenWrites(files.reload);
  // The signature pills are drawn from the status inside the loaded file records, so they can only
  // change when the list is loaded again.
  useOnChange(use(SignatureRevisionContext), files.reload);
  const [tickedIds, setTickedIds] = useState<number[]>([]);
  // Applies to the next upload and is not reset afterwards, so several batches of the same type
  // need one choice.
  const [nextKind, setNextKind] = useState('');
  const [isUploading, setIsUploading] = useState(false);
  const [isChangingKind, setIsChangingKind] = useState(false);
  const [error, setError] = useState('');
  // Drops ids that are no longer in the list. If 4 and 7 are ticked and 4 is deleted, the reload
  // leaves only 7 here, and Send passes on 7 alone. While no list is loaded, nothing counts as
  // ticked. Use this rather than tickedIds, which may still hold old ids until the next tick
  // replaces it.
  const ticked = tickedIds.filter((id) => files.value?.some((file) => file.id === id));

  // Also used directly by Download, which changes nothing in the list and so needs no reload.
  const showFailure = (failure: unknown) => setError(describeSensitiveError(failure));
  /** The list is loaded again after a failure too, because some of several uploads may have arrived. */
  async function write(request: Promise<unknown>) {
    // The request is already running when it arrives here, so this clears the message of an
    // earlier action, not of this one.
    setError('');
    // The failure is turned into a message and goes no further, so the promise of write still
    // resolves. The callers rely on this to clear their busy flags on the following line without a
    // finally.
    await request.catch(showFailure);
    // Not awaited: a caller may clear its busy flag before the new list has arrived.
    files.reload();
  }
  async function upload(chosen: File[]) {
    // Built once per batch, so all files of one choice get the same kind, even though they are
    // sent separately.
    const target = {
      purpose: 'employee_document',
      subjectType: 'employee',
      subjectId: employee.id,
      documentKind: nextKind || null,
    } as const;
    setIsUploading(true);
    await write(uploadInTurn(chosen, (file) => uploadFile(file, target, getToken)));
    setIsUploading(false);
  }
  // One flag serves the whole list, so the type selects of all rows are disabled while a single
  // change is being saved.
  async function changeKind({ id }: StoredFile, kind: string) {
    setIsChangingKind(true);
    await write(setDocumentKind(id, kind || 'none', getToken));
    setIsChangingKind(false);
  }
  async function toggleSensitive(file: StoredFile) {
    // A refusal ends here, before any request, and leaves the earlier error message and the list
    // as they are.
    if (file.sensitive && !(await confirmUnmark(file))) return;
    await write(setFileSensitive(file.id, !file.sensitive, getToken));
  }
  async function remove(file: StoredFile) {
    if (await confirmDelete(isolate(file.filename))) await write(deleteFile(file.id, getToken));
  }

  // A plain function called from rows.map, not a component. It reads the state of the tab
  // directly, and hooks must not be used inside it.
  function row(file: StoredFile) {
    const { id, filename, sensitive, document_kind: kind, signature_status: signature } = file;
    // A kind without a known label is shown as "Other document" in the select, whose options hold
    // only the known kinds; readers who cannot manage see no type at all in that case.
    const kindLabel = employeeKindLabel(kind);
    return (
      <li key={id} className="flex flex-wrap items-center gap-x-3 gap-y-1.5 py-2.5 pr-3 pl-4 text-sm">
        <RowCheckbox
          label={`Select ${filename}`}
          checked={ticked.includes(id)}
          onChange={() => setTickedIds(ticked.includes(id) ? ticked.filter((other) => other !== id) : [...ticked, id])}
        />
        <div className="min-w-0 flex-1 basis-48">
          <p className="line-clamp-2 font-medium [overflow-wrap:anywhere]">{filename}</p>
          <p className="figures text-ink-3 text-xs">
            {documentSizeLabel(file.size)} · {formatDate(file.created_at)}
          </p>
        </div>
        <div className="ml-auto flex flex-wrap items-center justify-end gap-2">
          {sensitive && <SensitiveBadge />}
          {signatureStatusLabel(signature) && (
            <StatusPill tone={signatureStatusTone(signature)}>{signatureStatusLabel(signature)}</StatusPill>
          )}
          {canManage ? (
            <AppSelect
              size="sm"
              className="w-48"
              aria-label={`Document type for ${filename}`}
              value={kind && kindLabel ? kind : ''}
              options={EMPLOYEE_DOCUMENT_TYPE_OPTIONS}
              disabled={isChangingKind}
              onChange={(chosen) => changeKind(file, chosen)}
            />
          ) : (
            kindLabel && <span className="text-ink-2 text-xs">{kindLabel}</span>
          )}
          <RowActions
            name={filename}
            actions={[
              { label: 'Download', onClick: () => openStoredFile(file, getToken).catch(showFailure) },
              maySeeSensitive(me) && {
                label: sensitive ? 'Unmark sensitive' : 'Mark sensitive',
                // The file as drawn in this row decides the direction, so the label and the action
                // agree. For the entry after this one, an explicit can_delete on the file outranks
                // canManage: false hides Delete even from a manager, and canManage counts only
                // when the field is null or missing.
                onClick: () => toggleSensitive(file),
              },
              (file.can_delete ?? canManage) && { label: 'Delete', danger: true, onClick: () => remove(file) },
            ]}
          />
        </div>
      </li>
    );
  }

  // The upload button is shown only with canManage, so other readers must not be told to add
  // something.
  const hint = canManage
    ? 'Add an offer letter, contract, or other PDF to get started.'
    : 'Documents for this person will show up here.';
  // The count beside the title stays blank until a list has loaded, instead of showing a zero that
  // may be wrong.
  return (
    <>
      <TabHeading
        title={
          <>
            Documents <span className="figures font-normal text-ink-3">{files.value?.length}</span>
          </>
        }
        detail={`Prepare, send, and track ${isolate(employee.first_name) || 'this employee'}'s employee documents.`}
      >
        {canManage && (
          <>
            <span title="Tax and bank forms are encrypted and only open to roles allowed to view sensitive documents.">
              <AppSelect
                className="h-8! w-36 sm:w-44"
                aria-label="Document type"
                value={nextKind}
                options={EMPLOYEE_DOCUMENT_TYPE_OPTIONS}
                disabled={isUploading}
                onChange={setNextKind}
              />
            </span>
            <FileButton label="Upload documents" multiple busy={isUploading} onFiles={upload}>
              {isUploading ? 'Uploading…' : 'Add new document'}
            </FileButton>
          </>
        )}
        <PrimaryButton disabled={ticked.length === 0} onClick={() => requestSignature({ fileIds: ticked })}>
          Send
        </PrimaryButton>
      </TabHeading>
      <FormError>{error}</FormError>
      <TabRows
        load={files}
        loadingLabel="Loading documents…"
        empty={<EmptyState title="No documents yet" detail={hint} />}
      >
        {(rows) => (
          <Surface>
            <ul aria-label="Documents" className="divide-y divide-line">
              {rows.map(row)}
            </ul>
          </Surface>
        )}
      </TabRows>
    </>
  );
}
