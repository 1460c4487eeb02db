import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { getCompany } from '../../companies/company-api';
import { PLATFORM_SEED } from '../../state/sample/seed';
import { createStarter } from '../start';
import type { State } from '../state';
import { createWorkspace, WorkspaceProvider } from '../workspace';
import { Overlays } from './Overlays';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));
vi.setConfig({ testTimeout: 40_000 });
const PATIENT = { timeout: 20_000 };

let stop = () => {};
afterEach(() => {
  stop();
  vi.unstubAllGlobals();
});

async function open(smartCreate: State['smartCreate'], isSample = false) {
  const standIn = createStandIn();
  const posts: { path: string; body: object }[] = [];
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    if (ask?.method === 'POST' && path !== '/events') posts.push({ path, body: JSON.parse(`${ask.body ?? '{}'}`) });
    return standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
  });
  const { getToken, getMe } = await testSession(standIn, 'ana@x.co');
  const session = { user: null, me: isSample ? null : await getMe(), getToken } as unknown as AuthContextValue;
  window.history.pushState(null, '', '/app/work');
  const w = createWorkspace(session, new URL(window.location.href), isSample ? PLATFORM_SEED : undefined);
  stop = createStarter(w)();
  render(
    <AuthContext value={session}>
      <WorkspaceProvider value={w}>
        <Overlays />
      </WorkspaceProvider>
    </AuthContext>,
  );
  const { lists } = w.getState();
  const hasLoaded = (name: keyof typeof lists) => isSample || w.getState().lists[name].state === 'ready';
  await waitFor(() => expect(hasLoaded('works') && hasLoaded('directory')).toBe(true), PATIENT);
  act(() => w.setState({ smartCreate }));
  await screen.findByRole('dialog', {}, PATIENT);
  const closed = () => waitFor(() => expect(w.getState().smartCreate).toBeNull(), PATIENT);
  return { w, standIn, closed, sent: (to: string) => posts.filter(({ path }) => path === to).map(({ body }) => body) };
}

const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }, PATIENT));
async function enter(label: string, text: string) {
  await userEvent.clear(screen.getByLabelText(label));
  await userEvent.paste(text);
}
async function map(text: string) {
  await enter('Paste anything', text);
  await press('Map & continue');
  await screen.findByText(/Review the mapped fields/, {}, PATIENT);
}

it('creates one customer for a quote that is refused at first', async () => {
  const { w, standIn, closed, sent } = await open('work-quick');
  await press('New');
  await enter('Customer', 'Wren Bakery');
  await enter('Quote title', 'Shop sign');
  await enter('Description, line 1', 'Letters');
  await enter('Price, line 1', '1,200.50');
  standIn.next('POST /api/works', { status: 422 });
  await press('Create quote');
  await screen.findByRole('alert', {}, PATIENT);
  await press('Create quote');
  await closed();
  expect(sent('/companies')).toHaveLength(1);
  expect(sent('/works')[1]).toMatchObject({
    value: 1200.5,
    stage: 'offer',
    due_date: null,
    offer: { options: [{ delivery: 'TBD', items: [{ name: 'Letters', qty: 1, customerUnit: 1200.5 }] }] },
  });
  const { lists, place } = w.getState();
  expect(lists.works.value.find(({ id }) => id === place.openWorkId)?.companyName).toBe('Wren Bakery');
});

it('stores a company on the server, and goes on to its first project', async () => {
  const { w, closed, sent } = await open('company');
  await map('Company: Acme Industrial\nManufacturing, 415-555-0134');
  await press('Create company');
  await screen.findByRole('dialog', { name: 'Company created' }, PATIENT);
  await press('Create quote');
  await closed();
  const { place, createDialog } = w.getState();
  expect(sent('/companies')).toMatchObject([{ name: 'Acme Industrial', industry: 'Manufacturing' }]);
  expect(sent(`/companies/${place.openCompanyId?.slice(5)}/contacts`)).toMatchObject([{ phone: '415-555-0134' }]);
  expect(createDialog).toBe('work-guided');
});

it('saves a company as the form has it at the second attempt', async () => {
  const { w, standIn, closed, sent } = await open('company');
  const serve = fetch;
  let isRefusing = true;
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    if (isRefusing && ask?.method === 'POST' && path.endsWith('/contacts'))
      standIn.next(`POST /api${path}`, { status: 422 });
    return serve(path, ask);
  });
  await map('Company: Acme Industrial\n415-555-0134');
  await userEvent.click(screen.getByText('Private'));
  await press('Create company');
  await screen.findByRole('alert', {}, PATIENT);
  isRefusing = false;
  await userEvent.click(screen.getByText('Public'));
  await press('Create company');
  await press('Done');
  await closed();
  expect(sent('/companies')).toHaveLength(1);
  const { server, place } = w.getState();
  const stored = server && (await getCompany(Number(place.openCompanyId?.slice(5)), server.getToken));
  expect(stored?.visibility).toBe('public');
});

it('hands an invoice to the editor, and leaves terms that nobody named to the customer', async () => {
  const { w, closed } = await open('invoice');
  await map('Service: Design. Quantity: 4. Total: $100.');
  await press('Create invoice');
  await closed();
  expect(w.getState().invoicePanel).toMatchObject({
    terms: undefined,
    seedLines: [{ description: 'Design', qty: 4, unitPrice: 25 }],
  });
});

it.each([false, true])('submits a purchase request (sample: %s)', async (isSample) => {
  const { w, closed } = await open('purchase-request', isSample);
  await map('3,000 tote bags at 4.50');
  await press('Submit for approval');
  await closed();
  const { data, lists, notice } = w.getState();
  expect((isSample ? data.purchaseRequests : lists.purchaseRequests.value).map((one) => one.estimatedCost)).toContain(
    13_500,
  );
  expect(notice?.message).toBe('Purchase request submitted for approval');
});

it('keeps the name of a chosen file with a sample quote', async () => {
  const { w, closed } = await open('work-quick', true);
  await userEvent.click(screen.getByRole('tab', { name: 'Smart' }));
  await userEvent.upload(screen.getByLabelText('Upload file'), new File([''], 'spring_kit-order.pdf'));
  await screen.findByText('spring_kit-order.pdf', {}, PATIENT);
  await press('Create quote');
  await closed();
  const [work] = w.getState().data.works;
  expect(work?.request.summary).toMatch(/^Please quote spring kit order\./);
  expect(work?.documents).toMatchObject([{ name: 'spring_kit-order.pdf', type: 'Intake upload' }]);
});
