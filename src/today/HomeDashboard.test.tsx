/*
 * Renders the dashboard and checks what a person can see and press: the tabs with their counts,
 * the loading and empty texts, and the greeting with its date. Two sample tasks feed it, one in
 * the payment lane, which lands under "Needs you", and one in the waiting lane. A factory fills in
 * the required props, so that a test passes only what it is about.
 */
import { act, render, screen } from '@testing-library/react';
import { userEvent } from '@testing-library/user-event';
import type { ComponentProps } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { HomeDashboard } from './HomeDashboard';
import type { TaskItem } from './tasks';

const bill: TaskItem = {
  id: 'bill-1',
  title: 'BILL-0318',
  party: 'Halverd Electric',
  detail: 'Pay bill',
  when: '2 days overdue',
  tone: 'danger',
  lane: 'payment',
  sort: -2,
  target: { kind: 'bill', id: 'live-1' },
};
const invoice: TaskItem = {
  id: 'invoice-1',
  title: 'Kickoff',
  party: 'Orvik',
  detail: 'Waiting on payment',
  when: 'Due in 9 days',
  tone: 'neutral',
  lane: 'waiting',
  sort: 9,
  target: { kind: 'invoice', id: 'live-1' },
};

afterEach(() => void vi.useRealTimers());

const home = (props: Partial<ComponentProps<typeof HomeDashboard>> = {}) => (
  <HomeDashboard
    items={[]}
    firstName="Nadia"
    onStartContract={vi.fn()}
    onViewAllTasks={vi.fn()}
    onOpen={vi.fn()}
    {...props}
  />
);

it('shows what needs the person and what is with others, and opens a task once for each way to press it', async () => {
  const user = userEvent.setup();
  const onOpen = vi.fn();
  render(home({ items: [bill, invoice], onOpen }));
  expect(screen.getByText('1 bill payment.')).toBeTruthy();

  // This click lands on a plain paragraph, so only the row's handler can catch it. Enter and Space
  // press the focused button instead, whose click bubbles to the same handler. A second handler on
  // the button would make five calls of these three.
  await user.click(screen.getByText('Halverd Electric', { selector: 'td:nth-child(2) p' }));
  screen.getByRole('button', { name: 'Review BILL-0318' }).focus();
  await user.keyboard('{Enter}');
  await user.keyboard(' ');
  expect(onOpen.mock.calls).toEqual([[bill], [bill], [bill]]);

  screen.getByRole('tab', { name: 'Needs you 1' }).focus();
  await user.keyboard('{ArrowRight}');
  expect(document.activeElement).toBe(screen.getByRole('tab', { name: 'Waiting on others 1', selected: true }));
  expect(screen.getByText('1 item waiting on someone else.')).toBeTruthy();
  expect(screen.queryByText('BILL-0318')).toBeNull();
  await user.click(screen.getByText('Kickoff'));
  expect(onOpen).toHaveBeenLastCalledWith(invoice);
});

it('draws the first tasks of a project, and counts them all', () => {
  const approvals = [1, 2, 3, 4].map(
    (n): TaskItem => ({ ...invoice, id: `approval-${n}`, title: `Phase ${n}`, lane: 'approval', workId: 'live-1' }),
  );
  // The tab counts the uncut list, 4, while the rows have passed through `withinLimits`, which
  // leaves 2 of these tasks that share a `workId`.
  render(home({ items: approvals }));
  expect(screen.getByRole('tab', { name: 'Needs you 4' })).toBeTruthy();
  expect(screen.getAllByRole('button', { name: /^Review Phase/ })).toHaveLength(2);
});

it('tells loading from having nothing to do', () => {
  const { rerender } = render(home({ loading: true }));
  expect(screen.getByRole('tab', { name: 'Needs you …' })).toBeTruthy();
  expect(screen.queryByText('Nothing needs you right now.')).toBeNull();
  rerender(home());
  expect(screen.getByRole('tabpanel').textContent).toBe('Nothing needs you right now.');
});

it('says the right day after a night', () => {
  // Months count from zero, so 9 is October.
  vi.useFakeTimers({ now: new Date(2026, 9, 5, 23, 50) });
  render(home());
  expect(screen.getByText('Good evening, Nadia')).toBeTruthy();
  expect(screen.getByText('Monday, October 5')).toBeTruthy();
  // 23:50 plus 8 hours is 07:50 on the next day. `act` applies the resulting state updates before
  // the checks read the DOM.
  act(() => vi.advanceTimersByTime(8 * 3_600_000));
  expect(screen.getByText('Good morning, Nadia')).toBeTruthy();
  expect(screen.getByText('Tuesday, October 6')).toBeTruthy();
});
