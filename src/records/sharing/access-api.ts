import { apiPut, type TokenGetter } from '../../lib/requests/api';
import { type AccessPatch, type ApiSharing, fromApiAccessRecord, toApiAccessPatch } from '../../state/sharing';

/** Makes the call that saves who may open a record of one kind. */
export const accessSaver = (path: string) => async (id: number, patch: AccessPatch, getToken: TokenGetter) =>
  fromApiAccessRecord(await apiPut<ApiSharing>(`${path}/${id}/access`, toApiAccessPatch(patch), getToken));
