import { fireEvent, screen, waitFor } from '@testing-library/react';
import { expect } from 'vitest';

const ROLES = ['button', 'checkbox', 'combobox', 'menuitem', 'option', 'tab'];

/** Presses one thing after the other until a question comes, and gives the button that says no to it. */
export async function noTo(question: string, presses: string[]) {
  for (const name of presses) {
    const found = await waitFor(() => {
      const all = ROLES.flatMap((role) => screen.queryAllByRole(role, { name })).filter(
        (one) => !one.matches(':disabled'),
      );
      expect(all, `what "${name}" names`).not.toEqual([]);
      return all;
    });
    // A menu stands behind the page that it covers, and may offer what the page offers too.
    fireEvent.click(found.at(-1) as HTMLElement);
  }
  await screen.findAllByText(question);
  return screen.getAllByRole('button', { name: /^(Cancel|Keep request)$/ }).at(-1) as HTMLElement;
}

/** Whether the browser would ask before it closes the page or loads it anew. */
export const browserAsks = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
