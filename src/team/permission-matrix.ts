import { apiGet, type TokenGetter } from '../lib/requests/api';
import { apiChange } from '../lib/requests/writes';
import {
  DEFAULT_PERMISSION_ROWS,
  HIDDEN_PERMISSIONS,
  type PermissionKey,
  ROLES,
  UNENFORCED_PERMISSIONS,
} from '../state/roles';

export const EDITABLE_PERMISSION_ROWS = DEFAULT_PERMISSION_ROWS.filter(
  ({ key }) => !HIDDEN_PERMISSIONS.includes(key) && !UNENFORCED_PERMISSIONS.includes(key),
);

/** A column of the matrix. Its `id` is 0 until it has been saved. */
export type MatrixRole = { id: number; name: string; isBuiltin: boolean; permissions: PermissionKey[] };
export type PermissionMatrix = MatrixRole[];

export type ApiPermissionMatrix = {
  roles: { id: number; name: string | null; is_builtin: boolean }[] | null;
  grants: Record<string, string[] | null | undefined> | null;
};

/** The editable permissions that `isHeld` accepts, in the order of the rows. */
const keysWhere = (isHeld: (row: (typeof EDITABLE_PERMISSION_ROWS)[number]) => boolean) =>
  EDITABLE_PERMISSION_ROWS.filter(isHeld).map(({ key }) => key);

export const STARTING_MATRIX: PermissionMatrix = ROLES.map((name) => ({
  id: 0,
  name,
  isBuiltin: true,
  permissions: keysWhere(({ grants }) => grants.includes(name)),
}));

const toPermissionMatrix = ({ roles, grants }: ApiPermissionMatrix): PermissionMatrix =>
  (roles ?? []).map(({ id, name, is_builtin }) => ({
    id,
    name: name ?? '',
    isBuiltin: is_builtin,
    permissions: keysWhere(({ key }) => grants?.[id]?.includes(key) ?? false),
  }));

export const withGrantFlipped = (matrix: PermissionMatrix, role: MatrixRole, flipped: PermissionKey) =>
  matrix.map((one) =>
    one === role
      ? { ...role, permissions: keysWhere(({ key }) => role.permissions.includes(key) !== (key === flipped)) }
      : one,
  );

const PATH = '/roles/permission-matrix';

export const getPermissionMatrix = async (getToken: TokenGetter) =>
  toPermissionMatrix(await apiGet<ApiPermissionMatrix>(PATH, getToken));

const isHeldIn = (matrix: PermissionMatrix, { id }: MatrixRole, key: PermissionKey) =>
  matrix.some((role) => role.id === id && role.permissions.includes(key));

/**
 * Puts what the person has changed since `opened` into the matrix as it is stored `now`. All roles are saved at once:
 * an old copy would remove a colleague's new role, and give back a right that they have just revoked.
 */
function withEdits(now: PermissionMatrix, opened: PermissionMatrix, edited: PermissionMatrix) {
  const isRemoved = ({ id }: MatrixRole) =>
    opened.some((role) => role.id === id) && !edited.some((role) => role.id === id);
  const permissionsOf = (role: MatrixRole) =>
    keysWhere(({ key }) => {
      const isWanted = isHeldIn(edited, role, key);
      return isWanted === isHeldIn(opened, role, key) ? role.permissions.includes(key) : isWanted;
    });
  // A new role is stored already if the answer to an earlier save was lost.
  const added = edited
    .filter(({ id }) => id === 0)
    .map((role) => ({ ...role, id: now.find(({ name }) => name === role.name)?.id ?? 0 }));
  const kept = now.filter((role) => !isRemoved(role) && !added.some(({ id }) => id === role.id));
  return [...kept.map((role) => ({ ...role, permissions: permissionsOf(role) })), ...added];
}

/** Saves what was edited since the matrix was `opened`. The server removes a custom role that is left out. */
export async function savePermissionMatrix(edited: PermissionMatrix, opened: PermissionMatrix, getToken: TokenGetter) {
  const matrix = withEdits(await getPermissionMatrix(getToken), opened, edited);
  const roles = matrix.map(({ id, name, permissions }) =>
    id > 0 ? { role_id: id, permissions } : { name, permissions },
  );
  const contentOf = (columns: PermissionMatrix) =>
    String(columns.map(({ name, permissions }) => JSON.stringify([name, permissions])).sort());
  const saved = await apiChange('PUT', PATH, { roles }, getToken, {
    read: () => apiGet<ApiPermissionMatrix>(PATH, getToken),
    isDone: (now) => contentOf(toPermissionMatrix(now)) === contentOf(matrix),
  });
  return toPermissionMatrix(saved);
}
