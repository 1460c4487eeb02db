/*
 * Draws tasks as a table whose rows can be pressed anywhere, or a check mark with a text when
 * there are none. Each item passes through `taskRow` for its texts, and a press hands the original
 * item back through `onOpen`. Columns drop away as space shrinks: on phones only the task cell is
 * left, and its second line then takes over naming the party.
 */
import { IconTile } from '../kit/IconTile';
import { CheckIcon } from '../kit/icons';
import { hasSelectedText, notePressStart } from '../kit/list/row-press';
import { Initials } from '../records/Initials';
import { LanePill } from './LanePill';
import { taskRow } from './task-row';
import type { TaskItem } from './tasks';

type TaskTableProps = {
  items: TaskItem[];
  onOpen: (item: TaskItem) => void;
  /** The text shown instead of an empty table. */
  empty: string;
};

// The negative `top` cancels the screen's padding, in which rows would otherwise show above the sticky header.
const HEAD =
  'caps -top-4 md:-top-5 sticky z-sticky h-9 bg-panel px-3 text-left text-ink-3 shadow-[inset_0_-1px_0_var(--color-line)]';

export function TaskTable({ items, onOpen, empty }: TaskTableProps) {
  if (items.length === 0) {
    return (
      <div className="flex flex-col items-center gap-3 px-4 py-10 text-center text-ink-2 text-sm">
        <IconTile tone="emerald">
          <CheckIcon size={18} />
        </IconTile>
        {empty}
      </div>
    );
  }
  // With `table-fixed` the header's widths count and not the content, so long titles are cut off
  // instead of stretching a column. Header cells and row cells hide by separate classes: whoever
  // changes the width at which a column disappears has to do it in both places.
  return (
    <table className="w-full table-fixed">
      <thead className="max-sm:hidden">
        <tr>
          <th scope="col" className={`${HEAD} pl-4`}>
            Task
          </th>
          <th scope="col" className={`${HEAD} w-2/5 lg:@min-[39rem]:w-[30%]`}>
            Customer or vendor
          </th>
          <th scope="col" className={`${HEAD} w-40 @max-[39rem]:hidden max-lg:hidden`}>
            Action needed
          </th>
          <td className={`${HEAD} w-21`} />
        </tr>
      </thead>
      <tbody className="divide-y divide-line">
        {items.map((item) => (
          <TaskRow key={item.id} item={item} onOpen={() => onOpen(item)} />
        ))}
      </tbody>
    </table>
  );
}

/**
 * The button must not get a click handler of its own, or one press would open the task twice.
 * `notePressStart` on mouse down and `hasSelectedText` on click belong together: they keep a drag
 * that selects text in the row from opening the task.
 */
function TaskRow({ item, onOpen }: { item: TaskItem; onOpen: () => void }) {
  // On phones the second line shows the party, unless it has no name or the name equals the title.
  // A task titled "Orvik" for the party "Orvik" shows its subtitle there, so that the name does
  // not appear twice.
  const { title, subtitle, party, action } = taskRow(item);
  return (
    // The row's button provides keyboard access; its click bubbles up to this handler.
    <tr
      data-row={item.id}
      onMouseDown={notePressStart}
      onClick={(event) => !hasSelectedText(event) && onOpen()}
      className="group -outline-offset-2 cursor-pointer outline-focus transition-colors hover:bg-hover has-focus-visible:outline-2"
    >
      <td className="py-2 pr-3 pl-4">
        <button
          type="button"
          aria-label={`Review ${title}`}
          className="block w-full truncate text-left font-medium text-ink outline-none"
        >
          {title}
        </button>
        <SecondLine item={item} text={subtitle} className="max-sm:hidden" />
        <SecondLine
          item={item}
          text={party.name && party.name !== title ? party.name : subtitle}
          className="sm:hidden"
        />
      </td>
      <td className="px-3 max-sm:hidden">
        <div className="flex items-center gap-2">
          <Initials name={party.name} look={party.name && party.kind === 'Customer' ? 'accent' : 'plain'} />
          <div className="min-w-0">
            <p className="truncate text-ink">{party.name || '—'}</p>
            {party.name && <p className="truncate text-ink-3 text-xs">{party.kind}</p>}
          </div>
        </div>
      </td>
      <td className="px-3 @max-[39rem]:hidden max-lg:hidden">
        <LanePill lane={item.lane} label={action} />
      </td>
      <td className="pr-4 text-right max-sm:hidden">
        <span
          aria-hidden="true"
          className="inline-flex h-6 items-center rounded-sm border border-transparent px-2 font-medium text-2xs text-ink-2 group-hover:border-edge group-hover:bg-panel group-hover:text-ink group-hover:shadow-raise"
        >
          Review
        </span>
      </td>
    </tr>
  );
}

/**
 * Neutral has no entry, because `SecondLine` looks up a color only after ruling that tone out.
 */
const URGENT = { warning: 'text-warning', danger: 'text-danger' };

/** A task's second line: what the task is about, followed by its urgency. */
function SecondLine({ item: { tone, when }, text, className }: { item: TaskItem; text: string; className: string }) {
  // For some tasks the text and the urgency are the same words. If both are "2 days overdue" in a
  // danger tone, the plain text goes and the colored one stays. A neutral task does not draw
  // `when` at all, so its text has to remain.
  const about = tone !== 'neutral' && text === when ? '' : text;
  // Only the first part may shrink, so a long text is cut before the urgency is.
  return (
    <p className={`flex text-ink-3 text-xs ${className}`}>
      {about && <span className="truncate">{about}</span>}
      {tone !== 'neutral' && (
        <span className="shrink-0 whitespace-pre">
          {about && ' · '}
          <span className={URGENT[tone]}>{when}</span>
        </span>
      )}
    </p>
  );
}
