import { useState } from 'react';
import { DateField } from '../../kit/fields/DateField';
import { TextArea, TextField } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { FormDialog } from '../../kit/pop-ups/FormDialog';
import { useSaving } from '../../kit/use-saving';
import { saveOver } from '../../lib/requests/same-record';
import type { PlatformWork } from '../../state/work';
import { PaymentItemsEditor } from '../plan/PaymentItemsEditor';
import { WorkAmountField } from '../plan/WorkAmountField';
import { type Client, currencyOf } from '../work-facts';
import {
  approverChoices,
  type Choice,
  changedFields,
  clientChoices,
  editProblem,
  formOf,
  optionsOf,
  STAND_ALONE,
  STATUS_OPTIONS,
  WORK_PARTS,
  type WorkForm,
  type WorkSaving,
  withPaymentDays,
} from './work-form';

type EditWorkDialogProps = {
  work: PlatformWork;
  companies: Client[];
  owners: Choice[];
  onClose: () => void;
  saving: WorkSaving;
};

export function EditWorkDialog({ work, companies, owners, onClose, saving }: EditWorkDialogProps) {
  const [shown, setShown] = useState(() => formOf(work, owners));
  const [form, setForm] = useState(shown);
  const { busy, error, setError, save } = useSaving({ onDone: onClose });
  const clients = clientChoices(work, companies);
  const approvers = approverChoices(work, owners);
  const currency = currencyOf(form.companyId, companies);

  const change = (changes: Partial<WorkForm>) => setForm({ ...form, ...changes });
  const text = (field: 'title' | 'description') => ({
    value: form[field],
    onChange: ({ target }: { target: { value: string } }) => change({ [field]: target.value }),
  });
  const show = (merged: WorkForm, stored: WorkForm) => {
    setForm(merged);
    setShown(stored);
  };
  const submit = () => {
    const problem = editProblem(shown, form);
    if (problem) return setError(problem);
    void save(() =>
      saveOver({
        shown,
        typed: form,
        show,
        parts: WORK_PARTS,
        what: 'this project',
        read: async () => formOf(await saving.read(), owners),
        async send(merged, stored) {
          const next = withPaymentDays(stored, merged);
          const problem = editProblem(stored, next);
          if (problem) {
            show(next, stored);
            throw new Error(problem);
          }
          await saving.send(changedFields(stored, next, clients), stored.work);
        },
      }),
    );
  };

  return (
    <FormDialog
      title="Edit work"
      size="lg"
      canSave={form.title.trim() !== ''}
      isUnsaved={form !== shown}
      onSave={submit}
      busy={busy}
      error={error}
      onClose={onClose}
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
        <WorkAmountField
          plan={form.plan}
          amount={form.amount}
          onChange={(amount) => change({ amount })}
          currency={currency}
        />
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
        currency={currency}
        approverName={approvers.find(({ id }) => id === form.approverId)?.name}
      />
    </FormDialog>
  );
}
