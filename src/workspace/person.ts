import { currentOrganization } from '../auth/me';
import type { SignInUser } from '../auth/sign-in-client';
import { initialsOf } from '../lib/formats/names';
import type { PlatformData, WorkspaceUser } from '../state/data';
import { may, navShell, type PermissionKey } from '../state/roles';
import type { State } from './state';

// Selectors for the person's rights. In the sample workspace (no server), everything is allowed.

export const personMay = ({ server }: Pick<State, 'server'>, permission: PermissionKey) =>
  !server || may(permission, server.me.user);

/** Which navigation the person gets: the whole workspace's, or that of a vendor who sees only their own bills. */
export function navigationShell({ server, navigationPreview }: Pick<State, 'server' | 'navigationPreview'>) {
  if (navigationPreview !== 'real') return navigationPreview;
  return server ? navShell(server.me.user) : 'workspace';
}

/** Whether the person gets the whole workspace's navigation, and not a vendor's. */
export const isMember = (state: State) => navigationShell(state) === 'workspace';

/** A vendor gets the organization switcher only to change to another of their organizations. */
export const hasOrganizationSwitcher = (state: State) =>
  isMember(state) || (state.server?.me.organizations.length ?? 0) > 1;

export const chatOn = (state: Pick<State, 'server' | 'chat'>) =>
  state.server !== null && (personMay(state, 'use_chat') || state.chat.available);

/** The organizations in the pilot of the employees section. */
const PEOPLE_PILOT_ORG_NAMES = ['larkmoor test', 'larkmoor test team'];
export const peopleOpen = ({ server }: Pick<State, 'server'>) =>
  PEOPLE_PILOT_ORG_NAMES.includes(currentOrganization(server?.me)?.name.trim().toLowerCase() ?? '');

const beforeAt = (email: string | null | undefined) => email?.split('@')[0] ?? '';
const words = (text: string | null | undefined) => text?.trim().split(/\s+/).filter(Boolean) ?? [];

export function displayName({ user, data }: Pick<State, 'user' | 'data'>) {
  if (!user) return `${data.user.firstName} ${data.user.lastName}`;
  return user.displayName?.trim() || beforeAt(user.email) || 'Signed in';
}

export const initials = ({ user, data }: Pick<State, 'user' | 'data'>) =>
  initialsOf(user ? user.displayName?.trim() || beforeAt(user.email) : displayName({ user, data }));

/** The first name, last name and e-mail address of a signed-in user. */
export function identityOf(user: SignInUser): Omit<WorkspaceUser, 'role'> {
  const [firstName = '', ...rest] = words(user.displayName || beforeAt(user.email));
  return { firstName, lastName: rest.join(' '), email: user.email ?? '' };
}

export const organizationName = ({ server, data }: { server: State['server']; data: PlatformData }) =>
  currentOrganization(server?.me)?.name ?? data.organization.name ?? '';
