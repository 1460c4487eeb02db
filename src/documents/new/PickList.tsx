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

/** A searchable `PickList`. The chosen record stays visible until the person searches for another. */
export function SearchList<Row extends { id: number; name: string }>({ label, rows, ...list }: PickListProps<Row>) {
  const [query, setQuery] = useState('');
  const found = rows.filter(({ name }) => matchesQuery(query, name)).slice(0, MOST_SHOWN);
  const { chosen } = list;
  const isHidden = chosen && !query.trim() && !found.some(({ id }) => id === chosen.id);
  return (
    <>
      <input
        type="search"
        aria-label={label}
        placeholder={label}
        value={query}
        onChange={(event) => setQuery(event.target.value)}
        className={`${fieldClass} mb-1`}
      />
      <PickList label={label} rows={isHidden ? [chosen, ...found] : found} {...list} />
      {found.length === 0 && <Hint>{query.trim() ? 'No matches' : 'Nothing to choose from.'}</Hint>}
    </>
  );
}
