/*
 * Edits a draft of the user's profile and hands it to onSave on submit. The fields and the role
 * select all write into one draft object, which is compared with the user prop to tell whether
 * there are unsaved changes.
 */
import { useState } from 'react';
import { SubmitButton } from '../../kit/Button';
import { TextField } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { useUnsaved } from '../../kit/use-unsaved';
import { isEqual } from '../../lib/is-equal';
import type { WorkspaceUser } from '../../state/data';
import { normalizeRole, ROLE_DESCRIPTIONS, ROLES } from '../../state/roles';
import { SettingsCard } from '../SettingsCard';
import { useMarkSaved } from '../SettingsSectionBody';

const ROLE_OPTIONS = ROLES.map((role) => ({ value: role, label: role }));

export function ProfileForm({ user, onSave }: { user: WorkspaceUser; onSave: (profile: WorkspaceUser) => void }) {
  const markSaved = useMarkSaved();
  // The prop only seeds the draft. A later change of user does not replace what was typed, but it
  // does change the comparison below.
  const [profile, setProfile] = useState(user);
  useUnsaved(!isEqual(profile, user));
  // The select needs a value that is among its options, so the stored role is normalized for
  // display. The draft keeps the raw role until another one is picked, so showing the form does
  // not count as a change.
  const role = normalizeRole(profile.role);
  const text = (field: keyof WorkspaceUser) => ({
    value: profile[field],
    onChange: ({ target }: { target: { value: string } }) => setProfile({ ...profile, [field]: target.value }),
  });
  return (
    <SettingsCard title="Your profile">
      <form
        noValidate
        className="max-w-xl space-y-4"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the page.
          event.preventDefault();
          onSave(profile);
          // onSave returns nothing to wait for, so the mark appears at once.
          markSaved();
        }}
      >
        <div className="grid gap-4 sm:grid-cols-2">
          <TextField label="First name" autoComplete="given-name" {...text('firstName')} />
          <TextField label="Last name" autoComplete="family-name" {...text('lastName')} />
        </div>
        <TextField
          label="Email"
          type="email"
          hint="Notifications for this workspace go to this address."
          {...text('email')}
        />
        <div>
          <SelectField
            label="Your role"
            value={role}
            options={ROLE_OPTIONS}
            onChange={(role) => setProfile({ ...profile, role })}
          />
          <p className="mt-1.5 text-ink-3 text-xs">{ROLE_DESCRIPTIONS[role]}</p>
        </div>
        <SubmitButton>Save profile</SubmitButton>
      </form>
    </SettingsCard>
  );
}
