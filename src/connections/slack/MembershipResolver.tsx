import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { currentOrganization } from '../../auth/me';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { AppSelect } from '../../kit/fields/AppSelect';
import { FormError } from '../../kit/fields/Field';
import { RadioGroup } from '../../kit/fields/RadioGroup';
import { takeFocus } from '../../kit/focus';
import { Note } from '../../kit/Note';
import { useLoad } from '../../kit/use-load';
import { joinParts } from '../../lib/formats/names';
import { listRoles, teammateRoles } from '../../team/role-api';
import type { MembershipAction, SlackMembership } from './link-api';
import type { SlackLinking } from './use-slack-linking';

type MembershipResolverProps = { membership: SlackMembership; linking: SlackLinking; leaveLabel: string };

/** Why the people who are only in Slack can't be invited to Plovrin. */
function inviteObstacle(mayInvite: boolean, slackOnly: SlackMembership['slack_only']) {
  if (!mayInvite) return 'You need permission to invite people.';
  if (slackOnly.every(({ email }) => email)) return null;
  return 'Someone has no email in Slack — force link, or fix their email there first.';
}

/** Shows how a Slack channel's members differ from a record's people, and asks what to do about it. */
export function MembershipResolver({ membership, linking, leaveLabel }: MembershipResolverProps) {
  const { slack_only: slackOnly, plovrin_only: plovrinOnly } = membership;
  const { me, getToken } = useAuth();
  const mayInvite = Boolean(
    me?.user.permissions?.includes('manage_users_roles') || currentOrganization(me)?.can_change_roles,
  );
  const roles = useLoad(mayInvite && getToken ? () => listRoles(getToken).then(teammateRoles) : null, [getToken]);
  const [action, setAction] = useState<MembershipAction>(slackOnly.length > 0 ? 'force_link' : 'invite_to_slack');
  const [roleId, setRoleId] = useState<number | null>(null);
  const [isForceConfirmed, setForceConfirmed] = useState(false);

  const obstacle = inviteObstacle(mayInvite, slackOnly);
  const isInviting = action === 'invite_to_plovrin';
  const needsConfirming = action === 'force_link' && !isForceConfirmed;
  const canContinue = {
    invite_to_plovrin: !obstacle && roleId !== null,
    invite_to_slack: plovrinOnly.length > 0,
    force_link: true,
  }[action];

  return (
    <div className="grid grid-cols-1 gap-3 text-sm [overflow-wrap:anywhere]">
      <p ref={takeFocus} tabIndex={-1} className="font-medium outline-none">
        Channel membership doesn’t match this record.
      </p>
      <People title="In Slack, not in Plovrin" people={slackOnly} withoutEmail="No email in Slack" />
      <People title="In Plovrin, not in this channel" people={plovrinOnly} />
      <RadioGroup
        label="How to continue"
        value={action}
        disabled={linking.busy}
        onChange={(next) => {
          setAction(next);
          setForceConfirmed(false);
        }}
        options={[
          {
            value: 'invite_to_plovrin',
            label: 'Invite them to Plovrin',
            hint:
              slackOnly.length > 0 &&
              (obstacle ?? 'They become teammates, and see what the role that you choose allows.'),
            disabled: obstacle !== null || slackOnly.length === 0,
          },
          { value: 'invite_to_slack', label: 'Invite Plovrin people into Slack', disabled: plovrinOnly.length === 0 },
          { value: 'force_link', label: 'Force link anyway' },
        ]}
      />
      {isInviting && (
        <AppSelect
          aria-label="Invite role"
          placeholder={roles.loading ? 'Loading roles…' : 'Choose a role…'}
          options={(roles.value ?? []).map(({ id, name }) => ({ value: String(id), label: name }))}
          value={String(roleId ?? '')}
          disabled={linking.busy}
          onOpen={roles.error ? roles.reload : undefined}
          onChange={(id) => setRoleId(Number(id))}
        />
      )}
      {isForceConfirmed && (
        <Note tone="warning">
          People who aren’t in Plovrin will keep seeing mirrored messages. Plovrin won’t remove them or pause for them.
        </Note>
      )}
      <FormError>{linking.error ?? (isInviting && roles.error)}</FormError>
      <div className="flex justify-end gap-2">
        <SecondaryButton disabled={linking.busy} onClick={linking.leaveMismatch}>
          {leaveLabel}
        </SecondaryButton>
        <PrimaryButton
          busy={linking.busy}
          disabled={!canContinue}
          onClick={() =>
            needsConfirming ? setForceConfirmed(true) : linking.resolve(membership, action, isInviting ? roleId : null)
          }
        >
          {needsConfirming ? 'Continue…' : 'Continue'}
        </PrimaryButton>
      </div>
    </div>
  );
}

type PeopleProps = { title: string; people: { name: string; email?: string | null }[]; withoutEmail?: string };

const People = ({ title, people, withoutEmail }: PeopleProps) =>
  people.length > 0 && (
    <div>
      <h3 className="mb-1 font-medium text-xs">{title}</h3>
      <ul aria-label={title} className="grid max-h-40 gap-0.5 overflow-y-auto text-ink-2">
        {people.map(({ name, email }) => (
          <li key={`${name} ${email}`}>{joinParts([name, email || withoutEmail])}</li>
        ))}
      </ul>
    </div>
  );
