/*
 * Shows name, email and role as a read-only list. A fact with an empty value shows a dash, and one
 * without a hint gets no second line.
 */
import type { WorkspaceUser } from '../../state/data';
import { ROLE_DESCRIPTIONS, roleName } from '../../state/roles';
import { fullName } from '../../state/sharing';
import { SettingsCard } from '../SettingsCard';

/** The person as the server knows them. The API has no place for changes, so there is nothing to type. */
export function Profile({ user }: { user: WorkspaceUser }) {
  // The role is turned into its display name first, because the descriptions are looked up by that
  // name and not by the raw value.
  const role = roleName(user.role);
  const facts = [
    { name: 'Name', value: fullName(user) },
    { name: 'Email', value: user.email, hint: 'Notifications for this workspace go to this address.' },
    { name: 'Your role', value: role, hint: ROLE_DESCRIPTIONS[role] },
  ];
  return (
    <SettingsCard title="Your profile">
      <dl className="grid gap-4 [overflow-wrap:anywhere] sm:grid-cols-3">
        {facts.map(({ name, value, hint }) => (
          <div key={name}>
            <dt className="text-ink-3 text-xs">{name}</dt>
            <dd className="mt-0.5 font-medium text-ink">{value || '—'}</dd>
            {hint && <dd className="mt-1 text-ink-3 text-xs">{hint}</dd>}
          </div>
        ))}
      </dl>
    </SettingsCard>
  );
}
