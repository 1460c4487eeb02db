/*
 * Runs both error screens through the same steps: a first error, a render with the same error,
 * then another error. Reporting is replaced by a mock, so the calls show how often the effect ran,
 * while the rendered text shows what the visitor gets to see.
 */
import { render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { reportError } from '../lib/reports/error-reports';
import { GlobalErrorScreen, RouteErrorPage } from './error-screens';

vi.mock('../lib/reports/error-reports', () => ({ reportError: vi.fn() }));

test.each([
  ['Plovrin ran into a problem.', GlobalErrorScreen],
  ['This page ran into a problem.', RouteErrorPage],
])('%s: reports each error once, tells nothing of it, and offers the ways out', (title, Screen) => {
  // The mock is shared by both rows, so calls from the first would otherwise count in the second.
  vi.mocked(reportError).mockClear();
  const reload = vi.spyOn(window.location, 'reload').mockImplementation(() => {});
  const reset = vi.fn();
  const [first, second] = [new Error('first'), new Error('second')];
  const { rerender } = render(<Screen error={first} reset={reset} />);
  // Passes a new function with the same error. The report's effect depends on the error alone, so
  // this render must add no call.
  rerender(<Screen error={first} reset={() => reset()} />);
  rerender(<Screen error={second} reset={reset} />);
  expect(vi.mocked(reportError).mock.calls).toEqual([[first], [second]]);
  expect(screen.getByText(title)).toBeTruthy();
  expect(screen.queryByText(/first|second/)).toBeNull();

  screen.getByRole('button', { name: 'Reload page' }).click();
  expect(reload).toHaveBeenCalledOnce();
  // Only the route page has this button. The optional call skips the press on the global screen,
  // where the count of resets must stay 0.
  screen.queryByRole('button', { name: 'Try again' })?.click();
  expect(reset).toHaveBeenCalledTimes(Screen === RouteErrorPage ? 1 : 0);
});
