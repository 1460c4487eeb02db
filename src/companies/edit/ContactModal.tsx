import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { TextField } from '../../kit/fields/Field';
import { FormDialog } from '../../kit/pop-ups/FormDialog';
import { useSaving } from '../../kit/use-saving';
import type { PlatformContact } from '../../state/company';
import { liveContactNumber } from '../../state/ids';
import { createContact, patchContact } from '../company-api';

type ContactModalProps = {
  /** The server's numeric id of the company. */
  companyId: number;
  /** The contact to edit. Without it, the dialog adds a new one. */
  contact?: PlatformContact;
  onClose: () => void;
  onSaved: () => void;
};

/** Adds a contact to a company, or edits one. */
export function ContactModal({ companyId, contact, onClose, onSaved }: ContactModalProps) {
  const { getToken } = useAuth();
  const [name, setName] = useState(contact?.name ?? '');
  const [email, setEmail] = useState(contact?.email ?? '');
  const [phone, setPhone] = useState(contact?.phone ?? '');
  const { busy, error, save } = useSaving({ onDone: onClose });

  const send = () => {
    if (!getToken) return;
    const body = { name: name.trim(), email: email.trim(), phone: phone.trim() || null };
    void save(async () => {
      if (contact) await patchContact(liveContactNumber(contact.id), body, getToken);
      else await createContact(companyId, { ...body, roles: ['Billing'] }, getToken);
      onSaved();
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
