/*
 * Shows where a vendor's contact stands, on the team, on the platform or neither, and lets a
 * permitted person invite them with a login role. The presence loads first and decides whether the
 * form appears; the form loads the roles and passes the chosen one up. The invitation's outcome is
 * kept apart from the presence, so reloading the presence after an invitation doesn't remove the
 * result or its setup link.
 */
import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import {
  getVendorPresence,
  inviteVendorToTeam,
  type VendorInviteResult,
  type VendorPresence,
  vendorTeamLabel,
} from '../../companies/vendor-api';
import { SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { LoadFailure } from '../../kit/LoadFailure';
import { Note } from '../../kit/Note';
import { StatusPill } from '../../kit/StatusPill';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { linkOnThisOrigin } from '../../lib/untrusted/token-link';
import { defaultVendorLoginRole, isVendorRole, listRoles, type TeamRole, vendorLoginRoles } from '../../team/role-api';
import { loginRoleOptions } from '../select-options';
import { inviteResultText } from './invite-result';
import { LinkToPassOn } from './widget-parts';

type VendorTeamInviteProps = {
  companyId: number;
  canInvite: boolean;
  canAssignTeammateRoles: boolean;
  onInvited?: () => void;
};

/**
 * Success needs both a place on the team and a sign-in. On the team without a sign-in, or on the
 * platform but not on the team, gives a warning; neither gives neutral, whatever `signed_in` says.
 */
function toneOf({ on_team, signed_in, on_platform }: VendorPresence) {
  if (on_team && signed_in) return 'success';
  return on_team || on_platform ? 'warning' : 'neutral';
}

/** Shows whether a vendor's contact can sign in, and invites them. Key it by the contact's e-mail address. */
export function VendorTeamInvite({ companyId, canInvite, canAssignTeammateRoles, onInvited }: VendorTeamInviteProps) {
  const { getToken } = useAuth();
  const load = useLoad(getToken && (() => getVendorPresence(companyId, getToken)), [companyId, getToken]);
  const presence = load.value;
  const { busy, error, save } = useSaving();
  const area = useKeptFocus<HTMLDivElement>(busy);
  // The role is kept with the result because the message names what was asked for, while
  // `presence.role` is what the server reports. Once set, the outcome also hides the form, even if
  // the presence still says that the contact is not on the team.
  const [outcome, setOutcome] = useState<{ result: VendorInviteResult; role: TeamRole }>();

  // The steps after the request run only if it succeeds. A refusal leaves the outcome unset, so
  // the form stays for another try with the error below it.
  const invite = (role: TeamRole) =>
    save(async () => {
      if (!getToken) return;
      // The outcome is kept whatever becomes of the next load: the server gives a setup link only once.
      setOutcome({ result: await inviteVendorToTeam(companyId, getToken, { roleId: role.id }), role });
      // Fetches the presence again, so that the pill can show the contact's new standing.
      load.reload();
      onInvited?.();
    });

  return (
    <div ref={area} className="grid grid-cols-[minmax(0,1fr)] gap-2 outline-none">
      {load.error ? (
        <LoadFailure onRetry={load.reload}>{load.error}</LoadFailure>
      ) : presence ? (
        <p className="flex flex-wrap items-center gap-x-2 text-ink-2 [overflow-wrap:anywhere]">
          <StatusPill tone={toneOf(presence)}>{vendorTeamLabel(presence)}</StatusPill>
          {presence.email}
        </p>
      ) : (
        <p className="text-ink-3">Checking whether they are on Plovrin…</p>
      )}
      {canInvite && presence?.email && !presence.on_team && !outcome && (
        <InviteForm canAssignTeammateRoles={canAssignTeammateRoles} busy={busy} onInvite={invite} />
      )}
      {presence?.on_team && (
        <p className="text-ink-3 text-xs">
          Company type and login are separate. Change their organization role under People if needed.
        </p>
      )}
      {outcome && (
        <Note tone={outcome.result.email_sent ? 'success' : 'neutral'} role="alert">
          {inviteResultText(outcome.result, outcome.role, presence?.role)}
        </Note>
      )}
      {outcome?.result.setup_link && <LinkToPassOn link={linkOnThisOrigin(outcome.result.setup_link, '/invite/')} />}
      <FormError>{error}</FormError>
    </div>
  );
}

type InviteFormProps = { canAssignTeammateRoles: boolean; busy: boolean; onInvite: (role: TeamRole) => void };

/**
 * Lets the person pick a role and reports it through `onInvite`; the request itself, its busy
 * state and its error belong to the parent. The parent removes this form after a successful
 * invitation, and the choice goes with it.
 */
function InviteForm({ canAssignTeammateRoles, busy, onInvite }: InviteFormProps) {
  const { getToken } = useAuth();
  const load = useLoad(getToken && (() => listRoles(getToken)), [getToken]);
  // Holds only what the person picked, as the text that the select works with. The default role is
  // never stored here.
  const [chosenId, setChosenId] = useState('');
  // Until the roles have loaded, or if loading fails, the choice is made from an empty list.
  const roles = vendorLoginRoles(load.value ?? [], { canAssignTeammateRoles });
  // Worked out on each render: a role with id 7 matches the text "7". With no pick yet, or a pick
  // that is no longer among the roles, the default takes its place. The select shows this same
  // role, so what is seen is what gets sent. If there is no default either, the button is
  // disabled.
  const chosen = roles.find(({ id }) => `${id}` === chosenId) ?? defaultVendorLoginRole(roles);
  return (
    <div className="mt-1 grid gap-1.5">
      <div className="flex flex-wrap items-end gap-2">
        <div className="w-44">
          <SelectField
            label="Login role"
            placeholder="Select…"
            options={loginRoleOptions(roles)}
            value={chosen ? `${chosen.id}` : ''}
            disabled={busy}
            onChange={setChosenId}
          />
        </div>
        <SecondaryButton className="h-9" busy={busy} disabled={!chosen} onClick={() => chosen && onInvite(chosen)}>
          {busy ? 'Inviting…' : 'Invite to the team'}
        </SecondaryButton>
      </div>
      {load.error ? (
        <LoadFailure onRetry={load.reload}>{load.error}</LoadFailure>
      ) : (
        <p className="min-h-4 text-ink-3 text-xs">
          {chosen &&
            (isVendorRole(chosen)
              ? 'Vendor portal — own bills and expenses only.'
              : 'Full teammate access for the role you pick. Change later under People.')}
        </p>
      )}
    </div>
  );
}
