/*
 * Collects a contact's name, e-mail address and phone number, then creates the contact or changes
 * the existing one. It keeps two copies of the values: `form` is what the person types, and
 * `shown` is what the edit started from. An edit hands both to `saveOver`, along with ways to read
 * the contact again, send it and update the dialog. Either way the server's answer is converted
 * and passed to `onSaved`.
 */
import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { TextField } from '../../kit/fields/Field';
import { FormDialog } from '../../kit/pop-ups/FormDialog';
import type { Saving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { saveOver } from '../../lib/requests/same-record';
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

type Given = { name?: string | null; email?: string | null; phone?: string | null };
/**
 * Missing, null and blank values all become '', and the rest is trimmed, so that shown, typed and
 * freshly read values compare alike: a name of ' Ana ' with a null phone gives 'Ana' and ''.
 */
const formOf = ({ name, email, phone }: Given) => ({
  name: name?.trim() ?? '',
  email: email?.trim() ?? '',
  phone: phone?.trim() ?? '',
});
type Form = ReturnType<typeof formOf>;
/**
 * An empty phone is sent as null, but an empty e-mail address goes out as ''.
 */
const bodyOf = ({ phone, ...others }: Form) => ({ ...others, phone: phone || null });

/** Adds a contact to a company, or edits one. */
export function ContactModal({ companyId, contact, saving, onClose, onSaved }: ContactModalProps) {
  const { getToken } = useAuth();
  const [shown, setShown] = useState(() => formOf(contact ?? {}));
  const [form, setForm] = useState(shown);
  const { busy, error, save } = saving;
  const text = (field: keyof Form) => ({
    value: form[field],
    autoComplete: 'off',
    onChange: ({ target }: { target: { value: string } }) => setForm({ ...form, [field]: target.value }),
  });

  const saveContact = (id: number, typed: Form, getToken: TokenGetter) =>
    saveOver({
      shown,
      typed,
      what: 'this contact',
      // The contact is picked out of the company's whole list, then brought to the same shape as
      // `shown`.
      read: async () => formOf(rowOf(await listContacts(companyId, getToken), id)),
      send: (merged) => patchContact(id, bodyOf(merged), getToken),
      // The stored values become the new starting point, so a further save is compared with them
      // and not with what the dialog first showed.
      show(merged, stored) {
        setForm(merged);
        setShown(stored);
      },
    });
  const send = () => {
    if (!getToken) return;
    const typed = formOf(form);
    void save(async () => {
      // Only a new contact is given a role. An edit sends no `roles` at all.
      const saved = contact
        ? await saveContact(liveContactNumber(contact.id), typed, getToken)
        : await createContact(companyId, { ...bodyOf(typed), roles: ['Billing'] }, getToken);
      onSaved(toPlatformContact(saved));
    });
  };
  return (
    <FormDialog
      title={contact ? 'Edit contact' : 'Add contact'}
      error={error}
      busy={busy}
      canSave={form.name.trim() !== ''}
      onClose={onClose}
      onSave={send}
    >
      <TextField label="Name" {...text('name')} />
      <TextField label="Email" type="email" {...text('email')} />
      <TextField label="Phone" type="tel" {...text('phone')} />
    </FormDialog>
  );
}
