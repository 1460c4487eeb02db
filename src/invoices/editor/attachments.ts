import type { StoredFile } from '../../files/stored-file';
import { isApiConfigured } from '../../lib/build-settings';
import type { PlatformWork, WorkDocument } from '../../state/work';

/** One entry of an invoice's supporting files. */
export type EditorAttachment = {
  id: string;
  name: string;
  /** In bytes; 0 when not known. */
  size: number;
  /** A picked file, which is uploaded when the invoice is saved. */
  file?: File;
  /** A stored file of this invoice. */
  fileId?: number;
  /** The file of a work's document, linked without copying. */
  linkedFileId?: number;
  /** A work's document in the sample workspace. */
  documentId?: string;
  fromTemplate?: boolean;
};

let pickedCount = 0;
export function toPickedFile(file: File): EditorAttachment {
  pickedCount += 1;
  return { id: `picked-${pickedCount}`, name: file.name, size: file.size, file };
}

export const toStoredEntry = ({ id, filename, size }: StoredFile): EditorAttachment => ({
  id: `upload-${id}`,
  name: filename,
  size,
  fileId: id,
});

export const toLinkedEntry = (id: number, name = ''): EditorAttachment => ({
  id: `linked-${id}`,
  name,
  size: 0,
  linkedFileId: id,
});

export const linkDocument = ({ id, name }: WorkDocument): EditorAttachment =>
  isApiConfigured ? toLinkedEntry(Number(id), name) : { id: `att-${id}`, name, size: 0, documentId: id };

/** The id of the work's document that an entry links, if it links one. */
export const linkedDocumentId = ({ documentId, linkedFileId }: EditorAttachment) =>
  documentId ?? linkedFileId?.toString();

export function workDocumentsOf(works: PlatformWork[], workId: string): WorkDocument[] {
  const documents = works.find(({ id }) => id === workId)?.documents ?? [];
  return documents.filter((document, at) => documents.findIndex(({ id }) => id === document.id) === at);
}

/** Drops the links to all documents but the given ones. */
export const keepSelectedAttachments = (attachments: EditorAttachment[], documentIds: string[]) =>
  attachments.filter((entry) => {
    const linked = linkedDocumentId(entry);
    return linked === undefined || entry.fromTemplate || documentIds.includes(linked);
  });

/** What a save has to do so that the server's files match the list. */
export const attachmentChanges = (attachments: EditorAttachment[], storedFileIds: number[]) => ({
  upload: attachments.flatMap(({ id, file }) => (file ? { id, file } : [])),
  remove: storedFileIds.filter((id) => !attachments.some(({ fileId }) => fileId === id)),
  linkedFileIds: [...new Set(attachments.flatMap(({ linkedFileId }) => linkedFileId ?? []))],
});
