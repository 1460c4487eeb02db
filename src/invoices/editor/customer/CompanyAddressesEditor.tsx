import { type ComponentProps, useState } from 'react';
import { LinkButton } from '../../../kit/Button';
import { Checkbox } from '../../../kit/fields/Field';
import { FormDialog } from '../../../kit/pop-ups/FormDialog';
import { useSaving } from '../../../kit/use-saving';
import { isEqual } from '../../../lib/is-equal';
import { AddressGroup } from '../../../records/address/AddressGroup';
import { emptyAddress } from '../../../records/address/address-fields';
import { addressLines, cleanAddress } from '../../../records/address/address-lines';
import type { Address } from '../../../state/company';
import type { Addresses } from './save-customer';

const STREET_LABELS = { line1: 'Street address', line2: 'Apt, suite, etc. (optional)' };

export const AddressFields = (props: ComponentProps<typeof AddressGroup>) => (
  <AddressGroup labels={STREET_LABELS} {...props} />
);

type EditorProps = {
  company: Addresses;
  /** Gets only the addresses that have changed. While it fails, they stay open for editing. */
  onSave: (addresses: Addresses) => unknown;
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
  const [stored] = useState({
    billing: company.billingAddress ?? emptyAddress(),
    shipping: company.shippingAddress ?? emptyAddress(),
  });
  const [billing, setBilling] = useState(stored.billing);
  const [ownShipping, setShipping] = useState(stored.shipping);
  const [isSame, setIsSame] = useState(false);
  const { busy, error, save } = useSaving({ onDone: onClose });
  const shipping = isSame ? billing : ownShipping;
  const changes: Addresses = {
    ...(!isEqual(billing, stored.billing) && { billingAddress: cleanAddress(billing) }),
    ...(!isEqual(shipping, stored.shipping) && { shippingAddress: cleanAddress(shipping) }),
  };
  const send = () => (Object.keys(changes).length > 0 ? onSave(changes) : undefined);
  return (
    <FormDialog
      title="Customer addresses"
      saveLabel="Save addresses"
      onSave={() => save(send)}
      {...{ busy, error, onClose }}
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
