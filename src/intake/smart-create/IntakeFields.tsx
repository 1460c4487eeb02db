import { COMPANY_TYPE_OPTIONS } from '../../companies/company-rules';
import { SecondaryButton } from '../../kit/Button';
import { TextArea, TextField } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import { RadioGroup } from '../../kit/fields/RadioGroup';
import { SelectField } from '../../kit/fields/SelectField';
import { joinParts } from '../../lib/formats/names';
import type { PlatformData } from '../../state/data';
import { ConfidenceBadge } from './ConfidenceBadge';
import { IntakeLineItemsEditor } from './IntakeLineItemsEditor';
import {
  companiesAs,
  companyFields,
  type IntakeDraft,
  lineItemsTotal,
  type RatedField,
  supplierFields,
  workFields,
} from './intake-draft';

type FieldsProps = { draft: IntakeDraft; patch: (changes: Partial<IntakeDraft>) => void; data: PlatformData };
type TextName = { [Name in keyof IntakeDraft]: string extends IntakeDraft[Name] ? Name : never }[keyof IntakeDraft];

const badge = ({ draft }: FieldsProps, field: RatedField) => <ConfidenceBadge level={draft.confidence[field]} />;

/** The inputs that tie a text field to the draft, with the badge of the field `rated`. */
const text = (form: FieldsProps, field: TextName, rated?: RatedField) => ({
  value: form.draft[field],
  aside: rated && badge(form, rated),
  onChange: ({ target }: { target: { value: string } }) => form.patch({ [field]: target.value }),
});

/** The inputs of a select that chooses one of `records`. */
const choice = <Row extends { id: string; name: string }>(records: Row[], choose: (row: Row | undefined) => void) => ({
  options: records.map(({ id, name }) => ({ value: id, label: name })),
  onChange: (chosen: string) => choose(records.find(({ id }) => id === chosen)),
});

export const activeNames = ({ teamMembers }: PlatformData) => [
  ...new Set(teamMembers.filter(({ status }) => status === 'Active').map(({ name }) => name)),
];

const AmountField = ({ label, placeholder, ...form }: FieldsProps & { label: string; placeholder?: string }) => (
  <NumberField
    label={label}
    placeholder={placeholder}
    kind="money"
    aside={badge(form, 'amount')}
    value={form.draft.amount}
    onChange={(amount) => form.patch({ amount })}
  />
);

const OwnerField = ({ label, draft, patch, data }: FieldsProps & { label: string }) => (
  <SelectField
    label={label}
    value={draft.owner}
    options={activeNames(data).map((name) => ({ value: name, label: name }))}
    onChange={(owner) => patch({ owner })}
  />
);

const LineItems = ({ draft, patch }: FieldsProps) => (
  <IntakeLineItemsEditor
    items={draft.lineItems}
    confidence={draft.confidence.lineItems}
    onChange={(lineItems) => {
      const total = lineItemsTotal(lineItems);
      patch({ lineItems, amount: total > 0 ? total : draft.amount });
    }}
  />
);

const PAIR = 'grid grid-cols-2 gap-3';

export function QuoteIntakeFields(form: FieldsProps) {
  const { draft, patch, data } = form;
  const isNew = draft.createNewCompany;
  return (
    <>
      <div className="grid grid-cols-[minmax(0,1fr)_auto] items-end gap-2">
        {isNew ? (
          <TextField label="Customer" placeholder="New customer name" {...text(form, 'newCompanyName', 'company')} />
        ) : (
          <SelectField
            label="Customer"
            aside={badge(form, 'company')}
            value={draft.companyId}
            {...choice(companiesAs('customer', data.companies), (company) => patch(companyFields(company)))}
          />
        )}
        <SecondaryButton className="h-9!" onClick={() => patch({ createNewCompany: !isNew, newCompanyName: '' })}>
          {isNew ? 'List' : 'New'}
        </SecondaryButton>
      </div>
      <TextField label="Quote title" placeholder="e.g. Orvik Holiday Gifts" {...text(form, 'title', 'title')} />
      <div className={PAIR}>
        <AmountField label="Amount" placeholder="25000" {...form} />
        <TextField label="Need-by" placeholder="Nov 10" {...text(form, 'dueDate', 'dueDate')} />
      </div>
      <TextField label="Quantity / scope" placeholder="500 kits" {...text(form, 'quantity', 'quantity')} />
      <LineItems {...form} />
      <TextArea label="Notes / source" rows={3} {...text(form, 'notes')} />
      <OwnerField label="Owner" {...form} />
    </>
  );
}

export function InvoiceIntakeFields(form: FieldsProps) {
  const { draft, patch, data } = form;
  function choose(id: string) {
    const work = data.works.find((one) => one.id === id);
    if (work)
      patch({
        ...workFields(work),
        companyId: work.companyId,
        companyName: work.companyName,
        amount: work.value,
      });
  }
  return (
    <>
      <SelectField
        label="Related work / quote"
        aside={badge(form, 'work')}
        value={draft.workId}
        options={data.works.map(({ id, companyName, name }) => ({
          value: id,
          label: joinParts([companyName, name], ' — '),
        }))}
        onChange={choose}
      />
      <div className={PAIR}>
        <AmountField label="Amount" {...form} />
        <TextField label="Due" placeholder="Net 30" {...text(form, 'dueDate', 'dueDate')} />
      </div>
      <TextArea label="Line summary / notes" rows={3} {...text(form, 'notes')} />
      <LineItems {...form} />
    </>
  );
}

export function PurchaseRequestIntakeFields(form: FieldsProps) {
  const { draft, patch, data } = form;
  return (
    <>
      <SelectField
        label="Supplier"
        aside={badge(form, 'supplier')}
        value={draft.supplierId}
        {...choice(companiesAs('supplier', data.companies), (company) => patch(supplierFields(company)))}
      />
      <SelectField
        label="Related work"
        aside={badge(form, 'work')}
        value={draft.workId}
        {...choice(data.works, (work) => patch(workFields(work)))}
      />
      <TextField
        label="Description"
        placeholder="What are you purchasing?"
        {...text(form, 'description', 'description')}
      />
      <div className={PAIR}>
        <AmountField label="Estimated cost" {...form} />
        <TextField label="Need-by" {...text(form, 'dueDate', 'dueDate')} />
      </div>
      <TextArea
        label="Reason / notes"
        rows={2}
        value={draft.notes || draft.reason}
        onChange={({ target: { value } }) => patch({ notes: value, reason: value })}
      />
      <LineItems {...form} />
    </>
  );
}

/** The server has no notes on a company, so only the sample asks for them. */
export function CompanyIntakeFields({ hasNotes, ...form }: FieldsProps & { hasNotes: boolean }) {
  const { draft, patch } = form;
  return (
    <>
      <TextField
        label="Company name"
        {...text(form, 'newCompanyName', 'company')}
        onChange={({ target }) => patch({ newCompanyName: target.value, createNewCompany: true })}
      />
      <RadioGroup
        inline
        label={<span className="flex gap-3">Type{badge(form, 'companyType')}</span>}
        options={COMPANY_TYPE_OPTIONS}
        value={draft.companyType}
        onChange={(companyType) => patch({ companyType })}
      />
      <div className={PAIR}>
        <TextField label="Website" placeholder="https://" {...text(form, 'website', 'website')} />
        <TextField label="Industry" {...text(form, 'industry', 'industry')} />
        <TextField label="Main phone" type="tel" {...text(form, 'phone')} />
        <OwnerField label="Account owner" {...form} />
      </div>
      {hasNotes && <TextArea label="Notes" rows={3} {...text(form, 'notes')} />}
    </>
  );
}
