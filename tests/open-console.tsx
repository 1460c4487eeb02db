// Opens a page of the operators' console, as an operator. The file that imports this must mock the build settings, so
// that there is an API.
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { MemoryRouter } from 'react-router';
import { expect, vi } from 'vitest';
import { Console } from '../src/admin/Console';
import { ChangelogPage } from '../src/admin/changelog/ChangelogPage';
import { AuthContext, type AuthContextValue } from '../src/auth/AuthProvider';
import { createStandIn, type StandIn } from '../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from './session';

/**
 * Longer than Testing Library's usual second, for pages that load their data in several steps.
 */
const PATIENT = { timeout: 10_000 };

export async function open(path: string, prepare?: (standIn: StandIn) => void) {
  const standIn = createStandIn();
  const writes: string[] = [];
  // Paths are noted as the console asks for them, before the origin and `/api` are added. A
  // request without a method is a GET, so it is not counted as a write.
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    if (ask?.method && ask.method !== 'GET') writes.push(`${ask.method} ${path}`);
    return standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
  });
  // The session needs the stubbed `fetch` to be in place. `me` is read before `prepare` runs, so a
  // change that `prepare` makes to the operator does not show in it, while the page's own requests
  // do see the changes.
  const { getToken, getMe } = await testSession(standIn, 'operator+ana@x.co');
  const auth = { configured: true, user: { uid: '1' }, meError: null, getToken, me: await getMe() };
  prepare?.(standIn);
  render(
    <MemoryRouter initialEntries={[path]}>
      <AuthContext value={auth as unknown as AuthContextValue}>
        {path === '/changelog' ? <ChangelogPage /> : <Console />}
      </AuthContext>
    </MemoryRouter>,
  );
  // `writes` is the same array that the stub fills, so it goes on growing while the test presses
  // buttons.
  return { standIn, writes, getToken };
}
export const find = (role: string, name: string | RegExp) => screen.findByRole(role, { name }, PATIENT);
export const press = async (name: string | RegExp, role = 'button') => userEvent.click(await find(role, name));
export const shows = (text: string | RegExp) => screen.findByText(text, {}, PATIENT);
export const hasFocus = (text: RegExp) =>
  waitFor(() => expect(document.activeElement?.textContent).toMatch(text), PATIENT);
