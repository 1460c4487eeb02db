import type { ComponentProps } from 'react';
import { DateField } from '../../kit/fields/DateField';
import { TextField } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { localIsoDate } from '../../lib/formats/dates';
import { parseDateInputValue } from '../../lib/formats/loose-date';
import { findArProfile } from '../../sample-ledger/ledger';
import { CURRENCY_OPTIONS } from '../../state/currencies';
import { formatInvoiceDateDisplay, INVOICE_DATE_OPTIONS } from '../../state/payment-terms';
import { PAYMENT_TERMS_OPTIONS } from '../../state/terms-options';
import type { Editor } from './editor';
import { chooseTerms, dueDateOf } from './invoice-form';

const TERMS = PAYMENT_TERMS_OPTIONS.map(({ label }) => label);
const CURRENCIES = CURRENCY_OPTIONS.map(({ code }) => code);

/** A value that a document or the server gave stays on offer, although the list does not have it. */
const optionsWith = (current: string, known: string[]) =>
  [...new Set([...known, current])].map((value) => ({ value, label: value }));

/** The invoice's number, dates, terms, currency and PO number. */
export function InvoiceFields({ editor, number }: { editor: Editor; number: string }) {
  const { host, form, settings, change } = editor;
  const dueDate = dueDateOf(form);
  return (
    <div className="grid grid-cols-2 gap-4 md:max-lg:grid-cols-4">
      <TextField label="Invoice number" disabled value={number} />
      <TextField
        label="PO number"
        autoComplete="off"
        placeholder={findArProfile(host.data, form.companyId)?.poRequired ? 'Required' : 'Optional'}
        value={form.poNumber}
        onChange={({ target }) => change({ poNumber: target.value })}
      />
      <SelectField
        label="Invoice date basis"
        options={INVOICE_DATE_OPTIONS}
        value={form.dateBasis}
        onChange={(dateBasis) => change({ dateBasis, customDueDate: null })}
      />
      <InvoiceDateField
        label="Invoice date"
        hint={
          form.dateBasis === 'date_sent'
            ? 'The due date is set when the invoice is submitted.'
            : 'Only sets the due date, which is fixed on saving.'
        }
        disabled={form.dateBasis === 'date_sent'}
        date={form.invoiceDate}
        onDate={(invoiceDate) => change({ invoiceDate, customDueDate: null })}
      />
      <SelectField
        label="Payment terms"
        hint={settings.termsHint}
        options={optionsWith(form.terms, TERMS)}
        value={form.terms}
        onChange={(terms) => change(chooseTerms(terms))}
      />
      <InvoiceDateField
        label="Due date"
        hint={`${form.customDueDate ? 'Custom' : 'From terms'} · ${formatInvoiceDateDisplay(dueDate)}`}
        min={localIsoDate(new Date())}
        date={dueDate}
        onDate={(customDueDate) => change({ customDueDate, terms: form.terms })}
      />
      <SelectField
        label="Currency"
        hint={settings.currencyHint}
        searchThreshold={20}
        options={optionsWith(form.currency, CURRENCIES)}
        value={form.currency}
        onChange={(currency) => change({ currency })}
      />
    </div>
  );
}

type InvoiceDateFieldProps = Pick<ComponentProps<typeof DateField>, 'label' | 'hint' | 'min' | 'disabled'> & {
  date: Date;
  onDate: (date: Date) => void;
};

const InvoiceDateField = ({ date, onDate, ...field }: InvoiceDateFieldProps) => (
  <DateField
    {...field}
    value={localIsoDate(date)}
    onChange={(day) => {
      const picked = parseDateInputValue(day);
      if (picked) onDate(picked);
    }}
  />
);
