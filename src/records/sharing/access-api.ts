import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { mergeEdits } from '../../lib/requests/same-record';
import { apiChange, ifReadable, rowOf } from '../../lib/requests/writes';
import {
  type AccessPatch,
  type ApiSharing,
  fromApiAccessRecord,
  ownerIdsOf,
  type Shared,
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

const itself = (id: string) => id;
const peopleIn = ({ visibility = 'public', ownerUserId, access }: Shared = {}) => {
  const owners = ownerIdsOf(ownerUserId, access);
  return {
    visibility,
    owners,
    guests: (access ?? []).map(({ userId }) => userId).filter((id) => !owners.includes(id)),
  };
};

/** An access change as it has to be sent: the API takes the lists whole, so this is `stored` with what was changed. */
export function rebasedAccess({ seen, ...patch }: AccessPatch, stored: Shared): AccessPatch {
  const shown = peopleIn(seen);
  const typed = {
    visibility: patch.visibility,
    owners: patch.ownerUserIds ?? shown.owners,
    guests: patch.access?.map(({ userId }) => userId) ?? shown.guests,
  };
  const parts = { owners: itself, guests: itself };
  const { visibility, owners, guests } = mergeEdits({ shown, typed, stored: peopleIn(stored) }, parts).value;
  if (patch.ownerUserIds && owners.length === 0) {
    throw new Error(
      'A colleague has changed the owners too, and nobody would be left. Nothing is changed: reload the page to see who owns it now.',
    );
  }
  const access = guests.filter((id) => !owners.includes(id)).map((userId) => ({ userId, name: '', role: 'Access' }));
  return {
    visibility,
    access: visibility === 'private' ? access : undefined,
    ownerUserIds: patch.ownerUserIds && owners,
  };
}

/** The first owner stands in a field of its own, which invoices and expense reports call otherwise. */
type OwnerField = 'owner_user_id' | 'created_by_user_id' | 'claimant_user_id';
type Sharing = ApiSharing & { [Field in OwnerField]?: number | null };
type Read = (id: number, getToken: TokenGetter) => Promise<Sharing>;

/** Reads one of the records that the API gives only as a list. */
export const readListed =
  (path: string): Read =>
  async (id, getToken) =>
    rowOf(await apiGet<(Sharing & { id: number })[]>(path, getToken), id);

/** Who may open a record now. What its answer leaves out counts as the person has `seen` it. */
function sharingNow(answer: ApiSharing, seen: Shared): Shared {
  const now = fromApiAccessRecord(answer);
  return {
    visibility: now.visibility ?? seen.visibility,
    ownerUserId: now.ownerUserId ?? seen.ownerUserId,
    access: answer.access ? now.access : seen.access,
  };
}

/** Makes the call that saves who may open a record of one kind. `path` is the list of that kind. */
export function accessSaver(
  path: string,
  ownerField: OwnerField = 'owner_user_id',
  read: Read = (id, getToken) => apiGet(`${path}/${id}`, getToken),
) {
  const owned = (record: Sharing): ApiSharing => ({ ...record, owner_user_id: record[ownerField] });
  return async (id: number, patch: AccessPatch, getToken: TokenGetter) => {
    const readSharing = async () => owned(await read(id, getToken));
    const rebase = async (seen: Shared) => {
      const answer = await ifReadable(readSharing());
      return rebasedAccess(patch, sharingNow(answer ?? {}, seen));
    };
    const body = toApiAccessPatch(patch.seen ? await rebase(patch.seen) : patch);
    const saved = await apiChange<Sharing>('PUT', `${path}/${id}/access`, body, getToken, {
      read: readSharing,
      isDone: (record) => isSharedAs(record, body),
    });
    return fromApiAccessRecord(owned(saved));
  };
}
