/*
 * Copies a company into form state, lets a person edit it, and hands the result to `onSave` as one
 * set of changes. Blank values are translated both ways: missing texts and addresses become empty
 * fields on the way in, and emptied fields become a dash or undefined on the way out. The
 * company's type has no field here; it only decides the title and whether the contractor flag
 * applies.
 */
import { useId, useState } from 'react';
import { AppSelect } from '../../kit/fields/AppSelect';
import { Captioned, TextArea, TextField } from '../../kit/fields/Field';
import { FormDialog } from '../../kit/pop-ups/FormDialog';
import { AddressGroup } from '../../records/address/AddressGroup';
import { emptyAddress, normalizeAddress } from '../../records/address/address-fields';
import type { PlatformCompany } from '../../state/company';
import { isActive, isVendor, known } from '../company-rules';
import { CompanyFlags } from './CompanyFlags';

type Owner = { id: string; name: string };

type CompanyDetailsDialogProps = {
  company: PlatformCompany;
  owners: Owner[];
  onClose: () => void;
  /** A field that is undefined in `changes` is cleared. */
  onSave: (changes: Partial<PlatformCompany>) => void;
};

/** Edits a company of the sample workspace, without a server. */
export function CompanyDetailsDialog({ company, owners, onClose, onSave }: CompanyDetailsDialogProps) {
  // The stored user id wins, then the first team member of the same name, then an empty id. With
  // owner Cleo, no stored id and only Ana on the team, this is '', and `choices` starts with an
  // entry that pairs '' with Cleo.
  const firstOwner = company.ownerUserId ?? owners.find(({ name }) => name === company.owner)?.id ?? '';
  // The initializer runs only on the first render, so a `company` that changes while the dialog is
  // open does not overwrite what was typed.
  const [form, setForm] = useState(() => ({
    name: company.name,
    industry: known(company.industry),
    ownerId: firstOwner,
    website: company.website ?? '',
    description: company.description ?? '',
    active: isActive(company),
    isContractor: Boolean(company.isContractor),
    billing: company.billingAddress ?? emptyAddress(),
    shipping: company.shippingAddress ?? emptyAddress(),
  }));
  // This merges into the form of the current render, so fields that change together must go in one
  // call; a second call in the same event would drop the first.
  const change = (changes: Partial<typeof form>) => setForm({ ...form, ...changes });
  const ownerField = useId();
  // An owner who has left the team stays selectable.
  const choices = owners.some(({ id }) => id === firstOwner)
    ? owners
    : [{ id: firstOwner, name: company.owner }, ...owners];

  // An emptied website or description stays in the object as undefined, which clears it.
  // `isContractor` is left out altogether for a plain customer.
  const save = () =>
    onSave({
      name: form.name.trim(),
      type: company.type,
      industry: form.industry.trim() || '—',
      owner: choices.find(({ id }) => id === form.ownerId)?.name ?? company.owner,
      ownerUserId: form.ownerId || company.ownerUserId,
      website: form.website.trim() || undefined,
      description: form.description.trim() || undefined,
      active: form.active,
      ...(isVendor(company) && { isContractor: form.isContractor }),
      billingAddress: normalizeAddress(form.billing),
      shippingAddress: normalizeAddress(form.shipping),
    });
  return (
    <FormDialog
      title={company.type === 'supplier' ? 'Edit vendor' : 'Edit client'}
      canSave={form.name.trim() !== ''}
      onClose={onClose}
      onSave={save}
      isFirm
    >
      <TextField label="Name" value={form.name} onChange={({ target }) => change({ name: target.value })} />
      <TextField label="Industry" value={form.industry} onChange={({ target }) => change({ industry: target.value })} />
      <Captioned id={ownerField} label="Owner">
        <AppSelect
          id={ownerField}
          value={form.ownerId}
          onChange={(ownerId) => change({ ownerId })}
          options={choices.map(({ id, name }) => ({ value: id, label: name }))}
        />
      </Captioned>
      <TextField label="Website" value={form.website} onChange={({ target }) => change({ website: target.value })} />
      <TextArea
        label="Description"
        rows={3}
        value={form.description}
        onChange={({ target }) => change({ description: target.value })}
      />
      <CompanyFlags type={company.type} active={form.active} isContractor={form.isContractor} onChange={change} />
      <AddressGroup title="Billing address" value={form.billing} onChange={(billing) => change({ billing })} />
      <AddressGroup title="Shipping address" value={form.shipping} onChange={(shipping) => change({ shipping })} />
    </FormDialog>
  );
}
