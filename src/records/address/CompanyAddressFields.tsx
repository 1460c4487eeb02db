import { TextField } from '../../kit/fields/Field';
import type { Address } from '../../state/company';

const FIELDS: { key: keyof Address; label: string; isWide?: boolean }[] = [
  { key: 'line1', label: 'Address line 1', isWide: true },
  { key: 'line2', label: 'Address line 2', isWide: true },
  { key: 'city', label: 'City' },
  { key: 'state', label: 'State' },
  { key: 'postalCode', label: 'Postal code' },
  { key: 'country', label: 'Country' },
];

export type AddressFieldsProps = {
  value: Address;
  onChange: (address: Address) => void;
  /** Replaces some of the usual labels. */
  labels?: Partial<Record<keyof Address, string>>;
};

/** The fields of one address. They are not validated, because a partial address is better than none. */
export const CompanyAddressFields = ({ value, onChange, labels }: AddressFieldsProps) => (
  <div className="grid grid-cols-2 gap-3">
    {FIELDS.map(({ key, label, isWide }) => (
      <div key={key} className={isWide ? 'col-span-2' : ''}>
        <TextField
          label={labels?.[key] ?? label}
          // Autofill is off because the browser would suggest the user's own address.
          autoComplete="off"
          value={value[key] ?? ''}
          onChange={(event) => onChange({ ...value, [key]: event.target.value })}
        />
      </div>
    ))}
  </div>
);
