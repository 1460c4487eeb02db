import { useState } from 'react';
import { resetMemberMfa } from '../../auth/two-step/mfa-api';
import { buttonClass, SecondaryButton } from '../../kit/Button';
import { AppSelect } from '../../kit/fields/AppSelect';
import { FormError } from '../../kit/fields/Field';
import { askConfirm } from '../../kit/pop-ups/ask';
import { StatusPill } from '../../kit/StatusPill';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { type Saving, useSaving } from '../../kit/use-saving';
import { isolate, joinParts } from '../../lib/formats/names';
import type { TokenGetter } from '../../lib/requests/api';
import { Initials } from '../../records/Initials';
import type { TeamMember } from '../../state/data';
import { changeMemberRole, type InvitationOutcome, removeMember, resendInvitation } from '../../team/member-api';
import { hasRole, type TeamRole, teammateRoles, vendorLoginRoles } from '../../team/role-api';
import type { Live } from '../team-rights';
import { InvitationResult } from './InvitationResult';
import { ownedWork } from './owned-work';

type MemberRowProps = {
  member: TeamMember;
  live: Live | null;
  /** With `roles`, the row offers to change the member's role. */
  roles?: TeamRole[];
  /** A vendor's contact can be made a vendor's login again. */
  isVendorContact: boolean;
  mayManage: boolean;
  /** Also called after a refusal: a colleague may have removed the member meanwhile. */
  onChanged: () => void;
  /** Called just before a removed member's row goes, so that the focus can move on. */
  onRemoved: () => void;
};

export function MemberRow({ member, live, roles, isVendorContact, mayManage, onChanged, onRemoved }: MemberRowProps) {
  const saving = useSaving();
  const row = useKeptFocus<HTMLLIElement>(saving.busy);
  const isOwn = member.id === String(live?.me.user.id);
  const control = live && !isOwn && { member, saving, onChanged, getToken: live.getToken };
  return (
    <li ref={row} className="flex flex-wrap items-center gap-x-4 gap-y-2 px-4 py-3 text-sm max-sm:items-start">
      <div className="flex min-w-0 flex-1 basis-64 items-center gap-3 sm:basis-48">
        <Initials name={member.name} ofOneWord={1} />
        <div className="min-w-0 [overflow-wrap:anywhere]">
          <p className="flex flex-wrap items-center gap-x-1.5 gap-y-1">
            <bdi className="mr-0.5 font-medium text-ink">{member.name}</bdi>
            <StatusPill tone={member.status === 'Active' ? 'success' : 'warning'}>{member.status}</StatusPill>
            {isOwn && <StatusPill tone="accent">You</StatusPill>}
            {live && member.mfaEnrolled && <StatusPill>2-step on</StatusPill>}
          </p>
          <p className="mt-0.5 text-ink-3 text-xs">{joinParts([member.email, member.department])}</p>
        </div>
      </div>
      <div className="w-36 max-sm:ml-10 [overflow-wrap:anywhere]">
        {control && roles ? (
          <MemberRoleSelect
            {...control}
            roles={isVendorContact ? vendorLoginRoles(roles, { canAssignTeammateRoles: true }) : teammateRoles(roles)}
          />
        ) : (
          <p className="text-ink-2">{member.role}</p>
        )}
        <p className="mt-0.5 text-ink-3 text-xs">{member.lastActive}</p>
      </div>
      {live && mayManage && (
        <div className="ml-auto flex flex-wrap justify-end gap-1.5 max-sm:mt-0.5 sm:w-40">
          {control && <MemberRowActions {...control} onRemoved={onRemoved} />}
        </div>
      )}
      <div className="basis-full empty:hidden">
        <FormError>{saving.error}</FormError>
      </div>
    </li>
  );
}

type Control = { member: TeamMember; saving: Saving; getToken: TokenGetter; onChanged: () => void };

function MemberRoleSelect({ member, roles, saving, getToken, onChanged }: Control & { roles: TeamRole[] }) {
  const current = roles.find((role) => hasRole(member, role));
  async function choose(value: string) {
    const role = roles.find(({ id }) => String(id) === value);
    if (!role || role === current) return;
    const isSure = await askConfirm({
      title: `Make ${isolate(member.name)} ${role.name}?`,
      message: 'Their permissions in this organization will change.',
      confirmLabel: 'Change role',
      tone: 'accent',
    });
    if (!isSure) return;
    await saving.save(() => changeMemberRole(Number(member.id), role, getToken));
    onChanged();
  }
  return (
    <AppSelect
      aria-label={`Role of ${member.name}`}
      size="sm"
      menuAlign="end"
      className="w-full"
      value={String(current?.id)}
      placeholder={member.role}
      options={roles.map(({ id, name }) => ({ value: String(id), label: name }))}
      disabled={saving.busy}
      onChange={choose}
    />
  );
}

function MemberRowActions({ member, saving, getToken, onChanged, onRemoved }: Control & { onRemoved: () => void }) {
  const [outcome, setOutcome] = useState<InvitationOutcome | null>(null);
  const { busy, save } = saving;
  const id = Number(member.id);
  const name = isolate(member.name);

  const resend = () => save(async () => setOutcome(await resendInvitation(id, getToken)));
  async function resetTwoStep() {
    const isSure = await askConfirm({
      title: `Reset two-step for ${name}?`,
      message: 'They will set up an authenticator app again at their next sign-in.',
      confirmLabel: 'Reset',
      tone: 'accent',
    });
    if (!isSure) return;
    await save(() => resetMemberMfa(id, getToken));
    onChanged();
  }
  async function remove() {
    let owned = '';
    const read = async () => {
      owned = await ownedWork(id, getToken);
    };
    if (!(await save(read))) return;
    const isSure = await askConfirm({
      title: `Remove ${name}?`,
      message: `They will lose access to this organization. ${owned}`,
      confirmLabel: 'Remove',
    });
    if (!isSure) return;
    if (await save(() => removeMember(id, getToken))) onRemoved();
    onChanged();
  }

  return (
    <>
      {member.status === 'Invited' && (
        <SecondaryButton size="sm" className="tap" disabled={busy} onClick={resend}>
          Resend
        </SecondaryButton>
      )}
      {member.mfaEnrolled && (
        <SecondaryButton size="sm" className="tap" disabled={busy} onClick={resetTwoStep}>
          Reset 2-step
        </SecondaryButton>
      )}
      <button type="button" className={buttonClass('delete', 'sm', 'tap')} disabled={busy} onClick={remove}>
        Remove
      </button>
      {outcome && <InvitationResult result={outcome} kind="resend" onClose={() => setOutcome(null)} />}
    </>
  );
}
