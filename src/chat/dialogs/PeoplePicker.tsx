/*
 * Shows a searchable list of people with tick boxes, for dialogs that need a set of user ids. The
 * caller owns the chosen ids; the picker holds only the search text and answers each tick with a
 * complete new list. An optional limit locks the boxes that are not ticked.
 */
import { useState } from 'react';
import { fieldClass } from '../../kit/fields/Field';
import { TickBox } from '../../kit/fields/TickBox';
import { matchesQuery } from '../../kit/matches-query';
import type { ChatPerson } from '../chat-types';
import { ExternalTag } from './ExternalTag';

type PeoplePickerProps = {
  people: ChatPerson[];
  chosen: number[];
  /**
   * Gets the whole next list, not the id that changed, so a state setter can be passed directly.
   */
  onChange: (ids: number[]) => void;
  /**
   * Left out, there is no limit.
   */
  max?: number;
  /** The accessible name of the search field. */
  label: string;
  /** A visible caption above the picker. */
  caption?: string;
  /**
   * Stands in for the search and the list when `people` is empty. A search without a match has its
   * own text.
   */
  emptyText?: string;
};

/** Puts an id at the end of a list, or takes it out. */
export const withTick = (ids: number[], id: number, isTicked: boolean) =>
  isTicked ? [...ids, id] : ids.filter((other) => other !== id);

export function PeoplePicker({
  people,
  chosen,
  onChange,
  max,
  label,
  caption,
  emptyText = 'Nobody else is in your organization yet. Invite people under Settings → Users.',
}: PeoplePickerProps) {
  const [search, setSearch] = useState('');
  const isMatch = ({ name, email }: ChatPerson) => matchesQuery(search, `${name} ${email}`);
  // A ticked person stays in sight: one that the search hid would be added unseen.
  const listed = people.filter((person) => chosen.includes(person.id) || isMatch(person));
  // Only unticked boxes are locked at the limit. With 8 of 8 chosen, a ticked person can still be
  // taken out, which frees the others again.
  const isFull = max !== undefined && chosen.length >= max;
  // "Nobody matches" asks `isMatch` and not whether `listed` is empty, because ticked people
  // remain listed even when the search finds nobody.
  return (
    <div className="grid grid-cols-1 gap-1.5">
      {caption && <p className="font-medium text-xs">{caption}</p>}
      {people.length === 0 ? (
        <p className="text-ink-2">{emptyText}</p>
      ) : (
        <>
          <input
            aria-label={label}
            placeholder="Search people"
            autoComplete="off"
            className={fieldClass}
            value={search}
            onChange={(event) => setSearch(event.target.value)}
            onKeyDown={(event) => {
              // Enter in a search must not submit the form around it.
              if (event.key === 'Enter') event.preventDefault();
            }}
          />
          <div className="-mx-2 max-h-60 overflow-y-auto">
            {listed.map(({ id, name, email, external }) => (
              <label
                key={id}
                className="flex items-center gap-3 rounded-md px-2 py-1.5 hover:bg-hover has-disabled:text-ink-3"
              >
                <TickBox
                  checked={chosen.includes(id)}
                  disabled={isFull && !chosen.includes(id)}
                  onChange={(isTicked) => onChange(withTick(chosen, id, isTicked))}
                />
                <span className="min-w-0">
                  <span className="font-medium">{name}</span> {external && <ExternalTag />}
                  <span className="block truncate text-ink-3 text-xs">{email}</span>
                </span>
              </label>
            ))}
            {!people.some(isMatch) && (
              <p role="status" className="p-2 text-ink-3">
                Nobody matches.
              </p>
            )}
          </div>
          {isFull && (
            <p role="status" className="text-ink-3 text-xs">
              At most {max} people.
            </p>
          )}
        </>
      )}
    </div>
  );
}
