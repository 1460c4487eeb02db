import { useState } from 'react';
import { TextArea, TextField } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import { SelectField } from '../../kit/fields/SelectField';
import { FormDialog } from '../../kit/pop-ups/FormDialog';
import { useSaving } from '../../kit/use-saving';
import type { PlatformWork } from '../../state/work';
import { PaymentItemsEditor } from '../plan/PaymentItemsEditor';
import {
  approverChoices,
  type Choice,
  clientChoices,
  editedWork,
  formOf,
  formProblem,
  optionsOf,
  STAND_ALONE,
  STATUS_OPTIONS,
  type WorkForm,
} from './work-form';

type EditWorkDialogProps = {
  work: PlatformWork;
  companies: Choice[];
  owners: Choice[];
  onClose: () => void;
  /** The dialog closes when `onSave` resolves, and stays open with the error when it rejects. */
  onSave: (work: PlatformWork) => unknown;
};

export function EditWorkDialog({ work, companies, owners, onClose, onSave }: EditWorkDialogProps) {
  const [form, setForm] = useState(() => formOf(work, owners));
  const [statusAtOpening] = useState(form.status);
  const { busy, error, setError, save } = useSaving({ onDone: onClose });
  const clients = clientChoices(work, companies);
  const approvers = approverChoices(work, owners);

  const change = (changes: Partial<WorkForm>) => setForm({ ...form, ...changes });
  const text = (field: 'title' | 'description' | 'start' | 'end') => ({
    value: form[field],
    onChange: ({ target }: { target: { value: string } }) => change({ [field]: target.value }),
  });
  const submit = () => {
    const problem = formProblem(form);
    if (problem) setError(problem);
    else void save(() => onSave(editedWork(work, form, clients, statusAtOpening)));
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
        <NumberField
          label="Amount (optional)"
          prefix="$"
          placeholder="Leave blank if unknown"
          value={form.amount}
          onChange={(amount) => change({ amount })}
        />
        <SelectField
          label="Approver"
          options={optionsOf(approvers)}
          value={form.approverId}
          onChange={(approverId) => change({ approverId })}
        />
        <TextField label="Start date" type="date" {...text('start')} />
        <TextField label="End date" type="date" {...text('end')} />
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
        workAmount={form.amount || 0}
        approverName={approvers.find(({ id }) => id === form.approverId)?.name}
      />
    </FormDialog>
  );
}
