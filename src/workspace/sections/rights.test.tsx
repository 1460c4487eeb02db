/*
 * Checks across the workspace that actions appear for the people who hold their rights and for
 * nobody else in the tables. SCREENS maps each place to its actions and the persons who should see
 * them, and one test per person walks those places in a single rendered section. Two further tests
 * cover the two-step requirement, by reading the setting back, and the explanation shown to
 * somebody who may see no companies. They share the pattern of opening a workspace as a known
 * account and, where needed, replacing its session before drawing.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { drawWide } from '../../../tests/draw-wide';
import { openWorkspace, settled } from '../../../tests/open-workspace';
import { getRequireMfa } from '../../settings/organization/require-mfa-api';
import type { MemberPermissions } from '../../state/roles';
import { INVOICE_RULE_ID } from '../../team/approval-chain-list';
import { PROVIDED_TEMPLATES } from '../../templates/provided-templates';
import type { TemplateListEntry } from '../../templates/template-entry';
import { NewProject } from '../overlays/NewProject';
import { openRequestBill } from '../overlays/open-request-bill';
import { RequestBill } from '../overlays/RequestBill';
import { go } from '../place/go';
import {
  openBill,
  openClients,
  openCompany,
  openInvoice,
  openMoneyDirectory,
  openMoneyTab,
  openProjects,
  openSection,
  openSettingsSection,
  openWork,
  type Step,
} from '../place/steps';
import type { State } from '../state';
import { takeSession } from '../workspace';
import { Section } from './Section';

// Vitest hoists this above the imports, so the settings are already replaced when the section's
// modules load.
vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

/**
 * Four persons are described by role and the viewer by bare permissions, so both ways of granting
 * rights are exercised. The keys become the type Name, which makes a misspelt person in SCREENS a
 * type error.
 */
const PERSONS = {
  administrator: { role: 'Administrator' },
  finance: { role: 'Finance' },
  business: { role: 'Business' },
  vendor: { role: 'Vendor' },
  viewer: { permissions: ['view_invoices', 'view_bills', 'view_companies', 'view_works'] },
} satisfies Record<string, MemberPermissions>;
type Name = keyof typeof PERSONS;

/**
 * The four lists below name groups that recur in SCREENS. Each includes the administrator; vendor
 * and viewer are added screen by screen.
 */
const admin: Name[] = ['administrator'];
const finance: Name[] = ['administrator', 'finance'];
const business: Name[] = ['administrator', 'business'];
const staff: Name[] = ['administrator', 'finance', 'business'];

/**
 * Takes the first bill with the status, so the expected actions must hold for whichever bill comes
 * first in the list.
 */
const bill = ({ lists }: State, status: string) =>
  openBill(lists.bills.value.find((one) => one.status === status)?.id ?? '');
const company = ({ lists }: State, name: string) =>
  openCompany(lists.directory.value.companies.find((one) => one.name === name)?.id ?? '');

/**
 * Takes an optional entry because find may return undefined. The id is laid over the step for the
 * Templates settings.
 */
const openTemplate = (entry?: TemplateListEntry): Step => ({
  ...openSettingsSection('Templates'),
  openTemplateId: entry?.id ?? '',
});

/** Who is offered which action, screen by screen. */
const SCREENS: Record<string, [(state: State) => Step, Record<string, Name[]>]> = {
  invoices: [() => openMoneyTab('receivables'), { Clients: [...staff, 'viewer'], 'New invoice': staff }],
  'an invoice in review': [
    ({ lists }) =>
      openInvoice(lists.approvals.value.find(({ objectType }) => objectType === 'invoice')?.objectId ?? ''),
    { Approve: finance, 'Ask again': ['business'] },
  ],
  'a sent invoice': [
    ({ lists }) => openInvoice(lists.invoices.value.find(({ status }) => status === 'Sent')?.id ?? ''),
    { 'Resend invoice': staff, 'Send reminder': staff, 'Record payment': staff, Void: staff },
  ],
  bills: [
    () => openMoneyTab('bills'),
    { Vendors: [...finance, 'viewer'], 'Request bill': finance, 'Log bill': [...finance, 'vendor'] },
  ],
  'a bill to approve': [
    (state) => bill(state, 'Needs Approval'),
    {
      Approve: finance,
      'Manage access': [...staff, 'viewer'],
      'Revise bill': ['vendor'],
      Void: [...staff, 'vendor'],
    },
  ],
  'an approved bill': [
    (state) => bill(state, 'Ready to Pay'),
    { Pay: finance, 'Mark as paid': finance, 'Ask for change': staff, Void: [...staff, 'vendor'] },
  ],
  'a request for a bill': [(state) => bill(state, 'Pending'), { 'Cancel request': staff, 'Continue bill': ['vendor'] }],
  'vendors beside the bills': [() => openMoneyDirectory('bills', 'vendors'), { 'New vendor': admin }],
  expenses: [() => openMoneyTab('payables'), { 'New expense': [...staff, 'vendor'] }],
  clients: [() => openClients, { 'New client': business }],
  'a client': [(state) => company(state, 'Kelluna Outfitters'), { Edit: business, 'Create project': business }],
  'a vendor': [
    (state) => ({ ...company(state, 'Halverd Electric'), companyTab: 'financials' }),
    // A vendor has no such page, and gets the bills instead.
    { 'Request bill': finance, 'Log bill': [...finance, 'vendor'] },
  ],
  projects: [() => openProjects, { 'New project': business }],
  'a project': [
    ({ lists }) => openWork(lists.works.value.find(({ comments }) => comments.length === 0)?.id ?? ''),
    { Edit: business, 'Request bill': finance },
  ],
  'a project that is being billed': [
    ({ lists }) => openWork(lists.works.value.find(({ name }) => name.startsWith('Wayfinding'))?.id ?? ''),
    { 'Stop billing': staff },
  ],
  documents: [() => openSection('documents'), { 'New document': staff }],
  organization: [() => openSettingsSection('Organization'), { 'Save organization': admin }],
  users: [() => openSettingsSection('Users'), { Invite: admin }],
  approvals: [() => openSettingsSection('Approvals'), { 'Edit chain': admin, Enabled: admin }],
  'an approval rule': [
    () => ({
      ...openSettingsSection('Approvals'),
      settingsPanel: 'approval-rule',
      approvalRuleId: INVOICE_RULE_ID,
    }),
    { 'Save process': admin, Enabled: admin },
  ],
  integrations: [() => openSettingsSection('Integrations'), { 'Sync invoices': admin }],
  templates: [() => openSettingsSection('Templates'), { 'New template': staff }],
  'the default template': [
    ({ lists }) => openTemplate(lists.templates.value.find(({ live }) => live)),
    {
      'Create from sample': admin,
      'Add custom column': admin,
      'Upload files': admin,
      'Open approval rules': [...staff, 'viewer'],
      'Reset to recommended defaults': admin,
      'Discard changes': admin,
    },
  ],
  'another template': [() => openTemplate(PROVIDED_TEMPLATES[0]), { 'Discard changes': [...staff, 'viewer'] }],
  'expense policy': [() => openSettingsSection('Expense reports'), { Save: admin }],
};

/**
 * Leaves out buttons that are disabled themselves or sit in a disabled fieldset, so a visible but
 * blocked action counts as not offered. The replacement makes "+ New project" into "New project"
 * and "Approve and issue $500" into "Approve".
 */
const offered = () =>
  screen
    .getAllByRole('button')
    .filter((button) => !button.closest(':disabled'))
    .map(({ textContent }) => textContent?.replace(/^\+ | and issue .*/g, '') ?? '');

// The cast is needed because Object.keys returns plain strings. Each name is a separate test with
// its own workspace, so a failure tells which person is affected.
it.each(Object.keys(PERSONS) as Name[])('offers each action to those who hold its right: %s', async (name) => {
  const { w } = await openWorkspace('ana@x.co', '/app/money');
  // Without `can_decide`, the person's own rights tell whether they may approve an invoice.
  const standInFetch = fetch;
  // Calls the fetch saved above, since calling the global here would recurse. Paths such as
  // /invoices/12 lose can_decide when the answer is serialized again; lists and deeper paths pass
  // through untouched.
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const answer = await standInFetch(path, ask);
    return /^\/invoices\/\d+$/.test(path) ? Response.json({ ...(await answer.json()), can_decide: undefined }) : answer;
  });
  const { server } = w.getState();
  if (!server) throw new Error('Nobody is signed in');
  // The order of the spreads matters: the account's own rights are blanked first, then the
  // person's are laid on top. The viewer has no role to override the administrator's, so it would
  // otherwise keep that one.
  const user = { ...server.me.user, role: '', permissions: [], ...PERSONS[name] };
  // Done before drawing, so the first render already belongs to the tested person.
  takeSession(w, { ...server, user: null, me: { ...server.me, user } });
  drawWide(w, <Section />);
  // Both records are filled for all screens and compared once at the end, so one failure shows
  // every difference and not just the first.
  const found: Record<string, string[]> = {};
  const expected: typeof found = {};
  for (const [title, [step, actions]] of Object.entries(SCREENS)) {
    // Reads the state at each visit, because the step looks up ids in the lists held at that time.
    act(() => go(w, step(w.getState())));
    // A screen may load its parts one after the other.
    for (let before = ''; before !== document.body.innerHTML; ) {
      // Remembers the page before waiting. The loop ends after the first wait that leaves the HTML
      // unchanged, so a part that loads another part gets a further pass.
      before = document.body.innerHTML;
      await act(settled);
    }
    const buttons = offered();
    // Walks the listed actions, not the buttons, so the order on the page does not matter and a
    // button missing from the table goes unnoticed.
    found[title] = Object.keys(actions).filter((action) => buttons.includes(action));
    // Filters the same keys in the same order as above, which makes the arrays comparable. For the
    // vendor on "bills", this leaves only "Log bill".
    expected[title] = Object.keys(actions).filter((action) => actions[action]?.includes(name));
  }
  expect(found).toEqual(expected);
});

// The second value is the setting expected after the click: the administrator's click turns it on,
// while the finance person's leaves it off.
it.each([
  ['ana@x.co', true],
  ['finance+ana@x.co', false],
])('lets %s require two-step verification of everyone: %s', async (email, isRequired) => {
  const { w } = await openWorkspace(email, '/app/settings/organization');
  drawWide(w, <Section />);
  // findByRole waits for the checkbox, since the settings page may still be loading after the
  // draw.
  fireEvent.click(await screen.findByRole('checkbox', { name: 'Require two-step verification for everyone' }));
  await act(settled);
  // Asks the server for the setting again. The checkbox alone could look ticked although nothing
  // was saved.
  expect(await getRequireMfa(w.getState().server?.getToken ?? (async () => ''))).toBe(isRequired);
});

it('tells whoever may see no companies why their lists are empty', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app');
  const standInFetch = fetch;
  // Answers every path that begins with /companies with an empty list and passes the rest on. It
  // is set before the session changes, so that later requests for companies find nothing.
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    path.startsWith('/companies') ? Response.json([]) : standInFetch(path, ask),
  );
  const { server } = w.getState();
  if (!server) throw new Error('Nobody is signed in');
  // May manage bills and projects but has no permission to view companies, so the forms can be
  // used while their company lists stay empty.
  const user = { ...server.me.user, role: 'Clerk', permissions: ['view_bills', 'manage_bills', 'manage_works'] };
  takeSession(w, { ...server, user: null, me: { ...server.me, user } });
  go(w, openMoneyDirectory('bills', 'vendors'));
  // Opens the bill request in state before drawing, so that RequestBill has its form ready on the
  // first render.
  openRequestBill(w, {});
  drawWide(
    w,
    <>
      <Section />
      <RequestBill />
      <NewProject />
    </>,
  );
  await act(settled);
  // Opens the vendor field, whose empty list is one of the places meant to explain itself.
  fireEvent.click(screen.getByLabelText('Vendor'));
  // The exact count covers the section and both overlays drawn together: a lost explanation fails
  // the test, and so does a repeated one.
  expect(screen.getAllByText(/^Ask an administrator for the View customers permission/)).toHaveLength(3);
});
