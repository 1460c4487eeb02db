import type { LocalInvite } from '../../../settings/users/LocalInviteDialog';
import { UsersPanel } from '../../../settings/users/UsersPanel';
import type { TeamMember } from '../../../state/data';
import { changeSample } from '../../actions/requests';
import { reload } from '../../lists/loader';
import { showNotice } from '../../notice';
import type { Workspace } from '../../state';
import { useHandle, useWorkspace } from '../../workspace';

function inviteToSample(w: Workspace, invite: LocalInvite) {
  const member: TeamMember = { id: `tm-${Date.now()}`, ...invite, status: 'Invited', lastActive: 'Invite pending' };
  changeSample(w, (data) => ({ ...data, teamMembers: [...data.teamMembers, member] }));
  showNotice(w, `Invite sent to ${invite.email}`);
}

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
      membersLoaded={list.state === 'ready'}
      membersError={list.state === 'failed' ? list.why : null}
      onRefreshMembers={() => reload(w, 'members')}
      onInvite={(invite) => inviteToSample(w, invite)}
    />
  );
}
