import { type ChangeEvent, useState } from 'react';
import { TextField } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { FormDialog } from '../../kit/pop-ups/FormDialog';
import type { TeamMember } from '../../state/data';
import { ROLES } from '../../state/roles';

export type LocalInvite = Pick<TeamMember, 'name' | 'email' | 'role' | 'department'>;

type LocalInviteDialogProps = { isOpen: boolean; onClose: () => void; onInvite: (invite: LocalInvite) => void };

/** The invitation of the sample workspace. It stays mounted, so the next invitation keeps the role and department. */
export function LocalInviteDialog({ isOpen, onClose, onInvite }: LocalInviteDialogProps) {
  const [form, setForm] = useState<LocalInvite>({ name: '', email: '', role: 'Business', department: 'Operations' });
  if (!isOpen) return null;
  const email = form.email.trim();
  const field = (name: keyof LocalInvite) => ({
    value: form[name],
    onChange: ({ target }: ChangeEvent<HTMLInputElement>) => setForm({ ...form, [name]: target.value }),
  });
  function send() {
    onInvite({ ...form, email, name: form.name.trim() || email.replace(/@.*/, '') });
    setForm({ ...form, name: '', email: '' });
    onClose();
  }
  return (
    <FormDialog title="Invite teammate" saveLabel="Send invite" canSave={email !== ''} onSave={send} onClose={onClose}>
      <TextField label="Name" {...field('name')} />
      <TextField label="Email" type="email" {...field('email')} />
      <SelectField
        label="Role"
        value={form.role}
        options={ROLES.map((role) => ({ value: role, label: role }))}
        onChange={(role) => setForm({ ...form, role })}
      />
      <TextField label="Department" {...field('department')} />
    </FormDialog>
  );
}
