import { TextField } from '../../kit/fields/Field';
import { ChoiceSection } from './choice-section';
import type { Destination } from './destination';

type Contact = Destination['contact'];
type ContactChoiceProps = { contact: Contact; onChange: (contact: Contact) => void };

/** Offers to add a contact to the company. A document itself belongs to no contact. */
export const ContactChoice = ({ contact, onChange }: ContactChoiceProps) => (
  <ChoiceSection
    title="Contact (optional)"
    options={{ create: 'Add contact', skip: 'No contact' }}
    by={contact.by}
    onBy={(by) => onChange({ ...contact, by })}
  >
    {contact.by === 'create' && (
      <div className="grid gap-3 sm:grid-cols-2">
        <TextField
          label="Name"
          autoComplete="off"
          value={contact.newName}
          onChange={(event) => onChange({ ...contact, newName: event.target.value })}
        />
        <TextField
          label="Email"
          type="email"
          autoComplete="off"
          value={contact.newEmail}
          onChange={(event) => onChange({ ...contact, newEmail: event.target.value })}
        />
      </div>
    )}
  </ChoiceSection>
);
