import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { PrimaryButton } from '../../kit/Button';
import { fieldClass } from '../../kit/fields/Field';
import { PlusIcon, SearchIcon } from '../../kit/icons';
import { matchesQuery } from '../../kit/matches-query';
import { SectionTitle } from '../../kit/SectionTitle';
import { Surface } from '../../kit/Surface';
import { EmptyState, FailedState, LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { withStop } from '../../lib/formats/full-stop';
import type { TeamMember } from '../../state/data';
import { listRoles } from '../../team/role-api';
import { DeleteAccountSection } from '../account/DeleteAccountSection';
import { type Live, teamRightsOf } from '../team-rights';
import { InviteTeammateModal } from './InviteTeammateModal';
import { type LocalInvite, LocalInviteDialog } from './LocalInviteDialog';
import { MemberRow } from './MemberRow';

type UsersPanelProps = {
  live: Live | null;
  members: TeamMember[];
  /** The addresses of vendors' contacts. */
  vendorEmails?: string[];
  membersLoaded: boolean;
  membersError: string | null;
  onRefreshMembers: () => void;
  /** Adds an invited member in the sample workspace. */
  onInvite: (invite: LocalInvite) => void;
  /** Whether the panel is inside a screen that has its own title. Its heading is then one line of help. */
  embedded?: boolean;
  showHeading?: boolean;
  showDeleteAccount?: boolean;
};

export function UsersPanel({
  live,
  members,
  vendorEmails = [],
  membersLoaded,
  membersError,
  onRefreshMembers,
  onInvite,
  embedded = false,
  showHeading = true,
  showDeleteAccount = true,
}: UsersPanelProps) {
  const [search, setSearch] = useState('');
  const [isInviting, setIsInviting] = useState(false);
  const inviteButton = useRef<HTMLButtonElement>(null);
  const getToken = live?.getToken;
  const { mayManageUsers, mayEditRoles } = teamRightsOf(live?.me);
  const { value: roles } = useLoad(getToken && mayEditRoles ? () => listRoles(getToken) : null, [getToken]);
  const refresh = useEffectEvent(onRefreshMembers);
  useEffect(() => refresh(), []);

  const shown = members.filter(({ name, email, role, department }) =>
    matchesQuery(search, name, email, role, department),
  );

  const hasTitle = showHeading && !embedded;
  const invite = mayManageUsers && (
    <PrimaryButton ref={inviteButton} onClick={() => setIsInviting(true)}>
      <PlusIcon size={14} />
      Invite
    </PrimaryButton>
  );

  function list() {
    if (live && !membersLoaded) {
      if (!membersError) return <LoadingState label="Loading your team…" />;
      return (
        <FailedState title={`Couldn't load your team — ${withStop(membersError)}`} why="" onRetry={onRefreshMembers} />
      );
    }
    if (shown.length === 0) return <EmptyState title="No teammates match that search." />;
    return (
      <Surface>
        <ul aria-label="People" className="divide-y divide-line">
          {shown.map((member) => (
            <MemberRow
              key={member.id}
              member={member}
              live={live}
              roles={roles}
              isVendorContact={vendorEmails.includes(member.email.toLowerCase())}
              mayManage={mayManageUsers}
              onChanged={onRefreshMembers}
              onRemoved={() => inviteButton.current?.focus()}
            />
          ))}
        </ul>
      </Surface>
    );
  }

  return (
    <div className="space-y-4">
      {hasTitle && <SectionTitle title="Users" subtitle="People in this organization" action={invite} />}
      {showHeading && embedded && (
        <p className="text-ink-2 text-sm max-lg:hidden">
          Invite people and assign a role. Permissions come from the role — edit the matrix under Roles.
        </p>
      )}
      <div className="flex items-center justify-between gap-3">
        <div className="relative min-w-0 max-w-72 flex-1">
          <SearchIcon size={14} className="pointer-events-none absolute top-2.75 left-3 text-ink-3" />
          <input
            type="search"
            aria-label="Search people"
            placeholder="Search people…"
            value={search}
            onChange={({ target }) => setSearch(target.value)}
            className={`${fieldClass} pl-8.5!`}
          />
        </div>
        {!hasTitle && invite}
      </div>
      {list()}
      {live && showDeleteAccount && <DeleteAccountSection />}
      {getToken && isInviting && (
        <InviteTeammateModal getToken={getToken} onClose={() => setIsInviting(false)} onCreated={onRefreshMembers} />
      )}
      {!live && <LocalInviteDialog isOpen={isInviting} onClose={() => setIsInviting(false)} onInvite={onInvite} />}
    </div>
  );
}
