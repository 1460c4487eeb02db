/*
 * Checks which right-dependent buttons the money section offers to five kinds of person. For each
 * one it opens a workspace, swaps in a session with the rights under test, and walks one rendered
 * section through the places in SCREENS. The button names gathered on the way are compared with a
 * table written out for that person. The session must be replaced before the render, so that the
 * first screen already follows the new rights.
 */
import { act, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { openWorkspace, settled } from '../../../../tests/open-workspace';
import { AuthContext, type AuthContextValue } from '../../../auth/AuthProvider';
import type { MemberPermissions } from '../../../state/roles';
import { go } from '../../place/go';
import { openBill, openInvoice, openMoneyTab, type Step } from '../../place/steps';
import type { State } from '../../state';
import { takeSession, WorkspaceProvider } from '../../workspace';
import { MoneySection } from './MoneySection';

// Vitest hoists this above the imports, so modules that read the settings see the API as
// configured. The other settings stay as they are.
vi.mock('../../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

const billThatIs = ({ lists }: State, status: string) =>
  openBill(lists.bills.value.find((bill) => bill.status === status)?.id ?? '');

/**
 * The steps are functions because ids are looked up in the loaded lists at the time of the visit.
 * With satisfies, the literal keys survive for Offers to use.
 */
const SCREENS = {
  invoices: () => openMoneyTab('receivables'),
  'invoice in review': ({ lists }) =>
    openInvoice(lists.approvals.value.find(({ objectType }) => objectType === 'invoice')?.objectId ?? ''),
  'sent invoice': ({ lists }) => openInvoice(lists.invoices.value.find(({ status }) => status === 'Sent')?.id ?? ''),
  bills: () => openMoneyTab('bills'),
  'bill to approve': (state) => billThatIs(state, 'Needs Approval'),
  'approved bill': (state) => billThatIs(state, 'Ready to Pay'),
} satisfies Record<string, (state: State) => Step>;

/**
 * Requires an entry for every screen, so a new key in SCREENS fails type checking until each table
 * has an answer for it.
 */
type Offers = Record<keyof typeof SCREENS, string>;

/**
 * The names stand in the order of the buttons on the page, since they are compared as one joined
 * string: moving a button breaks the test too.
 */
const FINANCE: Offers = {
  invoices: 'Clients, New invoice',
  'invoice in review': 'Approve',
  'sent invoice': 'Resend invoice, Send reminder, Record payment, Void',
  bills: 'Vendors, Request bill, Log bill',
  'bill to approve': 'Approve, Void',
  'approved bill': 'Pay, Mark as paid, Ask for change, Void',
};
/**
 * Starts from FINANCE and overrides the places that differ. Screens left out, such as the sent
 * invoice, are expected to be the same.
 */
const BUSINESS: Offers = {
  ...FINANCE,
  'invoice in review': 'Ask again',
  bills: '',
  'bill to approve': 'Void',
  'approved bill': 'Ask for change, Void',
};
/** A vendor has no invoices: the bills show in their place. */
const VENDOR: Offers = {
  invoices: 'Log bill',
  'invoice in review': 'Log bill',
  'sent invoice': 'Log bill',
  bills: 'Log bill',
  'bill to approve': 'Revise bill, Void',
  'approved bill': 'Void',
};
const VIEWER: Offers = {
  invoices: 'Clients',
  'invoice in review': '',
  'sent invoice': '',
  bills: 'Vendors',
  'bill to approve': '',
  'approved bill': '',
};

/** The buttons that depend on a right. "Approve" of an invoice goes on with its amount and customer. */
const GUARDED =
  /^(Clients|Vendors|New invoice|Request bill|Log bill|Approve|Pay|Mark as paid|Ask for change|Revise bill|Void|Ask again|Resend invoice|Send reminder|Record payment)(?= and issue|$)/;

it.each<[string, MemberPermissions, Offers]>([
  ['an administrator', { role: 'Administrator' }, FINANCE],
  ['finance', { role: 'Finance' }, FINANCE],
  ['business', { role: 'Business' }, BUSINESS],
  ['a vendor', { role: 'Vendor' }, VENDOR],
  [
    'somebody who may only look',
    { permissions: ['view_invoices', 'view_bills', 'view_companies', 'view_vendors'] },
    VIEWER,
  ],
])('offers %s the actions that their rights allow', async (_, rights, offers) => {
  // Any query with "min-width" matches, which selects the wide layout. The EventTarget lets
  // components add and remove change listeners.
  vi.stubGlobal('matchMedia', (query: string) =>
    Object.assign(new EventTarget(), { matches: query.includes('min-width') }),
  );
  const { w } = await openWorkspace('ana@x.co', '/app/money');
  // Without `can_decide`, the person's own rights tell whether they may approve an invoice.
  const standInFetch = fetch;
  // The earlier fetch was saved first, or this wrapper would call itself. Only a single invoice
  // such as /invoices/12 is altered; JSON leaves out undefined, so can_decide is absent from the
  // answer.
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const answer = await standInFetch(path, ask);
    return /^\/invoices\/\d+$/.test(path) ? Response.json({ ...(await answer.json()), can_decide: undefined }) : answer;
  });
  const { server } = w.getState();
  if (!server) throw new Error('Nobody is signed in');
  // Role and permissions are cleared before the tested rights are spread in. Otherwise the
  // signed-in person's role would remain for the viewer, whose entry names permissions alone.
  const user = { ...server.me.user, role: undefined, permissions: null, ...rights };
  const session = { ...server, user: null, me: { ...server.me, user } } as unknown as AuthContextValue;
  takeSession(w, session);
  render(
    <AuthContext value={session}>
      <WorkspaceProvider value={w}>
        <MoneySection />
      </WorkspaceProvider>
    </AuthContext>,
  );
  const offered: Record<string, string> = {};
  for (const [name, step] of Object.entries(SCREENS)) {
    // The state is read afresh for every step, and the wait after it lets requests and late
    // screens finish before the buttons are counted.
    act(() => go(w, step(w.getState())));
    await act(settled);
    // A button outside GUARDED gives null, then an empty array, which flatMap drops. "Approve and
    // issue $500" yields "Approve", while "Payment" yields nothing, because "Pay" must be followed
    // by " and issue" or the end.
    const buttons = screen
      .getAllByRole('button')
      .flatMap((button) => GUARDED.exec(button.textContent ?? '')?.[0] ?? []);
    offered[name] = buttons.join(', ');
  }
  expect(offered).toEqual(offers);
});
