import { demandNewest, listFileVersions } from '../../files/file-api';
import type { FileVersion } from '../../files/stored-file';
import { apiPost, type TokenGetter } from '../../lib/requests/api';
import { apiCreate } from '../../lib/requests/writes';
import type { PdfEdits } from './boxes';

type Written = Pick<FileVersion, 'id'> & Partial<FileVersion>;

/**
 * Writes covers and texts into a PDF. The answer is the new version. Refuses when there is a newer one than `newestId`:
 * what somebody has covered there would be readable again.
 */
export function savePdfEdits(fileId: number, newestId: number, edits: PdfEdits, getToken: TokenGetter) {
  const path = `/files/${fileId}/pdf-edit`;
  return apiCreate<Written>(path, edits, getToken, {
    read: () => listFileVersions(fileId, getToken),
    async send() {
      await demandNewest(fileId, newestId, getToken);
      return apiPost<Written>(path, edits, getToken);
    },
    isLike: ({ id }) => id !== fileId,
    shows: {},
    authorOf: ({ uploaded_by }) => uploaded_by,
  });
}
