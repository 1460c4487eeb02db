import { type ReactNode, useId, useState } from 'react';
import { fieldClass } from '../../kit/Field';
import { matchesQuery } from '../../kit/matches-query';
import { ChoiceChip, PickList } from './pieces';

type ChoiceSectionProps<By extends string> = {
  title: string;
  options: Record<By, string>;
  by: By;
  onBy: (by: By) => void;
  /** Something else has been chosen that makes this one idle. */
  isIdle?: boolean;
  children: ReactNode;
};

/** One question about the destination: first how to answer it, then the answer. */
export function ChoiceSection<By extends string>({
  title,
  options,
  by,
  onBy,
  isIdle = false,
  children,
}: ChoiceSectionProps<By>) {
  const id = useId();
  return (
    <section aria-labelledby={id} inert={isIdle} className={`p-4 transition-opacity ${isIdle ? 'opacity-45' : ''}`}>
      <h3 id={id} className="font-semibold">
        {title}
      </h3>
      <div className="my-2.5 flex flex-wrap gap-1.5">
        {(Object.keys(options) as By[]).map((one) => (
          <ChoiceChip key={one} label={options[one]} selected={one === by} onClick={() => onBy(one)} />
        ))}
      </div>
      {children}
    </section>
  );
}

export const Hint = ({ children }: { children: ReactNode }) => <p className="text-ink-2">{children}</p>;

const MOST_SHOWN = 20;

type SearchListProps<Row> = {
  label: string;
  rows: Row[];
  chosen: Row | null;
  detail?: (row: Row) => string;
  onChoose: (row: Row) => void;
};

/** All records, to look one up by its name. What is chosen stays in sight until something else is looked for. */
export function SearchList<Row extends { id: number; name: string }>({ label, rows, ...list }: SearchListProps<Row>) {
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

/** Why nothing is proposed. */
export const noMatch = (what: string, partyName: string | undefined, instead: string) =>
  `No close ${what}${partyName ? ` for “${partyName}”` : ''}. ${instead}`;
