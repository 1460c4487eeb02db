import type { LibraryDocument } from '../../files/file-api';
import type { SensitiveReadiness } from '../../files/sensitive';

type Named = Pick<LibraryDocument, 'filename' | 'content_type'>;

export const isWord = ({ filename, content_type }: Named) =>
  /wordprocessingml|^application\/msword$/i.test(content_type) || /\.docx?$/i.test(filename);
export const isPdf = ({ filename, content_type }: Named) =>
  content_type?.toLowerCase() === 'application/pdf' || /\.pdf$/i.test(filename);
export const isImage = ({ content_type }: Named) => /^image\//i.test(content_type);
export const isInlinePreviewable = (document: Named) => isPdf(document) || isImage(document);

/** Whether somebody may still sign a version, or has signed it. */
export const isSentOrSigned = ({ signature_status }: Pick<LibraryDocument, 'signature_status'>) =>
  ['pending', 'opened', 'signed'].includes(signature_status ?? '');

/** The editor that "Edit" leads to, or null when the document can't be edited. */
export function editorFor(
  document: Named & Pick<LibraryDocument, 'sensitive'>,
  status: string | undefined,
  readiness: SensitiveReadiness,
): 'pdf' | 'office' | null {
  if (status === 'voided') return null;
  if (isPdf(document) && (!document.sensitive || readiness === 'ready')) return 'pdf';
  // A sensitive file must not reach the office document server.
  return isWord(document) && !document.sensitive ? 'office' : null;
}
