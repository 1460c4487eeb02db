/*
 * Feeds the users panel from two places: the rows come from `data.teamMembers`, while their
 * loading state comes from the `members` list. An invite made in the panel is added to those same
 * rows, which renders the panel again.
 */
import { isVendor } from '../../../companies/company-rules';
import type { LocalInvite } from '../../../settings/users/LocalInviteDialog';
import { UsersPanel } from '../../../settings/users/UsersPanel';
import type { TeamMember } from '../../../state/data';
import { changeSample } from '../../actions/requests';
import { derived } from '../../derived';
import { reload } from '../../lists/loader';
import { showNotice } from '../../notice';
import type { Workspace } from '../../state';
import { useHandle, useWorkspace } from '../../workspace';

function inviteToSample(w: Workspace, invite: LocalInvite) {
  // `status` and `lastActive` stand after the spread, so they win over fields of the same name in
  // `invite`.
  const member: TeamMember = { id: `tm-${Date.now()}`, ...invite, status: 'Invited', lastActive: 'Invite pending' };
  // Builds a new array instead of pushing, because the store's readers notice a change by a new
  // reference.
  changeSample(w, (data) => ({ ...data, teamMembers: [...data.teamMembers, member] }));
  showNotice(w, `Invite sent to ${invite.email}`);
}

/**
 * Collects the vendors' ids first, then keeps the contacts of those companies. The results are in
 * lower case, so whatever is compared with them must be too.
 */
const vendorEmails = derived([({ lists }) => lists.directory.value], ({ companies, contacts }) => {
  const vendors = new Set(companies.filter(isVendor).map(({ id }) => id));
  return contacts.filter(({ companyId }) => vendors.has(companyId)).map(({ email }) => email.toLowerCase());
});

export function Users() {
  const w = useHandle();
  const server = useWorkspace((state) => state.server);
  const members = useWorkspace(({ data }) => data.teamMembers);
  const list = useWorkspace(({ lists }) => lists.members);
  return (
    <UsersPanel
      embedded
      showDeleteAccount={false}
      live={server}
      members={members}
      vendorEmails={useWorkspace(vendorEmails)}
      membersLoaded={list.state === 'ready'}
      membersError={list.state === 'failed' ? list.why : null}
      onRefreshMembers={() => reload(w, 'members')}
      onInvite={(invite) => inviteToSample(w, invite)}
    />
  );
}
