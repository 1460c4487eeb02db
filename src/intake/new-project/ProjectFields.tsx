/*
 * Draws the main fields of a new project and reports each edit upward as a partial change. The
 * values live in the parent's form, and the only state here is a snapshot of the two dates, taken
 * when a date field gets the focus and handed to `onDates` when it is left. The client choice
 * decides whether the name field for a new client is shown, and the link list appears only if
 * there are other companies to link.
 */
import { useState } from 'react';
import { HIDDEN_COMPANIES } from '../../companies/company-rules';
import { DateField } from '../../kit/fields/DateField';
import { TextArea, TextField } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { SparklesIcon } from '../../kit/icons';
import type { PlatformCompany } from '../../state/company';
import { type Choice, optionsOf, STAND_ALONE, STATUS_OPTIONS } from '../../work/page/work-form';
import type { WorkDates } from '../../work/plan/billing-day';
import { WorkAmountField } from '../../work/plan/WorkAmountField';
import { AlsoLink } from './AlsoLink';
import { NEW_CLIENT, type ProjectForm } from './project-form';

type ProjectFieldsProps = {
  form: ProjectForm;
  onChange: (changes: Partial<ProjectForm>) => void;
  /** Called when a date field is left, with the dates as they were before. */
  onDates: (before: WorkDates) => void;
  currency?: string;
  /** The companies that can be linked beside the primary client. */
  others: PlatformCompany[];
  /**
   * The people offered as owner. `form.ownerId` holds the id of one of these choices.
   */
  people: Choice[];
  /** The name of a client that an earlier attempt has created, or empty. */
  createdClient: string;
  /** Whether the person's role hides all clients. */
  hidesClients?: boolean;
};

/**
 * The message for hidden clients comes first, but only while the list is empty. If such a role
 * still has a client on offer, the hint depends on `mayAddClient` alone, and there is none for a
 * person who may add clients.
 */
function clientHint({ clients, mayAddClient }: ProjectForm, hidesClients?: boolean) {
  if (hidesClients && clients.length === 0) return HIDDEN_COMPANIES;
  return mayAddClient ? undefined : 'An administrator, or a colleague who manages customers, can add one.';
}

/** The client, title, dates, owner and status of a new project. */
export function ProjectFields({
  form,
  currency,
  onChange,
  onDates,
  others,
  people,
  createdClient,
  hidesClients,
}: ProjectFieldsProps) {
  // Builds the value and the handler that are spread into a text field. The three names are form
  // keys that hold plain strings, so a new one must do so too. The computed key limits the change
  // to that field: typing in the title sends `{ title: … }` and nothing else.
  const text = (field: 'newClientName' | 'title' | 'description') => ({
    value: form[field],
    onChange: ({ target }: { target: { value: string } }) => onChange({ [field]: target.value }),
  });
  // A snapshot is needed because the form takes each new day at once. If the start goes from 1
  // March to 8 March, `form.start` is already 8 March when the field is left, and only `before`
  // still has 1 March.
  const [before, setBefore] = useState<WorkDates>({});
  const date = (field: 'start' | 'end') => ({
    value: form[field],
    onChange: (day: string) => onChange({ [field]: day }),
    // Takes both dates, whichever field has the focus. One snapshot is enough for the two fields,
    // because moving from one to the other fires the blur before the focus, so the old snapshot is
    // used before it is replaced.
    onFocus: () => setBefore({ workStart: form.start, workEnd: form.end }),
    // Runs once when the field is left, not at every change on the way. It also runs when nothing
    // was changed, and `before` then equals the dates in the form.
    onBlur: () => onDates(before),
  });
  return (
    <>
      <div className="grid grid-cols-1 gap-4 sm:auto-cols-fr sm:grid-flow-col">
        <SelectField
          label="Primary client"
          placeholder="Choose a client…"
          options={optionsOf([
            { id: STAND_ALONE, name: 'Stand-alone (no client)' },
            ...form.clients,
            ...(form.mayAddClient ? [{ id: NEW_CLIENT, name: 'Add new client' }] : []),
          ])}
          hint={clientHint(form, hidesClients)}
          value={form.choice}
          onChange={(choice) => onChange({ choice })}
        />
        {form.choice === NEW_CLIENT && (
          <TextField
            label="New client name"
            placeholder="Northwind Labs"
            hint={createdClient && `${createdClient} is a client by now. A different name adds another one.`}
            {...text('newClientName')}
          />
        )}
      </div>
      {others.length > 0 && (
        <AlsoLink companies={others} linkedIds={form.linkedIds} onChange={(linkedIds) => onChange({ linkedIds })} />
      )}
      {form.summary.length > 0 && (
        <div className="flex gap-2.5 rounded-lg bg-sunken px-4 py-3">
          <SparklesIcon size={14} className="mt-0.5 shrink-0 text-accent-ink" />
          <ul className="figures flex min-w-0 flex-wrap gap-x-4 gap-y-1 text-xs [overflow-wrap:anywhere]">
            {form.summary.map((line, at) => (
              <li key={at}>· {line}</li>
            ))}
          </ul>
        </div>
      )}
      <TextField label="Title" placeholder="Q4 onboarding program" {...text('title')} />
      <TextArea label="Description" rows={3} {...text('description')} />
      <div className="grid grid-cols-1 gap-4 sm:grid-cols-3">
        <WorkAmountField
          plan={form.plan}
          amount={form.amount}
          onChange={(amount) => onChange({ amount })}
          currency={currency}
        />
        <DateField label="Start date" {...date('start')} />
        <DateField label="End date" {...date('end')} />
        <SelectField
          label="Owner"
          options={optionsOf(people)}
          value={form.ownerId}
          onChange={(ownerId) => onChange({ ownerId })}
        />
        <SelectField
          label="Starting status"
          options={STATUS_OPTIONS}
          value={form.status}
          onChange={(status) => onChange({ status })}
        />
      </div>
    </>
  );
}
