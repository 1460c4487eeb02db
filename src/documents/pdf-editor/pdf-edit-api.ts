import { listFileVersions } from '../../files/file-api';
import type { FileVersion } from '../../files/stored-file';
import type { TokenGetter } from '../../lib/requests/api';
import { apiCreate } from '../../lib/requests/writes';
import type { PdfEdits } from './boxes';

/** Writes covers and texts into a PDF. The answer is the new version. */
export const savePdfEdits = (fileId: number, edits: PdfEdits, getToken: TokenGetter) =>
  apiCreate<Pick<FileVersion, 'id'> & Partial<FileVersion>>(`/files/${fileId}/pdf-edit`, edits, getToken, {
    read: () => listFileVersions(fileId, getToken),
    isLike: ({ id }) => id !== fileId,
    shows: {},
    authorOf: ({ uploaded_by }) => uploaded_by,
  });
