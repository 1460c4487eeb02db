import { useState } from 'react';
import { TextField } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { LoadFailure } from '../../kit/LoadFailure';
import { FormDialog } from '../../kit/pop-ups/FormDialog';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { looksLikeEmail } from '../../lib/formats/email-list';
import { withStop } from '../../lib/formats/full-stop';
import type { TokenGetter } from '../../lib/requests/api';
import { createInvitation, type InvitationOutcome } from '../../team/member-api';
import { defaultRole, listRoles, teammateRoles } from '../../team/role-api';
import { InvitationResult } from './InvitationResult';

type InviteTeammateModalProps = { getToken: TokenGetter; onClose: () => void; onCreated: () => void };

export function InviteTeammateModal({ getToken, onClose, onCreated }: InviteTeammateModalProps) {
  const [email, setEmail] = useState('');
  const [name, setName] = useState('');
  const [pickedId, setPickedId] = useState('');
  const [outcome, setOutcome] = useState<InvitationOutcome | null>(null);
  const { busy, error, save } = useSaving();
  const loaded = useLoad(async () => teammateRoles(await listRoles(getToken)), [getToken]);
  const roles = loaded.value ?? [];
  const role = roles.find(({ id }) => String(id) === pickedId) ?? defaultRole(roles);

  async function invite() {
    if (!role) return;
    await save(async () => setOutcome(await createInvitation(email, role.id, name, getToken)));
    // The members reload after a failure too: if only the answer was lost, the person's row appears, with "Resend".
    onCreated();
  }

  if (outcome) return <InvitationResult result={outcome} kind="invite" onClose={onClose} />;
  return (
    <FormDialog
      title="Invite teammate"
      saveLabel="Invite"
      busyLabel="Inviting…"
      canSave={looksLikeEmail(email) && role !== undefined}
      onSave={invite}
      busy={busy}
      error={error}
      onClose={onClose}
    >
      <TextField
        label="Email"
        type="email"
        autoComplete="off"
        placeholder="name@example.com"
        hint="This is their username. New addresses get a link by email to choose their password."
        value={email}
        onChange={({ target }) => setEmail(target.value)}
      />
      <TextField
        label="Name (optional)"
        autoComplete="off"
        value={name}
        onChange={({ target }) => setName(target.value)}
      />
      <div>
        <SelectField
          label="Role"
          placeholder="Choose a role…"
          disabled={!loaded.value}
          value={String(role?.id)}
          options={roles.map(({ id, name }) => ({ value: String(id), label: name }))}
          onChange={setPickedId}
        />
        <p className="mt-1.5 min-h-4 text-ink-3 text-xs">{role?.description}</p>
      </div>
      {loaded.error && (
        <LoadFailure onRetry={loaded.reload}>Couldn't load roles — {withStop(loaded.error)}</LoadFailure>
      )}
    </FormDialog>
  );
}
