/*
 * Turns what a person does with a company's documents into server calls, and gives the panel one
 * object of actions and state. Calls that alter files go through `change`, which runs them with
 * the token, puts a failure into the shared error and then reloads the lists; opening a file goes
 * through `run` alone. Uploads and kind changes also have a saving state each, so the screen can
 * tell which control is busy.
 */
import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { deleteFile, openStoredFile, renameFile, setDocumentKind, setFileSensitive } from '../../files/file-api';
import { describeSensitiveError, maySeeSensitive } from '../../files/sensitive';
import type { CompanyDocument, StoredFile } from '../../files/stored-file';
import { askConfirm, askPrompt } from '../../kit/pop-ups/ask';
import { useSaving } from '../../kit/use-saving';
import { isolate } from '../../lib/formats/names';
import type { TokenGetter } from '../../lib/requests/api';
import { startW9FromTemplate, uploadCompanyFiles } from './company-uploads';
import type { CompanyDocuments } from './use-company-documents';

export type DocumentActionInputs = {
  companyId: number;
  documents: CompanyDocuments;
  canManage: boolean;
  /** Called when an uploaded contract has changed the company's address. */
  onAddressSaved?: () => void;
  /** Without `onOpenDocument`, a file opens in a new tab. */
  onOpenDocument?: (fileId: number) => void;
};

/** The button that started the running upload: the picker above the files, the template's, or a slot's. */
type Uploader = 'picker' | 'template' | `slot ${string}`;

/** The copies at projects would otherwise stay open to everybody, without a row that says so. */
async function markCopies({ filename, copies }: CompanyDocument, getToken: TokenGetter) {
  // Waits for all copies, so one refusal doesn't keep the others from being marked. If several
  // fail, only the first is reported.
  const marked = await Promise.allSettled(copies.map(({ id }) => setFileSensitive(id, true, getToken)));
  const failed = marked.find(({ status }) => status === 'rejected');
  // Without copies, or when all were marked, `failed` is undefined and nothing is thrown.
  // Comparing the status once more also narrows the type, so that `reason` can be read below.
  if (failed?.status !== 'rejected') return;
  const why = describeSensitiveError(failed.reason);
  throw new Error(`A copy of ${isolate(filename)} at a project could not be marked, and is now listed too. ${why}`);
}

/** What can be done with a company's documents. All actions share one error line. */
export function useCompanyDocumentActions({ companyId, documents, canManage, ...callbacks }: DocumentActionInputs) {
  const { onAddressSaved, onOpenDocument } = callbacks;
  const { me, getToken } = useAuth();
  const [error, setError] = useState<string | null>(null);
  const [signedFile, setSignedFile] = useState<StoredFile | null>(null);
  const uploading = useSaving<Uploader>();
  const savingKind = useSaving();

  // A rejected action ends in `error` and not with the caller, so the returned promise still
  // resolves and `change` goes on to its reload. Without a token only the old error is cleared.
  async function run(action: (getToken: TokenGetter) => Promise<unknown>) {
    setError(null);
    if (getToken) await action(getToken).catch((failure) => setError(describeSensitiveError(failure)));
  }
  // A failed change reloads too: the first files of a batch may have been stored.
  const change: typeof run = (action) => run(action).then(documents.reload);

  async function rename({ id, filename }: StoredFile) {
    const name = await askPrompt({
      title: 'Rename file',
      message: `Enter a new name for “${isolate(filename)}”.`,
      defaultValue: filename,
      fieldLabel: 'File name',
      confirmLabel: 'Rename',
    });
    // A dismissed prompt, an empty name or the old name sends nothing and reloads nothing.
    if (name && name !== filename) await change((token) => renameFile(id, name, token));
  }

  async function toggleSensitive(file: CompanyDocument) {
    const { id, filename, sensitive } = file;
    // Only unmarking asks first, because it opens the file to more people.
    if (sensitive) {
      const isSure = await askConfirm({
        tone: 'accent',
        title: `Unmark ${isolate(filename)}?`,
        message: 'It will be stored unencrypted again and anyone who can see this vendor can open it.',
        confirmLabel: 'Unmark',
      });
      if (!isSure) return;
    }
    await change(async (token) => {
      await setFileSensitive(id, !sensitive, token);
      // `sensitive` is the state from before the click, so copies are marked only when the file
      // itself is being marked. If the call above fails, they are not touched; unmarking leaves
      // them as they are.
      if (!sensitive) await markCopies(file, token);
    });
  }

  async function remove({ id, filename }: StoredFile) {
    const isSure = await askConfirm({
      title: `Delete ${isolate(filename)}?`,
      message: 'This removes the document and its earlier versions. This cannot be undone.',
      confirmLabel: 'Delete',
    });
    if (isSure) await change((token) => deleteFile(id, token));
  }

  // A signed file isn't fetched at once. It is put into state, so that a version can be chosen,
  // until `closeSignedFile` clears it.
  const download = (file: StoredFile) =>
    file.signature_status === 'signed' ? setSignedFile(file) : run((token) => openStoredFile(file, token));

  return {
    canManage,
    error,
    uploader: uploading.busyWith,
    isSavingKind: savingKind.busy,
    /** The signed file of which the person is choosing a version to download. */
    signedFile,
    closeSignedFile: () => setSignedFile(null),
    openCompanyFile: (file: StoredFile) =>
      onOpenDocument ? onOpenDocument(file.id) : run((token) => openStoredFile(file, token, true)),
    // The second argument names the busy control: kind `w9` gives `slot w9`, no kind gives
    // `picker`.
    upload: (files: File[], kind?: string) =>
      uploading.save(
        () => change((token) => uploadCompanyFiles(files, { companyId, kind, getToken: token, onAddressSaved })),
        kind ? `slot ${kind}` : 'picker',
      ),
    // `onAddressSaved` isn't passed on, as a file of kind `w9` never has its address read.
    startFromTemplate: () =>
      uploading.save(() => change((token) => startW9FromTemplate({ companyId, getToken: token })), 'template'),
    // `takeKind` puts the server's answer into the loaded list at once, since the reload that
    // follows takes a while.
    setKind: ({ id }: StoredFile, kind: string) =>
      savingKind.save(() => change((token) => setDocumentKind(id, kind, token).then(documents.takeKind))),
    // Entries the person may not use become `false` and keep their place in the array. For
    // deletion the file's own `can_delete` wins, even when it is false; `canManage` counts only if
    // that is null or undefined.
    menuOf: (file: CompanyDocument) => [
      canManage && { label: 'Rename', onClick: () => rename(file) },
      { label: 'Download', onClick: () => download(file) },
      maySeeSensitive(me) && {
        label: file.sensitive ? 'Unmark sensitive' : 'Mark sensitive',
        onClick: () => toggleSensitive(file),
      },
      (file.can_delete ?? canManage) && { label: 'Delete', onClick: () => remove(file), danger: true },
    ],
  };
}
export type CompanyDocumentActions = ReturnType<typeof useCompanyDocumentActions>;
