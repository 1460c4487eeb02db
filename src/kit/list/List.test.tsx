/*
 * Drives `List` and its filters as a user would, by keyboard and mouse, and reads the results from
 * roles, names and text. `Forest` holds the rows, the sort and the selection for the list tests,
 * and `change` lets a test replace its rows from outside. The mocks `drawn` and `open` are shared
 * between tests, so a test that counts their calls clears them first unless it is the first to use
 * them. The later tests render a filter or a checkbox alone, with small holders for the state.
 */
import { act, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { RowActions } from '../pop-ups/RowActions';
import { type Column, sortByColumns } from './columns';
import { DateFilterMenu } from './filters/DateFilterMenu';
import { emptyDateFilters } from './filters/date-range';
import { MultiSelectFilter } from './filters/MultiSelectFilter';
import { List } from './List';
import { ListStates } from './ListStates';
import { RowCheckbox } from './RowCheckbox';
import { emptySelection } from './selection';
import { useSortState } from './sort';

type Tree = { id: string; name: string; height: number };

/**
 * Records each drawing of a height cell, which shows which rows were rendered again.
 */
const drawn = vi.fn((tree: Tree) => `${tree.height} m`);
const columns: Column<Tree>[] = [
  { key: 'name', label: 'Name', value: (tree) => tree.name },
  { key: 'height', label: 'Height', value: (tree) => tree.height, cell: drawn, align: 'right' },
];
/**
 * This and the functions below stand outside `Forest`, so they stay the same from one render to
 * the next and do not reach `List` as changed props.
 */
const nameOf = (tree: Tree) => tree.name;
/**
 * The empty entry in `meta` has to be left out: the phone test expects the other two with a single
 * dot between them.
 */
const card = (tree: Tree) => ({
  title: tree.name,
  meta: [`${tree.height} m tall`, '', 'planted in a wood'],
  amount: `$${tree.height}.00`,
});
const actions = (tree: Tree) => <RowActions name={tree.name} actions={[{ label: 'Fell', onClick: () => {} }]} />;
const open = vi.fn();
const trees = (count: number): Tree[] =>
  Array.from({ length: count }, (_, at) => ({ id: `t${at}`, name: `Oak ${at}`, height: at }));

/**
 * Set whenever `Forest` renders, so it works only after that. Calls go inside `act`, because they
 * set state outside an event.
 */
let change: (trees: (now: Tree[]) => Tree[]) => void;

function Forest({ count }: { count: number }) {
  const [all, setAll] = useState(() => trees(count));
  change = setAll;
  // Ascending height puts Oak 0 first, and each tree's number is also its height and its place.
  const { sort, setSortKey } = useSortState('height', 'asc');
  const [selected, setSelected] = useState(emptySelection);
  return (
    <>
      <p>{selected.size} selected</p>
      <List
        label="Trees"
        rows={sortByColumns(all, sort, columns)}
        columns={columns}
        card={card}
        nameOf={nameOf}
        onOpen={open}
        actions={actions}
        sort={sort}
        onSort={setSortKey}
        selected={selected}
        onSelect={setSelected}
      />
    </>
  );
}

/**
 * The name cell is the header of its row, so this gives the order of the rows.
 */
const names = () => screen.getAllByRole('rowheader').map(({ textContent }) => textContent);

test('a list by keyboard: sort, select all but one, open', async () => {
  const user = userEvent.setup();
  render(<Forest count={3} />);
  // The first stop is the checkbox that selects all the rows.
  await user.tab();
  await user.keyboard(' ');
  expect(screen.getByText('3 selected')).toBeTruthy();

  // Past the heading for the name, on to the one for the height.
  await user.tab();
  await user.tab();
  expect(document.activeElement?.textContent).toBe('Heightsorted ascending');
  // The list is sorted by height already, so this turns the direction round.
  await user.keyboard('{Enter}');
  expect(names()).toEqual(['Oak 2', 'Oak 1', 'Oak 0']);
  expect(screen.getByRole('columnheader', { name: /Height/ }).getAttribute('aria-sort')).toBe('descending');

  await user.tab();
  expect(document.activeElement).toBe(screen.getByRole('checkbox', { name: 'Select Oak 2' }));
  // Takes one of three out of the selection, which leaves the box for all of them neither checked
  // nor empty.
  await user.keyboard(' ');
  const all = screen.getByRole<HTMLInputElement>('checkbox', { name: 'Select all visible trees' });
  expect([all.checked, all.indeterminate]).toEqual([false, true]);
  expect(open).not.toHaveBeenCalled();

  await user.tab();
  await user.keyboard('{Enter}');
  expect(open.mock.calls).toEqual([[{ id: 't2', name: 'Oak 2', height: 2 }]]);
});

test('"select all" keeps the selected rows that a filter hides', async () => {
  const user = userEvent.setup();
  render(<Forest count={3} />);
  await user.click(screen.getByRole('checkbox', { name: 'Select Oak 2' }));
  // Drops Oak 2, the selected row, from the list but not from the selection.
  act(() => change((all) => all.slice(0, 2)));
  await user.click(screen.getByRole('checkbox', { name: 'Select all visible trees' }));
  // Oak 2 and the two visible rows. A selection replaced by the visible rows would have 2.
  expect(screen.getByText('3 selected')).toBeTruthy();
});

test('a row opens once wherever it is pressed, but not by its controls or the room around them', async () => {
  const user = userEvent.setup();
  open.mockClear();
  render(<Forest count={1} />);
  await user.click(screen.getByText('0 m'));
  await user.click(screen.getByText('Oak 0'));
  expect(open).toHaveBeenCalledTimes(2);

  // The name is a row header and not a cell, so the one skipped here is the height.
  const [selectCell, , actionsCell] = screen.getAllByRole('cell');
  await user.click(selectCell as HTMLElement);
  await user.click(screen.getByRole('checkbox', { name: 'Select Oak 0' }));
  await user.click(actionsCell as HTMLElement);
  await user.click(screen.getByRole('button', { name: 'More actions for Oak 0' }));
  await user.click(screen.getByRole('menuitem', { name: 'Fell' }));
  expect(open).toHaveBeenCalledTimes(2);
});

test('on a phone the same rows are cards', async () => {
  // Answers every media query with no, which makes the list draw cards.
  const narrow = { matches: false, addEventListener() {}, removeEventListener() {} } as unknown as MediaQueryList;
  onTestFinished(vi.spyOn(window, 'matchMedia').mockReturnValue(narrow).mockRestore);
  const user = userEvent.setup();
  open.mockClear();
  render(<Forest count={2} />);
  expect(screen.queryByRole('table')).toBeNull();
  // Throws when the text is missing, so it is a check without an `expect`.
  screen.getByText('$1.00');
  await user.click(screen.getByRole('checkbox', { name: 'Select Oak 1' }));
  expect(screen.getByText('1 selected')).toBeTruthy();
  expect(open).not.toHaveBeenCalled();
  await user.click(screen.getByText('1 m tall · planted in a wood'));
  expect(open).toHaveBeenCalledOnce();
});

test('rows that have loaded stay in sight when they can not be loaded again', () => {
  render(
    <ListStates load={{ failed: 'No connection.', onRetry: () => {} }} noun="trees" isEmpty={false} emptyDetail="">
      Oak
    </ListStates>,
  );
  screen.getByText('Oak');
});

test('one changed row among many is the only one drawn again', () => {
  render(<Forest count={199} />);
  expect(names()).toHaveLength(199);
  drawn.mockClear();
  // Every tree is a new object, but only `t7` has new content. A row that compared its tree by
  // identity would be drawn again 199 times.
  act(() => change((now) => now.map((tree) => ({ ...tree, name: tree.id === 't7' ? 'Elm' : tree.name }))));
  expect(drawn.mock.calls.map(([tree]) => tree.name)).toEqual(['Elm']);
});

test('ten thousand rows take no more of the page than fifty, and count as ten thousand', async () => {
  const user = userEvent.setup();
  const { container, unmount } = render(<Forest count={50} />);
  // The yardstick for the long list, which may have a tenth more elements.
  const few = container.querySelectorAll('*').length;
  unmount();

  const { container: long } = render(<Forest count={10_000} />);
  // Waits for the hidden spacer at the head of the body, which stands in for rows that are not
  // rendered.
  await vi.waitFor(() => expect(long.querySelector('tbody > [aria-hidden]:first-child')).toBeTruthy());
  expect(long.querySelectorAll('*').length).toBeLessThan(few * 1.1);
  const table = screen.getByRole('table', { name: 'Trees' });
  // The heading counts as a row, so 10,000 trees make 10,001.
  expect(table.getAttribute('aria-rowcount')).toBe('10001');
  // Oak 5 is the sixth tree, and the heading before it makes that 7. The space after the 5 keeps
  // Oak 50 and the like from matching.
  expect(
    within(table)
      .getByRole('row', { name: /Oak 5 / })
      .getAttribute('aria-rowindex'),
  ).toBe('7');
  await user.click(screen.getByRole('checkbox', { name: 'Select all visible trees' }));
  expect(screen.getByText('10000 selected')).toBeTruthy();
});

const options = ['Draft', 'Sent', 'Paid'].map((label) => ({ id: label.toLowerCase(), label }));

function StatusFilter() {
  // No option has this id, so the trigger shows the id itself.
  const [selected, setSelected] = useState<string[]>(['gone']);
  return <MultiSelectFilter label="Status" options={options} selected={selected} onChange={setSelected} />;
}

test('a filter over values by keyboard stays open while ticking', async () => {
  const user = userEvent.setup();
  render(<StatusFilter />);
  const trigger = screen.getByRole('button', { name: 'Status: gone' });
  await user.tab();
  await user.keyboard('{Enter}');
  // Acts on the item that has the focus when the menu opens, and empties the selection, unknown id
  // included.
  await user.keyboard('{Enter}');
  expect(trigger.textContent).toBe('Status: All');
  // The letter moves to Paid, and Enter ticks it without closing the menu.
  await user.keyboard('p{Enter}');
  expect(trigger.textContent).toBe('Status: Paid');
  // Goes up from Paid to Sent. With two ticked, the trigger gives their number instead of a name.
  await user.keyboard('{ArrowUp} ');
  expect(trigger.textContent).toBe('Status: 2');
  expect(screen.getByRole('menuitemcheckbox', { name: 'Sent' }).getAttribute('aria-checked')).toBe('true');
  await user.keyboard(' ');
  expect(trigger.textContent).toBe('Status: Paid');
  await user.keyboard('{Escape}');
  expect(screen.queryByRole('menu')).toBeNull();
  expect(document.activeElement).toBe(trigger);
});

function BillDates() {
  const [ranges, setRanges] = useState(emptyDateFilters);
  return <DateFilterMenu documentLabel="Bill date" ranges={ranges} onChange={setRanges} />;
}

test('a date filter names the preset it amounts to, else what is set', async () => {
  onTestFinished(() => void vi.useRealTimers());
  // Only `Date` is faked, so real timers go on running for `userEvent`. A time without a zone is
  // local, so the day is the 15th wherever the test runs.
  vi.useFakeTimers({ now: new Date('2026-03-15T12:00:00'), toFake: ['Date'] });
  const user = userEvent.setup();
  render(<BillDates />);
  const trigger = screen.getByRole('button', { name: 'Date' });
  await user.click(trigger);
  await user.click(screen.getByRole('button', { name: 'This month' }));
  expect(trigger.textContent).toBe('Date: This month');

  const due = within(screen.getByRole('group', { name: 'Due date' }));
  // A start without an end is not the preset's range, so the trigger names the two dates that are
  // set.
  await user.type(due.getByLabelText('From'), '2026-03-01');
  expect(trigger.textContent).toBe('Date: Due · Bill date');
  // Both dates now run from the 1st to today, the 15th, which is the preset again.
  await user.type(due.getByLabelText('To'), '2026-03-15');
  expect(trigger.textContent).toBe('Date: This month');

  await user.click(within(screen.getByRole('group', { name: 'Bill date' })).getByRole('button', { name: 'Clear' }));
  expect(trigger.textContent).toBe('Date: Due');
  // The due date alone still has the preset's range, yet no preset counts as chosen.
  expect(screen.queryByRole('button', { pressed: true })).toBeNull();
  await user.click(screen.getByRole('button', { name: 'Clear all' }));
  expect(trigger.textContent).toBe('Date');
});

test('a press on a checkbox or beside it does not reach the row', async () => {
  const [onRow, onChange] = [vi.fn(), vi.fn()];
  render(
    <table>
      <tbody>
        <tr onClick={onRow}>
          <td>
            <RowCheckbox label="Select Oak" checked={false} onChange={onChange} />
          </td>
        </tr>
      </tbody>
    </table>,
  );
  const box = screen.getByRole('checkbox');
  await userEvent.click(box);
  // The label is the room around the box. A press on it makes the browser click the box as well,
  // and neither click may reach the row.
  await userEvent.click(box.closest('label') as HTMLElement);
  expect(onChange).toHaveBeenCalled();
  expect(onRow).not.toHaveBeenCalled();
});
