/*
 * Builds the form for a suggestion from the keys that `fields` contains: a field without a key
 * gets no editor, and a section without any of its keys is left out. The form keeps no copy of the
 * values. Most editors pass a changed copy of `fields` to `onChange`, and the next render compares
 * it with `initial` to mark what was edited. The company name goes through `company.rename`
 * instead, so that the matching learns of each change, and a bill number that has a source gets
 * its own chooser.
 */
import { type ReactNode, useId } from 'react';
import { AppSelect } from '../../../kit/fields/AppSelect';
import { Captioned, fieldClass } from '../../../kit/fields/Field';
import { NumberField } from '../../../kit/fields/NumberField';
import { RadioGroup } from '../../../kit/fields/RadioGroup';
import { StatusPill } from '../../../kit/StatusPill';
import { useLoad } from '../../../kit/use-load';
import type { TokenGetter } from '../../../lib/requests/api';
import { getNextBillNumber } from '../inbox-api';
import { CompanyMatchPanel } from './CompanyMatchPanel';
import {
  ADDRESS_FIELDS,
  SUGGESTION_DOCUMENT_KINDS,
  type SuggestionEdits,
  type TextFieldName,
} from './suggestion-edits';
import type { CompanyMatching } from './use-company-match';

type EditorProps = {
  fields: SuggestionEdits;
  /**
   * The values to compare with. Nothing in the form changes them.
   */
  initial: SuggestionEdits;
  numberLabel: string;
  /**
   * Shown as plain text without an editor, and only inside the contact section. An empty address
   * hides the entry.
   */
  contactEmail: string;
  getToken: TokenGetter;
  company: CompanyMatching;
  onChange: (fields: SuggestionEdits) => void;
};

/**
 * The keys are the values stored in `company_type`, and the texts are what the user sees.
 */
const COMPANY_TYPES = { customer: 'Client', supplier: 'Vendor', both: 'Both' };

/** The editors of the fields that a suggestion proposes. Each says when it differs from the proposal. */
export function SuggestionFieldsEditor(props: EditorProps) {
  const { fields, initial, numberLabel, contactEmail, company, onChange } = props;
  // Asks whether the key exists and not whether it has a value, since otherwise an input would
  // vanish as soon as the user emptied it.
  const has = (...names: (keyof SuggestionEdits)[]) => names.some((name) => name in fields);
  // Compares with the proposal and not with the last keystroke, so typing "Acme Inc" over "Acme"
  // sets the mark and going back to "Acme" clears it.
  const differs = (...names: (keyof SuggestionEdits)[]) => names.some((name) => fields[name] !== initial[name]);

  // Gives false for a field that the suggestion lacks, which React renders as nothing, so the
  // sections below can call it without a condition.
  const text = (name: TextFieldName, label: string, placeholder?: string) =>
    has(name) && (
      <EditedLabel label={label} dirty={differs(name)}>
        {(id) => (
          <input
            id={id}
            autoComplete="off"
            placeholder={placeholder}
            value={fields[name]}
            onChange={({ target }) => onChange({ ...fields, [name]: target.value })}
            className={fieldClass}
          />
        )}
      </EditedLabel>
    );
  // Follows the same rule as `text` for absent fields. The options appear in the order of the keys
  // in `labels`, and a value that is undefined is passed on as an empty string.
  const select = (name: TextFieldName, label: string, labels: Record<string, string>) =>
    has(name) && (
      <EditedLabel label={label} dirty={differs(name)}>
        {(id) => (
          <AppSelect
            id={id}
            className="w-full"
            value={fields[name] ?? ''}
            options={Object.entries(labels).map(([value, label]) => ({ value, label }))}
            onChange={(value) => onChange({ ...fields, [name]: value })}
          />
        )}
      </EditedLabel>
    );

  // The title is derived from the fields present, and `title` is tested first: with both `title`
  // and `payment_reference` the section is called "Order". With neither it is called "Bill", even
  // if there is only an amount.
  function recordTitle() {
    if (has('title')) return 'Order';
    return has('payment_reference') ? 'Payment' : 'Bill';
  }

  // The company name also counts as edited when `company_id` differs, so a switch to another
  // record of the same name is marked too. A plain number input is used only when there is no
  // `number_source`.
  return (
    <>
      {has('document', 'company_name', 'company_type', 'company_website') && (
        <FieldSection title="Company">
          {select('document', 'Document type', SUGGESTION_DOCUMENT_KINDS)}
          {has('company_name') && (
            <div className="space-y-2">
              <EditedLabel label="Company name" dirty={differs('company_name', 'company_id')}>
                {(id) => (
                  <input
                    id={id}
                    autoComplete="off"
                    value={fields.company_name}
                    onChange={({ target }) => company.rename(target.value)}
                    className={fieldClass}
                  />
                )}
              </EditedLabel>
              <CompanyMatchPanel fields={fields} company={company} />
            </div>
          )}
          {select('company_type', 'Type', COMPANY_TYPES)}
          {text('company_website', 'Website', 'https://')}
        </FieldSection>
      )}
      {has(...ADDRESS_FIELDS) && (
        <FieldSection title="Address">
          {text('billing_line1', 'Street')}
          {text('billing_line2', 'Street line 2')}
          <div className="grid grid-cols-2 gap-3">
            {text('billing_city', 'City')}
            {text('billing_state', 'State')}
            {text('billing_postal_code', 'Postal code')}
            {text('billing_country', 'Country')}
          </div>
        </FieldSection>
      )}
      {has('contact_name', 'contact_job_title', 'contact_phone') && (
        <FieldSection title="Contact">
          {text('contact_name', 'Name')}
          {contactEmail && (
            <dl>
              <dt className="font-medium text-xs">Email</dt>
              <dd className="mt-1 text-ink-2 [overflow-wrap:anywhere]">{contactEmail}</dd>
            </dl>
          )}
          {text('contact_job_title', 'Job title')}
          {text('contact_phone', 'Phone')}
        </FieldSection>
      )}
      {has('number', 'title', 'payment_reference', 'amount') && (
        <FieldSection title={recordTitle()}>
          {text('title', 'Name')}
          {has('number_source') ? <BillNumberChoice {...props} /> : text('number', numberLabel)}
          {has('amount') && (
            <EditedLabel label="Amount" dirty={differs('amount')}>
              {(id) => (
                <NumberField
                  id={id}
                  kind="money"
                  decimals={2}
                  value={fields.amount}
                  onChange={(amount) => onChange({ ...fields, amount })}
                />
              )}
            </EditedLabel>
          )}
          {text('payment_reference', 'Payment reference')}
        </FieldSection>
      )}
    </>
  );
}

export const FieldSection = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="space-y-3 border-line border-t pt-4">
    <h3 className="font-semibold text-base">{title}</h3>
    {children}
  </section>
);

/**
 * Colours the inputs and buttons anywhere inside the wrapper, so the field components need not
 * know that they were edited.
 */
const editedInputClass = '[&_:is(input,button)]:border-accent [&_:is(input,button)]:bg-accent-soft/40';

// The badge is taller than a label's line. Its margin keeps the field from moving at the first keystroke.
const EditedBadge = () => (
  <span className="-my-1 flex self-center">
    <StatusPill tone="accent">Edited</StatusPill>
  </span>
);

/**
 * Creates the id that ties the caption to its control. The control comes as a function because the
 * id exists only in here.
 */
function EditedLabel({
  label,
  dirty,
  children,
}: {
  label: string;
  dirty: boolean;
  children: (id: string) => ReactNode;
}) {
  const id = useId();
  return (
    <div className={dirty ? editedInputClass : ''}>
      <Captioned id={id} label={label} aside={dirty && <EditedBadge />}>
        {children(id)}
      </Captioned>
    </div>
  );
}

/**
 * Lets the user keep the number read from the document or have one assigned. The two fields
 * `number` and `number_source` change independently of each other.
 */
function BillNumberChoice({ fields, initial, numberLabel, getToken, onChange }: EditorProps) {
  // Serves only as a hint. While it loads, or if it cannot be had, the option shows a general text
  // and can still be picked.
  const next = useLoad(() => getNextBillNumber(getToken), [getToken]).value?.number;
  // Kept apart from a change of source, because a retyped number tints the input while either
  // change brings up the badge.
  const isRetyped = fields.number !== initial.number;
  // The input sits inside the first option as its hint and is disabled while the other one is
  // chosen. Its text stays in `fields` meanwhile, so switching back brings the typed number up
  // again.
  const numberField = (
    <span className={`mt-1.5 block text-ink ${isRetyped ? editedInputClass : ''}`}>
      <input
        aria-label={numberLabel}
        autoComplete="off"
        disabled={fields.number_source !== 'extracted'}
        value={fields.number}
        onChange={({ target }) => onChange({ ...fields, number: target.value })}
        className={fieldClass}
      />
    </span>
  );
  // The badge is placed over the corner of this wrapper and takes no room, so the options do not
  // move when it appears.
  return (
    <div className="relative">
      <RadioGroup
        label={numberLabel}
        value={fields.number_source}
        onChange={(number_source) => onChange({ ...fields, number_source })}
        options={[
          { value: 'extracted', label: 'Use number from the document', hint: numberField },
          {
            value: 'system',
            label: 'Assign from our system',
            hint: next ? `Next number: ${next}` : 'Next BILL number from Plovrin',
          },
        ]}
      />
      {(isRetyped || fields.number_source !== initial.number_source) && (
        <span className="absolute top-0.5 right-0">
          <EditedBadge />
        </span>
      )}
    </div>
  );
}
