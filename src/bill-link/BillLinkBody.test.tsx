/*
 * Opens the vendor's bill page with a link that has already been read, and checks what becomes of
 * it: when a draft is kept or dropped, how a lost answer is made good, where the bank buttons
 * lead, and what the sent bill and its e-mail contain. `open` renders the page with the fields
 * that matter to a test, `type` and `send` act as the vendor, and `recordSent` collects the POST
 * requests. Sign-in comes from `auth.now`, which has to be set before `open`. Tests stub `fetch`
 * themselves, and the clean-up takes the stub away.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { findBrokenFields } from '../../tests/broken-fields';
import { hasUnsaved } from '../lib/leaving';
import { BillLinkBody } from './BillLinkBody';
import { readBillDraft } from './bill-draft';
import type { BillLinkState } from './bill-link';

vi.mock('../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));
/**
 * `vi.mock` is moved above the imports, so the object that its factory uses must be hoisted too.
 * The hook reads `auth.now` when it is called, and an empty object is a visitor who isn't signed
 * in.
 */
const auth = vi.hoisted(() => ({ now: {} }));
vi.mock('../auth/AuthProvider', () => ({ useAuth: () => auth.now }));
// The tests share the token 't', so what one leaves in sessionStorage could turn up in the next.
afterEach(() => {
  auth.now = {};
  sessionStorage.clear();
  vi.unstubAllGlobals();
});

/**
 * Not submitted, cancelled, expired or under revision, so `BillLinkBody` shows the form, headed
 * "Send a bill to Elm".
 */
const LINK = {
  organization_name: 'Elm',
  supplier_name: 'Oak',
  number: 'B-1',
  payment_terms: 'Net 30',
  purpose: '',
  billing_line1: '4 Mill Lane',
  lines: [],
  files: [],
  payouts_ready: true,
} as unknown as BillLinkState;

/**
 * `BillLinkBody` copies the link into its state when it mounts, so another link needs another
 * `open`. `isBackFromBank` stays false even in the test about the bank.
 */
function open(link: Partial<BillLinkState> & { currency?: string }) {
  const opened = { link: { ...LINK, ...link }, isBackFromBank: false, extracts: false };
  return render(<BillLinkBody token="t" opened={opened} isLogging={false} />);
}
/**
 * Typing adds to what the field already holds. The e-mail test relies on that, and the revision
 * test has to clear the field first.
 */
const type = (label: string, text: string) => userEvent.type(screen.getByLabelText(label), text);
const send = async () => userEvent.click(await screen.findByRole('button', { name: 'Send bill' }));

it('asks a vendor who trades in euros for dollars, as the bill is stored', async () => {
  open({ currency: 'EUR' });
  await type('Amount of line 1', '1000.50');
  expect(screen.getByText(/^USD/).textContent).toBe('USD 1000.50');
});

it('keeps what was typed when the phone drops the page, until the bill has arrived', async () => {
  const { unmount } = open({});
  await type('Description of line 1', 'Shelves');
  unmount();
  const reopened = open({});
  expect(screen.getByLabelText<HTMLInputElement>('Description of line 1').value).toBe('Shelves');
  expect(hasUnsaved()).toBe(true);
  reopened.unmount();
  // A submitted link makes `isSent` true, and the effect then removes the draft of this token. A
  // draft that survived could put "Shelves" in place of "Desk" below.
  open({ submitted: true }).unmount();
  open({ revising: true, lines: [{ description: 'Desk', amount: 12 }] });
  expect(screen.getByLabelText<HTMLInputElement>('Description of line 1').value).toBe('Desk');
});

it('starts the next revision from the bill, unless the page comes back from the bank', async () => {
  const revised = { revising: true, payouts_ready: false, lines: [{ description: 'Desk', amount: 270 }] };
  // A function, because the field is a new element after each remount.
  const amount = () => screen.getByLabelText<HTMLInputElement>('Amount of line 1');
  async function correct(text: string) {
    await userEvent.clear(amount());
    await userEvent.type(amount(), text);
  }
  // A revision that is merely left keeps no draft: the mistyped 27000 is gone, and the 270 of the
  // bill shows as 270.00.
  const left = open(revised);
  await correct('27000');
  left.unmount();
  const { unmount } = open(revised);
  expect(amount().value).toBe('270.00');

  await correct('280');
  await userEvent.click(screen.getByLabelText(/^Stripe/));
  const connect = async () => userEvent.click(await screen.findByRole('button', { name: 'Connect Stripe' }));
  vi.stubGlobal('fetch', async () => Response.json({ detail: 'Busy.' }, { status: 503 }));
  await connect();
  await screen.findByText('Busy.');
  // After a refusal the vendor is still on the page, so no draft for the way to the bank may stay
  // behind.
  expect(readBillDraft('t')).toBeUndefined();

  vi.spyOn(window.location, 'assign').mockImplementation(() => {});
  vi.stubGlobal('fetch', async () => Response.json({ url: 'https://bank.x.co' }));
  await connect();
  await expect.poll(() => vi.mocked(window.location.assign).mock.calls.length).toBe(1);
  expect(readBillDraft('t')).toBeDefined();
  // Browsers also fire `pageshow` when a page returns from the back/forward cache. The form is
  // then on the screen again, and the draft made for the trip has to go.
  window.dispatchEvent(new Event('pageshow'));
  await expect.poll(() => readBillDraft('t')).toBeUndefined();

  await connect();
  unmount();
  // The draft for the trip serves one opening: it gives 280.00 here, and the next `open` shows
  // 270.00 from the bill again.
  const back = open(revised);
  expect(amount().value).toBe('280.00');
  back.unmount();
  open(revised);
  expect(amount().value).toBe('270.00');
});

it('takes the payment terms in its own words from a page that the browser has translated', async () => {
  open({ payment_terms: null });
  const terms = () => screen.getByLabelText<HTMLSelectElement>('Payment terms *');
  const translated = screen.getByRole('option', { name: 'Net 30' });
  // Translation changes the text of an option. Without a `value` attribute of its own, the option
  // would give "30 Tage netto" as its value.
  translated.textContent = '30 Tage netto';
  await userEvent.selectOptions(terms(), translated);
  expect(terms().value).toBe('Net 30');
});

it('leads a member back to the bill, in the organization that has it', async () => {
  auth.now = { user: {}, me: {} };
  const goTo = vi.spyOn(window.location, 'assign').mockImplementation(() => {});
  open({ submitted: true, bill_id: 5, organization_id: 7 });
  await userEvent.click(await screen.findByRole('button', { name: 'Back to bills' }));
  expect(goTo).toHaveBeenCalledExactlyOnceWith('/app/money?section=bills&bill=live-5&org=7');
});

it('shows the bill that an earlier try has stored, beside the words that say so', async () => {
  let isStored = false;
  // A POST fails like a broken connection, while reading works. Setting `isStored` between the
  // tries plays a bill that reached the server although its answer was lost.
  vi.stubGlobal('fetch', async (_: string, { method = 'GET' }: RequestInit = {}) => {
    if (method === 'POST') throw new TypeError('Failed to fetch');
    return Response.json({ ...LINK, submitted: isStored });
  });
  open({});
  await type('Description of line 1', 'Shelves');
  await type('Amount of line 1', '12');
  await send();
  await screen.findByText(/can't be reached/);
  isStored = true;
  // The form now differs from the stored bill, so the vendor has to learn that the earlier attempt
  // counted. The link read again goes through `onSentEarlier` into the state, where `submitted`
  // replaces the form with the sent bill.
  await type('Description of line 1', ', oak');
  await send();
  await screen.findByText(/^Your earlier attempt was saved after all\./);
  await screen.findByText('Bill B-1 was sent.');
  expect(screen.queryByRole('button', { name: 'Send bill' })).toBeNull();
});

it('does not ask to try again beside a bill that has arrived', async () => {
  let reads = 0;
  vi.stubGlobal('fetch', async (_: string, { method = 'GET' }: RequestInit = {}) => {
    // The method is tested first, so a POST doesn't count as a read. The first read fails too and
    // leaves the first try without an answer, while the next one finds the bill.
    if (method === 'POST' || ++reads === 1) throw new TypeError('Failed to fetch');
    return Response.json({ ...LINK, submitted: true });
  });
  open({});
  await type('Description of line 1', 'Shelves');
  await type('Amount of line 1', '12');
  await send();
  await screen.findByText(/can't be reached/);
  await send();
  await expect.poll(() => screen.queryByRole('alert')?.textContent).toMatch(/^Bill B-1 is in Plovrin\./);
});

it('tells a vendor that a voided bill will not be paid', async () => {
  // `closedHeading` looks at `submitted` before `cancelled`, so a bill that was sent and then
  // voided doesn't get the heading of a cancelled request.
  open({ submitted: true, cancelled: true });
  await screen.findByText('Bill B-1 was voided. It will not be paid.');
});

it('leads a vendor who does not want Stripe to Direct ACH', async () => {
  open({ payouts_ready: false });
  await userEvent.click(screen.getByRole('radio', { name: /^Stripe/ }));
  await type('Description of line 1', 'Shelves');
  await type('Amount of line 1', '12');
  await send();
  await userEvent.click(await screen.findByRole('button', { name: 'Use Direct ACH' }));
  screen.getByRole('radio', { name: /^Direct ACH/, checked: true });
});

it('removes the middle one of three lines with the same words', async () => {
  // The three lines have the same words, so only the amounts show which one went.
  open({ revising: true, lines: [10, 20, 30].map((amount) => ({ description: 'Visit', amount })) });
  await userEvent.click(screen.getAllByRole('button', { name: 'Remove line' })[1] as HTMLElement);
  const amounts = screen.getAllByLabelText<HTMLInputElement>(/^Amount of line/).map(({ value }) => value);
  expect(amounts).toEqual(['10.00', '30.00']);
  expect(await findBrokenFields()).toEqual([]);
});

it('takes a wrong file off the bill', async () => {
  // The list it returns isn't needed here. The call is there so that the removal gets an answer.
  recordSent();
  open({ files: [{ id: 1, filename: 'Lunch.pdf' }] });
  await userEvent.click(screen.getByRole('button', { name: 'Remove Lunch.pdf' }));
  await expect.poll(() => screen.queryByText('Lunch.pdf')).toBeNull();
});

it('a shipping address stands beside the billing address, and is sent with it', async () => {
  const sent = recordSent();
  open({});
  await userEvent.click(screen.getByRole('button', { name: 'Add shipping address' }));
  await userEvent.type(await screen.findByLabelText('Address line 1'), 'Dock 3');
  await userEvent.click(screen.getByRole('button', { name: 'Save' }));
  await type('Description of line 1', 'Shelves');
  await type('Amount of line 1', '12');
  await send();
  await expect.poll(() => sent[0]?.[1]).toMatchObject({ billing_line1: '4 Mill Lane', shipping_line1: 'Dock 3' });
});

/** Answers every request with a link, and gives what was sent: the end of each path, and its body. */
function recordSent() {
  const sent: [string | undefined, unknown][] = [];
  vi.stubGlobal('fetch', async (path: string, { method, body }: RequestInit = {}) => {
    // Splits at the token: a path that ends in `/t/bank/replace` gives `/bank/replace`, and one
    // that ends in `/t` gives an empty string. Reads are answered but not listed.
    if (method === 'POST') sent.push([path.split('/t')[1], body ? JSON.parse(`${body}`) : undefined]);
    return Response.json({ ...LINK, owner_email: 'ana@elm.co', self_email: 'ida@oak.co', url: '' });
  });
  return sent;
}

it('the e-mail about a sent bill goes to everybody who is named, with the words that were typed', async () => {
  const sent = recordSent();
  open({});
  await type('Description of line 1', 'Shelves');
  await type('Amount of line 1', '12');
  await userEvent.click(screen.getByRole('button', { name: 'Add line' }));
  await type('Description of line 2', 'Fitting');
  await type('Amount of line 2', '8');
  screen.getByText('20.00');
  await send();
  await screen.findByLabelText('Cc');
  // Goes behind the owner's address, which is already in the field. The semicolon and the name
  // must not reach the request, which takes bare addresses with commas between them.
  await type('To', '; Bo Holm <bo@elm.co>');
  await type('Cc', 'Books <books@elm.co>');
  await type('Subject', ' again');
  await type('Message', ' Thanks!');
  await userEvent.click(screen.getByRole('button', { name: 'Send email' }));
  const outcome = await screen.findByText(/and emailed to ana@elm.co, bo@elm.co\./);
  expect(screen.getByRole('alert').contains(outcome)).toBe(true);
  expect(sent[0]?.[1]).toMatchObject({ lines: [{ description: 'Shelves' }, { description: 'Fitting' }] });
  // The bill went out first, so the e-mail is the second entry. Its subject holds the total, 12 +
  // 8, before the typed word, and `copy_self` is true without a click.
  expect(sent[1]).toMatchObject([
    '/notify',
    {
      to: 'ana@elm.co, bo@elm.co',
      cc: 'books@elm.co',
      copy_self: true,
      self_email: 'ida@oak.co',
      subject: 'Bill B-1 from Oak ($20.00) again',
      message: expect.stringMatching(/Thanks!$/),
    },
  ]);
});

// The two flags decide the label: a connected bank without payouts is still to be finished, and
// one with payouts can be changed, through a path of its own. The single expected entry also rules
// out a second request.
it.each<[string, Partial<BillLinkState>, string]>([
  ['Connect Stripe', { payouts_ready: false }, '/bank'],
  ['Finish connecting Stripe', { payouts_ready: false, bank_connected: true }, '/bank'],
  ['Change bank', { payouts_ready: true, bank_connected: true }, '/bank/replace'],
])('"%s" goes on with the bank of %j', async (button, link, path) => {
  const sent = recordSent();
  open(link);
  await userEvent.click(screen.getByRole('radio', { name: /^Stripe/ }));
  await userEvent.click(screen.getByRole('button', { name: button }));
  await expect.poll(() => sent).toEqual([[path, undefined]]);
});
