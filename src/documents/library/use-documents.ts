import { use, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { SignatureRevisionContext } from '../../esign/signature-contexts';
import { type LibraryDocument, listDocuments, listFileVersions } from '../../files/file-api';
import { useLoad } from '../../kit/use-load';
import type { TokenGetter } from '../../lib/requests/api';
import { emptyIfForbidden } from '../../lib/requests/api-error';
import { ifThere } from '../../lib/requests/writes';
import { versionGroupOf } from './document-labels';

export type OpenDocumentProps = {
  /** The id of the document to show, or of any earlier version of it. */
  openDocId?: number | null;
  onOpenDocId?: (id: number | null) => void;
  /** The library loads again whenever this number changes. */
  reloadKey?: number;
  /** Called when a document was stored, changed or deleted, because other records show it too. */
  onChanged?: () => void;
};

const NONE: LibraryDocument[] = [];

const isSameDocument = (a: LibraryDocument, b: LibraryDocument) =>
  a.id === b.id || versionGroupOf(a) === versionGroupOf(b);

/** Gives null or no versions for a document that is gone, or that the person may not see. */
const readVersions = (id: number, getToken: TokenGetter) =>
  ifThere(listFileVersions(id, getToken).catch(emptyIfForbidden));

/** The organization's documents, undefined until they have loaded, and the one that is open. */
export function useDocuments({ openDocId = null, onOpenDocId, reloadKey = 0, onChanged }: OpenDocumentProps) {
  const { getToken } = useAuth();
  /** The list does not hold a document that was just created, nor an earlier version. */
  const [opened, setOpened] = useState<LibraryDocument | null>(null);
  const { value, loading, error, reload, put } = useLoad(getToken && (() => listDocuments(getToken)), [getToken], {
    onLoaded: (loaded) => setOpened((own) => (own && loaded.some((one) => isSameDocument(one, own)) ? own : null)),
  });
  const documents = getToken ? value : NONE;

  // The reload starts while rendering: a document that the caller has just stored would read as missing for a moment.
  const changes = `${reloadKey} ${use(SignatureRevisionContext)}`;
  const [seen, setSeen] = useState(changes);
  if (seen !== changes) {
    setSeen(changes);
    reload();
  }

  const isOpen = (document: LibraryDocument) =>
    !onOpenDocId || openDocId === document.id || openDocId === versionGroupOf(document);
  const own = opened && isOpen(opened) ? opened : null;
  const known = documents ?? NONE;
  const listed = known.find(({ id }) => id === (own?.id ?? openDocId)) ?? own;
  // A new version takes the place of the one on screen, which must neither go missing nor be exchanged while it is read.
  const [last, setLast] = useState({ openDocId, document: listed });
  const replaced = openDocId === last.openDocId ? last.document : undefined;
  const kept = replaced && known.some((one) => isSameDocument(one, replaced)) ? replaced : undefined;
  const found = listed ?? kept ?? known.find((one) => versionGroupOf(one) === openDocId);
  const isMissing = value !== undefined && !loading && !error && !found;
  // A notice may name a document that is newer than the loaded list.
  const [soughtId, setSoughtId] = useState<number | null>(null);
  if (isMissing && openDocId !== soughtId) {
    setSoughtId(openDocId);
    if (openDocId !== null) reload();
  }
  // An address may name any version, but the list holds only the newest, which then opens.
  const versions = useLoad(
    getToken && isMissing && openDocId !== null ? () => readVersions(openDocId, getToken) : null,
    [openDocId, getToken],
  );
  const shown = found ?? known.find(({ id }) => versions.value?.some((version) => version.id === id));
  if (shown && (shown !== last.document || openDocId !== last.openDocId)) setLast({ openDocId, document: shown });

  const open = (document: LibraryDocument | null) => {
    setOpened(document);
    onOpenDocId?.(document?.id ?? null);
  };
  return {
    documents,
    open,
    shown,
    loading: loading || versions.loading,
    error: error ?? versions.error,
    reload() {
      reload();
      onChanged?.();
    },
    /** Opens a version that the detail hands up. Only the latest version takes the document's place in the list. */
    openVersion(version: LibraryDocument) {
      open(version);
      put((list = NONE) => {
        const listedVersions = list.filter((one) => isSameDocument(one, version));
        if (listedVersions.some(({ version_number }) => version_number > version.version_number)) return list;
        return [version, ...list.filter((one) => !isSameDocument(one, version))];
      });
    },
    /** Takes a deleted document off the list without waiting for the reload. */
    drop: (deleted: LibraryDocument) => put((list = NONE) => list.filter((one) => !isSameDocument(one, deleted))),
  };
}
