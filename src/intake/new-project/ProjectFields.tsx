import { DateField } from '../../kit/fields/DateField';
import { Checkbox, TextArea, TextField } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { SparklesIcon } from '../../kit/icons';
import { Rows } from '../../kit/list/Rows';
import { useIsWide } from '../../lib/device/use-matches';
import type { PlatformCompany } from '../../state/company';
import { type Choice, optionsOf, STAND_ALONE, STATUS_OPTIONS } from '../../work/page/work-form';
import { WorkAmountField } from '../../work/plan/WorkAmountField';
import { NEW_CLIENT, type ProjectForm } from './project-form';

type ProjectFieldsProps = {
  form: ProjectForm;
  onChange: (changes: Partial<ProjectForm>) => void;
  /** The companies that can be linked beside the primary client. */
  others: PlatformCompany[];
  people: Choice[];
  /** The name of a client that an earlier attempt has created, or empty. */
  createdClient: string;
};

/** The client, title, dates, owner and status of a new project. */
export function ProjectFields({ form, onChange, others, people, createdClient }: ProjectFieldsProps) {
  const text = (field: 'newClientName' | 'title' | 'description' | 'start' | 'end') => ({
    value: form[field],
    onChange: ({ target }: { target: { value: string } }) => onChange({ [field]: target.value }),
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
            { id: NEW_CLIENT, name: 'Add new client' },
          ])}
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
        <WorkAmountField plan={form.plan} amount={form.amount} onChange={(amount) => onChange({ amount })} />
        <DateField label="Start date" value={form.start} onChange={(start) => onChange({ start })} />
        <DateField label="End date" value={form.end} onChange={(end) => onChange({ end })} />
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

type AlsoLinkProps = { companies: PlatformCompany[]; linkedIds: string[]; onChange: (linkedIds: string[]) => void };

function AlsoLink({ companies, linkedIds, onChange }: AlsoLinkProps) {
  const pairs = companies.flatMap(({ id }, at) => (at % 2 ? [] : [{ id, companies: companies.slice(at, at + 2) }]));
  return (
    <fieldset className="min-w-0">
      <legend className="mb-1.5 font-medium text-xs">Also link</legend>
      <div className="relative max-h-29 overflow-y-auto rounded-md border border-line px-3 py-1.5">
        <Rows
          rows={pairs}
          as="div"
          height={useIsWide() ? 24 : 48}
          draw={(pair, { index, measure }) => (
            <div key={pair.id} ref={measure} data-index={index} className="grid grid-cols-1 gap-x-4 sm:grid-cols-2">
              {pair.companies.map(({ id, name, type }) => (
                <Checkbox
                  key={id}
                  label={
                    <span className="truncate">
                      {name} <span className="text-ink-3">· {type === 'supplier' ? 'vendor' : type}</span>
                    </span>
                  }
                  checked={linkedIds.includes(id)}
                  onChange={(isLinked) =>
                    onChange(isLinked ? [...linkedIds, id] : linkedIds.filter((other) => other !== id))
                  }
                />
              ))}
            </div>
          )}
        />
      </div>
    </fieldset>
  );
}
