import { giveUpAll } from '../lib/leaving';
import { reportError } from '../lib/reports/error-reports';
import { apiPost, type TokenGetter } from '../lib/requests/api';
import { appPathForOrganization } from '../lib/requests/current-organization';
import type { Session } from './session';

// Actions on the user's account and organizations. Those that change the sign-in or the organization end with a full
// page load, so that no stale state remains.

const ignore = () => {};
/** The organization's requests are imported late, to keep them out of the sign-in page's first load. */
const organizationApi = () => import('../lib/requests/organization-api');

/** Sets a new password and signs in with it. */
export async function changePassword(session: Session, newPassword: string) {
  const email = session.getState().user?.email;
  if (!email) throw new Error('Not signed in');
  await apiPost('/me/password', { new_password: newPassword }, session.sessionTokenGetter());
  try {
    await session.signInClient().signInWithPassword(email, newPassword);
  } catch (failure) {
    reportError(failure, { flow: 'change-password-sign-in' });
    await session.signInClient().signOut().catch(ignore);
    return session.world.openPage('/login?changed=1');
  }
  session.reloadMe();
}

export function switchOrganization({ world }: Session, id: number) {
  world.openPage(appPathForOrganization(id));
}

export async function createOrganization(session: Session, name: string) {
  const { foundOrganization } = await organizationApi();
  const { id } = await foundOrganization(name.trim(), session.sessionTokenGetter());
  switchOrganization(session, id);
}

export async function deleteCurrentOrganization(session: Session) {
  const { deleteOrganization } = await organizationApi();
  await deleteOrganization(session.sessionTokenGetter());
  session.world.organization.forget();
  giveUpAll();
  session.world.openPage('/app');
}

/** Marks the account as deleted. Resolves to the date on which it is removed permanently. */
export async function requestAccountDeletion(getToken: TokenGetter) {
  return new Date((await apiPost<{ purge_after: string }>('/me/delete-account', undefined, getToken)).purge_after);
}

export async function deleteAccount(session: Session) {
  const getToken = session.sessionTokenGetter();
  await requestAccountDeletion(getToken);
  await session.endSession(getToken).catch(ignore);
  await session.signInClient().signOutNative?.().catch(ignore);
  session.world.organization.forget();
  giveUpAll();
  session.world.openPage('/login?deleted=1');
}
