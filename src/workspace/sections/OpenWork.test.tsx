import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { deferred } from '../../../tests/deferred';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { ConfirmHost } from '../../kit/pop-ups/ConfirmHost';
import type { PaymentItem } from '../../state/payment-plan';
import { listApprovals } from '../../team/approval-list';
import { activateBillingSchedule, getBillingSchedule } from '../../work/billing/billing-api';
import { createWork, getWork, patchWork, putWorkAccess, type WorkBody } from '../../work/work-api';
import { listWorks } from '../../work/work-list';
import { runWorkAction } from '../actions/work-actions';
import { openWorkShown } from '../lists/shown';
import { go } from '../place/go';
import { openWork } from '../place/steps';
import { createStarter } from '../start';
import { createWorkspace, WorkspaceProvider } from '../workspace';
import { ProjectsSection } from './ProjectsSection';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

let standIn: ReturnType<typeof createStandIn>;
let stop = () => {};

beforeEach(() => {
  standIn = createStandIn();
  Element.prototype.scrollIntoView = vi.fn();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask)),
  );
});
afterEach(() => {
  stop();
  vi.unstubAllGlobals();
});

/** Ana creates a work for one of her clients. */
async function create(body: WorkBody = {}) {
  const { getToken } = await testSession(standIn, 'ana@x.co');
  const company_id = (await listWorks(getToken))[0]?.company_id;
  const { id } = await createWork({ name: 'Menus', company_id, value: 1000, ...body }, getToken);
  return { id, getToken };
}

async function open(id: number, email = 'ana@x.co') {
  const { getToken, getMe } = await testSession(standIn, email);
  const session = { user: null, me: await getMe(), getToken } as unknown as AuthContextValue;
  window.history.pushState(null, '', '/app/work');
  const w = createWorkspace(session, new URL(window.location.href));
  stop = createStarter(w)();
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

const button = (name: string) => screen.findByRole<HTMLButtonElement>('button', { name });
const press = async (name: string) => userEvent.click(await button(name));
const enter = (label: string, value: string) => fireEvent.change(screen.getByLabelText(label), { target: { value } });

async function choose(field: string, option: string) {
  await userEvent.click(screen.getByLabelText(field));
  await userEvent.click(await screen.findByRole('option', { name: option }));
}

it('the edit dialog closes only when the server has agreed', async () => {
  const { id } = await create();
  const w = await open(id);
  await press('Edit');
  enter('Amount (optional)', '2,500');
  standIn.next(`PATCH /api/works/${id}`, { status: 409, detail: 'Not now.' });
  await press('Save');
  expect((await screen.findByRole('alert')).textContent).toBe('Not now.');
  await press('Save');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(openWorkShown(w.getState())?.value).toBe(2500);
  // The saved plan has no payments, so the invoices must stay in sight.
  expect(screen.getByText('No invoices yet.')).toBeDefined();
});

it.each<[string, () => unknown, WorkBody]>([
  ['a title', () => enter('Title', 'Signs'), { name: 'Signs' }],
  ['an approver', () => choose('Approver', 'Finn Berg'), {}],
])('with %s, a project keeps what a colleague has changed meanwhile', async (_, change, changed) => {
  const { id, getToken } = await create();
  await open(id);
  await press('Edit');
  const items = [{ label: 'Sign', amount: 700 }];
  const theirs: WorkBody = { value: 700, stage: 'fulfillment', payment: { kind: 'items', pricing: 'fee', items } };
  await patchWork(id, theirs, getToken);
  await change();
  await press('Save');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(await getWork(id, getToken)).toMatchObject({ ...theirs, ...changed });
});

it('a changed fee keeps the fee that a colleague has added meanwhile, and replaces another amount only when told', async () => {
  const planOf = (...fees: [string, number][]): WorkBody => ({
    value: fees.reduce((sum, [, amount]) => sum + amount, 0),
    payment: { kind: 'items', pricing: 'fee', items: fees.map(([label, amount]) => ({ label, amount })) },
  });
  const { id, getToken } = await create(planOf(['Sign', 900], ['Paint', 100]));
  await open(id);
  await press('Edit');
  enter('Payment 1 amount', '950');
  await patchWork(id, planOf(['Sign', 900], ['Paint', 100], ['Lamp', 300]), getToken);
  await press('Save');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(await getWork(id, getToken)).toMatchObject(planOf(['Sign', 950], ['Paint', 100], ['Lamp', 300]));

  await press('Edit');
  enter('Payment 1 amount', '980');
  await patchWork(id, planOf(['Sign', 990], ['Paint', 100], ['Lamp', 400]), getToken);
  await press('Save');
  await screen.findByText(/^A colleague has changed this project too/);
  expect(screen.getByLabelText<HTMLInputElement>('Payment 3 amount').value).toBe('400');
  await press('Save');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(await getWork(id, getToken)).toMatchObject(planOf(['Sign', 980], ['Paint', 100], ['Lamp', 400]));
});

it.each<[string, Partial<PaymentItem>, RegExp]>([
  ['raised', { amount: 9000 }, /\$9,000 · after/],
  ['split', { slices: ['Start', 'End'].map((label) => ({ label, percent: 50 })) }, /\$900 · 2 parts · after/],
])('confirms no plan in which a colleague has %s a fee since it was shown', async (_, change, shown) => {
  const planOf = (changes: Partial<PaymentItem> = {}): WorkBody => ({
    value: changes.amount ?? 900,
    payment: {
      kind: 'items',
      pricing: 'fee',
      items: [{ label: 'Sign', amount: 900, billWhen: { type: 'confirm' }, ...changes }],
    },
  });
  const { id, getToken } = await create(planOf());
  await open(id);
  await button('Confirm billing plan');
  await patchWork(id, planOf(change), getToken);
  await press('Confirm billing plan');
  await screen.findByText(/^This billing plan has changed/);
  await screen.findByText(shown);
  expect(await getBillingSchedule(id, getToken)).toBeNull();
  await press('Confirm billing plan');
  await button('Stop billing');
});

it('an older plan needs its dates, and later milestones wait for the first payment', async () => {
  const milestones = [40, 60].map((percent) => ({ label: `Step ${percent}`, percent }));
  const { id, getToken } = await create({ payment: { kind: 'milestone', milestones } });
  standIn.next(`GET /api/works/${id}/billing-schedule`, { status: 409, detail: 'Not now.' });
  await open(id);
  await button('Try again');
  expect(screen.queryByText('Confirm billing plan')).toBeNull();
  await press('Try again');
  expect((await button('Confirm billing plan')).disabled).toBe(true);
  expect(screen.getByText(/^Add an estimated date for every milestone/)).toBeDefined();
  for (const { label } of milestones) enter(`Estimated date for ${label}`, '2031-03-01');
  await userEvent.click(screen.getByLabelText('Ask for approval'));
  await press('Confirm billing plan');

  await screen.findByText(/That's you, so nothing is emailed/);
  const rows = within(screen.getByRole('list', { name: 'Payments' })).getAllByRole('listitem');
  expect(rows.map(({ textContent }) => textContent)).toEqual([
    expect.stringContaining('$400.00Draft40% · est. 2031-03-01 · awaiting approval'),
    expect.stringContaining('$600.00Draft60% · est. 2031-03-01 · awaiting approval · waits for previous milestone'),
  ]);
  const waiting = (await listApprovals(getToken)).filter(({ work_id }) => work_id === id);
  expect(waiting.map(({ object_type }) => object_type)).toEqual(['milestone', 'billing_event', 'billing_event']);
  // The new invoices make the panel read the schedule again, which must not replace its rows.
  await screen.findByRole('tab', { name: /Money\s*2/ });
  expect(rows.every((row) => row.isConnected)).toBe(true);
});

it('an ended fee is turned on only with a new end date that is not past', async () => {
  const fee = { label: 'Care', amount: 90, billWhen: { type: 'calendar' }, endDate: '2020-01-01' } as const;
  const { id, getToken } = await create({ payment: { kind: 'items', items: [fee] } });
  await activateBillingSchedule(id, getToken);
  await open(id);
  await press('Turn on');
  enter('New end date', '2021-01-01');
  expect((await button('Turn on')).disabled).toBe(true);
  enter('New end date', '2099-01-01');
  await press('Turn on');
  await screen.findByText(/Bills on day 1 until 2099-01-01\./);
});

it('a plan that a colleague has just confirmed keeps their choices', async () => {
  const fee = { label: 'Care', amount: 90, billWhen: { type: 'calendar', dayOfMonth: 1 } } as const;
  const { id, getToken } = await create({ payment: { kind: 'items', items: [fee] } });
  await open(id);
  await button('Confirm billing plan');
  await patchWork(id, { ask_for_approval: true }, getToken);
  await activateBillingSchedule(id, getToken, { ask_for_approval: true });
  await press('Confirm billing plan');
  await screen.findByText(/^This billing plan has changed/);
  await button('Stop billing');
  expect((await getWork(id, getToken)).ask_for_approval).toBe(true);
  expect(screen.queryByRole('button', { name: 'Confirm billing plan' })).toBeNull();
});

it('finance can look at a private work, but not change it', async () => {
  const { id, getToken } = await create();
  const { user } = await (await testSession(standIn, 'finance+ana@x.co')).getMe();
  await putWorkAccess(
    id,
    { visibility: 'private', access: [{ userId: String(user.id), name: '', role: 'Access' }] },
    getToken,
  );
  const w = await open(id, 'finance+ana@x.co');
  expect(screen.getByText(/Your role: Finance/)).toBeDefined();
  expect(screen.queryByRole('button', { name: 'Edit' })).toBeNull();
  await userEvent.type(screen.getByPlaceholderText(/internal comment/), 'Hello');
  await press('Comment');
  await waitFor(() =>
    expect(w.getState().notice?.message).toBe('Your role (Finance) can view this work, not change it.'),
  );
  expect(screen.getByDisplayValue('Hello')).toBeDefined();
});

it('uploads nothing when one file is too large, and names the files that a failed upload has left out', async () => {
  const w = await open((await create()).id);
  await userEvent.click(screen.getByRole('tab', { name: 'Documents' }));
  const [small, large] = [new File(['a'], 'a.txt'), new File(['b'], 'b.txt')];
  Object.defineProperty(large, 'size', { value: 25 * 1024 * 1024 + 1 });
  await userEvent.upload(screen.getByLabelText('Upload documents'), [small, large]);
  await screen.findByText('Files can be up to 25 MB.');

  const files = ['a.txt', 'b.txt', 'c.txt'].map((name) => new File([name], name));
  const first = deferred();
  standIn.next('POST /api/files/upload-url', { after: first.promise });
  await userEvent.upload(screen.getByLabelText('Upload documents'), files);
  standIn.next('POST /api/files/upload-url', { status: 409, detail: 'No room.' });
  first.resolve();
  await screen.findByText('No room. b.txt, c.txt were not stored. Upload them again.');
  expect(w.getState().notice).toBeNull();
});

it('runs an action on the open work, and tells of it only after the server has agreed', async () => {
  const { id } = await create({ stage: 'offer', next_action: 'Send the invoice' });
  const w = await open(id);
  standIn.next(`PATCH /api/works/${id}`, { status: 409, detail: 'Not now.' });
  await act(() => runWorkAction(w, { type: 'share_offer' }));
  expect(w.getState().notice?.message).toBe('Not now.');
  await act(() => runWorkAction(w, { type: 'customer_approve' }));
  const work = openWorkShown(w.getState());
  expect(work).toMatchObject({ stage: 'agreement', agreements: [{ name: 'Quote accepted', amount: 1000 }] });
  await act(() => runWorkAction(w, { type: 'generate_invoice' }));
  expect(w.getState().invoicePanel).toEqual({ mode: 'create', companyId: work?.companyId, workId: work?.id });
});

it('deletes a work after asking, and leaves its page', async () => {
  const w = await open((await create()).id);
  await press('Delete');
  await userEvent.click(within(await screen.findByRole('alertdialog')).getByRole('button', { name: 'Delete' }));
  await waitFor(() => expect(w.getState().notice?.message).toBe('Work deleted'));
  expect(w.getState().place.openWorkId).toBeNull();
});
