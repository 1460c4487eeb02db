import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { findBrokenFields } from '../../../tests/broken-fields';
import { requestPurchase } from '../../../tests/purchase-request';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { ConfirmHost } from '../../kit/pop-ups/ConfirmHost';
import type { TokenGetter } from '../../lib/requests/api';
import type { PlatformData } from '../../state/data';
import { liveNumber } from '../../state/ids';
import { PLATFORM_SEED } from '../../state/sample/seed';
import { openWorkShown } from '../lists/shown';
import { Overlays } from '../overlays/Overlays';
import { go } from '../place/go';
import { openWork } from '../place/steps';
import { createStarter } from '../start';
import type { Workspace } from '../state';
import { createWorkspace, WorkspaceProvider } from '../workspace';
import { ProjectsSection } from './ProjectsSection';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));
// Fixes the answer to wide, so that the tests get the layout with a table, which open waits for.
vi.mock('../../lib/device/use-matches', async (original) => ({ ...(await original<object>()), useIsWide: () => true }));

let standIn: ReturnType<typeof createStandIn>;
let w: Workspace;
/**
 * Starts as a function that does nothing, so the cleanup also works when a test fails before the
 * workspace has started.
 */
let stop = () => {};
afterEach(() => {
  stop();
  vi.unstubAllGlobals();
});

/**
 * With sample data the session carries no account, and open does not wait for the table. The
 * before step runs with the account's token ahead of the workspace, to put data on the server that
 * the first lists should contain.
 */
type Opening = {
  email?: string;
  query?: string;
  sample?: PlatformData;
  before?: (getToken: TokenGetter) => Promise<unknown>;
};
async function open({ email = 'ana@x.co', query = '', sample, before }: Opening = {}) {
  standIn = createStandIn();
  Element.prototype.scrollIntoView = vi.fn();
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      unobserve() {}
      disconnect() {}
    },
  );
  // Paths without a host get the test origin and the /api prefix, because Request needs a full
  // address outside a browser page. A call to /works becomes a request for /api/works on that
  // origin.
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask)),
  );
  const { getToken, getMe } = await testSession(standIn, email);
  await before?.(getToken);
  const session = { user: null, me: sample ? null : await getMe(), getToken } as unknown as AuthContextValue;
  // Has to come before createWorkspace, which is given the address and with it the query of the
  // test.
  window.history.pushState(null, '', `/app/work${query}`);
  w = createWorkspace(session, new URL(window.location.href), sample);
  // createStarter gives a function that starts the workspace, and calling that one gives the
  // function that stops it.
  stop = createStarter(w)();
  render(
    <AuthContext value={session}>
      <WorkspaceProvider value={w}>
        <ConfirmHost />
        <ProjectsSection />
        <Overlays />
      </WorkspaceProvider>
    </AuthContext>,
  );
  if (!sample) await screen.findByRole('table');
}

const press = async (name: string | RegExp, role = 'button') =>
  userEvent.click(await screen.findByRole(role, { name }));
/**
 * Looks inside one dialog, since a button of the same name may exist elsewhere, as Delete does in
 * an order and in its confirmation.
 */
const pressIn = async (role: string, name: string) =>
  userEvent.click(await within(await screen.findByRole(role)).findByRole('button', { name }));
const enter = (label: string, value: string) => fireEvent.change(screen.getByLabelText(label), { target: { value } });
/**
 * A string matches when it occurs anywhere in the message, so the tests that need the whole text
 * pass a pattern with both ends fixed.
 */
const noticed = (text: string | RegExp) => waitFor(() => expect(w.getState().notice?.message).toMatch(text));
const turnOnPurchases = () =>
  act(() =>
    w.setState(({ data }) => {
      // Copies each level on the way down to the capabilities, so the other capabilities and the
      // rest of the data stay as they were.
      const capabilities = { ...data.workspace.capabilities, purchase_orders: true, purchase_requests: true };
      return { data: { ...data, workspace: { ...data.workspace, capabilities } } };
    }),
  );

/**
 * Fills in the form for a project with a new client but does not send it. The spaces around the
 * title are deliberate: the created project must be called Gate signs without them.
 */
async function startProject() {
  await press('New project');
  await userEvent.click(await screen.findByLabelText('Primary client'));
  await press('Add new client', 'option');
  enter('New client name', 'Cedar Yard');
  enter('Title', ' Gate signs ');
}

it('a selection outlives the search, and a change of access counts what failed', async () => {
  await open();
  const { length } = w.getState().lists.works.value;
  // Selects every row before the search narrows the list to one. The change of access must still
  // reach the whole selection, which is why the notice counts from the full length.
  await press('Select all visible projects', 'checkbox');
  enter('Search projects', 'SHOP SIGN');
  screen.getByText(`1 of ${length}`);
  // Refuses the change for the first project alone, so all but one are updated and one is skipped.
  standIn.next(`PUT /api/works/${liveNumber(w.getState().lists.works.value[0]?.id ?? '')}/access`, { status: 403 });
  await press('Change access');
  await userEvent.click(
    within(await screen.findByRole('dialog'))
      .getAllByRole('button')
      .at(-1) as HTMLElement,
  );
  await noticed(`Updated ${length - 1}. Skipped 1.`);
  expect(w.getState().notice?.tone).toBe('error');
});

it('keeps the search and the order of the list while a project is open', async () => {
  await open();
  enter('Search projects', 'sign');
  await press(/^Title/);
  const rows = () => screen.getAllByRole('row').map(({ textContent }) => textContent);
  // The text of the rows in their order records both the search and the sorting, to be compared
  // after the project has been closed.
  const shown = rows();
  const { id, name } = w.getState().lists.works.value.find((work) => /sign/i.test(work.name)) ?? { id: '', name: '' };
  act(() => go(w, openWork(id)));
  await screen.findByRole('heading', { name });
  act(() => go(w, { openWorkId: null }));
  await waitFor(() => expect(rows()).toEqual(shown));
});

it('offers no changes to somebody who may only look', async () => {
  await open({ email: 'finance+ana@x.co' });
  expect(screen.queryByRole('checkbox')).toBeNull();
  expect(screen.queryByRole('button', { name: 'New project' })).toBeNull();
});

it('with the capability on, an order is confirmed once the server agrees, and a draft is deleted', async () => {
  await open({ query: '?orders=purchase_orders' });
  // The address already asks for purchase orders, but without the capability the screen stays on
  // the projects and shows no tabs.
  screen.getByRole('heading', { name: 'Projects' });
  expect(screen.queryByRole('tablist')).toBeNull();
  turnOnPurchases();
  await press('PO-141');
  const orderId = liveNumber(w.getState().place.selectedPurchaseOrderId ?? '');
  // The first Confirm is refused and must give an error notice. The second is accepted, and only
  // then may the order be called confirmed.
  standIn.next(`POST /api/purchase-orders/${orderId}/confirm`, { status: 409 });
  await pressIn('dialog', 'Confirm');
  await waitFor(() => expect(w.getState().notice).toMatchObject({ id: 1, tone: 'error' }));
  await pressIn('dialog', 'Confirm');
  await noticed('PO marked confirmed');
  await pressIn('dialog', 'Partial receipt');
  await within(screen.getByRole('dialog')).findByText('Partial');
  await pressIn('dialog', 'Close');

  // Limited to the table, so that a control named Draft outside it is not pressed by mistake.
  await userEvent.click(within(screen.getByRole('table')).getByRole('button', { name: 'Draft' }));
  await pressIn('dialog', 'Delete');
  await pressIn('alertdialog', 'Delete');
  await screen.findByText('4 purchase orders');
  expect(w.getState().place.selectedPurchaseOrderId).toBeNull();
});

it('an approved request shows as a drafted order', async () => {
  await open({ before: requestPurchase });
  turnOnPurchases();
  await press('Purchase Requests', 'tab');
  // Narrows the list to pending requests. Approving the one that is left empties this view, and
  // the request turns up among the orders instead.
  await press('Pending');
  screen.getByText('1 of 3 purchase requests');
  await press('More actions for Lamps');
  await press('Approve', 'menuitem');
  await screen.findByText('No purchase requests match');
  await press('Purchase Orders', 'tab');
  await screen.findByText('Lamps');
});

it('a retry creates no second client, and no file is stored with a project that could not be made private', async () => {
  await open();
  await startProject();
  enter('Amount (optional)', '1,000.5');
  await userEvent.click(screen.getByText('Private'));
  fireEvent.change(screen.getByLabelText('Add documents'), { target: { files: [new File(['x'], 'plan.txt')] } });
  // The client is created before the project, so this refusal leaves Cedar Yard on the server
  // without a project. The next try has to use that client again.
  standIn.next('POST /api/works', { status: 422 });
  await press('Create project');
  await screen.findByText('Cedar Yard is a client by now. A different name adds another one.');

  const passOn = fetch;
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    if (/\/access$/.test(path)) standIn.next(`/api${path}`, { status: 403 });
    return passOn(path, ask);
  });
  await press('Create project');
  await noticed(
    /^Project created, but its new client is still public \(.+\); the project is still public \(.+\), so plan.txt was not stored. Choose who can see it in Manage access, then upload the file.$/,
  );
  // The amount typed as 1,000.5 is stored as 1000.5, and the list of documents is empty because
  // plan.txt was held back from a project that is still public.
  expect(openWorkShown(w.getState())).toMatchObject({
    name: 'Gate signs',
    value: 1000.5,
    companyName: 'Cedar Yard',
    documents: [],
  });
  await waitFor(() =>
    expect(w.getState().lists.directory.value.companies.filter(({ name }) => name === 'Cedar Yard')).toHaveLength(1),
  );
});

it('a new project belongs to the client and the owner that were chosen last, whoever else is linked to it', async () => {
  await open();
  await startProject();
  await userEvent.click(screen.getByLabelText('Owner'));
  await press('Finn Berg', 'option');
  const boxes = within(screen.getByRole('group', { name: 'Also link' })).getAllByRole('checkbox');
  // Two further companies are linked. With the new client that makes the three expected below, so
  // Cedar Yard, left over from the failed try, is not among them.
  for (const box of boxes.slice(0, 2)) await userEvent.click(box);
  standIn.next('POST /api/works', { status: 422 });
  await press('Create project');
  await screen.findByText(/^Cedar Yard is a client by now/);
  // A different name after the failed try asks for another client, and the project must belong to
  // this one.
  enter('New client name', 'Cedar Barn');
  await press('Create project');
  await noticed(/^Project created$/);
  expect(openWorkShown(w.getState())).toMatchObject({
    companyName: 'Cedar Barn',
    companies: { length: 3 },
    owner: 'Finn Berg',
  });
});

it('Escape leaves a creation running, and the next opening keeps only the lasting choices', async () => {
  await open();
  await startProject();
  await press('Ask for approval', 'checkbox');
  // fireEvent acts at once and waits for nothing, so Escape arrives while the button still reads
  // Creating… and the request is under way.
  fireEvent.click(screen.getByRole('button', { name: 'Create project' }));
  fireEvent.keyDown(screen.getByRole('button', { name: 'Creating…' }), { key: 'Escape' });
  expect(screen.queryByRole('dialog')).toBeNull();
  await noticed(/^Project created$/);
  expect(openWorkShown(w.getState())?.askForApproval).toBe(true);

  // Opens the dialog again through the store. The wish for approval is kept for the next project,
  // while the title starts empty.
  act(() => w.setState({ createDialog: 'work-guided' }));
  await screen.findByRole('checkbox', { name: 'Ask for approval', checked: true });
  expect(screen.getByLabelText<HTMLInputElement>('Title').value).toBe('');
  expect(await findBrokenFields()).toEqual([]);
});

it('the sample workspace creates the project and its client on the device', async () => {
  await open({ sample: PLATFORM_SEED });
  await startProject();
  await press('Create project');
  await screen.findByRole('heading', { name: 'Gate signs' });
  // The new client stands first in the workspace's own data, and its count of open work already
  // includes the project.
  expect(w.getState().data.companies[0]).toMatchObject({ name: 'Cedar Yard', openWork: 1 });
});
