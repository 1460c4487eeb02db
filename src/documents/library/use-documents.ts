import { use, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { SignatureRevisionContext } from '../../esign/signature-contexts';
import { type LibraryDocument, listDocuments, listFileVersions } from '../../files/file-api';
import { useLoad } from '../../kit/use-load';
import type { TokenGetter } from '../../lib/requests/api';
import { emptyIfForbidden } from '../../lib/requests/api-error';
import { ifThere } from '../../lib/requests/writes';
import { wait } from '../../lib/wait';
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
/** Whether a list has a document, in whatever version. */
const holds = (list: LibraryDocument[], document: LibraryDocument) => list.some((one) => isSameDocument(one, document));

type Version = { version_number: number };
const isOlder = (a: Version, b: Version) => a.version_number < b.version_number;

/**
 * Looks for a document that the loaded list lacks: the address may name an earlier version, while the list holds only the
 * newest, or the document may be newer than the list. Gives undefined if it is gone, or if the person may not see it.
 */
async function seek(id: number, getToken: TokenGetter) {
  const versions = (await ifThere(listFileVersions(id, getToken).catch(emptyIfForbidden))) ?? [];
  const find = async () => {
    const documents = await listDocuments(getToken);
    return documents.find((one) => one.id === id || versions.some((version) => version.id === one.id));
  };
  const found = await find();
  const named = versions.find((version) => version.id === id);
  const isBehind = named !== undefined && (!found || isOlder(found, named));
  if (!isBehind) return found;
  // The server has stored what its list doesn't tell yet.
  await wait(2000);
  return find();
}

/** The organization's documents, undefined until they have loaded, and the one that is open. */
export function useDocuments({ openDocId = null, onOpenDocId, reloadKey = 0, onChanged }: OpenDocumentProps) {
  const { getToken } = useAuth();
  /** The document that was opened last, because the list may lack it: it was just created, or is an earlier version. */
  const [opened, setOpened] = useState<{ document: LibraryDocument; wasListed: boolean } | null>(null);
  const { value, loading, error, reload, put } = useLoad(getToken && (() => listDocuments(getToken)), [getToken], {
    onLoaded(loaded) {
      setOpened((now) => {
        if (!now) return null;
        const isListed = holds(loaded, now.document);
        // A list that has never held the document may be a moment behind. One that has lost it tells that it is gone.
        if (now.wasListed && !isListed) return null;
        return { ...now, wasListed: isListed };
      });
    },
  });
  const documents = getToken ? value : NONE;
  const known = documents ?? NONE;
  /** Puts a document in its place on the list. Only its latest version belongs there. */
  const enlist = (document: LibraryDocument) =>
    put((list = NONE) => {
      const isOutdated = list.some((one) => isSameDocument(one, document) && isOlder(document, one));
      return isOutdated ? list : [document, ...list.filter((one) => !isSameDocument(one, document))];
    });

  // The reload starts while rendering: a document that the caller has just stored would read as missing for a moment.
  const changes = `${reloadKey} ${use(SignatureRevisionContext)}`;
  const [seen, setSeen] = useState(changes);
  if (seen !== changes) {
    setSeen(changes);
    reload();
  }

  const [onScreen, setOnScreen] = useState<{ openDocId: number | null; document?: LibraryDocument }>({ openDocId });
  const isOpen = (document: LibraryDocument) =>
    !onOpenDocId || openDocId === document.id || openDocId === versionGroupOf(document);
  /** Finds what was opened here, or else what the address names. Its list may hold only a newer version of that. */
  function findOpen() {
    if (opened && isOpen(opened.document)) {
      return known.find(({ id }) => id === opened.document.id) ?? opened.document;
    }
    const named = known.find(({ id }) => id === openDocId);
    if (named) return named;
    // A new version takes the place of the one on screen, which must neither go missing nor be exchanged while it is read.
    const { document } = onScreen;
    if (onScreen.openDocId === openDocId && document && holds(known, document)) return document;
    return known.find((one) => versionGroupOf(one) === openDocId);
  }
  const found = findOpen();
  const hasList = value !== undefined && !loading && !error;
  // What was just stored is sought too: otherwise the list would go on without it, or with its earlier version.
  const isUpToDate = known.some((one) => found && isSameDocument(one, found) && !isOlder(one, found));
  const soughtId = hasList && !isUpToDate ? openDocId : null;
  async function seekOpen(id: number, token: TokenGetter) {
    const document = await seek(id, token);
    // Not left to `onLoaded`: whoever has gone back to the list meanwhile looks for it there.
    if (document) enlist(document);
    return document;
  }
  const sought = useLoad(getToken && soughtId !== null ? () => seekOpen(soughtId, getToken) : null, [
    openDocId,
    getToken,
  ]);
  const shown = found ?? sought.value;
  if (shown && (shown !== onScreen.document || openDocId !== onScreen.openDocId)) {
    setOnScreen({ openDocId, document: shown });
  }

  const open = (document: LibraryDocument | null) => {
    setOpened(document && { document, wasListed: holds(known, document) });
    onOpenDocId?.(document?.id ?? null);
  };
  return {
    documents,
    open,
    shown,
    loading: loading || sought.loading,
    error: error ?? sought.error,
    reload() {
      reload();
      onChanged?.();
    },
    /** Opens a version that the detail hands up. */
    openVersion(version: LibraryDocument) {
      open(version);
      enlist(version);
    },
    /** Takes a deleted document off the list without waiting for the reload. */
    drop: (deleted: LibraryDocument) => put((list = NONE) => list.filter((one) => !isSameDocument(one, deleted))),
  };
}
