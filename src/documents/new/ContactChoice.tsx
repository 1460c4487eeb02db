import { listContacts } from '../../companies/company-api';
import { TextField } from '../../kit/fields/Field';
import { LoadFailure } from '../../kit/LoadFailure';
import { useLoad } from '../../kit/use-load';
import type { TokenGetter } from '../../lib/requests/api';
import { ChoiceSection, Hint } from './choice-section';
import type { Destination } from './destination';
import { PickList } from './PickList';

type ContactChoiceProps = {
  /** Undefined while the company is yet to be created. */
  companyId: number | undefined;
  contact: Destination['contact'];
  onChange: (contact: Destination['contact']) => void;
  getToken: TokenGetter | null;
};

/** Chooses a contact of the company. Must be remounted when the company changes. */
export function ContactChoice({ companyId, contact, onChange, getToken }: ContactChoiceProps) {
  const contacts = useLoad(companyId && getToken ? () => listContacts(companyId, getToken) : null, [
    companyId,
    getToken,
  ]);
  const rows = contacts.value ?? [];

  const { by, chosen, newName, newEmail } = contact;
  return (
    <ChoiceSection
      title="Contact (optional)"
      options={{ match: 'Use existing', create: 'Add contact', skip: 'No contact' }}
      by={by}
      onBy={(next) => onChange({ ...contact, by: next })}
    >
      {by === 'create' && (
        <div className="grid gap-3 sm:grid-cols-2">
          <TextField
            label="Name"
            autoComplete="off"
            value={newName}
            onChange={(event) => onChange({ ...contact, newName: event.target.value })}
          />
          <TextField
            label="Email"
            type="email"
            autoComplete="off"
            value={newEmail}
            onChange={(event) => onChange({ ...contact, newEmail: event.target.value })}
          />
        </div>
      )}
      {by === 'match' &&
        (contacts.loading ? (
          <Hint>Loading contacts…</Hint>
        ) : contacts.error ? (
          <LoadFailure onRetry={contacts.reload}>The contacts could not be loaded.</LoadFailure>
        ) : rows.length > 0 ? (
          <PickList
            label="Contacts"
            rows={rows}
            chosen={chosen}
            detail={({ email }) => email}
            onChoose={(next) => onChange({ ...contact, chosen: next })}
          />
        ) : (
          <Hint>No contacts on this company yet.</Hint>
        ))}
    </ChoiceSection>
  );
}
