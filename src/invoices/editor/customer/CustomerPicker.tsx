import { useId, useState } from 'react';
import { Captioned } from '../../../kit/fields/Field';
import { CheckIcon, ChevronDownIcon, SearchIcon } from '../../../kit/icons';
import { matchesQuery } from '../../../kit/matches-query';
import { AnchoredMenu } from '../../../kit/pop-ups/AnchoredMenu';
import type { PlatformCompany } from '../../../state/company';
import { NewCustomerDialog } from './NewCustomerDialog';
import type { NewCustomer } from './save-customer';

type CustomerPickerProps = {
  customers: Pick<PlatformCompany, 'id' | 'name' | 'industry'>[];
  value: string;
  onChange: (companyId: string) => void;
  /** Resolves to the new customer's id. While it fails, the form for the new customer stays open and shows why. */
  onCreate: (customer: NewCustomer) => Promise<string>;
};

const ENTRY = '-outline-offset-2 flex min-h-10 w-full items-center gap-2.5 rounded-md px-2 py-1 text-left';

/** Chooses a customer out of a searchable list, or adds one on the spot. */
export function CustomerPicker({ customers, value, onChange, onCreate }: CustomerPickerProps) {
  const id = useId();
  /** The list is open while `trigger` is set. */
  const [trigger, setTrigger] = useState<HTMLElement | null>(null);
  const [search, setSearch] = useState('');
  const [isAdding, setIsAdding] = useState(false);
  const chosen = customers.find((customer) => customer.id === value);
  const matches = trigger ? customers.filter(({ name, industry }) => matchesQuery(search, name, industry)) : [];
  const wanted = search.trim();

  function close() {
    trigger?.focus();
    setTrigger(null);
  }
  function choose(companyId: string) {
    close();
    onChange(companyId);
  }

  return (
    <Captioned id={id} label="Customer *">
      <button
        id={id}
        type="button"
        aria-haspopup="listbox"
        aria-expanded={trigger !== null}
        aria-describedby={`${id}-value`}
        onClick={({ currentTarget }) => {
          setSearch('');
          setTrigger(trigger ? null : currentTarget);
        }}
        className="flex h-9 w-full items-center justify-between gap-2 rounded-md border border-field bg-panel px-3 text-left transition-colors hover:border-ink-3 aria-expanded:border-accent"
      >
        <span id={`${id}-value`} className={`truncate ${chosen ? 'font-medium' : 'text-ink-3'}`}>
          {chosen?.name ?? 'Select customer'}
        </span>
        <ChevronDownIcon size={14} className={`shrink-0 text-ink-3 ${trigger ? 'rotate-180' : ''}`} />
      </button>
      {trigger && (
        <AnchoredMenu
          role="dialog"
          aria-label="Choose a customer"
          trigger={trigger}
          onClose={() => setTrigger(null)}
          minWidth={288}
          estimatedHeight={340}
          firstFocus={(menu) => menu.querySelector('input')}
          className="overflow-hidden"
        >
          <label className="flex h-10 shrink-0 items-center gap-2 border-line border-b px-3 text-ink-3">
            <SearchIcon size={14} className="shrink-0" />
            <input
              aria-label="Search customers"
              placeholder="Search customers…"
              autoComplete="off"
              value={search}
              onChange={({ target }) => setSearch(target.value)}
              onKeyDown={(event) => {
                if (event.key !== 'Enter' || event.nativeEvent.isComposing || !wanted || !matches[0]) return;
                event.preventDefault();
                choose(matches[0].id);
              }}
              className="w-full min-w-0 bg-transparent text-ink outline-none"
            />
          </label>
          <div role="listbox" aria-label="Customers" className="max-h-64 min-h-0 overflow-y-auto p-1 empty:hidden">
            {matches.map((customer) => (
              <button
                key={customer.id}
                type="button"
                role="option"
                aria-selected={customer.id === value}
                onClick={() => choose(customer.id)}
                className={`${ENTRY} hover:bg-hover aria-selected:bg-accent-soft`}
              >
                <span
                  aria-hidden
                  className="grid size-7 shrink-0 place-items-center rounded-md bg-press font-medium text-2xs text-ink-2"
                >
                  {[...customer.name].slice(0, 2).join('').toUpperCase()}
                </span>
                <span className="min-w-0 flex-1 font-medium [overflow-wrap:anywhere]">
                  {customer.name}
                  {customer.industry !== '—' && (
                    <span className="block font-normal text-ink-2 text-xs">{customer.industry}</span>
                  )}
                </span>
                {customer.id === value && <CheckIcon size={14} className="shrink-0 text-accent-ink" />}
              </button>
            ))}
          </div>
          {matches.length === 0 && (
            <p role="status" className="px-3 py-2.5 text-ink-3">
              No matches
            </p>
          )}
          <div className="shrink-0 border-line border-t p-1">
            <button
              type="button"
              onClick={() => {
                close();
                setIsAdding(true);
              }}
              className={`${ENTRY} font-medium text-accent-ink [overflow-wrap:anywhere] hover:bg-hover`}
            >
              + Add new customer{wanted && ` “${wanted}”`}
            </button>
          </div>
        </AnchoredMenu>
      )}
      {isAdding && (
        <NewCustomerDialog search={wanted} {...{ onCreate }} onCreated={onChange} onClose={() => setIsAdding(false)} />
      )}
    </Captioned>
  );
}
