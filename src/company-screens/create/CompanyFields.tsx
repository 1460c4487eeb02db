import type { ChangeEvent } from 'react';
import { Checkbox, TextArea, TextField } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { joinParts } from '../../lib/formats/names';
import { CompanyAddressFields } from '../../records/address/CompanyAddressFields';
import type { TeamMember } from '../../state/data';
import { currencyOptions, DAY_OPTIONS, termOptions } from '../select-options';
import type { FormContact, FormProps } from './company-form';
import { FormSection } from './FormSection';

const PAIRS = 'grid grid-cols-1 gap-3 sm:grid-cols-2';

/** Binds a text field to one text of a record. Autofill is off because it would suggest the person's own details. */
const binder =
  <Key extends string>(values: Record<Key, string>, onChange: (changes: Partial<Record<Key, string>>) => void) =>
  (key: Key) => ({
    name: key,
    autoComplete: 'off',
    placeholder: 'Optional',
    value: values[key],
    onChange: ({ target }: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) =>
      onChange({ [key]: target.value } as Partial<Record<Key, string>>),
  });

type BasicsProps = FormProps & {
  members: TeamMember[];
  /** The server has no notes on a company, so only the sample asks for them. */
  hasNotes: boolean;
};

export function Basics({ form, onChange, members, hasNotes }: BasicsProps) {
  const field = binder<'name' | 'companyName' | 'industry' | 'website' | 'notes'>(form, onChange);
  return (
    <FormSection title="Basics">
      <div className={PAIRS}>
        <TextField label="Name" {...field('name')} placeholder="Contact or company name" />
        <TextField label="Company name" {...field('companyName')} />
        <TextField label="Industry" {...field('industry')} />
        <SelectField
          label="Internal owner"
          placeholder="Default"
          options={members
            .filter(({ status }) => status === 'Active')
            .map(({ id, name }) => ({ value: id, label: name }))}
          value={form.ownerId}
          onChange={(ownerId) => onChange({ ownerId })}
        />
      </div>
      <TextField label="Website" inputMode="url" {...field('website')} placeholder="https://" />
      {hasNotes && <TextArea label="Notes" rows={3} {...field('notes')} placeholder="Optional context for the team" />}
    </FormSection>
  );
}

type ContactFieldsProps = { contact: FormContact; onChange: (contact: FormContact) => void; hasName?: boolean };

function ContactFields({ contact, onChange, hasName = true }: ContactFieldsProps) {
  const field = binder<keyof FormContact>(contact, (changes) => onChange({ ...contact, ...changes }));
  return (
    <>
      {hasName && <TextField label="Name" {...field('name')} />}
      <div className={PAIRS}>
        <TextField label="Email" inputMode="email" autoCapitalize="none" {...field('email')} />
        <TextField label="Phone" inputMode="tel" {...field('phone')} />
      </div>
    </>
  );
}

export const ClientContacts = ({ form, onChange }: FormProps) => (
  <>
    <FormSection title="Invoice recipient">
      <ContactFields contact={form.contact} onChange={(contact) => onChange({ contact })} />
    </FormSection>
    <FormSection title={joinParts(['Copy on invoices', form.copy.jobTitle], ' · ')}>
      <ContactFields contact={form.copy} onChange={(copy) => onChange({ copy })} />
    </FormSection>
  </>
);

export const VendorContact = ({ form, onChange }: FormProps) => (
  <FormSection title="Billing contact">
    <ContactFields hasName={false} contact={form.contact} onChange={(contact) => onChange({ contact })} />
    <Checkbox
      label="Ask for a bill every month"
      checked={form.monthlyBill}
      onChange={(monthlyBill) => onChange({ monthlyBill })}
    />
    {form.monthlyBill && (
      <>
        <div className="w-36">
          <SelectField
            label="Day of the month"
            options={DAY_OPTIONS}
            value={form.monthlyBillDay}
            onChange={(monthlyBillDay) => onChange({ monthlyBillDay })}
          />
        </div>
        <p className="text-ink-3 text-xs">
          When that day is close, it shows on your dashboard under Ready to send. You send the email. Use the email
          above.
        </p>
      </>
    )}
  </FormSection>
);

export const Addresses = ({ form, onChange }: FormProps) => (
  <>
    <FormSection title="Billing address">
      <CompanyAddressFields value={form.billingAddress} onChange={(billingAddress) => onChange({ billingAddress })} />
    </FormSection>
    <FormSection
      title="Shipping address"
      aside={
        <Checkbox
          label="Same as billing"
          checked={form.shippingSameAsBilling}
          onChange={(isSame) => onChange({ shippingSameAsBilling: isSame, shippingAddress: form.billingAddress })}
        />
      }
    >
      {form.shippingSameAsBilling ? (
        <p className="text-ink-2">Using billing address for shipping.</p>
      ) : (
        <CompanyAddressFields
          value={form.shippingAddress}
          onChange={(shippingAddress) => onChange({ shippingAddress })}
        />
      )}
    </FormSection>
  </>
);

export const BillingDefaults = ({ form, onChange }: FormProps) => (
  <FormSection title={form.type === 'supplier' ? 'Payment terms' : 'Billing defaults'}>
    <div className={PAIRS}>
      <SelectField
        label="Terms"
        options={termOptions(form.terms)}
        value={form.terms}
        onChange={(terms) => onChange({ terms })}
      />
      <SelectField
        label="Currency"
        options={currencyOptions(form.currency)}
        value={form.currency}
        onChange={(currency) => onChange({ currency })}
      />
    </div>
  </FormSection>
);
