import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { apiChange, rowOf } from '../../lib/requests/writes';
import {
  type AccessGrant,
  type AccessPatch,
  type ApiSharing,
  fromApiAccessRecord,
  fromApiGrants,
  isOwner,
  toApiAccessPatch,
} from '../../state/sharing';

type AccessBody = ReturnType<typeof toApiAccessPatch>;

const sameIds = (a: unknown[], b: unknown[]) => a.every((id) => b.includes(id)) && b.every((id) => a.includes(id));

/** The server lists further owners among the grants, and gives an owner no second grant. */
function isSharedAs({ visibility, owner_user_id, ...record }: ApiSharing, body: AccessBody) {
  const access = record.access ?? [];
  const coOwners = access.filter(({ role }) => role === 'Owner').map(({ user_id }) => user_id);
  const owners = owner_user_id ? [owner_user_id, ...coOwners] : coOwners;
  const guestsOf = (grants: { user_id: number }[]) =>
    grants.map(({ user_id }) => user_id).filter((id) => !owners.includes(id));
  const hasOwners = body.owner_user_ids
    ? sameIds(owners, body.owner_user_ids)
    : !body.owner_user_id || body.owner_user_id === owner_user_id;
  return visibility === body.visibility && hasOwners && sameIds(guestsOf(access), guestsOf(body.access ?? access));
}

/** An access change as it has to be sent. The API takes the access as a whole, so this is `stored` with what was changed. */
export function rebasedAccess({ seen, ...patch }: AccessPatch, stored: ApiSharing): AccessPatch {
  const storedVisibility = stored.visibility ?? 'public';
  const visibility = patch.visibility === (seen?.visibility ?? 'public') ? storedVisibility : patch.visibility;
  if (visibility === 'public') return { ...patch, visibility, access: undefined };
  const guestsIn = (grants: AccessGrant[]) =>
    new Map(grants.filter((one) => !isOwner(one)).map((one) => [one.userId, one]));
  const [before, now] = [guestsIn(seen?.access ?? []), guestsIn(fromApiGrants(stored.access))];
  const wanted = patch.access ? guestsIn(patch.access) : before;
  for (const [id, grant] of wanted) if (!before.has(id)) now.set(id, grant);
  for (const id of before.keys()) if (!wanted.has(id)) now.delete(id);
  return { ...patch, visibility, access: [...now.values()] };
}

type Read = (id: number, getToken: TokenGetter) => Promise<ApiSharing>;

/** Reads one of the records that the API gives only as a list. */
export const readListed =
  (path: string): Read =>
  async (id, getToken) =>
    rowOf(await apiGet<(ApiSharing & { id: number })[]>(path, getToken), id);

/** Makes the call that saves who may open a record of one kind. `path` is the list of that kind. */
export const accessSaver =
  (path: string, read: Read = (id, getToken) => apiGet(`${path}/${id}`, getToken)) =>
  async (id: number, patch: AccessPatch, getToken: TokenGetter) => {
    const body = toApiAccessPatch(patch.seen ? rebasedAccess(patch, await read(id, getToken)) : patch);
    const saved = await apiChange<ApiSharing>('PUT', `${path}/${id}/access`, body, getToken, {
      read: () => read(id, getToken),
      isDone: (record) => isSharedAs(record, body),
    });
    return fromApiAccessRecord(saved);
  };
