/*
 * Draws companies as checkboxes in pairs and reports a new array of linked ids at each tick, while
 * the ticks themselves stay with the parent. Its one state is the id of the box that had focus
 * last, which decides the box that Tab can reach. An arrow key moves the focus, and the focus
 * handler then stores the new id.
 */
import { type KeyboardEvent, useState } from 'react';
import { Checkbox } from '../../kit/fields/Field';
import { Rows } from '../../kit/list/Rows';
import { nextEntry } from '../../kit/pop-ups/menu-keys';
import { useIsWide } from '../../lib/device/use-matches';
import type { PlatformCompany } from '../../state/company';

type AlsoLinkProps = { companies: PlatformCompany[]; linkedIds: string[]; onChange: (linkedIds: string[]) => void };

/** Links further companies to a project. All boxes are one stop of Tab, and the arrow keys move among them. */
export function AlsoLink({ companies, linkedIds, onChange }: AlsoLinkProps) {
  const [reachedId, setReachedId] = useState<string>();
  // Before any focus, or when the remembered company has left the list, the search gives -1. The
  // first box then takes its place, so Tab can still enter the list.
  const reached = Math.max(
    0,
    companies.findIndex(({ id }) => id === reachedId),
  );
  // Each even position starts a row: three companies give one row of two and one row of one. The
  // company at position 5 is therefore in row 2, as `held` works out below.
  const pairs = companies.flatMap(({ id }, at) => (at % 2 ? [] : [{ id, companies: companies.slice(at, at + 2) }]));

  function moveByArrow(event: KeyboardEvent<HTMLElement>) {
    const boxes = [...event.currentTarget.querySelectorAll('input')];
    const next = nextEntry(event, boxes, boxes.indexOf(event.target as HTMLInputElement), () => '');
    if (!next) return;
    // This comes after the check, so that keys which move nothing, such as the blank that ticks a
    // box, keep their usual effect.
    event.preventDefault();
    next.focus();
  }

  return (
    <fieldset className="min-w-0" onKeyDown={moveByArrow}>
      <legend className="mb-1.5 font-medium text-xs">Also link</legend>
      <div className="relative max-h-29 overflow-y-auto rounded-md border border-line px-3 py-1.5">
        <Rows
          rows={pairs}
          as="div"
          height={useIsWide() ? 24 : 48}
          held={Math.floor(reached / 2)}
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
                  tabIndex={id === companies[reached]?.id ? 0 : -1}
                  onFocus={() => setReachedId(id)}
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
