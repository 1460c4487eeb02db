import { type ComponentProps, useState } from 'react';
import { LinkButton } from '../../../kit/Button';
import { Checkbox } from '../../../kit/fields/Field';
import { FormDialog } from '../../../kit/pop-ups/FormDialog';
import { useSaving } from '../../../kit/use-saving';
import { AddressGroup } from '../../../records/address/AddressGroup';
import { emptyAddress } from '../../../records/address/address-fields';
import { addressLines, cleanAddress } from '../../../records/address/address-lines';
import type { Address } from '../../../state/company';
import type { AddressEdits, Addresses } from './save-customer';

const STREET_LABELS = { line1: 'Street address', line2: 'Apt, suite, etc. (optional)' };

export const AddressFields = (props: ComponentProps<typeof AddressGroup>) => (
  <AddressGroup labels={STREET_LABELS} {...props} />
);

type EditorProps = {
  company: Addresses;
  /** While it fails, the addresses stay open for editing. */
  onSave: (edits: AddressEdits) => unknown;
};
/** Without `onSave`, the addresses are only shown. */
type ShownProps = Pick<EditorProps, 'company'> & Partial<EditorProps>;

/** Shows a customer's two addresses, and lets them be changed without leaving the invoice. */
export function CompanyAddressesEditor({ company, onSave }: ShownProps) {
  const [isEditing, setIsEditing] = useState(false);
  const card = (title: string, address: Address | undefined, none: string) => {
    const lines = addressLines(address);
    return (
      <section aria-label={title} className="rounded-lg bg-sunken px-3 py-2.5">
        <div className="flex items-baseline justify-between gap-3 text-xs">
          <h3 className="font-medium">{title}</h3>
          {onSave && (
            <LinkButton className="tap" onClick={() => setIsEditing(true)}>
              {lines.length > 0 ? 'Edit' : 'Add'}
            </LinkButton>
          )}
        </div>
        <p className="mt-1 whitespace-pre-line text-ink-2 [overflow-wrap:anywhere]">{lines.join('\n') || none}</p>
      </section>
    );
  };
  return (
    <>
      {card('Bill to', company.billingAddress, 'No billing address on file')}
      {card('Ship to', company.shippingAddress, 'No shipping address on file')}
      {onSave && isEditing && <AddressesDialog company={company} onSave={onSave} onClose={() => setIsEditing(false)} />}
    </>
  );
}

function AddressesDialog({ company, onSave, onClose }: EditorProps & { onClose: () => void }) {
  const [shown, setShown] = useState<Addresses>({
    billingAddress: company.billingAddress,
    shippingAddress: company.shippingAddress,
  });
  const [billing, setBilling] = useState(shown.billingAddress ?? emptyAddress);
  const [ownShipping, setShipping] = useState(shown.shippingAddress ?? emptyAddress);
  const [isSame, setIsSame] = useState(false);
  const { busy, error, save } = useSaving({ onDone: onClose });
  const shipping = isSame ? billing : ownShipping;
  const typed: Addresses = { billingAddress: cleanAddress(billing), shippingAddress: cleanAddress(shipping) };
  function show(merged: Addresses, stored: Addresses) {
    setShown(stored);
    setBilling(merged.billingAddress ?? emptyAddress());
    setShipping(merged.shippingAddress ?? emptyAddress());
  }
  return (
    <FormDialog
      title="Customer addresses"
      saveLabel="Save addresses"
      onSave={() => save(() => onSave({ shown, typed, show }))}
      busy={busy}
      error={error}
      onClose={onClose}
    >
      <AddressFields title="Bill to" value={billing} onChange={setBilling} />
      <AddressFields
        title="Ship to"
        aside={<Checkbox label="Same as billing" checked={isSame} onChange={setIsSame} />}
        instead={isSame && <p className="text-ink-2">Uses billing address</p>}
        value={ownShipping}
        onChange={setShipping}
      />
    </FormDialog>
  );
}
