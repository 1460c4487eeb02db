import { useId } from 'react';
import { SecondaryButton } from '../kit/Button';
import { Captioned, fieldClass, TextField } from '../kit/fields/Field';
import { ChevronDownIcon } from '../kit/icons';
import type { AddressKind } from '../records/address/address-fields';
import { envelopeLines } from '../records/address/address-lines';
import type { Address } from '../state/company';
import { BILL_TERMS_LABELS, isFilled } from './bill-form';
import { FormBox } from './FormBox';
import type { BillEditor } from './use-bill-form';

export const DetailsBox = ({
  form,
  change,
  link,
  isLogging,
  onAddress,
}: BillEditor & { onAddress: (kind: AddressKind) => void }) => (
  <FormBox title={isLogging ? 'Contact' : 'Your details'}>
    <div className="grid gap-3 sm:grid-cols-2">
      <TextField
        label="Your name *"
        placeholder="Contact name"
        autoComplete={isLogging ? 'off' : 'name'}
        value={form.contactName}
        onChange={(event) => change({ contactName: event.target.value })}
      />
      <TextField
        label="Company name"
        placeholder="Optional"
        autoComplete={isLogging ? 'off' : 'organization'}
        value={form.companyName}
        onChange={(event) => change({ companyName: event.target.value })}
      />
    </div>
    {link.supplier_name && (
      <p className="text-ink-3 text-xs">Prefills from {link.supplier_name} — edit if anything is wrong.</p>
    )}
    <div className="grid gap-3 sm:grid-cols-2">
      <AddressSummary
        title="Billing address"
        emptyLabel={isLogging ? 'Optional' : 'Add a billing address'}
        required={!isLogging}
        value={form.billing}
        onEdit={() => onAddress('billing')}
      />
      {/* A logged bill without a billing address takes no shipping address either. */}
      {(!isLogging || form.billing.line1.trim() !== '') && (
        <AddressSummary
          title="Shipping address"
          emptyLabel="Optional"
          value={form.shipping}
          onEdit={() => onAddress('shipping')}
        />
      )}
    </div>
  </FormBox>
);

type AddressSummaryProps = {
  title: string;
  emptyLabel: string;
  value: Address;
  required?: boolean;
  onEdit: () => void;
};

function AddressSummary({ title, emptyLabel, value, required, onEdit }: AddressSummaryProps) {
  const lines = envelopeLines(value);
  const isMissing = required && lines.length === 0;
  const verb = isFilled(value) ? 'Edit' : 'Add';
  return (
    <div className={`flex items-start gap-3 rounded-md px-3 py-2.5 ${isMissing ? 'bg-warning-soft' : 'bg-sunken'}`}>
      <div className="min-w-0 flex-1">
        <p className="font-medium text-xs">{required ? `${title} *` : title}</p>
        <p className={`mt-0.5 whitespace-pre-line ${isMissing ? 'text-warning' : 'text-ink-2'}`}>
          {lines.join('\n') || emptyLabel}
        </p>
      </div>
      <SecondaryButton className="tap" aria-label={`${verb} ${title.toLowerCase()}`} onClick={onEdit}>
        {verb}
      </SecondaryButton>
    </div>
  );
}

const Fixed = ({ label, value }: { label: string; value?: string }) => (
  <dl>
    <dt className="mb-1.5 font-medium text-xs">{label}</dt>
    <dd className="figures flex min-h-9 items-center text-base">{value || '—'}</dd>
  </dl>
);

export function TermsBox({ form: { paymentTerms }, change, link }: BillEditor) {
  const id = useId();
  const isFromProfile = Boolean(link.payment_terms?.trim());
  const field = {
    id,
    className: fieldClass,
    value: paymentTerms,
    onChange: (event: { target: { value: string } }) => change({ paymentTerms: event.target.value }),
  };
  return (
    <FormBox>
      <div className="grid grid-cols-2 gap-3">
        <Fixed label="Invoice number" value={link.number?.trim()} />
        {isFromProfile ? (
          <Fixed label="Payment terms" value={paymentTerms} />
        ) : (
          <Captioned id={id} label="Payment terms *">
            {paymentTerms === '' || BILL_TERMS_LABELS.includes(paymentTerms) ? (
              // The browser's own select brings the phone's picker, and no script into the page's first load.
              <div className="relative">
                <select {...field} className={`${fieldClass} appearance-none`}>
                  <option value="" disabled>
                    Select terms
                  </option>
                  {BILL_TERMS_LABELS.map((label) => (
                    // Without the value, the browser would give the words that it has translated.
                    <option key={label} value={label}>
                      {label}
                    </option>
                  ))}
                </select>
                <ChevronDownIcon
                  size={14}
                  className="pointer-events-none absolute inset-y-0 right-2.5 my-auto text-ink-3"
                />
              </div>
            ) : (
              <input {...field} placeholder="e.g. Net 30" />
            )}
          </Captioned>
        )}
      </div>
      <p className="text-ink-3 text-xs">
        Invoice number is assigned automatically.
        {isFromProfile ? ' Terms from your vendor profile set the due date.' : ' Choose terms — they set the due date.'}
      </p>
    </FormBox>
  );
}
