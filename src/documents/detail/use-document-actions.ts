import { use, useEffect, useRef, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { fileSignature } from '../../esign/signature-api';
import { RequestSignatureContext } from '../../esign/signature-contexts';
import { signedBy } from '../../esign/signature-records';
import {
  type FileVersion,
  type LibraryDocument,
  listDocuments,
  listFileVersions,
  openStoredFile,
  setFileSensitive,
  uploadFile,
  voidDocument,
} from '../../files/file-api';
import { describeSensitiveError } from '../../files/sensitive';
import { newVersionOf } from '../../files/stored-file';
import { askConfirm } from '../../kit/pop-ups/ask';
import { useIsMounted, useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { asShown } from '../../lib/requests/same-record';
import { batchOfSelection } from '../library/batches/batches';
import { readBatchAccess } from '../library/batches/use-sending';
import type { DocumentData } from './use-document-data';
import { awaitNewVersion } from './versions';

export type DocumentCallbacks = {
  /** The caller makes this document the open one: a new version, an older one, or a reloaded copy. */
  onOpened: (document: LibraryDocument) => void;
  onRefreshList: () => void;
  /** Asks first, and rejects when the document could not be deleted. */
  onDelete: () => unknown;
};

/**
 * What can be done to a document, with the page's one error line and its one busy flag. Where an action resolves to a
 * boolean, it tells whether the action succeeded.
 */
export type DetailActions = {
  busy: boolean;
  error: string | null;
  setError: (why: string | null) => void;
  toggleSensitive: () => Promise<void>;
  isSending: boolean;
  /** Hands the document on for e-signature. */
  send: () => Promise<boolean>;
  uploadVersion: (file: File) => Promise<boolean>;
  markVoid: () => Promise<boolean>;
  remove: () => Promise<void>;
  /** Whether the person has picked the open version in the list of versions. */
  isVersionChosen: boolean;
  openVersion: (version: FileVersion) => void;
  download: () => Promise<boolean>;
  /** Opens the version that a write has made. */
  openWritten: (fileId: number) => Promise<boolean>;
  /** Opens a version that somebody else has made. */
  openFound: (fileId: number) => Promise<boolean>;
  /** Opens what the office editor has stored. An older version may have been edited, so `newestId` tells what is new. */
  openEdited: (newestId?: number) => Promise<boolean>;
};

export function useDocumentActions(
  document: LibraryDocument,
  { history, signature, signing, refresh }: DocumentData,
  { onOpened, onRefreshList, onDelete }: DocumentCallbacks,
): DetailActions {
  const { getToken } = useAuth();
  const { id, filename, sensitive } = document;
  const requestSignature = use(RequestSignatureContext);
  const { busy, save } = useSaving();
  const sending = useSaving();
  /** The version that the person has picked in the list of versions. */
  const [chosenId, setChosenId] = useState<number | null>(null);
  const [failure, setFailure] = useState<{ id: number; why: string } | null>(null);
  if (failure && failure.id !== id) setFailure(null);
  const setError = (why: string | null) => setFailure(why === null ? null : { id, why });

  // A slow answer must not bring back a document or a version that the person has left.
  const isMounted = useIsMounted();
  const shownId = useRef(id);
  useEffect(() => {
    shownId.current = id;
  });
  const isStillShown = () => isMounted.current && shownId.current === id;

  /** Resolves to whether the action succeeded. */
  async function attempt(action: (getToken: TokenGetter) => unknown, describe = describeApiError) {
    if (!getToken) return false;
    setError(null);
    try {
      await action(getToken);
      return true;
    } catch (thrown) {
      setError(describe(thrown));
      return false;
    }
  }

  /** Reads a version as it is stored now. The library lists only the newest one. */
  async function readStored(fileId: number, getToken: TokenGetter): Promise<LibraryDocument | undefined> {
    const listed = (await listDocuments(getToken)).find((row) => row.id === fileId);
    if (listed) return listed;
    const older = (await listFileVersions(id, getToken)).find((version) => version.id === fileId);
    return older && { ...document, ...older };
  }

  async function openStored(fileId: number, getToken: TokenGetter) {
    const found = await readStored(fileId, getToken);
    if (found && isStillShown()) onOpened(found);
  }

  /** After a write, everything loads again, also when the written version could not be opened. */
  const reopen = (fileId: number, getToken: TokenGetter) =>
    openStored(fileId, getToken).finally(() => {
      refresh();
      // The library reloads last: its list names only the new version, and the page would still show the one before.
      onRefreshList();
    });

  /** Runs a write that gives the id of the file to open afterwards. */
  const change = (write: (getToken: TokenGetter) => Promise<number>, describe = describeApiError) =>
    save(() => attempt(async (getToken) => reopen(await write(getToken), getToken), describe));

  /** A document of a private batch stays shared with the same people. */
  async function requestWithSharing(getToken: TokenGetter) {
    const chosen = { fileIds: [id], isVersionChosen: chosenId === id };
    const batch = batchOfSelection([document]);
    if (batch?.visibility !== 'private') return requestSignature(chosen);
    const access = await readBatchAccess(batch, getToken);
    if (isStillShown()) {
      requestSignature({ ...chosen, batchName: batch.title, visibility: 'private', access });
    }
  }

  /** A void document loses what was signed, so nobody voids a signature that the page has not shown. */
  async function voidAsShown(getToken: TokenGetter) {
    await asShown({
      shown: signature,
      read: () => fileSignature(id, getToken),
      sees: (now) => [now?.status === 'signed', signedBy(now)],
      show(now) {
        signing.put(now);
        if (isStillShown()) onOpened({ ...document, signature_status: now?.status ?? null });
      },
      what: 'The signing of this document',
    });
    await voidDocument(id, getToken);
    return id;
  }

  /** The list of versions stands below the button, so the upload follows the newest one that it shows. */
  async function uploadOver(file: File, getToken: TokenGetter) {
    const shown = history.value?.versions;
    if (shown) {
      await asShown({
        shown,
        read: () => listFileVersions(id, getToken),
        sees: ([newest]) => newest?.id,
        show: refresh,
        what: 'This document',
      });
    }
    const uploaded = await uploadFile(file, newVersionOf(document), getToken);
    return uploaded.id;
  }

  async function toggleSensitive() {
    if (sensitive) {
      const isSure = await askConfirm({
        title: `Unmark ${filename}?`,
        message: 'It will be stored unencrypted again and anyone who can see it can open it.',
        confirmLabel: 'Unmark',
        tone: 'accent',
      });
      if (!isSure) return;
    }
    await change(async (getToken) => {
      await setFileSensitive(id, !sensitive, getToken);
      return id;
    }, describeSensitiveError);
  }

  return {
    busy,
    error: failure?.why ?? null,
    setError,
    toggleSensitive,
    isSending: sending.busy,
    send: () => sending.save(() => attempt(requestWithSharing)),
    uploadVersion: (file) => change((getToken) => uploadOver(file, getToken)),
    markVoid: () => change(voidAsShown),
    async remove() {
      // The refusal may speak of a version that this page does not know yet.
      if (!(await attempt(onDelete))) refresh();
    },
    isVersionChosen: chosenId === id,
    openVersion(version) {
      setChosenId(version.id);
      onOpened({ ...document, ...version });
    },
    download: () => attempt((getToken) => openStoredFile(document, getToken), describeSensitiveError),
    openWritten: (fileId) => attempt((getToken) => reopen(fileId, getToken)),
    // After a failure nothing loads again, or that would ask without end.
    openFound: (fileId) => attempt((getToken) => openStored(fileId, getToken).then(onRefreshList)),
    openEdited: (newestId = id) =>
      attempt(async (getToken) => reopen(await awaitNewVersion(id, newestId, getToken), getToken)),
  };
}
