/*
 * Renders the review drawer against a stubbed fetch, works it by clicks and typing as a person
 * would, and checks which edits reach the approve request. Each test calls `review` once with a
 * kind and the server's proposal. The stub appends to the arrays it hands back while the test
 * runs, so a test must wait for a visible result before it reads them. Company lookups can be held
 * open by a promise, which lets a test act between question and answer.
 */
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { findBrokenFields } from '../../../../tests/broken-fields';
import { deferred } from '../../../../tests/deferred';
import { MAYBE_SAVED } from '../../../lib/requests/write-once';
import type { CompanyMatch, InboxSuggestion } from '../inbox-api';
import { SuggestionReview } from './SuggestionReview';

// The stub closes over one test's arrays, so it must be gone before the next test starts.
afterEach(() => vi.unstubAllGlobals());

const MAIL = { subject: null, sender: 'ana@x.co', html: null, text: null, attachments: null };
/**
 * The index plus 2 gives Finn '2', Ida '3' and Jon '4', which leaves '1' for the viewer.
 */
const COLLEAGUES = ['Finn', 'Ida', 'Jon'].map((name, at) => ({
  id: `${at + 2}`,
  name,
  email: '',
  role: 'Business',
  department: '',
  lastActive: '',
  status: 'Active' as const,
}));
const ADDED = { result_type: 'work', result_id: 8 };

/**
 * `matches` stays pending until the test settles it, and a rejection makes the lookup fail. Left
 * out, the lookup finds nothing. `losesAnswer` makes the approve request fail after its edits were
 * recorded.
 */
type Server = { matches?: Promise<CompanyMatch[]>; losesAnswer?: boolean };

/** Opens the review of one suggestion. Gives the edits of every approval that is sent. */
function review(kind: string, proposed: InboxSuggestion['proposed'], { matches, losesAnswer }: Server = {}) {
  const sent: unknown[] = [];
  const asked: string[] = [];
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    asked.push(path);
    if (path.endsWith('/email')) return Response.json(MAIL);
    if (path.includes('/company-matches')) return Response.json((await matches) ?? []);
    if (!path.endsWith('/approve')) return Response.json({ suggestions: [] });
    // Recorded before the throw below, so a request whose answer is lost still counts as sent.
    sent.push(JSON.parse(String(ask?.body)).edits);
    if (losesAnswer) throw new TypeError('Failed to fetch');
    return Response.json(ADDED);
  });
  const suggestion = {
    id: 1,
    kind,
    proposed,
    group_key: 'a',
    summary: 'Found',
    sender_display: 'ana@x.co',
    changes: [],
    needs_access: false,
    one_click: true,
    has_attachment: false,
  };
  const onAdded = vi.fn();
  render(
    <SuggestionReview
      group={[suggestion]}
      getToken={async () => 'token'}
      viewer={{ id: '1', name: 'Ana Lind' }}
      teamMembers={COLLEAGUES}
      viewerRole="Administrator"
      onAdded={onAdded}
      onOpenRecord={() => {}}
      onClose={() => {}}
    />,
  );
  return { sent, asked, onAdded };
}

/**
 * A string must equal the button's whole name, so 'Add' does not find 'Add with corrections'.
 */
const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }));

it('opens a private bill to each colleague who was ticked', async () => {
  // The `supplier_id` makes the company a known one, so the sharing on offer is the bill's and not
  // a new company's.
  const { sent } = review('bill', { supplier_id: 4, amount: 90 });
  await userEvent.click(screen.getByText('Private'));
  for (const name of [/^Ida/, /^Jon/]) await userEvent.click(screen.getByRole('checkbox', { name }));
  await press('Add');
  await screen.findByRole('button', { name: 'Open' });
  // Ticked ids go out as numbers. The lengths must agree too, so the viewer may not appear in the
  // list, while the roles are left unchecked.
  const access = [3, 4].map((user_id) => ({ user_id }));
  expect(sent).toMatchObject([{ bill_access: { visibility: 'private', access } }]);
});

it('keeps what was typed while the exact match of an order’s client was looked up', async () => {
  let answer = (_: CompanyMatch[]) => {};
  const matches = new Promise<CompanyMatch[]>((resolve) => {
    answer = resolve;
  });
  const order = { title: 'Menus', po_number: 'PO-7', amount: '900', company_name: 'Rusk' };
  const { sent, asked, onAdded } = review('purchase_order', order, { matches });
  screen.getByRole('heading', { name: 'Company access' });
  // The request has to be under way before the typing starts. The match must then be merged into
  // the newest fields, or the typed 1 would be lost and the number would stay PO-7.
  await waitFor(() => expect(asked.at(-1)).toContain('q=Rusk'));
  await userEvent.type(screen.getByRole('textbox', { name: 'PO number' }), '1');
  answer([{ id: 4, name: 'Rusk', type: 'both', score: 1 }]);
  // The match sets `company_id`, which moves the sharing from the company to the order.
  await screen.findByRole('heading', { name: 'Order access' });
  await press('Add with corrections');
  await screen.findByRole('button', { name: 'Open' });
  expect(sent).toMatchObject([{ number: 'PO-71', amount: 900, company_id: 4, work_access: { visibility: 'public' } }]);
  expect(onAdded).toHaveBeenCalledExactlyOnceWith(ADDED);
});

/**
 * The label changes once a match has altered the fields, so both forms are accepted. The anchors
 * keep out 'Add as new company'.
 */
const addButton = () => screen.getByRole<HTMLButtonElement>('button', { name: /^Add( with corrections)?$/ });

const rusk = { id: 4, name: 'Rusk', type: 'supplier', score: 1 };
/**
 * Each row holds the end of the title, the lookup's answer, the button that settles the question
 * (null where it settles itself) and the expected edits. 'The Rusk, Inc.' scores 0.7 and is sure
 * by its name alone, whereas 'Rusk Mill' at 0.9 is left to the person.
 */
const LOOK_UPS: [string, CompanyMatch[] | Error, string | null, object][] = [
  ['that is there already', [rusk], null, { company_id: 4 }],
  ['that is written in another way', [{ ...rusk, name: 'The Rusk, Inc.', score: 0.7 }], null, { company_id: 4 }],
  ['of that very name among several', [{ ...rusk, id: 3, name: 'RUSK Ltd.' }, rusk], null, { company_id: 4 }],
  ['that is not there', [], null, { company_name: 'Rusk' }],
  ['that the person knows', [{ ...rusk, name: 'Rusk Mill', score: 0.9 }], 'Use Rusk Mill', { company_id: 4 }],
  ['that nobody could look up', new Error('No.'), 'Add as new company', { company_name: 'Rusk' }],
];
it.each(LOOK_UPS)('adds a bill of a company %s only when that is known', async (_, matches, answer, expected) => {
  const { promise, resolve, reject } = deferred<CompanyMatch[]>();
  const { sent, asked } = review('bill', { supplier_name: 'Rusk', amount: 90 }, { matches: promise });
  // Pressed while the lookup is still open, which must send nothing. The empty `sent` further down
  // proves it.
  await press('Add');
  await waitFor(() => expect(asked.at(-1)).toContain('q=Rusk'));
  if (matches instanceof Error) reject(matches);
  else resolve(matches);
  if (answer) {
    const button = await screen.findByRole('button', { name: answer });
    expect([addButton().disabled, screen.queryByText('Not in Plovrin yet')]).toEqual([true, null]);
    await userEvent.click(button);
  }
  await waitFor(() => expect(addButton().disabled).toBe(false));
  expect(sent).toEqual([]);
  await userEvent.click(addButton());
  expect(sent).toMatchObject([expected]);
});

it('gives a new company the type and the website from before the match that is dropped', async () => {
  const company = { name: 'Rusk', type: 'supplier', website: '' };
  const close = [
    { id: 4, name: 'Rusk Foods', type: 'both', website: 'rusk.example', score: 0.9 },
    { id: 5, name: 'Rusk Mill', score: 0.8 },
  ];
  const { sent } = review('bill', { company, amount: 90 }, { matches: Promise.resolve(close) });
  // Fills in type 'both' and the website. Switching takes these out again, and Rusk Mill brings
  // neither, so 'supplier' and the empty website return. The name is not restored and stays Rusk
  // Mill.
  await press('Use Rusk Foods');
  await press('Switch Rusk Mill');
  await press('Add as new instead');
  await userEvent.click(addButton());
  expect(sent).toMatchObject([{ company_name: 'Rusk Mill', company_type: 'supplier', company_website: '' }]);
  // `toMatchObject` ignores extra keys, so the missing id needs a check of its own.
  expect(sent[0]).not.toHaveProperty('company_id');
});

it('refuses an amount that it cannot read, and adds a decimal comma as it is meant', async () => {
  const { sent } = review('payment', { amount: 685, reference: 'R-1' });
  const amount = screen.getByLabelText('Amount');
  const enter = async (text: string) => {
    await userEvent.clear(amount);
    await userEvent.type(amount, text);
    await userEvent.click(addButton());
  };
  await enter('1.685,50');
  expect(screen.getByRole('alert').textContent).toContain("Amount can't be read.");
  expect(sent).toEqual([]);
  await enter('1685,50');
  expect(sent).toMatchObject([{ amount: 1685.5 }]);
});

it('does not add a payment a second time after its answer was lost', async () => {
  const { sent, onAdded } = review('payment', { amount: 250, reference: 'R-1' }, { losesAnswer: true });
  await press('Add');
  await screen.findByRole('alert');
  await press('Add');
  await screen.findByText(MAYBE_SAVED);
  // One entry after two presses shows that the second sent no request. `toEqual` also proves that
  // a payment carries no company or sharing keys.
  expect(sent).toEqual([{ amount: 250, payment_reference: 'R-1' }]);
  expect(onAdded).not.toHaveBeenCalled();
});

it('lets everything be corrected that was read from a mail', async () => {
  const company = { name: 'Rusk', type: 'supplier', website: '' };
  review('bill', { company, number: 'B-7', amount: 90 });
  expect(await findBrokenFields()).toEqual([]);
});

it('offers no way to add a mail that changes bank details', async () => {
  review('bill', { supplier_id: 4, amount: 90, bank_details_changed: true });
  await screen.findByText(/never changes bank details/);
  expect(screen.queryByRole('button', { name: /^Add/ })).toBeNull();
  expect(screen.queryByRole('textbox')).toBeNull();
});
