/*
 * Renders shared interface pieces, presses and types as a user would, and checks the roles and
 * names they expose and the calls they make to their handlers. State comes in through props, so a
 * press is judged by the handler call, and a test rerenders with new props where the owner of the
 * state would have changed it.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { DeleteButton, GhostButton } from './Button';
import { FilterChips, SegmentedControl } from './fields/choices';
import { ToggleRow } from './fields/Switch';
import { CheckIcon, XIcon } from './icons';
import { ListFilterBar } from './list/ListFilterBar';
import { ConfirmModal } from './pop-ups/ConfirmModal';
import { Notice } from './pop-ups/Notice';
import { Tabs } from './Tabs';

test('a busy confirmation can be neither left nor confirmed, and a required message must be there', async () => {
  const user = userEvent.setup();
  const onCancel = vi.fn();
  const onConfirm = vi.fn();
  // The given props are spread last, so each step names only what differs. `onConfirm` and
  // `onCancel` are the same mocks throughout, so their counts add up over the whole test.
  const modal = (props: object) => (
    <ConfirmModal
      title="Void it?"
      message="The client can no longer pay."
      confirmLabel="Void"
      onNote={vi.fn()}
      noteRequired
      {...{ onConfirm, onCancel, ...props }}
    />
  );
  const { rerender } = render(modal({ note: 'Paid twice', busy: true, busyLabel: 'Voiding…', error: 'Try again.' }));
  // The role sits on the dialog itself; its parent is the backdrop that receives presses outside
  // it.
  const backdrop = screen.getByRole('alertdialog').parentElement as HTMLElement;
  expect(screen.getByRole('alert').textContent).toBe('Try again.');
  await user.click(backdrop);
  await user.click(screen.getByText('Cancel'));
  await user.click(screen.getByText('Voiding…'));
  await user.keyboard('{Escape}');
  // No longer busy, but a note of two spaces still counts as missing, so Void must do nothing.
  rerender(modal({ note: '  ' }));
  await user.click(screen.getByText('Void'));
  // Five attempts have been made by now, four while busy and one with a blank note, and neither
  // handler may have run.
  expect([onCancel, onConfirm].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);

  rerender(modal({ note: 'Paid twice' }));
  await user.click(screen.getByText('Void'));
  await user.click(backdrop);
  expect([onCancel, onConfirm].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

test('after a failure the focus is where it was, for another try', async () => {
  const user = userEvent.setup();
  const modal = (props: object) => (
    <ConfirmModal title="Void it?" message="" confirmLabel="Void" onConfirm={vi.fn()} onCancel={vi.fn()} {...props} />
  );
  const { rerender } = render(modal({}));
  // The click also puts the focus on Void, the place where it is expected back at the end.
  await user.click(screen.getByText('Void'));
  rerender(modal({ busy: true }));
  // While busy, the dialog itself holds the focus rather than one of its buttons.
  expect(document.activeElement).toBe(screen.getByRole('alertdialog'));
  rerender(modal({ error: 'Try again.' }));
  expect(document.activeElement).toBe(screen.getByText('Void'));
});

test('the bar above a list offers to clear only what is on', () => {
  const bar = { search: '', onSearch: vi.fn(), onClear: vi.fn() };
  const { rerender } = render(<ListFilterBar {...bar} />);
  // Without a search text or an active filter there is nothing to clear, so no button is shown at
  // all.
  expect(screen.queryByRole('button')).toBeNull();
  fireEvent.change(screen.getByRole('searchbox', { name: 'Search' }), { target: { value: 'acme' } });
  expect(bar.onSearch).toHaveBeenCalledWith('acme');
  rerender(<ListFilterBar {...bar} filtersActive resultLabel="3 of 12" />);
  screen.getByRole('button', { name: 'Clear' }).click();
  expect(bar.onClear).toHaveBeenCalledOnce();
  expect(screen.getByRole('status').textContent).toBe('3 of 12');
});

// Both components take the same props, so one test covers them. 'paid' is already the value, yet
// pressing it must be reported too, which leaves it to the caller what a repeated press means.
test.each([FilterChips, SegmentedControl])('choices report every press, the present one included', (Choices) => {
  const onChange = vi.fn();
  const options = [
    { id: 'all', label: 'All' },
    { id: 'paid', label: 'Paid' },
  ];
  render(<Choices options={options} value="paid" onChange={onChange} />);
  const pressed = screen.getByRole('button', { pressed: true });
  expect(pressed.textContent).toBe('Paid');
  pressed.click();
  screen.getByText('All').click();
  expect(onChange.mock.calls).toEqual([['paid'], ['all']]);
});

test('the arrow keys change tabs, but not when they go back in the browser', async () => {
  const user = userEvent.setup();
  const onTab = vi.fn();
  render(<Tabs label="Bills" tabs={['open', 'paid'].map((id) => ({ id, label: id }))} active="paid" onTab={onTab} />);
  await user.tab();
  // Alt with the arrow goes back in the browser on some platforms and Meta with the arrow on
  // others, so the tabs must ignore both.
  await user.keyboard('{Alt>}{ArrowLeft}{/Alt}{Meta>}{ArrowLeft}{/Meta}');
  expect(onTab).not.toHaveBeenCalled();
  await user.keyboard('{ArrowLeft}');
  // 'paid' is the second tab, so one plain step to the left gives 'open'. Exactly one call shows
  // that the presses with a modifier were not counted.
  expect(onTab).toHaveBeenCalledExactlyOnceWith('open');
});

test('a press anywhere on its row flips a switch once', async () => {
  const onChange = vi.fn();
  render(<ToggleRow label="Reminders" detail="Weekly" checked={false} onChange={onChange} />);
  await userEvent.click(screen.getByText('Weekly'));
  await userEvent.click(screen.getByRole('switch', { name: /Reminders/, checked: false }));
  // `checked` stays false in the props, so both presses ask for true. Two entries for two presses
  // show that a click on the switch itself is not reported again by the row around it.
  expect(onChange.mock.calls).toEqual([[true], [true]]);
});

test('buttons and icons say what they are', () => {
  render(
    <>
      <DeleteButton busy disabled={false} />
      <GhostButton title="Go back">
        <XIcon />
      </GhostButton>
      <CheckIcon title="Paid" size={12} strokeWidth={2} />
    </>,
  );
  // `disabled` is passed as false, so it is `busy` alone that must disable the button and change
  // its name.
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Deleting…', busy: true }).disabled).toBe(true);
  expect(screen.getByRole('button', { name: 'Go back' })).toBeTruthy();
  const icon = screen.getByRole('img', { name: 'Paid' });
  // The size of 12 comes out as 12 / 16 = 0.75rem, so the icon grows with the root font size.
  expect(['width', 'stroke-width', 'stroke'].map((name) => icon.getAttribute(name))).toEqual([
    '0.75rem',
    '2',
    'currentColor',
  ]);
});

test('only an error interrupts', () => {
  const onClose = vi.fn();
  const { rerender } = render(<Notice message="Saved" tone="success" onClose={onClose} />);
  // A screen reader reads a status when it is idle but lets an alert cut in, so the role is what
  // makes an error interrupt.
  expect(screen.getByRole('status').textContent).toBe('Saved');
  rerender(<Notice message="Not saved" tone="error" onClose={onClose} />);
  expect(screen.getByRole('alert').textContent).toBe('Not saved');
  screen.getByRole('button', { name: 'Dismiss' }).click();
  expect(onClose).toHaveBeenCalledOnce();
});
