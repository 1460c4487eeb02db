import {
  getOrganization,
  isSameFile,
  type OrganizationProfile,
  patchOrganization,
  toApiChanges,
} from '../../lib/requests/organization-api';
import { type FormEdit, saveOver } from '../../lib/requests/same-record';
import { withOrganization } from '../../state/organization-template';
import { reload } from '../lists/loader';
import { showNotice } from '../notice';
import { personMay } from '../person';
import type { Server, Workspace } from '../state';
import { changeSample, withFailureNotice } from './requests';

export function applyOrganization(w: Workspace, profile: OrganizationProfile) {
  changeSample(w, withOrganization(profile));
  // Otherwise the late answer to a read from before this change would undo it.
  reload(w, 'organization');
}

/** The same logo has another address at each read, which would look like a change, and be stored as one. */
const withLogoOf = ({ logoUrl }: OrganizationProfile, profile: OrganizationProfile) =>
  isSameFile(profile.logoUrl, logoUrl) ? { ...profile, logoUrl } : profile;

const send = (w: Workspace, { getToken }: Server, edit: FormEdit<OrganizationProfile>) =>
  saveOver({
    ...edit,
    typed: withLogoOf(edit.shown, edit.typed),
    read: async () => withLogoOf(edit.shown, await getOrganization(getToken)),
    send: (merged, stored) => patchOrganization(toApiChanges(merged, stored), getToken),
    show(merged, stored) {
      applyOrganization(w, stored);
      edit.show(merged, stored);
    },
    what: 'the organization',
  });

/** Returns the organization as it was saved. A failure shows as a notice and is passed on. */
export async function saveOrganization(
  w: Workspace,
  edit: FormEdit<OrganizationProfile>,
  message = 'Organization saved',
) {
  const { server } = w.getState();
  const saved = server ? await withFailureNotice(w, send(w, server, edit)) : edit.typed;
  applyOrganization(w, saved);
  showNotice(w, message, 'success');
  return saved;
}

export async function completeOnboarding(w: Workspace, edit: FormEdit<OrganizationProfile>) {
  const saved = await saveOrganization(w, edit, 'Organization ready');
  w.setState({ onboardingOpen: null });
  return saved;
}

export async function skipOnboarding(w: Workspace) {
  const { server, data } = w.getState();
  // The server refuses a person who may not manage settings, who could then never leave the dialog.
  if (personMay({ server }, 'manage_settings')) {
    const skipped = server
      ? await withFailureNotice(w, patchOrganization({ onboarding_completed: true }, server.getToken))
      : { ...data.organization, onboardingCompleted: true };
    applyOrganization(w, skipped);
    showNotice(w, 'You can finish organization setup anytime in Settings');
  }
  w.setState({ onboardingOpen: null });
}
