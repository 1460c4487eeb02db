import { apiPut, type TokenGetter } from '../../lib/requests/api';
import { type AccessPatch, type ApiSharing, fromApiAccessRecord, toApiAccessPatch } from '../../state/sharing';

/** Creates the function that saves the access of the records under `path`. */
export const accessSaver = (path: string) => async (id: number, patch: AccessPatch, getToken: TokenGetter) =>
  fromApiAccessRecord(await apiPut<ApiSharing>(`${path}/${id}/access`, toApiAccessPatch(patch), getToken));
