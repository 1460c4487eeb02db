import { useEffect, useRef, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { deleteFile, type LibraryDocument } from '../../files/file-api';
import { askConfirm } from '../../kit/pop-ups/ask';

/** Deletes one document at a time, after asking. `remove` rejects when the server refuses. */
export function useRemoval(onRemoved: (document: LibraryDocument) => void) {
  const { getToken } = useAuth();
  const [deletingId, setDeletingId] = useState<number | null>(null);
  // Another document may be open by the time the answer comes, and only the latest callback knows that.
  const latest = useRef(onRemoved);
  useEffect(() => {
    latest.current = onRemoved;
  });

  async function remove(document: LibraryDocument) {
    if (!getToken || deletingId !== null) return;
    const isSure = await askConfirm({
      title: `Delete ${document.filename}?`,
      message: 'This removes the document and its earlier versions. This cannot be undone.',
      confirmLabel: 'Delete',
    });
    if (!isSure) return;
    setDeletingId(document.id);
    await deleteFile(document.id, getToken).finally(() => setDeletingId(null));
    latest.current(document);
  }
  return { deletingId, remove };
}
