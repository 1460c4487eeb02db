import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { TextField } from '../../kit/fields/Field';
import { FormDialog } from '../../kit/pop-ups/FormDialog';
import type { Saving } from '../../kit/use-saving';
import { editsOf } from '../../lib/is-equal';
import type { TokenGetter } from '../../lib/requests/api';
import { rowOf } from '../../lib/requests/writes';
import type { PlatformContact } from '../../state/company';
import { liveContactNumber } from '../../state/ids';
import { createContact, listContacts, patchContact } from '../company-api';
import { toPlatformContact } from '../company-list';

type ContactModalProps = {
  /** The server's numeric id of the company. */
  companyId: number;
  /** The contact to edit. Without it, the dialog adds a new one. */
  contact?: PlatformContact;
  /** Kept by the page, because a save goes on after "Cancel". */
  saving: Saving;
  onClose: () => void;
  onSaved: (contact: PlatformContact) => void;
};

type Typed = { name: string; email: string; phone: string | null };

/** Saves all fields of a contact. Those that the person left alone are read again: a colleague may have changed them. */
async function saveContact(companyId: number, contact: PlatformContact, typed: Typed, getToken: TokenGetter) {
  const id = liveContactNumber(contact.id);
  const { name, email, phone = null } = rowOf(await listContacts(companyId, getToken), id);
  const edits = editsOf(typed, { name: contact.name, email: contact.email, phone: contact.phone ?? null });
  return patchContact(id, { name, email, phone, ...edits }, getToken);
}

/** Adds a contact to a company, or edits one. */
export function ContactModal({ companyId, contact, saving, onClose, onSaved }: ContactModalProps) {
  const { getToken } = useAuth();
  const [name, setName] = useState(contact?.name ?? '');
  const [email, setEmail] = useState(contact?.email ?? '');
  const [phone, setPhone] = useState(contact?.phone ?? '');
  const { busy, error, save } = saving;

  const send = () => {
    if (!getToken) return;
    const typed = { name: name.trim(), email: email.trim(), phone: phone.trim() || null };
    void save(async () => {
      const saved = contact
        ? await saveContact(companyId, contact, typed, getToken)
        : await createContact(companyId, { ...typed, roles: ['Billing'] }, getToken);
      onSaved(toPlatformContact(saved));
    });
  };
  return (
    <FormDialog
      title={contact ? 'Edit contact' : 'Add contact'}
      error={error}
      busy={busy}
      canSave={name.trim() !== ''}
      onClose={onClose}
      onSave={send}
    >
      <TextField label="Name" autoComplete="off" value={name} onChange={({ target }) => setName(target.value)} />
      <TextField
        label="Email"
        type="email"
        autoComplete="off"
        value={email}
        onChange={({ target }) => setEmail(target.value)}
      />
      <TextField
        label="Phone"
        type="tel"
        autoComplete="off"
        value={phone}
        onChange={({ target }) => setPhone(target.value)}
      />
    </FormDialog>
  );
}
