import { useState } from 'react';
import { fieldClass } from '../../kit/fields/Field';
import { CheckIcon } from '../../kit/icons';
import { matchesQuery } from '../../kit/matches-query';
import { Hint } from './choice-section';

type PickListProps<Row> = {
  label: string;
  rows: Row[];
  chosen: Row | null;
  detail?: (row: Row) => string;
  onChoose: (row: Row) => void;
};

/** A list for choosing one record. */
export const PickList = <Row extends { id: number; name: string }>({
  label,
  rows,
  chosen,
  detail,
  onChoose,
}: PickListProps<Row>) => (
  <ul aria-label={label} className="-mx-1 max-h-52 overflow-y-auto overscroll-contain p-1">
    {rows.map((row) => {
      const isChosen = row.id === chosen?.id;
      return (
        <li key={row.id}>
          <button
            type="button"
            aria-pressed={isChosen}
            onClick={() => onChoose(row)}
            className={`-outline-offset-2 flex min-h-8 w-full items-center gap-3 rounded-md px-2 py-1 text-left max-md:min-h-11 ${
              isChosen ? 'bg-accent-soft font-semibold text-accent-ink' : 'hover:bg-hover'
            }`}
          >
            <span className="min-w-0 flex-1 [overflow-wrap:anywhere]">{row.name}</span>
            {detail && (
              <span className={`min-w-0 truncate font-normal text-xs ${isChosen ? '' : 'text-ink-2'}`}>
                {detail(row)}
              </span>
            )}
            <CheckIcon size={14} className={`shrink-0 ${isChosen ? '' : 'invisible'}`} />
          </button>
        </li>
      );
    })}
  </ul>
);

const MOST_SHOWN = 20;

type SearchListProps<Row> = Omit<PickListProps<Row>, 'onChoose'> & { onChoose: (row: Row | null) => void };

/** A searchable `PickList`. A search that hides the chosen record takes the choice back: people go by what they see. */
export function SearchList<Row extends { id: number; name: string }>({ label, rows, ...list }: SearchListProps<Row>) {
  const [query, setQuery] = useState('');
  const { chosen, onChoose } = list;
  const search = (text: string) => rows.filter(({ name }) => matchesQuery(text, name)).slice(0, MOST_SHOWN);
  const hides = (listed: Row[]) => chosen !== null && !listed.some(({ id }) => id === chosen.id);
  const found = search(query);
  return (
    <>
      <input
        type="search"
        aria-label={label}
        placeholder={label}
        value={query}
        onChange={({ target }) => {
          setQuery(target.value);
          if (target.value.trim() && hides(search(target.value))) onChoose(null);
        }}
        className={`${fieldClass} mb-1`}
      />
      <PickList label={label} rows={chosen && hides(found) ? [chosen, ...found] : found} {...list} />
      {found.length === 0 && <Hint>{query.trim() ? 'No matches' : 'Nothing to choose from.'}</Hint>}
    </>
  );
}
