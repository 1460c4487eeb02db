import {
  type OrganizationChanges,
  type OrganizationProfile,
  patchOrganization,
  toApiChanges,
  toApiPatch,
} from '../../lib/requests/organization-api';
import { withOrganization } from '../../state/organization-template';
import { reload } from '../lists/loader';
import { showNotice } from '../notice';
import { personMay } from '../person';
import type { Workspace } from '../state';
import { changeSample, noticed } from './requests';

export function applyOrganization(w: Workspace, profile: OrganizationProfile) {
  changeSample(w, withOrganization(profile));
  // Otherwise the late answer to a read from before this change would undo it.
  reload(w, 'organization');
}

/** Sends `body`, and returns the organization as it was saved. A failure shows as a notice and is passed on. */
async function save(w: Workspace, profile: OrganizationProfile, body: OrganizationChanges, message: string) {
  const { server } = w.getState();
  const saved = server ? await noticed(w, patchOrganization(body, server.getToken)) : profile;
  applyOrganization(w, saved);
  showNotice(w, message, 'success');
  return saved;
}

export const saveOrganization = (w: Workspace, profile: OrganizationProfile) =>
  save(w, profile, toApiChanges(profile, w.getState().data.organization), 'Organization saved');

export async function completeOnboarding(w: Workspace, profile: OrganizationProfile) {
  const saved = await save(w, profile, toApiPatch(profile), 'Organization ready');
  w.setState({ onboardingOpen: null });
  return saved;
}

export async function skipOnboarding(w: Workspace) {
  const { server, data } = w.getState();
  // The server refuses a person who may not manage settings, who could then never leave the dialog.
  if (personMay({ server }, 'manage_settings')) {
    const skipped = server
      ? await noticed(w, patchOrganization({ onboarding_completed: true }, server.getToken))
      : { ...data.organization, onboardingCompleted: true };
    applyOrganization(w, skipped);
    showNotice(w, 'You can finish organization setup anytime in Settings');
  }
  w.setState({ onboardingOpen: null });
}
