// Opens the page of a project in a running workspace. Each test of a file that imports this gets a fresh stand-in. The
// file must mock the build settings, so that there is an API.
import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, vi } from 'vitest';
import { AuthContext, type AuthContextValue } from '../src/auth/AuthProvider';
import { ConfirmHost } from '../src/kit/pop-ups/ConfirmHost';
import { createWork, type WorkBody } from '../src/work/work-api';
import { listWorks } from '../src/work/work-list';
import { go } from '../src/workspace/place/go';
import { openWork } from '../src/workspace/place/steps';
import { ProjectsSection } from '../src/workspace/sections/ProjectsSection';
import { createStarter } from '../src/workspace/start';
import { createWorkspace, WorkspaceProvider } from '../src/workspace/workspace';
import { createStandIn } from '../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from './session';

/**
 * Replaced before each test, so it must be read inside a test and not while the file loads.
 */
export let standIn: ReturnType<typeof createStandIn>;
/**
 * Does nothing at first, so that the cleanup also works after a test that opened no project.
 */
let stop = () => {};

beforeEach(() => {
  standIn = createStandIn();
  // Set on the prototype, which `unstubAllGlobals` does not undo: the mock stays for the rest of
  // the file and is renewed before each test.
  Element.prototype.scrollIntoView = vi.fn();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask)),
  );
});
afterEach(() => {
  // The workspace is stopped while `fetch` is still stubbed, so that it cannot send a late request
  // to the real one.
  stop();
  vi.unstubAllGlobals();
});

/** Ana creates the project "Menus" for one of her clients. */
export async function createProject(body: WorkBody = {}) {
  const { getToken } = await testSession(standIn, 'ana@x.co');
  // Borrows the client of the first project in the list, which must therefore have one.
  const company_id = (await listWorks(getToken))[0]?.company_id ?? 0;
  // `body` comes last and can replace these values. A project with another name cannot be opened
  // with `openProject`, which waits for the heading "Menus".
  const { id } = await createWork({ name: 'Menus', company_id, value: 1000, ...body }, getToken);
  return { id, company_id, getToken };
}

export async function openProject(id: number, email = 'ana@x.co') {
  const { getToken, getMe } = await testSession(standIn, email);
  const session = { user: null, me: await getMe(), getToken } as unknown as AuthContextValue;
  // The workspace takes its starting place from the address, so this has to come before it is
  // created.
  window.history.pushState(null, '', '/app/work');
  const w = createWorkspace(session, new URL(window.location.href));
  // The starter returns a function that starts the workspace, and that one returns the function
  // that stops it.
  stop = createStarter(w)();
  // Goes to the project before anything is rendered, so the first render already shows it. Id 12
  // becomes `live-12`.
  go(w, openWork(`live-${id}`));
  render(
    <AuthContext value={session}>
      <WorkspaceProvider value={w}>
        <ConfirmHost />
        <ProjectsSection />
      </WorkspaceProvider>
    </AuthContext>,
  );
  await screen.findByRole('heading', { name: 'Menus' });
  return w;
}

export const button = (name: string) => screen.findByRole<HTMLButtonElement>('button', { name });
export const press = async (name: string) => userEvent.click(await button(name));
/**
 * Sets the whole value in one event, without focus or key presses, unlike `choose`, which clicks
 * as a user does.
 */
export const enter = (label: string, value: string) =>
  fireEvent.change(screen.getByLabelText(label), { target: { value } });

export async function choose(field: string, option: string) {
  await userEvent.click(screen.getByLabelText(field));
  await userEvent.click(await screen.findByRole('option', { name: option }));
}
