import { useState } from 'react';
import { DateField } from '../../kit/fields/DateField';
import { TextArea, TextField } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { FormDialog } from '../../kit/pop-ups/FormDialog';
import { useSaving } from '../../kit/use-saving';
import type { PlatformWork } from '../../state/work';
import { PaymentItemsEditor } from '../plan/PaymentItemsEditor';
import { WorkAmountField } from '../plan/WorkAmountField';
import {
  approverChoices,
  type Choice,
  changedFields,
  clientChoices,
  formOf,
  formProblem,
  optionsOf,
  STAND_ALONE,
  STATUS_OPTIONS,
  type WorkEdit,
  type WorkForm,
} from './work-form';

type EditWorkDialogProps = {
  work: PlatformWork;
  companies: Choice[];
  owners: Choice[];
  onClose: () => void;
  /** The dialog stays open with the error when `onSave` rejects. */
  onSave: (changesTo: WorkEdit) => unknown;
};

export function EditWorkDialog({ work, companies, owners, onClose, onSave }: EditWorkDialogProps) {
  const [opened] = useState(() => formOf(work, owners));
  const [form, setForm] = useState(opened);
  const { busy, error, setError, save } = useSaving({ onDone: onClose });
  const clients = clientChoices(work, companies);
  const approvers = approverChoices(work, owners);

  const change = (changes: Partial<WorkForm>) => setForm({ ...form, ...changes });
  const text = (field: 'title' | 'description') => ({
    value: form[field],
    onChange: ({ target }: { target: { value: string } }) => change({ [field]: target.value }),
  });
  const submit = () => {
    const changesTo: WorkEdit = (stored) => changedFields(stored, opened, form, clients);
    // A stored plan may lack something. That must not keep a person from changing the title.
    const changed = Object.keys(changesTo(work));
    const isChecked = ['value', 'startDate', 'dueDate', 'payment'].some((field) => changed.includes(field));
    const problem = isChecked && formProblem(form);
    if (problem) setError(problem);
    else void save(() => onSave(changesTo));
  };

  return (
    <FormDialog
      title="Edit work"
      size="lg"
      canSave={form.title.trim() !== ''}
      onSave={submit}
      {...{ busy, error, onClose }}
    >
      <SelectField
        label="Primary client"
        options={optionsOf([{ id: STAND_ALONE, name: 'Stand-alone (no client)' }, ...clients])}
        value={form.companyId}
        onChange={(companyId) => change({ companyId })}
      />
      <TextField label="Title" {...text('title')} />
      <TextArea label="Description" rows={3} {...text('description')} />
      <div className="grid grid-cols-1 gap-4 sm:grid-cols-2">
        <WorkAmountField plan={form.plan} amount={form.amount} onChange={(amount) => change({ amount })} />
        <SelectField
          label="Approver"
          options={optionsOf(approvers)}
          value={form.approverId}
          onChange={(approverId) => change({ approverId })}
        />
        <DateField label="Start date" value={form.start} onChange={(start) => change({ start })} />
        <DateField label="End date" value={form.end} onChange={(end) => change({ end })} />
        <SelectField
          label="Status"
          options={STATUS_OPTIONS}
          value={form.status}
          onChange={(status) => change({ status })}
        />
      </div>
      <hr className="border-line" />
      <PaymentItemsEditor
        plan={form.plan}
        onChange={(plan) => change({ plan })}
        workAmount={form.amount ?? 0}
        approverName={approvers.find(({ id }) => id === form.approverId)?.name}
      />
    </FormDialog>
  );
}
