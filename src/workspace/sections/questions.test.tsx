/*
 * Checks that refusing a confirmation sends no changing request. Each row of QUESTIONS holds the
 * expected question, a function that finds the place in the loaded state, and the names to press
 * in order. The test opens that place, lets noTo walk the presses to the refusing button, empties
 * the request log, and clicks. What the log holds afterwards may be reads only.
 */
import { act, fireEvent } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { drawWide } from '../../../tests/draw-wide';
import { asked, openWorkspace, settled, standIn } from '../../../tests/open-workspace';
import { noTo } from '../../../tests/question';
import { go } from '../place/go';
import type { Place } from '../place/place';
import {
  openBill,
  openClients,
  openCompany,
  openInvoice,
  openMoneyTab,
  openProjects,
  openSection,
  openSettingsSection,
  openWork,
  type Step,
} from '../place/steps';
import type { State } from '../state';
import { Section } from './Section';

// Hoisted above the imports by Vitest, so the modules under test load with the API configured.
vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

/** The id of the first row that holds this text in one of its fields. */
const idOf = (rows: { id: string }[], text: string) => rows.find((row) => Object.values(row).includes(text))?.id ?? '';

/**
 * Matches through idOf, which compares whole top-level fields and takes the first row.
 * invoice('Draft') therefore opens the first draft, and the customer named in the question depends
 * on the order of the list.
 */
const invoice = (status: string) => (state: State) => openInvoice(idOf(state.lists.invoices.value, status));
/**
 * The text may be a bill number or a status, since idOf looks at every field: both 'HE-118' and
 * 'Pending' work.
 */
const bill = (text: string) => (state: State) => openBill(idOf(state.lists.bills.value, text));
const project = (name: string) => (state: State) => openWork(idOf(state.lists.works.value, name));
/**
 * Adds the tab to the step that opens the company, so a row can start on its documents or
 * financials without a press.
 */
const company = (name: string, companyTab: Place['companyTab']) => (state: State) => ({
  ...openCompany(idOf(state.lists.directory.value.companies, name)),
  companyTab,
});
/**
 * The rows for files use this with two routes: the "More actions" menu of a file, or the opened
 * file itself.
 */
const filesOf = (name: string) => company(name, 'documents');
const invoices = () => openMoneyTab('receivables');
const expenses = () => openMoneyTab('payables');
const documents = () => openSection('documents');
const people = () => openSection('people');
const users = () => openSettingsSection('Users');
/**
 * Builds the accessible name of a row's menu button, so more('EXP-106') is "More actions for
 * EXP-106". It must follow the wording in the interface.
 */
const more = (name: string) => `More actions for ${name}`;

/** Each question, the place where it is asked, and the presses that lead to it. */
const QUESTIONS: [string, (state: State) => Step, ...string[]][] = [
  ['Delete this invoice?', invoices, more('Corvane Brewing'), 'Delete'],
  ['Delete this invoice for Marrowick Hotels?', invoice('Draft'), 'Delete'],
  ['Void INV-2017?', invoice('Sent'), 'Void'],
  ['Delete this bill?', bill('SP-3381'), 'Delete'],
  ['Approve HE-118 anyway?', bill('HE-118'), 'Approve'],
  ['Pay $140.00 to Dunmere Hosting?', bill('DH-2210'), 'Pay'],
  ['Missing vendor documents', bill('MP-26'), 'Pay'],
  ['Missing vendor documents', company('Moreau Photography', 'financials'), 'Log bill'],
  ['Mark MP-26 paid?', bill('MP-26'), 'Mark as paid'],
  ['Cancel this bill request?', bill('Pending'), 'Cancel request'],
  ['Delete expense report EXP-106?', expenses, more('EXP-106'), 'Delete'],
  ['Pay $402.50 to Bea Lindt?', expenses, 'EXP-104', 'Pay'],
  ['Delete Kelluna Outfitters?', () => openClients, more('Kelluna Outfitters'), 'Delete'],
  ['Delete Trail catalogue SOW.pdf?', filesOf('Kelluna Outfitters'), more('Trail catalogue SOW.pdf'), 'Delete'],
  [
    'Unmark Halverd Electric W-9.pdf?',
    filesOf('Halverd Electric'),
    more('Halverd Electric W-9.pdf'),
    'Unmark sensitive',
  ],
  ['Delete Patient report?', () => openProjects, more('Patient report'), 'Delete'],
  [
    'Delete Sign colours.png?',
    project('Wayfinding for three hotels'),
    'Documents 2',
    more('Sign colours.png'),
    'Delete',
  ],
  [
    'Stop this plan, including the recurring fee. No further invoices are created. Drafts already created stay, and invoices already sent stay.',
    project('Design care, monthly'),
    'Stop billing',
  ],
  ['Turn off', project('Design care, monthly'), 'Turn off'],
  ['Delete Cafe Marlin.pdf?', documents, more('Cafe Marlin.pdf'), 'Delete'],
  ['Delete Bistro Ondine.pdf?', documents, 'Bistro Ondine.pdf', 'Delete'],
  ['Unmark Halverd Electric W-9.pdf?', filesOf('Halverd Electric'), 'Halverd Electric W-9.pdf', 'Unmark sensitive'],
  ['Send a new link?', filesOf('Corvane Brewing'), 'Can labels for four beers SOW.pdf', 'Resend'],
  ['End this review?', filesOf('Sorrelby Marina'), 'Berth map agreement.pdf', 'End review'],
  ['Remove Tomas Okafor?', people, more('Tomas Okafor'), 'Delete'],
  [
    'Delete Offer letter, Tomas Okafor.pdf?',
    people,
    'Tomas Okafor No email',
    'Documents',
    more('Offer letter, Tomas Okafor.pdf'),
    'Delete',
  ],
  ['Make Bea Lindt Administrator?', users, 'Role of Bea Lindt', 'Administrator'],
  ['Reset two-step for Bea Lindt?', users, 'Reset 2-step'],
  ['Remove Bea Lindt?', users, 'Remove'],
  ['Delete Monthly care?', () => openSettingsSection('Templates'), 'Actions for Monthly care', 'Delete'],
  [
    'Disconnect Slack? Plovrin stops posting to it and reading from it.',
    () => openSettingsSection('Integrations'),
    'Disconnect',
  ],
  [
    'Remove this bank? Reimbursements will no longer be pulled from it.',
    () => openSettingsSection('Payment methods'),
    'Pay reimbursed expenses',
    'Remove',
  ],
  ['Delete your account?', () => openSettingsSection('My Account'), 'Delete my account'],
  ['Delete organization?', () => openSettingsSection('Organization'), 'Delete organization'],
];

// The rest parameter gathers whatever follows the first two entries, so a row may need one press,
// as for 'Void', or five, as for the offer letter.
it.each(QUESTIONS)('sends nothing after a no to "%s"', async (question, find, ...presses) => {
  // The people and organization names are prepared before openWorkspace, so that the workspace
  // loads with them in place.
  standIn.people.find('business+two-step+ana@x.co');
  // "People" is open for an organization of this name only.
  for (const organization of standIn.people.organizations.values()) organization.name = 'Larkmoor Test';
  const { w } = await openWorkspace('ana@x.co', '/app');
  // The place is found from state that openWorkspace has already loaded. An earlier call would
  // search lists without their rows.
  act(() => go(w, find(w.getState())));
  // This session has no sign-in, which would send this.
  const deleteAll = () => fetch('/organization', { method: 'DELETE' });
  // Changes the session object in place. Both deletions go through fetch, so one sent by mistake
  // would reach the request log and fail the test.
  Object.assign(w.getState().server ?? {}, { deleteCurrentOrganization: deleteAll, deleteAccount: deleteAll });
  drawWide(w, <Section />);
  // Returns the button that refuses, not yet clicked, which leaves room to clear the log in
  // between.
  const no = await noTo(question, presses);
  // Emptied in place, because an imported binding cannot be reassigned and the log must remain the
  // same array. Requests made by the presses that led here are thereby left out.
  asked.length = 0;
  fireEvent.click(no);
  // Waits for work started by the click. Without it, a request sent a moment later would escape
  // the check.
  await act(settled);
  // Reads may follow a refusal, so "GET " entries are dropped. A "DELETE /organization" would
  // remain and be shown in the failure.
  expect(asked.filter((request) => !request.startsWith('GET '))).toEqual([]);
});
