import { useId, useState } from 'react';
import { HIDDEN_COMPANIES } from '../../../companies/company-rules';
import { withDistinctNames } from '../../../companies/distinct-names';
import { Captioned } from '../../../kit/fields/Field';
import { OptionMenu } from '../../../kit/fields/OptionMenu';
import { ChevronDownIcon } from '../../../kit/icons';
import type { PlatformCompany } from '../../../state/company';
import { NewCustomerDialog } from './NewCustomerDialog';
import type { CustomerRights, NewCustomer } from './save-customer';

type CustomerPickerProps = {
  customers: Pick<PlatformCompany, 'id' | 'name' | 'industry' | 'billingAddress'>[];
  value: string;
  rights: CustomerRights;
  onChange: (companyId: string) => void;
  /** Resolves to the new customer's id. While it fails, the form for the new customer stays open and shows why. */
  onCreate: (customer: NewCustomer) => Promise<string>;
};

/** Chooses a customer out of a searchable list, or adds one on the spot. */
export function CustomerPicker({ customers: listed, value, rights, onChange, onCreate }: CustomerPickerProps) {
  const customers = withDistinctNames(listed);
  const id = useId();
  /** The list is open while `trigger` is set. */
  const [trigger, setTrigger] = useState<HTMLElement | null>(null);
  /** The name that the form for a new customer starts with; null while it is closed. */
  const [adding, setAdding] = useState<string | null>(null);
  const chosen = customers.find((customer) => customer.id === value);

  function close() {
    trigger?.focus();
    setTrigger(null);
  }

  return (
    <Captioned id={id} label="Customer *">
      <button
        id={id}
        type="button"
        aria-haspopup="listbox"
        aria-expanded={trigger !== null}
        aria-describedby={`${id}-value`}
        onClick={({ currentTarget }) => setTrigger(trigger ? null : currentTarget)}
        className="flex h-9 w-full items-center justify-between gap-2 rounded-md border border-field bg-panel px-3 text-left transition-colors hover:border-ink-3 aria-expanded:border-accent"
      >
        <span id={`${id}-value`} className={`truncate ${chosen ? 'font-medium' : 'text-ink-3'}`}>
          {chosen?.name ?? 'Select customer'}
        </span>
        <ChevronDownIcon size={14} className={`shrink-0 text-ink-3 ${trigger ? 'rotate-180' : ''}`} />
      </button>
      {trigger && (
        <OptionMenu
          role="dialog"
          aria-label="Choose a customer"
          trigger={trigger}
          onClose={() => setTrigger(null)}
          minWidth={288}
          estimatedHeight={340}
          options={customers.map(({ name, ...customer }) => ({ label: name, ...customer }))}
          value={value}
          onChoose={(companyId) => {
            close();
            onChange(companyId);
          }}
          list={{ 'aria-label': 'Customers', className: 'max-h-64' }}
          search={{ name: 'Search customers', placeholder: 'Search customers…' }}
          fieldsOf={({ label, industry }) => [label, industry]}
          draw={({ label, industry }) => (
            <span className="flex min-h-9.5 items-center gap-2.5">
              <span
                aria-hidden
                className="grid size-7 shrink-0 place-items-center rounded-md bg-press font-medium text-2xs text-ink-2"
              >
                {[...label].slice(0, 2).join('').toUpperCase()}
              </span>
              <span className="font-medium">
                {label}
                {industry !== '—' && <span className="block font-normal text-ink-2 text-xs">{industry}</span>}
              </span>
            </span>
          )}
          height={46}
          emptyText={rights.maySee ? 'No matches' : HIDDEN_COMPANIES}
          footer={(wanted) => (
            <div className="shrink-0 border-line border-t p-1">
              {rights.mayManage ? (
                <button
                  type="button"
                  onClick={() => {
                    close();
                    setAdding(wanted);
                  }}
                  className="-outline-offset-2 min-h-10 w-full rounded-md px-2 py-1 text-left font-medium text-accent-ink [overflow-wrap:anywhere] hover:bg-hover"
                >
                  + Add new customer{wanted && ` “${wanted}”`}
                </button>
              ) : (
                <p className="px-2 py-1.5 text-ink-2 text-xs">
                  An administrator, or a colleague who manages customers, can add one.
                </p>
              )}
            </div>
          )}
        />
      )}
      {adding !== null && (
        <NewCustomerDialog search={adding} onCreate={onCreate} onCreated={onChange} onClose={() => setAdding(null)} />
      )}
    </Captioned>
  );
}
