import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { type LibraryDocument, openStoredFile } from '../../files/file-api';
import { describeSensitiveError } from '../../files/sensitive';
import { forgetTyped } from '../../kit/use-typed';
import { describeApiError } from '../../lib/requests/api-error';
import { groupIntoBatches } from './batches/batches';
import { useSending } from './batches/use-sending';
import type { DocumentActions } from './document-cells';
import { type SubjectOpeners, versionGroupOf } from './document-labels';
import { listFolder, ROOT_FOLDER } from './folders';
import { type OpenDocumentProps, useDocuments } from './use-documents';
import { type FilterProps, useKept, useLibraryView } from './use-library-view';
import { useRemoval } from './use-removal';

export type LibraryProps = FilterProps &
  OpenDocumentProps &
  SubjectOpeners & { openBatchKey?: string | null; onOpenBatchKey?: (key: string | null) => void };

/** The state of the library that its list, batch page, detail and dialogs share. */
export function useLibrary(props: LibraryProps) {
  const { getToken } = useAuth();
  const list = useDocuments(props);
  const view = useLibraryView(props);
  const [batchKey, openBatch] = useKept(props.openBatchKey, props.onOpenBatchKey, null);
  const [error, setError] = useState<string | null>(null);
  const [ticked, setSelection] = useState<number[]>([]);
  const [connectIds, setConnectIds] = useState<number[] | null>(null);
  /** The signed document whose version to download is being asked for. */
  const [downloading, setDownloading] = useState<LibraryDocument | null>(null);
  const sending = useSending({ onSent: () => setSelection([]), onError: setError });
  const { documents, shown } = list;

  const removal = useRemoval((removed) => {
    if (shown && versionGroupOf(shown) === versionGroupOf(removed)) list.open(null);
    forgetTyped(`document ${versionGroupOf(removed)}`);
    list.drop(removed);
    list.reload();
  });
  /** The list loads again after a refusal too: it may show a document that has a newer version by now. */
  const remove = (document: LibraryDocument) =>
    removal.remove(document).catch((failure) => {
      list.reload();
      throw failure;
    });

  const batch = batchKey && documents ? findBatch(documents, batchKey) : undefined;
  if (documents && view.folder !== ROOT_FOLDER.key && isEmptyFolder(documents, view.folder)) {
    view.setFolder(ROOT_FOLDER.key);
  }

  const actions: DocumentActions = {
    deletingId: removal.deletingId,
    onOpenCompany: props.onOpenCompany,
    onOpenSubject: props.onOpenSubject,
    onConnect: setConnectIds,
    onOpen(document) {
      // The key of a batch that is gone must not stay in the address.
      if (batchKey && !batch) openBatch(null);
      list.open(document);
    },
    onDownload(document) {
      if (!getToken) return;
      setError(null);
      if (document.signature_status === 'signed') setDownloading(document);
      else openStoredFile(document, getToken).catch((failure) => setError(describeSensitiveError(failure)));
    },
    onDelete(document) {
      setError(null);
      remove(document).catch((failure) => setError(describeApiError(failure)));
    },
  };

  return {
    list,
    view,
    batch,
    openBatch,
    error,
    actions,
    sending,
    remove,
    connectIds,
    setConnectIds,
    downloading,
    setDownloading,
    setSelection,
    // A document that was deleted or replaced by a new version has no row left in which to untick it.
    selection: ticked.filter((id) => documents?.some((document) => document.id === id)),
    select(id: number, isSelected: boolean) {
      setSelection((ids) => {
        const others = ids.filter((one) => one !== id);
        return isSelected ? [...others, id] : others;
      });
    },
  };
}
export type Library = ReturnType<typeof useLibrary>;

const findBatch = (documents: LibraryDocument[], key: string) =>
  groupIntoBatches(documents).find((group) => group.key === key && group.kind !== 'other');

function isEmptyFolder(all: LibraryDocument[], key: string) {
  const { folders, documents } = listFolder(all, key);
  return folders.length + documents.length === 0;
}
