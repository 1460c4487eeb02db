/*
 * Connects the organization in the store to its form, and adds the two-step requirement and the
 * deletion where a server and the person's rights allow them. Saving goes through the workspace
 * action, and its result is then handed to the auth context to show the name. Without a server the
 * form counts as ready at once, with what the store holds.
 */
import { useEffect } from 'react';
import { useAuth } from '../../../auth/AuthProvider';
import { currentOrganization } from '../../../auth/me';
import { DeleteOrganization } from '../../../settings/organization/DeleteOrganization';
import { OrganizationForm } from '../../../settings/organization/OrganizationForm';
import { RequireMfaSetting } from '../../../settings/organization/RequireMfaSetting';
import { roleName } from '../../../state/roles';
import { applyOrganization, saveOrganization } from '../../actions/organization';
import { FailedLists } from '../../lists/FailedLists';
import { reload } from '../../lists/loader';
import { personMay } from '../../person';
import { useHandle, useWorkspace } from '../../workspace';

export function Organization() {
  const w = useHandle();
  const { showOrganizationName } = useAuth();
  const server = useWorkspace(({ server }) => server);
  const organization = useWorkspace(({ data }) => data.organization);
  // The server's word on the role comes first; the role of the stored user serves when there is no
  // server.
  const role = useWorkspace(({ server, data }) => roleName(server?.me.user.role ?? data.user.role));
  const loaded = useWorkspace(({ lists }) => lists.organization.state);
  // A colleague may have changed the organization since the page was loaded.
  useEffect(() => {
    // Reads again only what has been read before. In another state the list is left alone: a first
    // read may still be on its way, and a failed one is told of by FailedLists.
    if (w.getState().lists.organization.state === 'ready') reload(w, 'organization');
  }, [w]);
  return (
    <div>
      <FailedLists lists={['organization']} title="The organization could not be loaded" className="mb-4" />
      <OrganizationForm
        organization={organization}
        organizationReady={!server || loaded === 'ready'}
        hasFailed={loaded === 'failed'}
        canManage={personMay({ server }, 'manage_settings')}
        role={role}
        getToken={server?.getToken}
        onSaveOrganization={(edit) => saveOrganization(w, edit).then(showOrganizationName)}
        onOrganizationSynced={(profile) => applyOrganization(w, profile)}
        onStartOnboarding={() => w.setState({ onboardingOpen: true })}
      />
      {server && loaded !== 'failed' && (
        <RequireMfaSetting
          canChange={server.me.user.permissions.includes('manage_settings')}
          getToken={server.getToken}
        />
      )}
      {currentOrganization(server?.me)?.can_delete_org && <DeleteOrganization organizationName={organization.name} />}
    </div>
  );
}
