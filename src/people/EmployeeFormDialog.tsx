import { useState } from 'react';
import { ReadFromEmailButton } from '../connections/ReadFromEmailButton';
import { FileButton } from '../files/FileButton';
import { DateField } from '../kit/fields/DateField';
import { TextField } from '../kit/fields/Field';
import { SelectField } from '../kit/fields/SelectField';
import { ToggleRow } from '../kit/fields/Switch';
import { FormDialog } from '../kit/pop-ups/FormDialog';
import { useSaving } from '../kit/use-saving';
import { localIsoDate } from '../lib/formats/dates';
import type { TokenGetter } from '../lib/requests/api';
import { describeApiError } from '../lib/requests/api-error';
import { saveOver } from '../lib/requests/same-record';
import { US_STATES } from './compliance/states';
import { EMPLOYEE_STATUSES, EMPLOYMENT_TYPES, type Employee, type EmployeeForm } from './employee';
import { createEmployee, extractEmployeeFile, getEmployee, patchEmployee, startOnboardingRun } from './employee-api';
import { employeeBody, emptyEmployeeForm, type FilledForm, managerChoices, withExtraction } from './employee-form';

type EmployeeFormDialogProps = {
  /** Without `edited`, the dialog adds an employee. */
  edited?: Employee;
  employees: Employee[];
  getToken: TokenGetter;
  onClose: () => void;
  /** `problem` tells what went wrong after the employee had been saved. */
  onSaved: (employee: Employee, problem?: string) => void;
};

/** Starts the onboarding of a new employee. Resolves to why it could not be started. */
const startOnboarding = ({ id }: Employee, getToken: TokenGetter) =>
  startOnboardingRun(id, getToken).then(
    () => undefined,
    (failure) => `Employee saved, but onboarding docs could not be started: ${describeApiError(failure)}`,
  );

export function EmployeeFormDialog({ edited, employees, getToken, onClose, onSaved }: EmployeeFormDialogProps) {
  const [shown, setShown] = useState(() =>
    edited ? employeeBody(edited) : emptyEmployeeForm(localIsoDate(new Date())),
  );
  const [filled, setFilled] = useState<FilledForm>({ form: shown });
  const { form } = filled;
  const [withOnboarding, setWithOnboarding] = useState(true);
  const [summary, setSummary] = useState<string[]>([]);
  const [isApplied, setIsApplied] = useState(false);
  const { busy, busyWith, error, save } = useSaving<'read' | 'save'>();
  const managers = managerChoices(employees, edited?.id);
  const change = (changes: Partial<EmployeeForm>) =>
    setFilled((now) => ({ ...now, form: { ...now.form, ...changes } }));
  const text = (field: 'first_name' | 'last_name' | 'work_email' | 'job_title' | 'department') => ({
    value: form[field],
    autoComplete: 'off',
    onChange: ({ target }: { target: HTMLInputElement }) => change({ [field]: target.value }),
  });

  function fillEmployeeFromFile([file]: File[]) {
    if (!file) return;
    void save(async () => {
      setIsApplied(false);
      const found = await extractEmployeeFile(file, getToken);
      setFilled((now) => withExtraction(now, found, managers));
      setSummary(found.summary ?? []);
      setIsApplied(true);
    }, 'read');
  }

  const saveEdited = ({ id }: Employee, typed: EmployeeForm) =>
    saveOver({
      shown,
      typed,
      what: 'this employee',
      read: async () => employeeBody(await getEmployee(id, getToken)),
      send: (merged) => patchEmployee(id, merged, getToken),
      show(merged, stored) {
        setFilled({ form: merged });
        setShown(stored);
      },
    });
  const saveEmployee = () =>
    save(async () => {
      const body = employeeBody(form);
      const saved = await (edited ? saveEdited(edited, body) : createEmployee(body, getToken));
      onSaved(saved, !edited && withOnboarding ? await startOnboarding(saved, getToken) : undefined);
      onClose();
    }, 'save');

  const saveLabel = edited ? 'Save changes' : 'Save employee';
  return (
    <FormDialog
      title={edited ? 'Edit employee' : 'Add employee'}
      busy={busy}
      error={error}
      saveLabel={saveLabel}
      onClose={onClose}
      staysOpenWhileBusy
      busyLabel={busyWith === 'read' ? saveLabel : undefined}
      canSave={form.first_name.trim() !== '' && form.last_name.trim() !== ''}
      onSave={saveEmployee}
    >
      {!edited && (
        <section className="grid gap-2 rounded-lg bg-sunken p-3">
          <h3 className="font-semibold">Fill from a document</h3>
          <p className="text-ink-2 text-xs">
            Upload an offer letter or resume PDF. We read the fields and leave them here for you to review — nothing is
            saved until you click Save employee.
          </p>
          <div className="flex flex-wrap gap-2">
            <FileButton label="Upload PDF" accept=".pdf,application/pdf" disabled={busy} onFiles={fillEmployeeFromFile}>
              {busyWith === 'read' ? 'Reading…' : 'Upload PDF'}
            </FileButton>
            <ReadFromEmailButton readsOne getToken={getToken} disabled={busy} onFiles={fillEmployeeFromFile} />
          </div>
          {(isApplied || summary.length > 0) && (
            <div role="alert" className="text-xs [overflow-wrap:anywhere]">
              {isApplied && <p className="font-medium text-accent-ink">Applied from file — review before saving.</p>}
              <ul className="mt-1 list-disc pl-4 text-ink-2">
                {[...new Set(summary)].map((line) => (
                  <li key={line}>{line}</li>
                ))}
              </ul>
            </div>
          )}
        </section>
      )}
      <div className="grid grid-cols-1 gap-4 sm:grid-cols-2">
        <TextField label="First name" required aside={REQUIRED} {...text('first_name')} />
        <TextField label="Last name" required aside={REQUIRED} {...text('last_name')} />
        <div className="sm:col-span-2">
          <TextField
            label="Work email"
            type="email"
            placeholder="name@company.example"
            hint="Optional until invitation"
            {...text('work_email')}
          />
        </div>
        <TextField label="Job title" {...text('job_title')} />
        <TextField label="Department" placeholder="Not assigned" {...text('department')} />
        <SelectField
          label="Manager"
          value={String(form.manager_employee_id ?? '')}
          options={[
            { value: '', label: 'Not assigned' },
            ...managers.map(({ id, name }) => ({ value: String(id), label: name })),
          ]}
          onChange={(id) => change({ manager_employee_id: id ? Number(id) : null })}
        />
        <SelectField
          label="Employment type"
          aside={REQUIRED}
          value={form.employment_type}
          options={EMPLOYMENT_TYPES}
          onChange={(employment_type) => change({ employment_type })}
        />
        <DateField
          label="Start date"
          aside={REQUIRED}
          value={form.start_date ?? ''}
          onChange={(day) => change({ start_date: day || null })}
        />
        <SelectField
          label="Status"
          aside={REQUIRED}
          value={form.status}
          options={EMPLOYEE_STATUSES}
          onChange={(status) => change({ status })}
        />
      </div>
      <SelectField
        label="Physical work state"
        hint="Drives this person’s Compliance checklist"
        placeholder="Select work state"
        value={form.work_state.trim().toUpperCase()}
        options={US_STATES}
        onChange={(work_state) => change({ work_state })}
      />
      {!edited && (
        <div className="rounded-lg border border-line">
          <ToggleRow
            label="Include onboarding docs"
            detail="Start the default onboarding checklist (agreements, document requests, and tasks) for this person."
            checked={withOnboarding}
            disabled={busy}
            onChange={setWithOnboarding}
          />
        </div>
      )}
    </FormDialog>
  );
}

const REQUIRED = <span className="text-ink-3">Required</span>;
