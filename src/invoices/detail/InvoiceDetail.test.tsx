import { fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { ComponentProps } from 'react';
import { expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { deferred } from '../../../tests/deferred';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { createContact } from '../../companies/company-api';
import { localIsoDate } from '../../lib/formats/dates';
import { localToday } from '../../lib/formats/now';
import { isAnythingAtStake } from '../../lib/leaving';
import { apiDelete, apiPatch, apiPost, apiPut } from '../../lib/requests/api';
import type { WorkspaceUser } from '../../state/data';
import { addCalendarDays } from '../../state/payment-terms';
import { decideApproval } from '../../team/approval-api';
import { getRawApprovalChain } from '../../team/approval-chain-list';
import { getInvoice, listInvoiceSends, submitInvoice } from '../invoice-api';
import { listInvoices } from '../invoice-list';
import { InvoiceDetail } from './InvoiceDetail';
import { approveButtonLabel } from './invoice-facts';

type Props = Partial<ComponentProps<typeof InvoiceDetail>>;

/** Opens the demo invoice whose first line has this description. */
async function open(description: string, first: Props = {}, email = 'ana@x.co') {
  // Created on each call, so that bookings made in one test do not show up in the next.
  const standIn = createStandIn();
  const posted: string[] = [];
  const bodies: string[] = [];
  const papers: string[] = [];
  // Has to be in place before the list is read below. It puts the origin and /api in front of the
  // page's paths. Requests made directly by a test pass through here as well, so they are recorded
  // too.
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    // Only POST requests are recorded. An empty list therefore says nothing of PATCH, PUT or
    // DELETE.
    if (ask?.method === 'POST') {
      // Drops the part that depends on the id: '/invoices/12/payments' is recorded as 'payments'.
      posted.push(path.replace(/^\/invoices\/\d+\//, ''));
      bodies.push(String(ask.body));
    }
    if (path.includes('/preview')) papers.push(path);
    return standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
  });
  const { getToken, getMe } = await testSession(standIn, email);
  // Only these two values are supplied; the cast hides the rest of the context.
  const auth = { getToken, me: await getMe() } as unknown as AuthContextValue;
  const all = await listInvoices(getToken);
  // An unknown description gives the id 0 and not an error.
  const idOf = (text: string) => all.find(({ lines }) => lines?.[0]?.description === text)?.id ?? 0;
  const id = idOf(description);
  const onToast = vi.fn();
  const page = (props: Props) => (
    <AuthContext value={auth}>
      <InvoiceDetail invoiceId={id} onBack={() => {}} onChanged={() => {}} onToast={onToast} {...props} />
    </AuthContext>
  );
  const { rerender } = render(page(first));
  // The heading shows that the first load has arrived. Without this wait, a test could press
  // buttons that are not there yet.
  await screen.findByRole('heading', { level: 1 });
  const user = userEvent.setup();
  return {
    standIn,
    id,
    idOf,
    user,
    posted,
    bodies,
    papers,
    getToken,
    // Replaces the props instead of merging them: what was given to open is gone unless it is
    // passed again.
    show: (props: Props) => rerender(page(props)),
    // Arranges trouble for a coming POST on the invoice that was opened. With 'lost' the server
    // does the work but its answer does not arrive; a status makes the request fail.
    trouble: (action: string, trouble: Parameters<typeof standIn.next>[1]) =>
      standIn.next(`POST /api/invoices/${id}/${action}`, trouble),
    troubleAt: standIn.next,
    // Takes the last match in the document. A dialog's button can have the same name as the one
    // that opened it, as with 'Send reminder', and the dialog's is the one meant.
    press: async (name: string | RegExp) =>
      user.click((await screen.findAllByRole('button', { name })).at(-1) as Element),
    told: (message: unknown) => waitFor(() => expect(onToast).toHaveBeenLastCalledWith(message)),
    onToast,
  };
}

const amountField = () => screen.getByLabelText<HTMLInputElement>('Receipt amount');
/**
 * Looks only inside the dialog, so an error shown elsewhere on the page does not count.
 */
const dialogError = async () => (await within(screen.getByRole('dialog')).findByRole('alert')).textContent;

it('books a part payment once through refusals, a 500 and a lost answer', async () => {
  const { id, getToken, user, press, trouble, told, posted } = await open('Signs in production');
  await press('Record payment');
  // The dialog proposes the whole open balance.
  expect(amountField().value).toBe('9800');
  // '1.200' is refused instead of being taken for 1.2 or for 1200. The refused text stays in the
  // field, so it can be corrected.
  for (const [text, refusal] of [
    ['1.200', "Amount can't be read. Write a number such as 1,200 or 12.50."],
    ['0', 'Enter an amount'],
  ] as const) {
    await user.clear(amountField());
    await user.keyboard(`${text}{Enter}`);
    expect(await dialogError()).toBe(refusal);
    expect(amountField().value).toBe(text);
  }
  // Both refusals come from the page itself, before a request is made.
  expect(posted).toEqual([]);
  await user.clear(amountField());
  await user.type(amountField(), '1,000.5');

  // The 500 leaves nothing booked. The lost answer that follows does leave a payment, and the page
  // has to find out that it exists.
  trouble('payments', { status: 500 });
  await press('Save receipt');
  await waitFor(async () => expect(await dialogError()).toBe('Trouble: 500'));
  trouble('payments', 'lost');
  await press('Save receipt');
  await told('Payment recorded');
  // Exactly one payment, although a valid amount was saved twice.
  expect((await getInvoice(id, getToken)).payments?.map(({ amount }) => amount)).toEqual([1000.5]);
  await press('Record payment');
  // 9,800 less 1,000.50 leaves 8,799.50 as the next proposal.
  expect(amountField().value).toBe('8799.50');
});

// After the colleague's 100, the balance is 9,700. An untouched proposal follows the balance down,
// while a typed 300 stays as it is.
it.each([
  [false, '300', 300],
  [true, '9700', 9700],
])("shows a colleague's payment before recording another (nothing typed: %s)", async (isProposal, text, amount) => {
  const { id, getToken, user, press, show, told, posted } = await open('Signs in production');
  await press('Record payment');
  // Typing works without a click because the dialog has the focus in the amount with the proposal
  // selected: the field then holds 300 and not 9800300.
  if (!isProposal) await user.keyboard(text);
  await apiPost(`/invoices/${id}/payments`, { amount: 100, confirmed: true }, getToken);
  // The colleague's payment went through the same recorder and must not be counted as the page's
  // own.
  posted.length = 0;
  // The page may have loaded the payment by itself before the press.
  if (isProposal) show({ reloadToken: 1 });
  await press('Save receipt');
  expect(await dialogError()).toBe('The open balance is now $9,700.00. Check the amount, then save again.');
  await within(screen.getByRole('dialog')).findByText(/Open balance \$9,700\.00/);
  expect(amountField().value).toBe(text);
  // The first press only showed the new balance; nothing was sent.
  expect(posted).toEqual([]);
  await press('Save receipt');
  await told(expect.stringMatching(/^Payment recorded/));
  expect((await getInvoice(id, getToken)).payments?.map((payment) => payment.amount)).toEqual([100, amount]);
});

it('books a payment once whose answer was lost together with the read after it', async () => {
  const { id, getToken, user, press, trouble, troubleAt, told } = await open('Signs in production');
  await press('Record payment');
  await user.keyboard('300');
  trouble('payments', 'lost');
  // The first read is the one that precedes the payment.
  const standInFetch = fetch;
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    // The loss of the read is arranged as the payment leaves. Set up earlier, it would hit the
    // read before the payment instead.
    if (path === `/invoices/${id}/payments` && ask?.method === 'POST') troubleAt(`GET /api/invoices/${id}`, 'lost');
    return standInFetch(path, ask);
  });
  await press('Save receipt');
  await dialogError();
  await press('Save receipt');
  // 9,800 less the booked 300. With both answers gone, the page cannot tell that the payment is
  // its own, so it reports a changed balance.
  await waitFor(async () => expect(await dialogError()).toMatch(/^The open balance is now \$9,500\.00/));
  await press('Save receipt');
  await told('Payment recorded');
  // Saving once more after that notice still leaves a single payment of 300.
  expect((await getInvoice(id, getToken)).payments?.map(({ amount }) => amount)).toEqual([300]);
});

it('pays a balance off whose fractions no screen shows', async () => {
  const { id, idOf, getToken, user, press, show, told } = await open('Photo edits, rush');
  // Without the chain, submitting issues the invoice at once, and a payment can be recorded on it.
  await apiPut('/approval-chains/invoice', { enabled: false }, getToken);
  // Yen are shown without decimals, so the balance of 1328.4 appears as 1328 and nobody could type
  // the remaining 0.4.
  const line = { description: 'Prints', qty: 1, unit_price: 1328.4, discount_pct: 0, tax_pct: 0 };
  await apiPatch(`/invoices/${id}`, { currency: 'JPY', lines: [line] }, getToken);
  await apiPost(`/invoices/${id}/submit`, undefined, getToken);
  // Going to another invoice and back makes the page load the one that was changed behind it.
  show({ invoiceId: idOf('Price tags') });
  show({ invoiceId: id });
  await press('Record payment');
  expect(amountField().value).toBe('1328');
  await user.clear(amountField());
  // Typed by hand, so that the payoff cannot depend on the proposal having been left untouched.
  await user.keyboard('1,328');
  await press('Save receipt');
  await told('Payment recorded. Invoice is paid.');
});

it('tells only that an invoice was voided meanwhile, also when its dialog has closed before', async () => {
  const { id, getToken, press, show, told, troubleAt } = await open('Signs in production');
  const refused = vi.spyOn(window, 'alert').mockReturnValue();
  const late = deferred();
  await press('Record payment');
  await apiPost(`/invoices/${id}/void`, undefined, getToken);
  // Holds back a read that follows the press. The reload below can then close the dialog while the
  // saving is still under way.
  troubleAt(`GET /api/invoices/${id}/payments`, { after: late.promise });
  await press('Save receipt');
  show({ reloadToken: 1 });
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  late.resolve();
  // The reason arrives after the dialog is gone, so it has to come as a toast, and no alert may
  // repeat it.
  await told('This invoice is void.');
  expect(refused).not.toHaveBeenCalled();
});

it('names what is left to pay, and what has been received before it is voided', async () => {
  const { press, user, told } = await open('Signs in production');
  await press('Record payment');
  await user.keyboard('1000');
  await press('Save receipt');
  await told('Payment recorded');
  await screen.findByText('$8,800.00 left');
  await press('Void');
  await screen.findByText('$1,000.00 has been received on it. This cannot be undone.');
});

it('says before an invoice is voided that a payment of the customer is on its way', async () => {
  const { press } = await open('Signs');
  await press('Void');
  await screen.findByText('A payment by the customer is on its way. This cannot be undone.');
});

it('books money that has not arrived yet as unconfirmed, with a reference that the next payment does not get', async () => {
  const { id, getToken, user, press, told, bodies } = await open('Signs in production');
  await press('Record payment');
  await user.type(screen.getByLabelText('Payment reference'), 'Check 7');
  await user.click(screen.getByLabelText('Confirmed funds'));
  await press('Save receipt');
  await told('Payment recorded');
  // The whole proposal of 9,800 is booked, marked as unconfirmed because the box was unticked.
  expect(await getInvoice(id, getToken)).toMatchObject({ payments: [{ amount: 9800, confirmed: false }] });
  expect(bodies.at(-1)).toContain('"Check 7"');
  await press('Record payment');
  // A reference belongs to one payment. Had it been kept, the next payment would carry 'Check 7'
  // as well.
  expect(screen.getByLabelText<HTMLInputElement>('Payment reference').value).toBe('');
});

it('offers a cancelled amount again until the balance changes', async () => {
  const { id, getToken, user, press, show } = await open('Signs in production');
  await press('Record payment');
  await user.keyboard('250');
  await press('Cancel');
  await press('Record payment');
  // A cancelled entry is kept as long as the balance it was typed for is unchanged.
  expect(amountField().value).toBe('250');
  await press('Cancel');
  await apiPost(`/invoices/${id}/payments`, { amount: 250, confirmed: true }, getToken);
  show({ reloadToken: 1 });
  await screen.findByText('Payment received · $250.00');
  await press('Record payment');
  // 9,800 less 250. The remembered 250 is dropped, since it was meant for the old balance.
  expect(amountField().value).toBe('9550');
});

it('closes the payment dialog and drops its answer when another invoice is shown', async () => {
  const { id, idOf, getToken, press, show, trouble, onToast } = await open('Signs in production');
  const answer = deferred<void>();
  // The answer stays open until the page shows another invoice, so that it arrives too late for
  // its dialog.
  trouble('payments', { after: answer.promise });
  await press('Record payment');
  await press('Save receipt');
  show({ invoiceId: idOf('Price tags') });
  await screen.findByText('$240.00');
  answer.resolve();
  // Leaving the invoice does not undo the booking. Waiting for the paid status also makes sure
  // that the payment has been handled before the toasts are checked.
  await waitFor(async () => expect((await getInvoice(id, getToken)).status).toBe('paid'));
  await press('Record payment');
  // The dialog of the second invoice proposes that invoice's own balance, with nothing left over
  // from the first.
  expect(amountField().value).toBe('240');
  expect(onToast).not.toHaveBeenCalled();
});

it('sends a draft with the number that submitting gave it', async () => {
  const { id, getToken, press, told } = await open('Photo edits, rush');
  await apiPut('/approval-chains/invoice', { enabled: false }, getToken);
  await press('Send');
  // A draft has no number yet, so the subject still shows the placeholder. It can be filled only
  // after submitting.
  await screen.findByDisplayValue(/^Invoice \{\{invoice_number\}\} from/);
  await press('Send invoice');
  await told(expect.stringMatching(/^Invoice sent to \S+@/));
  const [{ number }, [sent]] = await Promise.all([getInvoice(id, getToken), listInvoiceSends(id, getToken)]);
  expect(sent?.subject).toContain(`Invoice ${number} from`);
  expect(sent?.message).toContain(`Invoice ${number} for $380.00`);
});

it("speaks of the client's contact only above an address that was filled in", async () => {
  const { id, getToken, user, press, show, troubleAt } = await open('Photo edits, rush');
  await press('Send');
  await screen.findByText(/^The client's contact is filled in\./);
  await press('Cancel');
  // A contact_id of 0 leaves the invoice without a contact, and the failing contact list below
  // leaves no address to fill in.
  await apiPatch(`/invoices/${id}`, { contact_id: 0, notes: 'Without a contact' }, getToken);
  const { company_id } = await getInvoice(id, getToken);
  troubleAt(`GET /api/companies/${company_id}/contacts`, { status: 500 });
  show({ reloadToken: 1 });
  await press('Send');
  await screen.findByText(/^Edit the note, or add people on Cc/);
  await user.type(screen.getByLabelText('To'), 'zoe@x.co');
  // An address typed by the user must not be presented as the client's contact.
  screen.getByText(/^Edit the note, or add people on Cc/);
});

it.each([
  ['Record payment', 'Receipt amount'],
  ['Record payment', 'Payment reference'],
  ['Send reminder', 'Subject'],
])('"%s" is left without a question until something is typed, such as in "%s"', async (button, field) => {
  const { user, press } = await open('Signs in production');
  await press(button);
  // Opening a form with its proposed values must not cause a question on leaving; a single typed
  // character must.
  expect(isAnythingAtStake()).toBe(false);
  await user.type(screen.getByLabelText(field), '7');
  expect(isAnythingAtStake()).toBe(true);
});

it('asks about the text of an invoice that is sent again once it has changed, not when it was only visited', async () => {
  const { press } = await open('Signs in production');
  await press('Resend invoice');
  await screen.findByDisplayValue(/^Invoice INV-/);
  const note = screen.getByLabelText('Note');
  // Leaving the field without a change counts as a visit only.
  fireEvent.blur(note);
  expect(isAnythingAtStake()).toBe(false);
  // The text goes into the element itself, and the input event then tells the page about it.
  note.append('Thank you');
  fireEvent.input(note);
  expect(isAnythingAtStake()).toBe(true);
});

it("sends no invoice before the template's text is there", async () => {
  const { id, getToken, press, troubleAt, told } = await open('Signs in production');
  const answer = deferred<void>();
  troubleAt('GET /api/invoice-template', { after: answer.promise });
  await press('Resend invoice');
  // The address is already there, so the button can only be waiting for the template's text, which
  // is still held back.
  await screen.findByDisplayValue(/^\S+@/);
  const button = screen.getByRole<HTMLButtonElement>('button', { name: 'Send invoice' });
  expect(button.disabled).toBe(true);
  answer.resolve();
  await waitFor(() => expect(button.disabled).toBe(false));
  await press('Send invoice');
  await told(expect.stringMatching(/^Invoice sent to/));
  const [sent] = await listInvoiceSends(id, getToken);
  expect([sent?.subject, sent?.message]).toEqual([
    expect.stringMatching(/^Invoice INV-/),
    expect.stringContaining('Invoice INV-'),
  ]);
});

it('sends an invoice with the receiving account that a colleague has chosen meanwhile', async () => {
  const { id, getToken, press, told } = await open('Signs in production');
  // Nothing is stored when the page loads, so the page's own copy does not know the account chosen
  // next.
  expect((await getInvoice(id, getToken)).stripe_account_row_id).toBeFalsy();
  await apiPatch(`/invoices/${id}`, { stripe_account_row_id: 7 }, getToken);
  await press(/^(Send|Resend invoice)$/);
  await press('Send invoice');
  await told(expect.stringMatching(/^Invoice sent to/));
  // Sending must not replace the colleague's choice with an account taken from that old copy.
  expect((await getInvoice(id, getToken)).stripe_account_row_id).toBe(7);
});

it('leaves an invoice private that a colleague has made private meanwhile', async () => {
  const accessUser: WorkspaceUser = { firstName: 'Ana', lastName: '', email: 'ana@x.co', role: 'Admin' };
  const { id, getToken, press, told } = await open('Signs in production', { accessUser });
  await press('Manage access');
  // The dialog still holds the access from before this change. Saving it untouched must not bring
  // the old visibility back.
  await apiPut(`/invoices/${id}/access`, { visibility: 'private', access: [] }, getToken);
  await press('Save');
  await told('Access saved.');
  expect((await getInvoice(id, getToken)).visibility).toBe('private');
});

it('issues no draft that has changed before it was shown, and mails the new amount to the new contact', async () => {
  const { id, getToken, press, posted, told } = await open('Photo edits, rush');
  await apiPut('/approval-chains/invoice', { enabled: false }, getToken);
  await press('Send');
  await screen.findByDisplayValue(/^Invoice \{\{invoice_number\}\} from/);
  const line = { description: 'Photo edits', qty: 1, unit_price: 990, discount_pct: 0, tax_pct: 0 };
  const companyId = (await getInvoice(id, getToken)).company_id;
  // The contact is created first because the change below needs its id. Amount, due date and
  // recipient then change together.
  const { id: contact_id } = await createContact(companyId, { name: 'Zoe', email: 'zoe@x.co' }, getToken);
  await apiPatch(`/invoices/${id}`, { lines: [line], due_date: '2031-01-08', contact_id }, getToken);
  posted.length = 0;
  await press('Send invoice');
  expect(await dialogError()).toMatch(/^This invoice has changed since you opened it/);
  // The check comes before submitting, so the draft has not been issued either.
  expect(posted).toEqual([]);
  await press('Send invoice');
  await told('Invoice sent to zoe@x.co');
  const [sent] = await listInvoiceSends(id, getToken);
  // Shows that the mail was written anew after the notice: the amount and the due date are the new
  // ones.
  expect(sent?.message).toContain('for $990.00 is attached. It is due on Jan 8, 2031.');
});

/**
 * The colleague acts through the page's own session. What makes the change foreign is that the
 * page did not make it.
 */
type Colleague = { id: number; getToken: Awaited<ReturnType<typeof open>>['getToken'] };
const pays = ({ id, getToken }: Colleague) =>
  apiPost(`/invoices/${id}/payments`, { amount: 9000, confirmed: true }, getToken);
const raises = ({ id, getToken }: Colleague) =>
  apiPatch(`/invoices/${id}`, { lines: [{ description: 'Much more', qty: 1, unit_price: 62_000 }] }, getToken);
/**
 * A minimum of 0 makes the steps apply to invoices of any amount, so an approval that would have
 * been the last one now has another after it.
 */
async function addsApprover({ getToken }: Colleague) {
  const { steps } = await getRawApprovalChain('invoice', getToken);
  const forAll = steps.map((step) => ({ ...step, min_amount: 0 }));
  await apiPut('/approval-chains/invoice', { enabled: true, steps: forAll }, getToken);
}
/**
 * Changes the invoice without touching its amount, so comparing totals alone would miss it.
 */
const setsContact = ({ id, getToken }: Colleague) => apiPatch(`/invoices/${id}`, { contact_id: 0 }, getToken);

type FinalStep = {
  step: string;
  /** The first line of the invoice. */
  invoice: string;
  /** What a colleague does to it meanwhile. */
  colleague: (colleague: Colleague) => Promise<unknown>;
  /** The button that opens a dialog, if the step has one. */
  opener?: string;
  button: string | RegExp;
  /** Absent where the page only hands the decision on. */
  notice?: string;
};

// Each row pairs a final step with a change made behind the page. All go through the same course:
// one press that stops, then one that completes.
it.each<FinalStep>([
  {
    step: 'Void',
    invoice: 'Signs in production',
    colleague: pays,
    opener: 'Void',
    button: 'Void invoice',
    notice: 'Invoice voided',
  },
  { step: 'Approve', invoice: 'Launch', colleague: raises, button: 'Approve' },
  {
    step: 'Approve and issue',
    invoice: 'Pages',
    colleague: setsContact,
    button: /^Approve and issue/,
    notice: 'Invoice approved and issued',
  },
  {
    step: 'Approve, no longer the last',
    invoice: 'Pages',
    colleague: addsApprover,
    button: /^Approve/,
    notice: 'Approved — sent to the next approver',
  },
  {
    step: 'Reject',
    invoice: 'Pages',
    colleague: raises,
    opener: 'Reject',
    button: 'Reject invoice',
    notice: 'Invoice rejected',
  },
  {
    step: 'Delete',
    invoice: 'Photo edits, rush',
    colleague: raises,
    button: 'Delete',
    notice: 'Invoice deleted',
  },
])('"$step" stops once when a colleague has changed the invoice', async (row) => {
  const { invoice, colleague, opener, button, notice } = row;
  // Answers yes to the browser's own question, so that only the page's check can stop the step.
  vi.stubGlobal('confirm', () => true);
  const decide = vi.fn();
  const { id, getToken, user, press, posted, told, show } = await open(invoice, { onApproveMilestone: decide });
  if (opener) await press(opener);
  // Only some of the dialogs have a message field; the text goes in where there is one.
  if (screen.queryByLabelText('Message')) await user.keyboard('Too much');
  await colleague({ id, getToken });
  posted.length = 0;
  // The page may load the change by itself while the dialog is open.
  if (screen.queryByRole('dialog')) show({ reloadToken: 1 });
  await press(button);
  await screen.findByText(/has changed since you opened it/);
  // The stopped press has neither posted anything nor handed the decision to the parent.
  expect([posted, decide.mock.calls]).toEqual([[], []]);
  await press(button);
  // Without a notice the parent takes the decision, so its single call is the sign of success.
  if (notice) await told(notice);
  else await waitFor(() => expect(decide).toHaveBeenCalledOnce());
});

it('lets whoever may approve invoices, but not change them, issue one to the primary account', async () => {
  // The right to approve remains while the right to manage is taken away. The approval may then
  // not depend on first storing an account on the invoice.
  const { id, getToken, press, told } = await open('Pages', { canManage: false });
  await raises({ id, getToken });
  await press(/^Approve and issue/);
  await screen.findByText(/has changed since you opened it/);
  await press(/^Approve and issue/);
  await told('Invoice approved and issued');
  // No account is stored, and that means the primary one, as the account picker's hint says.
  expect((await getInvoice(id, getToken)).stripe_account_row_id).toBeFalsy();
});

it('knows at the second press that the first one has deleted the invoice', async () => {
  vi.stubGlobal('confirm', () => true);
  const { press, troubleAt, told } = await open('Photo edits, rush');
  const standInFetch = fetch;
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    // Both the deletion and the read after it lose their answers, so the page has to report a
    // failure although the invoice is gone. Arranging it only now keeps earlier reads intact.
    if (ask?.method === 'DELETE') for (const method of ['DELETE', 'GET']) troubleAt(`${method} /api${path}`, 'lost');
    return standInFetch(path, ask);
  });
  await press('Delete');
  await screen.findByRole('alert');
  // From here answers arrive again, and the page can see that the invoice no longer exists.
  vi.stubGlobal('fetch', standInFetch);
  await press('Delete');
  await told('Invoice deleted');
});

// Covers both first steps of a draft, sending it and asking for approval. The date is refused
// before the dialog opens, so no text is written in vain.
it.each([
  ['Photo edits, rush', 'Send'],
  ['Launch', 'Ask for approval'],
])('%s: "%s" refuses a due date that has passed, before anything is typed', async (line, button) => {
  const { id, getToken, press, show } = await open(line);
  await apiPatch(`/invoices/${id}`, { due_date: '2026-01-15', terms: 'net_30' }, getToken);
  show({ reloadToken: 1 });
  await screen.findByText('Due 2026-01-15');
  await press(button);
  await screen.findByText(/^The due date, Jan 15, 2026, has passed\./);
  expect(screen.queryByRole('dialog')).toBeNull();
  // The Edit button appears only with a handler. Pressing it clears the refusal, because the date
  // is about to be corrected.
  show({ onEdit() {} });
  await press('Edit');
  expect(screen.queryByText(/^The due date/)).toBeNull();
});

it('makes a draft "Due on receipt" due on the day on which it is sent', async () => {
  const { id, getToken, press, show, told } = await open('Photo edits, rush');
  await apiPut('/approval-chains/invoice', { enabled: false }, getToken);
  // The same past date as in the refusal above, but with these terms the day of sending replaces
  // it.
  await apiPatch(`/invoices/${id}`, { due_date: '2026-01-15', terms: 'due_on_receipt' }, getToken);
  show({ reloadToken: 1 });
  await screen.findByText('Due 2026-01-15');
  await press('Send');
  await press('Send invoice');
  await told(expect.stringMatching(/^Invoice sent to/));
  expect((await getInvoice(id, getToken)).due_date).toBe(localToday());
});

it('gives a draft without a due date the one of its terms as it is submitted, also where it waits for approval', async () => {
  const { id, getToken, press, show } = await open('Photo edits, rush');
  await apiPatch(`/invoices/${id}`, { due_date: null, terms: 'net_15' }, getToken);
  show({ reloadToken: 1 });
  await waitFor(() => expect(screen.queryByText(/^Due 20/)).toBeNull());
  await press('Send');
  await press('Send invoice');
  // The approval chain stays on here, so submitting leads to review and not to a mail. The due
  // date is set all the same.
  await screen.findByText(/^This invoice still needs approval/);
  // Fifteen calendar days from today in local time, matching the terms net_15.
  const due_date = localIsoDate(addCalendarDays(new Date(), 15));
  expect(await getInvoice(id, getToken)).toMatchObject({ status: 'in_review', due_date });
});

it('asks before it issues an invoice whose due date has passed in review', async () => {
  // The first answer is no, which must leave the invoice unissued. The later yes lets the same
  // button finish.
  const confirm = vi.fn((_: string) => false);
  vi.stubGlobal('confirm', confirm);
  const { id, getToken, press, posted, show, told } = await open('Pages');
  await apiPatch(`/invoices/${id}`, { due_date: '2026-01-15', terms: 'net_30' }, getToken);
  show({ reloadToken: 1 });
  await screen.findByText('Due 2026-01-15');
  await press(/^Approve and issue/);
  expect(confirm.mock.lastCall?.[0]).toContain('due on Jan 15, 2026');
  expect(posted).toEqual([]);
  confirm.mockReturnValue(true);
  await press(/^Approve and issue/);
  await told('Invoice approved and issued');
});

it('sends nothing when the submitted draft waits for approval', async () => {
  const { press, posted } = await open('Photo edits, rush');
  await press('Send');
  await press('Send invoice');
  expect((await screen.findByRole('alert')).textContent).toContain('still needs approval before it can be emailed.');
  // The submission went through, but no 'send' followed it, as the invoice still waits for its
  // approver.
  expect(posted).toEqual(['submit']);
});

it('mails no invoice for which a colleague has asked for approval meanwhile', async () => {
  const { id, getToken, press, posted } = await open('Photo edits, rush');
  await press('Send');
  // Stands for the colleague: the invoice goes into review while the mail dialog still shows a
  // draft.
  await submitInvoice(id, getToken);
  posted.length = 0;
  await press('Send invoice');
  expect(await dialogError()).toContain('This invoice has changed since you opened it.');
  await press('Send invoice');
  await screen.findByText(/^This invoice still needs approval before it can be emailed/);
  // The second press posts nothing either, since the page now knows that the invoice is in review.
  expect(posted).toEqual([]);
});

it("names the colleague whose Gmail sends the invoices, and who can choose another mailbox when it can't", async () => {
  const { press, standIn, user } = await open('Signs in production', {}, 'finance+ana@x.co');
  const { getToken } = await testSession(standIn, 'ana@x.co');
  await apiPut('/invoice-template/send-from', { send_via: 'gmail' }, getToken);
  await press('Resend invoice');
  await screen.findByText(/^From ana@x\.co/);
  // The access ends while the dialog is open, so the page learns of it only on sending.
  await apiDelete('/integrations/google', getToken);
  await press('Send invoice');
  await press('Send invoice');
  const line =
    /Google has ended the access\.\s+Invoices go out from .+'s Gmail \(ana@x\.co\)\. An administrator can choose/;
  await waitFor(async () => expect(await dialogError()).toMatch(line));
  await press('Cancel');
  expect(await screen.findAllByText(/Invoices go out from .+'s Gmail/)).toHaveLength(2);
  await user.click(screen.getByRole('tab', { name: 'Files' }));
  const { calls } = vi.spyOn(standIn, 'fetch').mock;
  await user.click(screen.getByRole('tab', { name: 'Activity' }));
  expect(await screen.findAllByText(/Invoices go out from .+'s Gmail/)).toHaveLength(2);
  // The line is shown in two places, yet they may cause at most one request for the template
  // between them.
  expect(calls.filter(([{ url }]) => url.includes('/invoice-template')).length).toBeLessThan(2);
  // The mailbox belongs to the colleague, so this user is not offered a button to reconnect it.
  expect(screen.queryByRole('button', { name: 'Reconnect Google' })).toBeNull();
});

it('gives a copy to the contact who is noted so, and tells that a payment is on its way', async () => {
  const { id, getToken, press, told, bodies, user } = await open('Signs');
  const { company_id } = await getInvoice(id, getToken);
  // The note on the contact is what puts this address on Cc.
  const contact = { name: 'Ira', email: 'ira@x.co', roles: ['Primary'], notes: 'Copy on invoices' };
  await apiPost(`/companies/${company_id}/contacts`, contact, getToken);
  await press('Resend invoice');
  await waitFor(() => expect(screen.getByLabelText('Cc')).toHaveProperty('value', 'ira@x.co'));
  within(screen.getByRole('dialog')).getByText(/Expected to clear around/);
  // Typed after the address that is already filled in. The semicolon separates the two, and the
  // name is dropped, so the request holds two bare addresses joined by a comma.
  await user.type(screen.getByLabelText('Cc'), '; Bo Holm <bo@x.co>');
  await press('Send invoice');
  await told(expect.stringMatching(/^Invoice sent to/));
  expect(bodies.at(-1)).toContain('"cc":"ira@x.co, bo@x.co"');
  await press('Record payment');
  within(screen.getByRole('dialog')).getByText(/Expected to clear around/);
});

it('sends a reminder once after a lost answer, and a second one of the day with the invoice', async () => {
  const { id, getToken, press, trouble, onToast, posted, bodies, user } = await open('Signs in production');
  trouble('reminders/send', 'lost');
  // Each round ends in exactly one toast, the first one despite its lost answer.
  for (const count of [1, 2]) {
    await press('Send reminder');
    await user.click(screen.getByLabelText(/^Copy myself/));
    await press('Send reminder');
    await waitFor(() => expect(onToast).toHaveBeenCalledTimes(count));
  }
  // The closing 'send' is the second reminder of the day, which goes out with the invoice.
  expect(posted).toEqual(['reminders/send', 'reminders/send', 'send']);
  for (const body of bodies) expect(body).toContain('"cc":"ana@x.co"');
  expect(await listInvoiceSends(id, getToken)).toHaveLength(3);
});

it('stops the reminders of an invoice, and resumes them', async () => {
  const { id, getToken, user, press, told } = await open('Signs in production');
  await user.click(screen.getByRole('tab', { name: /^Reminders/ }));
  await press('Stop schedule');
  await told('Reminders stopped');
  await press('Resume');
  await told('Reminders resumed');
  expect((await getInvoice(id, getToken)).reminders_stopped).toBe(false);
});

it('refuses to approve an invoice that has changed, and shows the change', async () => {
  const { id, getToken, press, told } = await open('Pages');
  // The first press also gives the invoice its receiving account; the second meets the server's own check.
  for (const to of ['bea@x.co', 'cleo@x.co']) {
    // Submitting again changes who was asked but not the amount. The button keeps its label, yet
    // the approval has to stop.
    await apiPost(`/invoices/${id}/submit`, { to, subject: 'Again' }, getToken);
    await press(/^Approve and issue \$4,300\.00/);
    // The new addressee must appear together with the notice, so that the next press is made with
    // the change in view.
    await screen.findByText(`Submitted to ${to}.`);
    await screen.findByText(/has changed since you opened it/);
  }
  await press(/^Approve and issue/);
  await told('Invoice approved and issued');
});

it('names the amount that the invoice has then, in its own currency, to those who approve it', async () => {
  const { id, getToken, user, press, bodies, told } = await open('Booking');
  await press('Ask again');
  await user.type(screen.getByLabelText('To'), 'bea@x.co');
  // The currency changes while the request is being written, so the text prepared with the old one
  // may not go out.
  await apiPatch(`/invoices/${id}`, { currency: 'JPY' }, getToken);
  await press('Send approval request');
  expect(await dialogError()).toMatch(/^This invoice has changed since you opened it/);
  await press('Send approval request');
  await told('Asked for approval');
  // The same figure in yen, without decimals. The button label is checked against the same invoice
  // below.
  expect(bodies.at(-1)).toContain('(¥9,800)');
  expect(approveButtonLabel(await getInvoice(id, getToken))).toContain('Approve and issue ¥9,800 to');
});

it('names the approval chain, and without one lets whoever is asked decide', async () => {
  const { id, getToken, user, press, standIn, told, troubleAt } = await open('Launch');
  await press('Ask for approval');
  await screen.findByText(/^Approval chain: .+\. Others get the email only\.$/);
  await press('Cancel');
  // The dialog has to open even when the chain cannot be read, and must say so instead of claiming
  // that there is none.
  troubleAt('/api/approval-chains/invoice', { status: 500 });
  await press('Ask for approval');
  await screen.findByText('The approval chain could not be loaded. Check who has to approve.');
  await press('Cancel');
  await apiPut('/approval-chains/invoice', { enabled: false }, getToken);
  await press('Ask for approval');
  await screen.findByText(/^Choose who should approve this invoice/);
  await user.type(screen.getByLabelText('To'), 'finance+ana@x.co, business+ana@x.co');
  await press('Send approval request');
  await told('Asked for approval');
  // One of the two people asked. With the chain off, being asked is what gives the right to
  // decide.
  const asked = await testSession(standIn, 'business+ana@x.co');
  expect((await getInvoice(id, asked.getToken)).can_decide).toBe(true);
  // Whoever sent the request does not gain that right by it.
  expect((await getInvoice(id, getToken)).can_decide).toBe(false);
});

it('asks for approval with a copy to those on Cc and to oneself', async () => {
  const { user, press, told, bodies } = await open('Booking');
  await press('Ask again');
  await user.type(screen.getByLabelText('To'), 'Bea Aas <bea@x.co>');
  await user.type(screen.getByLabelText('Cc'), 'Cleo Lund <cleo@x.co>');
  await user.click(screen.getByLabelText(/^Copy myself/));
  await press('Send approval request');
  await told('Asked for approval');
  // Names are stripped from both fields. The copy to oneself travels as a flag and is not added to
  // Cc.
  expect(JSON.parse(bodies.at(-1) ?? '')).toMatchObject({ to: 'bea@x.co', cc: 'cleo@x.co', send_me_a_copy: true });
});

it('does not call a failed second request for approval sent', async () => {
  const { user, press, trouble } = await open('Booking');
  await press('Ask again');
  await user.type(screen.getByLabelText('To'), 'bea@x.co');
  // 'Ask again' is offered only on an invoice that is in review already. Its status therefore
  // cannot show whether this second request went through.
  trouble('submit', { status: 500 });
  await press('Send approval request');
  expect(await dialogError()).toBe('Trouble: 500');
});

it('lets the approver of a milestone send it back', async () => {
  // The refusal buttons of a milestone appear for an approver who may not manage, hence both
  // props.
  const { id, getToken, user, press, told } = await open('Launch', { canManage: false, onApproveMilestone() {} });
  await press('Request changes');
  await user.keyboard('Not live yet');
  await press('Send back for changes');
  await told('Changes requested');
  const { status, approval_decisions: decisions } = await getInvoice(id, getToken);
  expect([status, decisions?.at(-1)?.comment]).toEqual(['changes_requested', 'Not live yet']);
});

it('shows an approved milestone as issued without waiting for a reload', async () => {
  const { id, getToken, press, show } = await open('Launch');
  // The parent's handler makes the decision, and no new reloadToken follows. The page itself has
  // to fetch the issued invoice with its number.
  show({ onApproveMilestone: () => decideApproval(`milestone-${id}`, { decision: 'approved' }, getToken) });
  await press('Approve');
  await screen.findByRole('heading', { name: /^INV-/ });
});

it('shows the lines of an approved invoice, and saves the receiving account that is chosen', async () => {
  const { id, getToken, user, show } = await open('Pages laid out');
  const invoice = await getInvoice(id, getToken);
  const [line] = invoice.lines ?? [];
  const stripe_accounts = [...(invoice.stripe_accounts ?? []), { id: 7, nickname: 'Savings', primary: false }];
  const patches: unknown[] = [];
  const standInFetch = fetch;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    if (path !== `/invoices/${id}`) return standInFetch(path, ask);
    if (ask?.method === 'PATCH') patches.push(JSON.parse(String(ask.body)));
    // No account is stored until a PATCH has arrived, which is how the hint changes from the
    // default to a recorded choice.
    const stripe_account_row_id = patches.length > 0 ? 7 : null;
    const lines = [{ ...line, amount: 8000 }];
    return Response.json({ ...invoice, status: 'approved', stripe_accounts, stripe_account_row_id, lines });
  });
  show({ reloadToken: 1 });
  await screen.findByText(/Primary is used if you leave this as is/);
  // Quantity 96 at 85 would come to 8,160. The row must show the stored 8,000 instead. The cells
  // run together because textContent puts nothing between them.
  expect(screen.getByRole('row', { name: /^Pages laid out/ }).textContent).toMatch(/96\$85\.00.*\$8,000\.00$/);
  await user.click(screen.getByLabelText('Account that receives this invoice'));
  await user.click(await screen.findByRole('option', { name: 'Savings' }));
  await screen.findByText(/Changes are recorded in Activity/);
  // One save, holding the account alone, so that no other field is written back from the page.
  expect(patches).toEqual([{ stripe_account_row_id: 7 }]);
});

it('names the document that was signed, which may be another than the invoice', async () => {
  const { id, user } = await open('Signs in production');
  const signed = { filename: 'Order 7.pdf', signature_status: 'signed', created_at: '2026-03-04T12:00:00' };
  const standInFetch = fetch;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) =>
    path.startsWith('/files/library')
      ? Response.json([{ ...signed, id: 1, subject_type: 'invoice', subject_id: id }])
      : standInFetch(path, ask),
  );
  await user.click(screen.getByRole('tab', { name: 'Files' }));
  // The file name comes from the library and not from the invoice. 'Signed' is the label in front
  // of it, joined without a space in textContent.
  expect((await screen.findByText(/Order 7\.pdf/)).textContent).toBe('SignedOrder 7.pdf · Mar 4, 2026');
});

it('records and resolves a dispute, then voids the invoice', async () => {
  const { user, press, told } = await open('Signs in production');
  await press('Record dispute');
  // Enter submits the reason, and the spaces around it are trimmed before it is shown.
  await user.type(screen.getByPlaceholderText('What the customer disputes (optional)'), ' Too many {Enter}');
  await screen.findByText(/^Disputed since \w+ \d+, \d{4}: Too many$/);
  await press('Resolve dispute');
  await told('Dispute resolved');
  await press('Void');
  await press('Void invoice');
  await told('Invoice voided');
  expect(screen.queryByRole('button', { name: 'Record payment' })).toBeNull();
});

it('shows the promise that a colleague has recorded before it replaces it', async () => {
  const { id, getToken, press, told } = await open('Signs in production');
  await press('Record promise to pay');
  fireEvent.change(screen.getByLabelText('Promised by'), { target: { value: '2031-01-20' } });
  // Recorded while the form holds another date. The first save has to show this promise, and only
  // the second one replaces it.
  await apiPost(`/invoices/${id}/promise`, { promise_on: '2031-02-03', note: 'Theirs' }, getToken);
  await press('Save promise');
  await screen.findByText(/^This invoice has changed since you opened it/);
  await screen.findByText('Promised to pay by Feb 3, 2031: Theirs');
  await press('Save promise');
  await told('Promise recorded');
  // The same rule applies to clearing: a promise that the user has not seen is shown before it can
  // be removed.
  await apiPost(`/invoices/${id}/promise`, { promise_on: '2031-02-04', note: '' }, getToken);
  await press('Clear promise');
  await screen.findByText('Promised to pay by Feb 4, 2031');
  await press('Clear promise');
  await told('Promise cleared');

  await press('Record promise to pay');
  fireEvent.change(screen.getByLabelText('Promised by'), { target: { value: '2031-01-20' } });
  expect(isAnythingAtStake()).toBe(true);
  // Pressing the button again closes the form, and the typed date no longer counts as something to
  // lose.
  await press('Record promise to pay');
  expect(isAnythingAtStake()).toBe(false);
});

it.each([
  ['Price tags', true],
  ['Site survey', false],
])('a request to finish paying %s opens the reminder: %s', async (description, opens) => {
  const takeFinishPayingRequest = vi.fn();
  await open(description, { takeFinishPayingRequest });
  // The request is taken exactly once in both cases, also where no reminder opens, so it cannot
  // come up again later.
  await waitFor(() => expect(takeFinishPayingRequest).toHaveBeenCalledOnce());
  await waitFor(() => expect(screen.queryByDisplayValue(/^Finish paying INV-/) !== null).toBe(opens));
});

it.each([true, false])(
  'loads the paper once for each revision, and keeps the old one until then (known to have one: %s)',
  async (hasPaper) => {
    // Knowing beforehand that a paper exists must not lead to a second load, so both cases expect
    // the same counts.
    const { id, getToken, show, papers, troubleAt } = await open('Signs in production', { hasPaper });
    const first = await screen.findByTitle('Invoice');
    expect(screen.queryByText('Loading the paper…')).toBeNull();
    // Scripts are not allowed in the frame, while links in the paper may still open windows that
    // are free of its limits.
    expect(first.getAttribute('sandbox')).toBe('allow-popups allow-popups-to-escape-sandbox');
    expect(papers).toHaveLength(1);

    await apiPost(`/invoices/${id}/payments`, { amount: 100, confirmed: true }, getToken);
    const answer = deferred<void>();
    // Holds the new paper back, so the time between the two revisions can be looked at.
    troubleAt(`GET /api/invoices/${id}/preview`, { after: answer.promise });
    show({ hasPaper, reloadToken: 1 });
    await screen.findByText('Payment received · $100.00');
    // The very same element is still there although the page already lists the payment, so the
    // frame was neither emptied nor rebuilt.
    expect(screen.getByTitle('Invoice')).toBe(first);
    answer.resolve();
    await waitFor(() => expect(screen.getByTitle('Invoice')).not.toBe(first));
    // One load for each of the two revisions, and none for the renders in between.
    expect(papers).toHaveLength(2);
  },
);
