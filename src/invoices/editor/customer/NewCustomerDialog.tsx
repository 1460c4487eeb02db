import { useState } from 'react';
import { Checkbox, TextField } from '../../../kit/fields/Field';
import { FormDialog } from '../../../kit/pop-ups/FormDialog';
import { useIsMounted, useSaving } from '../../../kit/use-saving';
import { emptyAddress } from '../../../records/address/address-fields';
import { cleanAddress, hasStates, isAddressComplete } from '../../../records/address/address-lines';
import { AddressFields } from './CompanyAddressesEditor';
import type { NewCustomer } from './save-customer';

type NewCustomerDialogProps = {
  /** What was searched for. It is the name until another one is typed. */
  search: string;
  onCreate: (customer: NewCustomer) => Promise<string>;
  /** Gets the new customer's id, unless the dialog was cancelled meanwhile. */
  onCreated: (companyId: string) => void;
  onClose: () => void;
};

export function NewCustomerDialog({ search, onCreate, onCreated, onClose }: NewCustomerDialogProps) {
  const isMounted = useIsMounted();
  const [typedName, setTypedName] = useState(search);
  const [billing, setBilling] = useState(emptyAddress);
  const [ownShipping, setShipping] = useState(emptyAddress);
  const [isSame, setIsSame] = useState(true);
  const { busy, error, save } = useSaving({ onDone: onClose });
  const name = typedName.trim() || search;
  const shipping = isSame ? billing : ownShipping;
  const incomplete = [billing, shipping].find((address) => !isAddressComplete(address));

  return (
    <FormDialog
      title="New customer"
      saveLabel="Save customer"
      canSave={name !== '' && !incomplete}
      onSave={() =>
        save(async () => {
          const addresses = { billingAddress: cleanAddress(billing), shippingAddress: cleanAddress(shipping) };
          const companyId = await onCreate({ name, ...addresses });
          if (isMounted.current) onCreated(companyId);
        })
      }
      busy={busy}
      error={error}
      onClose={onClose}
    >
      <TextField
        label="Customer name"
        autoComplete="off"
        placeholder={search}
        value={typedName}
        onChange={({ target }) => setTypedName(target.value)}
      />
      <AddressFields title="Billing address *" value={billing} onChange={setBilling} />
      <Checkbox label="Shipping same as billing" checked={isSame} onChange={setIsSame} />
      {!isSame && <AddressFields title="Shipping address *" value={ownShipping} onChange={setShipping} />}
      {incomplete && (
        <p className="text-ink-3 text-xs">
          {hasStates(incomplete.country)
            ? 'Enter the street, city, state, and postal code.'
            : 'Enter the street and city.'}
        </p>
      )}
    </FormDialog>
  );
}
