import { joinParts } from '../lib/formats/names';
import type { TeamMember, WorkspaceUser } from './data';
import { roleName } from './roles';

export type Visibility = 'public' | 'private';

/** One person who may open a private record. */
export type AccessGrant = { userId: string; name: string; role: string; owner?: boolean };

/** The sharing fields of a record. */
export type Shared = {
  visibility?: Visibility;
  ownerUserId?: string;
  access?: AccessGrant[];
  canDelete?: boolean;
};
/** A shared record with its owner's name, which is "—" if there is no owner. */
export type Shareable = Shared & { owner?: string };

/** A change of who may open a record. */
export type AccessPatch = {
  visibility: Visibility;
  access?: AccessGrant[];
  ownerUserId?: string;
  /** The complete new list of owners. */
  ownerUserIds?: string[];
  /** What the person has seen, so that a change that a colleague has made since is kept. */
  seen?: Shared;
};

/** The signed-in person's id and name, each empty if unknown. */
export type Viewer = { id: string; name: string };

/** Somebody whom a record can be shared with. */
export type SharePerson = Viewer & { role: string };

export type ApiGrant = { user_id: number; name: string | null; role: string };

/** The sharing fields of a record in the API. */
export type ApiSharing = {
  owner_user_id?: number | null;
  visibility?: Visibility;
  access?: ApiGrant[] | null;
  can_delete?: boolean;
};

/** Converts ids to the server's numbers, dropping local ids that the server does not know. */
const serverIds = (ids: string[]) => ids.map(Number).filter((id) => Number.isInteger(id) && id > 0);
const distinct = (ids: (string | undefined)[]) => [...new Set(ids)].filter((id): id is string => Boolean(id));
export const isOwner = (grant: AccessGrant) => grant.owner || grant.role === 'Owner';

/** A member's id as the workspace holds it. */
export const memberIdOf = (userId?: number | null) => (userId == null ? undefined : String(userId));

export const fromApiGrants = (grants?: ApiGrant[] | null): AccessGrant[] =>
  (grants ?? []).map(({ user_id, name, role }) => {
    const person = { userId: String(user_id), name: name ?? '' };
    return role === 'Owner' ? { ...person, role, owner: true } : { ...person, role: 'Access' };
  });

/** Everybody who may open a private record, its owner too. A copy that a colleague makes is shared with the same people. */
export function circleOf({ owner_user_id, access }: ApiSharing): AccessGrant[] {
  const grants = fromApiGrants(access);
  const owner = memberIdOf(owner_user_id);
  const isNamed = !owner || grants.some(({ userId }) => userId === owner);
  return isNamed ? grants : [...grants, { userId: owner, name: '', role: 'Access' }];
}

export const fromApiAccessRecord = (record: ApiSharing) => ({
  ownerUserId: memberIdOf(record.owner_user_id),
  visibility: record.visibility,
  access: fromApiGrants(record.access),
  canDelete: Boolean(record.can_delete),
});

export const toApiGrants = (grants: AccessGrant[]) =>
  grants.flatMap((grant) =>
    serverIds([grant.userId]).map((user_id) => ({ user_id, role: isOwner(grant) ? 'Owner' : 'Access' })),
  );

/** The sharing list in the body that creates a record. Unlike `toApiGrants`, it keeps every grant, name and role. */
export const toApiGrantRecords = (grants: AccessGrant[]): ApiGrant[] =>
  grants.map(({ userId, name, role }) => ({ user_id: Number(userId), name, role }));

/** The request body for an access change. Owners are sent in their own list, never in `access`. */
export const toApiAccessPatch = ({ visibility, access, ownerUserId, ownerUserIds }: AccessPatch) => ({
  visibility,
  access: access && toApiGrants(access.filter((grant) => !grant.owner)),
  owner_user_id: serverIds([ownerUserId ?? ''])[0],
  owner_user_ids: ownerUserIds && serverIds(ownerUserIds),
});

/** The owners' names without duplicates, ignoring case. */
export function ownerDisplayNames(owner = '', access: AccessGrant[] = []): string[] {
  const names: string[] = [];
  const add = (name: string) => {
    if (name && name !== '—' && !names.some((known) => known.toLowerCase() === name.toLowerCase())) names.push(name);
  };
  add(owner.trim());
  for (const grant of access) if (isOwner(grant)) add(grant.name.trim());
  return names;
}

export const ownerDisplayLabel = (owner?: string, access?: AccessGrant[], none = '—') =>
  joinParts(ownerDisplayNames(owner, access), ', ') || none;

export const ownerIdsOf = (ownerUserId?: string, access: AccessGrant[] = []) =>
  distinct([ownerUserId, ...access.filter(isOwner).map((grant) => grant.userId)]);

/** Applies an access change to a record locally. */
export function withAccess<Row extends Shareable>(record: Row, patch: AccessPatch, members: TeamMember[]): Row {
  const { visibility, access = record.access ?? [], ownerUserIds } = patch;
  const owners = ownerUserIds ?? ownerIdsOf(patch.ownerUserId ?? record.ownerUserId, record.access);
  const nameOf = (id: string) =>
    members.find((member) => member.id === id)?.name ??
    record.access?.find((grant) => grant.userId === id)?.name ??
    (id === record.ownerUserId ? record.owner : undefined) ??
    '';
  const [first, ...others] = owners;
  const asOwner = (userId: string) => ({ userId, name: nameOf(userId), role: 'Owner', owner: true });
  const guests = access.filter((grant) => !isOwner(grant) && !owners.includes(grant.userId));
  return {
    ...record,
    visibility,
    ...(first && { ownerUserId: first, owner: nameOf(first) }),
    access: [...others.map(asOwner), ...guests],
  };
}

/** Whether to show a record to the viewer. The server enforces the actual access. */
export function canSeeShared({ visibility, owner, ownerUserId, access }: Shareable, { id, name }: Viewer): boolean {
  if (visibility !== 'private') return true;
  // The owner's name is compared only when there is no owner id, because two people may share a name.
  const isTheirs = ownerUserId ? ownerUserId === id : name !== '' && owner === name;
  const hasAccess = id !== '' && access?.some((grant) => grant.userId === id);
  return isTheirs || Boolean(hasAccess);
}

/** The grants to save for a private record: the locked and the ticked people, without the owner. */
export function grantsToSave(
  lockedIds: string[],
  ticked: AccessGrant[],
  people: SharePerson[],
  ownerUserId?: string,
): AccessGrant[] {
  const nameOf = (id: string) =>
    ticked.find((grant) => grant.userId === id)?.name || people.find((person) => person.id === id)?.name || '';
  return distinct([...lockedIds, ...ticked.map((grant) => grant.userId)])
    .filter((id) => id !== ownerUserId)
    .map((userId) => ({ userId, name: nameOf(userId), role: 'Access' }));
}

/** The people a record can be shared with. Includes the viewer even before the members have loaded. */
export function sharePeopleFor(members: TeamMember[], viewer: Viewer, viewerRole: string): SharePerson[] {
  const people = members
    .filter((member) => member.status !== 'Disabled')
    .map(({ id, name, role }) => ({ id, name, role: roleName(role) }));
  return !viewer.id || people.some((person) => person.id === viewer.id)
    ? people
    : [{ ...viewer, role: viewerRole }, ...people];
}

/** Whether nobody with this id works here any more. As long as the members are unknown, nobody has left. */
export const hasLeft = (members: TeamMember[] = [], userId?: string) =>
  members.length > 0 && !members.some(({ id, status }) => id === userId && status !== 'Disabled');

export const fullName = ({ firstName, lastName }: Pick<WorkspaceUser, 'firstName' | 'lastName'>) =>
  `${firstName} ${lastName}`.trim();

/** The id of the signed-in person: the server's, else that of the member with the same name. */
export const viewerIdFor = (
  meId: number | undefined,
  user: Pick<WorkspaceUser, 'firstName' | 'lastName'>,
  members: TeamMember[],
) => memberIdOf(meId) ?? members.find((member) => member.name === fullName(user))?.id ?? '';
