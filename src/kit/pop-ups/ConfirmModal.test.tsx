/*
 * Drives the confirmation dialog through user events and rerenders, with the props standing in for
 * the state a caller would hold. One test counts calls of the two callbacks while the dialog is
 * busy, incomplete and ready. The other follows the focus through a failed attempt.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { ConfirmModal } from './ConfirmModal';

test('a busy confirmation can be neither left nor confirmed, and a required message must be there', async () => {
  const user = userEvent.setup();
  const onCancel = vi.fn();
  const onConfirm = vi.fn();
  const modal = (props: object) => (
    <ConfirmModal
      title="Void it?"
      message="The client can no longer pay."
      confirmLabel="Void"
      onNote={vi.fn()}
      noteRequired
      onConfirm={onConfirm}
      onCancel={onCancel}
      {...props}
    />
  );
  // The error is given together with `busy`, so this one render also shows that the message is
  // displayed while the buttons are blocked.
  const { rerender } = render(modal({ note: 'Paid twice', busy: true, busyLabel: 'Voiding…', error: 'Try again.' }));
  const backdrop = screen.getByRole('alertdialog').parentElement as HTMLElement;
  expect(screen.getByRole('alert').textContent).toBe('Try again.');
  await user.click(backdrop);
  await user.click(screen.getByText('Cancel'));
  await user.click(screen.getByText('Voiding…'));
  await user.keyboard('{Escape}');
  // Two spaces trim to an empty string, so the required message still counts as missing.
  rerender(modal({ note: '  ' }));
  await user.click(screen.getByText('Void'));
  expect([onCancel, onConfirm].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);

  // Confirming does not close the dialog, so the same backdrop element can still be pressed
  // afterwards and adds the one cancel call.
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
  await user.click(screen.getByText('Void'));
  // Being busy disables the pressed button, so the focus has to move to the dialog or it would be
  // lost.
  rerender(modal({ busy: true }));
  expect(document.activeElement).toBe(screen.getByRole('alertdialog'));
  rerender(modal({ error: 'Try again.' }));
  expect(document.activeElement).toBe(screen.getByText('Void'));
});
