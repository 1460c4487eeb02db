import { listFileVersions } from '../../files/file-api';
import type { TokenGetter } from '../../lib/requests/api';
import { apiCreate } from '../../lib/requests/writes';
import type { PdfEdits } from './boxes';

/** Writes covers and texts into a PDF. The answer is the new version. */
export const savePdfEdits = (fileId: number, edits: PdfEdits, getToken: TokenGetter) =>
  apiCreate<{ id: number }>(`/files/${fileId}/pdf-edit`, edits, getToken, {
    read: () => listFileVersions(fileId, getToken),
    isIt: ({ id }) => id !== fileId,
  });
