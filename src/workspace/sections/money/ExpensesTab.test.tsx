import { act, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { StrictMode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../../auth/AuthProvider';
import { listExpenseReports, markExpenseReportPaid } from '../../../expenses/expense-api';
import type { ExpenseReview } from '../../../expenses/expense-report';
import { useExpenseFilters } from '../../../expenses/use-expense-filters';
import { registerConfirmAsk } from '../../../kit/pop-ups/ask';
import { registerTell } from '../../../kit/pop-ups/tell';
import { addComment } from '../../../records/comments/comment-api';
import { reload } from '../../lists/loader';
import { go } from '../../place/go';
import { openExpense, openSection } from '../../place/steps';
import { createStarter } from '../../start';
import { createWorkspace, takeSession, WorkspaceProvider } from '../../workspace';
import { ExpensesTab } from './ExpensesTab';

// Vitest lifts this call above the imports, so the modules imported here already see the changed
// setting. The rest of the settings module stays as it is.
vi.mock('../../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

let standIn: ReturnType<typeof createStandIn>;
/**
 * Does nothing until `open` replaces it, so `afterEach` can call it even if a test fails before
 * that.
 */
let stop = () => {};

beforeEach(() => {
  standIn = createStandIn();
  // Says yes to media queries that contain `min-width` and no to others, so the tab is laid out
  // for a wide screen. The `EventTarget` supplies the listener methods for code that watches a
  // query.
  vi.stubGlobal('matchMedia', (query: string) =>
    Object.assign(new EventTarget(), { matches: query.includes('min-width') }),
  );
  // Relative paths gain the origin and `/api`, so `/expense-reports` arrives as
  // `/api/expense-reports`; paths that start with `http` stay whole. `standIn.fetch` is looked up
  // at each call, which is why a test can spy on it or replace it later.
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask)),
  );
});
// Stops what `open` started while the stubbed `fetch` is still in place. Only stubbed globals are
// put back here; spies and registered handlers are not covered by this call.
afterEach(() => {
  stop();
  vi.unstubAllGlobals();
});

/**
 * `useExpenseFilters` is a hook, so it needs a component around the tab to be called in.
 */
function Tab() {
  return <ExpensesTab expenseFilters={useExpenseFilters()} />;
}

/**
 * An empty `number` matches no report, so the tab shows the list or whatever the query asks for.
 * The returned `reports` asks the server afresh at each call, and `notice` is a function too, so
 * that `expect.poll` can read the state again and again.
 */
async function open(query: string, { email = 'ana@x.co', number = '' } = {}) {
  const { getToken, getMe } = await testSession(standIn, email);
  const user = { email, displayName: 'Ana' };
  // Only these three fields are filled in; the cast covers the rest of the context's type.
  const session = { user, me: await getMe(), getToken } as unknown as AuthContextValue;
  const w = createWorkspace(session, new URL(`${TEST_ORIGIN}/app/money?${query}`));
  stop = createStarter(w)();
  const reports = () => listExpenseReports(getToken);
  // Tests name a report by its number, and the id is looked up here. The move comes before the
  // render, so the report is selected from the first drawing.
  const wanted = (await reports()).find((report) => report.number === number);
  if (wanted) go(w, openExpense(wanted.id));
  // In development, StrictMode runs effects, cleans them up and runs them again on mounting. An
  // effect that creates something or uses something up therefore has to stand being run twice.
  render(
    <StrictMode>
      <AuthContext value={session}>
        <WorkspaceProvider value={w}>
          <Tab />
        </WorkspaceProvider>
      </AuthContext>
    </StrictMode>,
  );
  return { w, reports, notice: () => w.getState().notice?.message };
}

/**
 * Waits for the button to appear. A string name must match the whole accessible name, so "Pay"
 * does not find "Notify for payment", and two matches make the query fail.
 */
const button = (name: string) => screen.findByRole<HTMLButtonElement>('button', { name });
const press = async (name: string) => userEvent.click(await button(name));

it('starts one draft, even when the answer is lost, and closes the wizard on leaving', async () => {
  // The lost answer and the second run of effects under StrictMode are two occasions for a second
  // draft to be made.
  standIn.next('POST /api/expense-reports', 'lost');
  const { w, reports } = await open('new=expense');
  await screen.findByRole('dialog', { name: 'New expense report' });
  // The drafts are counted only after the preparation has ended. Counted earlier, a second draft
  // might still be on its way. The count comes from the server, since the screen would show one
  // wizard either way.
  await expect.poll(() => screen.queryByText('Preparing expense report…')).toBeNull();
  expect((await reports()).filter(({ status }) => status === 'draft')).toHaveLength(1);
  act(() => go(w, openSection('home')));
  expect(w.getState().place.expenseWizard).toBeNull();
});

it('keeps the files beside a damaged archive', async () => {
  await open('new=expense');
  // One file that can't be opened must not take the others with it: the error names `bad.zip`,
  // while `a.jpg` is still listed with its own remove button.
  await userEvent.upload(await screen.findByLabelText('Receipt files'), [
    new File(['no archive'], 'bad.zip'),
    new File(['x'], 'a.jpg'),
  ]);
  await screen.findByText('Could not open bad.zip. Check that it is a valid ZIP.');
  await button('Remove a.jpg');
});

it('a new report is private from the start when that was chosen', async () => {
  const { reports } = await open('new=expense');
  // The total in the text is what the receipt is read as: 5.00 becomes "est. $5.00" on screen and
  // `total_usd: 5` on the server.
  await userEvent.upload(await screen.findByLabelText('Receipt files'), new File(['Postage\nTotal 5.00'], 'post.txt'));
  await press('Private');
  await press('Continue to review');
  await screen.findByText('1 included · est. $5.00');
  // `toMatchObject` compares the length of an array too, so there must be exactly one private
  // report, not merely one among others.
  expect((await reports()).filter(({ visibility }) => visibility === 'private')).toMatchObject([{ total_usd: 5 }]);
});

it('attaches each of three receipts once, although the middle one is refused at first', async () => {
  await open('new=expense');
  const files = ['Taxi', 'Hotel', 'Lunch'].map((name) => new File([`${name}\nTotal 5.00`], `${name}.txt`));
  await userEvent.upload(await screen.findByLabelText('Receipt files'), files);
  // Keeps the stub from `beforeEach`, so the new one can hand on what it doesn't refuse.
  const { fetch } = globalThis;
  const attached: string[] = [];
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    // `push` runs only for receipt paths and returns the new length, so exactly the second receipt
    // request is refused, whatever other requests come between.
    const isRefused = /\/receipts\/\d+$/.test(path) && attached.push(path) === 2;
    return isRefused ? Response.json({ detail: 'Out of order.' }, { status: 422 }) : fetch(path, ask);
  });
  await press('Continue to review');
  await screen.findByText('Out of order.');
  await press('Continue to review');
  await screen.findByText('3 included · est. $15.00');
  // The first pass sends Taxi, then Hotel, which is refused, and stops there. The second pass
  // begins with Hotel again and goes on to Lunch, which makes four requests. The third entry is
  // skipped here and must equal the second. Three receipts of 5.00 give the $15.00.
  const [taxi, hotel, , lunch] = attached;
  expect(attached).toEqual([taxi, hotel, hotel, lunch]);
});

it('refuses to confirm an amount that is no number', async () => {
  await open('', { number: 'EXP-106' });
  await press('Continue review');
  // With two points, this can't be read as a number whatever the field held before. The
  // confirmation has to stop and name the receipt.
  await userEvent.type(
    within(await screen.findByRole('listitem', { name: 'Tern Cabs.pdf' })).getByLabelText('Amount'),
    '.5.',
  );
  await press('Confirm and create Excel');
  await screen.findByText(/^The amount of Tern Cabs can't be read\./);
});

it('keeps a correction however the review is left, and stays while it can not be saved', async () => {
  const { w, reports } = await open('', { number: 'EXP-106' });
  await press('Continue review');
  // Finds the field anew at each use, so a redrawn row can't leave the test typing into an old
  // element.
  const amount = async () =>
    within(await screen.findByRole('listitem', { name: 'Tern Cabs.pdf' })).getByLabelText('Amount');
  await userEvent.clear(await amount());
  await userEvent.type(await amount(), '22.22');
  const { id = 0 } = (await reports()).find(({ number }) => number === 'EXP-106') ?? {};
  // Refuses the next save only. Leaving by "Expenses" runs into it and stays in the review with
  // the message; leaving by the menu afterwards saves and gets through.
  standIn.next(`PUT /api/expense-reports/${id}/review`, { status: 422, detail: 'Out of order.' });
  await press('Expenses');
  await screen.findByText('Out of order.');
  act(() => go(w, openSection('home')));
  await expect.poll(() => w.getState().place.nav).toBe('home');
  // The corrected 22.22 and 31.20 for the rest make 53.42. `Tab` is drawn whatever section the
  // place names, so the list can still be read after the move to home.
  await screen.findByText('$53.42');
});

it('leads back from a review to its report', async () => {
  const { w } = await open('', { number: 'EXP-106' });
  // Remembered before the review opens, because the way back has to restore the same selection.
  const { selectedExpenseId } = w.getState().place;
  await press('Continue review');
  await screen.findByRole('heading', { name: 'Review expenses' });
  await press('Expenses');
  await expect.poll(() => w.getState().place).toMatchObject({ expenseWizard: null, selectedExpenseId });
});

it('claims a foreign receipt in dollars beside the miles, and nothing that is forbidden or unticked', async () => {
  const { reports } = await open('', { number: 'EXP-106' });
  const { id, review } = (await reports()).find(({ number }) => number === 'EXP-106') ?? {};
  // Three receipts are made from one row: a foreign one of 5000 that counts as 33.50 dollars, a
  // blocked one that arrives ticked, and one that the test unticks below.
  const row = { ...review?.receipts?.[0], include: true };
  const receipts = [
    { ...row, id: 1, amount: 5000, amount_usd: 33.5, has_wine: true, include_wine: true },
    { ...row, id: 2, blocked: true },
    { ...row, id: 3, filename: 'Own lunch.pdf' },
  ];
  const entered = { mileage: [{ miles: 12 }], manual_entries: [{ amount: 4 }] };
  const sent: ExpenseReview[] = [];
  // Records the body of each PUT, and changes only the answer for the single report, whose review
  // then carries the rows above. The body is put into a string because its type allows more than
  // text.
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    if (ask?.method === 'PUT') sent.push(JSON.parse(`${ask.body}`));
    const answer = await standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
    if (path !== `/expense-reports/${id}`) return answer;
    return Response.json({ ...(await answer.json()), receipts: [], review: { ...entered, receipts } });
  });
  await press('Continue review');
  for (const name of [/^Include Own lunch/, /^Include wine/]) {
    await userEvent.click(await screen.findByRole('checkbox', { name }));
  }
  // Only the first row is left, with its dollar amount: neither the 5000 nor the 12 miles or the
  // manual 4 enter this figure.
  await screen.findByText('1 included · est. $33.50');
  await press('Save for later');
  // The blocked row goes out as not included although it came in ticked. The mileage and the
  // manual entry must go back unchanged, and the array of one also proves that the review was
  // saved once.
  const claims = [{ include: true, include_wine: false }, { include: false }, { include: false }];
  await expect.poll(() => sent).toMatchObject([{ ...entered, receipts: claims }]);
});

it('names a receipt that was added but not read, and reads it alone', async () => {
  const { reports } = await open('', { number: 'EXP-106' });
  await press('Continue review');
  await press('Add receipts');
  await userEvent.upload(await screen.findByLabelText('Receipt files'), new File(['Postage\nTotal 5.00'], 'post.txt'));
  const { id = 0 } = (await reports()).find(({ number }) => number === 'EXP-106') ?? {};
  // Only the reading is refused, and the upload before it goes through. The report then holds a
  // receipt without read values, which has to be named as missing from the total.
  standIn.next(`POST /api/expense-reports/${id}/extract`, { status: 422, detail: 'Out of order.' });
  await press('Upload and extract');
  await screen.findByText('Out of order.');
  await press('Cancel');
  await screen.findByText(/^Not read and not in the total: post.txt/);
  await press('Try again');
  await screen.findByRole('listitem', { name: 'post.txt' });
  // After the second reading has put the receipt in the list, the warning must be gone as well.
  expect(screen.queryByText(/^Not read/)).toBeNull();
});

it('deletes no report to which the phone has added a receipt since', async () => {
  // Answers yes to each question whether to go on, so pressing "Delete" leads straight to the
  // request.
  registerConfirmAsk(async () => true);
  const { notice, reports } = await open('', { number: 'EXP-106' });
  // The report must be on screen with its first total before `fetch` is replaced; otherwise the
  // changed total would be the one shown, and there would be no difference to find.
  await button('Delete');
  const { id } = (await reports()).find(({ number }) => number === 'EXP-106') ?? {};
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const answer = await standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
    // An answer with status 204 has no body, so reading it as JSON would throw. It is passed on as
    // it is.
    if (path !== `/expense-reports/${id}` || answer.status === 204) return answer;
    return Response.json({ ...(await answer.json()), total_usd: 349.2 });
  });
  await press('Delete');
  await screen.findByText('$349.20');
  expect(notice()).toBe('This report has changed since you opened it. Look at it again.');
  // The new total has been on screen since the refusal, so the same press now deletes the report.
  await press('Delete');
  await expect.poll(notice).toBe('Expense report EXP-106 deleted');
});

it('finds at the next press that a report is deleted, when the answer was lost', async () => {
  registerConfirmAsk(async () => true);
  const { notice } = await open('', { number: 'EXP-106' });
  await button('Delete');
  let isDown = false;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const answer = isDown ? undefined : await standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
    isDown ||= ask?.method === 'DELETE' && answer?.status === 204;
    if (isDown || !answer) throw new TypeError('Failed to fetch');
    return answer;
  });
  await press('Delete');
  await expect.poll(notice).toMatch(/can't be reached/);
  isDown = false;
  // The report no longer exists, and this press has to end in the notice of a deletion, not in an
  // error.
  await press('Delete');
  await expect.poll(notice).toBe('Expense report EXP-106 deleted');
});

it('approves and pays nothing but the amount that was shown', async () => {
  const { notice, reports } = await open('', { number: 'EXP-105' });
  await button('Approve');
  const { id } = (await reports()).find(({ number }) => number === 'EXP-105') ?? {};
  const asked: string[] = [];
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    asked.push(`${ask?.method ?? 'GET'} ${path}`);
    const answer = await standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
    // Only the read of this report gets another total. Other requests, including the approval,
    // pass unchanged.
    if (asked.at(-1) !== `GET /expense-reports/${id}`) return answer;
    return Response.json({ ...(await answer.json()), total_usd: 2742.6 });
  });
  await press('Approve');
  await screen.findByText('$2,742.60');
  expect(notice()).toBe('This report has changed since you opened it. Look at it again.');
  // The first press may only have read. The approval goes out at the second press, when the amount
  // on screen is the one that the server gives.
  expect(asked.filter((request) => request.startsWith('POST'))).toEqual([]);
  await press('Approve');
  await expect.poll(notice).toBe('Expense report approved');
});

it('opens a receipt in a tab and saves the Excel form without one, at the addresses that the report has now', async () => {
  const { reports } = await open('', { number: 'EXP-104' });
  await button('Download');
  const now = (await reports()).find(({ number }) => number === 'EXP-104');
  const receipts = now?.receipts.map((receipt) => ({ ...receipt, download_url: 'https://files.x.co/receipt' }));
  // Gives one answer to every request, so it serves both as the report with new addresses and as
  // the content of the form. The typed parameter lets the test read the address from `lastCall`.
  const fetch = vi.fn(async (_: string) =>
    Response.json({ ...now, receipts, workbook_download_url: 'https://files.x.co/form' }),
  );
  vi.stubGlobal('fetch', fetch);
  const opened = vi.spyOn(window, 'open').mockReturnValue(null);
  // Saving works through a click on a link. The mock keeps the page from navigating, and its
  // `contexts` hold the clicked link, from which the file name can be read.
  const saved = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
  await press('Download');
  await expect.poll(() => saved.mock.contexts).toMatchObject([{ download: 'EXP-104.xlsx' }]);
  saved.mockRestore();
  expect(fetch.mock.lastCall?.[0]).toBe('https://files.x.co/form');
  // The form must be fetched and saved without a tab; the receipt below takes the other way,
  // through `window.open`.
  expect(opened).not.toHaveBeenCalled();
  await press('Tern Cabs.pdf Open');
  await expect.poll(() => opened.mock.lastCall?.[0]).toBe('https://files.x.co/receipt');
});

it('tells those who are named in the list of a mail program that a report is ready to pay', async () => {
  const { notice } = await open('', { number: 'EXP-103' });
  await press('Notify for payment');
  await userEvent.clear(screen.getByLabelText('To'));
  // A semicolon parts the two recipients here, while the comma in the quoted name below belongs to
  // that name and must not split it.
  await userEvent.type(screen.getByLabelText('To'), 'Finn Berg <finance+ana@x.co>; ira@y.co');
  await userEvent.type(screen.getByLabelText('Cc'), '"Lindt, Bea" <business+ana@x.co>');
  await press('Send payment notice');
  await expect.poll(notice).toMatch(/^Payment notice sent .*Finn Berg/);
  // The last three messages are the two from "To" and then the one from "Cc", each with the bare
  // address and without the name.
  expect(standIn.messages.slice(-3).map(({ to }) => to)).toEqual(['finance+ana@x.co', 'ira@y.co', 'business+ana@x.co']);
});

it('asks nobody to pay a report that a colleague has paid meanwhile', async () => {
  const { reports } = await open('', { number: 'EXP-103' });
  await press('Notify for payment');
  const { id = 0 } = (await reports()).find(({ number }) => number === 'EXP-103') ?? {};
  const { getToken } = await testSession(standIn, 'ana@x.co');
  // Pays the report past the screen, which still shows it as unpaid. The spy comes after this, so
  // this request isn't counted with those of the tab.
  await markExpenseReportPaid(id, { email_claimant: false, send_me_a_copy: false }, getToken);
  const fetch = vi.spyOn(standIn, 'fetch');
  const tell = vi.fn();
  registerTell(tell);
  await press('Send payment notice');
  await screen.findByText('paid');
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(tell.mock.calls.flat().join()).toContain('This report has changed since you opened it.');
  // The cleanup after each test doesn't take this handler away, so the test does it itself.
  registerTell(null);
  expect(fetch.mock.calls.filter(([{ method }]) => method === 'POST')).toEqual([]);
});

it('shows in the open list what a colleague has paid, once a notice tells of it', async () => {
  const { w, reports } = await open('');
  const row = async () => (await screen.findByText('EXP-103')).closest('tr')?.textContent;
  expect(await row()).not.toMatch(/paid/i);
  const { id = 0 } = (await reports()).find(({ number }) => number === 'EXP-103') ?? {};
  const { getToken } = await testSession(standIn, 'ana@x.co');
  await markExpenseReportPaid(id, { email_claimant: false, send_me_a_copy: false }, getToken);
  // Stands for the arrival of a notice: it has the approvals read again, and the open list
  // follows.
  act(() => reload(w, 'approvals'));
  await expect.poll(row).toMatch(/paid/i);
});

it.each([
  ['the button', () => press('Expenses')],
  ['Back in the browser', () => window.history.back()],
])('reads the list once on the way back from a report that was open for long, by %s', async (_, goBack) => {
  // The list is drawn first and the report opened from there, so there is a list to go back to.
  const { w, reports } = await open('');
  await screen.findByText('EXP-103');
  const { id = 0 } = (await reports()).find(({ number }) => number === 'EXP-103') ?? {};
  act(() => go(w, openExpense(id)));
  await button('Pay');
  const fetch = vi.spyOn(standIn, 'fetch');
  // The argument is worked out while the spy still passes calls through, so the clock jumps 61
  // seconds ahead of the real time and then stands still.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 61_000);
  await goBack();
  await screen.findByText('EXP-104');
  // Waits until the approvals have been read as well, because their reading could set off a second
  // read of the list.
  await expect.poll(() => w.getState().lists.approvals.state).toBe('ready');
  // The address must end with the path of the list, so reads of a single report don't count.
  expect(fetch.mock.calls.filter(([{ url }]) => url.endsWith('/expense-reports'))).toHaveLength(1);
  // The shifted clock is a spy and not a stubbed global, so it has to be put back here.
  vi.restoreAllMocks();
});

it('shows on the open report what a colleague has commented, once a notice tells of it', async () => {
  const { w, reports } = await open('', { number: 'EXP-103' });
  await userEvent.click(await screen.findByRole('tab', { name: /^Comments/ }));
  const { id = 0 } = (await reports()).find(({ number }) => number === 'EXP-103') ?? {};
  const { getToken } = await testSession(standIn, 'ana@x.co');
  await addComment('expense_report', id, 'Paid by card.', getToken);
  // The open report gets the same signal as the list and must read its comments again, with the
  // tab "Comments" staying open.
  act(() => reload(w, 'approvals'));
  await screen.findByText('Paid by card.');
});

it('does not take an approval chain that could not be read for none', async () => {
  await open('', { number: 'EXP-106' });
  // The requests for approval chains fail while everything else works. The dialog must then say
  // that the chain is unknown, since an empty one would mean that nobody has to approve.
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    path.startsWith('/approval-chains/')
      ? Promise.resolve(Response.json({}, { status: 500 }))
      : standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
  );
  await press('Continue review');
  await press('Confirm and create Excel');
  await press('Notify for approval');
  await screen.findByText('The approval chain could not be loaded. Check who has to approve.');
});

it('tells no disabled colleague that a report is ready to pay', async () => {
  const { w } = await open('', { number: 'EXP-103' });
  await button('Notify for payment');
  // Changes the members in the workspace only, not on the server. The field "To" must then be
  // filled in without the member from Finance.
  act(() =>
    w.setState(({ data }) => ({
      data: {
        ...data,
        teamMembers: data.teamMembers.map((member) =>
          member.role === 'Finance' ? { ...member, status: 'Disabled' as const } : member,
        ),
      },
    })),
  );
  await press('Notify for payment');
  expect(screen.getByLabelText<HTMLInputElement>('To').value).toBe('ana@x.co, admin+ana@x.co');
});

it('calls Gmail not connected only if it knows that', async () => {
  // The original is taken out first, because the wrapper would otherwise call itself.
  const { fetch } = standIn;
  standIn.fetch = async (ask) =>
    ask.url.endsWith('/integrations/google') ? Response.json({}, { status: 500 }) : fetch(ask);
  await open('', { number: 'EXP-103' });
  await press('Notify for payment');
  await screen.findByText(/^Sends in your name, with a link/);
  // A failed status says nothing about the connection, so the dialog keeps to the ordinary way of
  // sending and makes no offer of Gmail.
  expect(screen.queryByRole('button', { name: 'Send from my Gmail instead' })).toBeNull();
});

it('turns "Pay" off without a bank, and marks the report paid after a refusal', async () => {
  const { notice } = await open('', { number: 'EXP-103' });
  expect((await button('Pay')).disabled).toBe(true);
  await screen.findByText('No bank for reimbursements');
  await press('Mark as paid');
  // Refuses one request, whichever comes next, and then falls back to the stub. It is set after
  // the dialog has opened, so that the refusal meets the confirmation.
  vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(Response.json({ detail: 'Not now.' }, { status: 409 }));
  await press('Confirm paid');
  await expect.poll(notice).toBe('Not now.');
  // Pressing again works only because the dialog stays open after the refusal.
  await press('Confirm paid');
  await expect.poll(notice).toBe('Marked as paid · claimant notified');
  await screen.findByText('paid');
  expect(screen.queryByRole('dialog')).toBeNull();
});

it('leaves "Pay" on when the answer says nothing about the bank of the claimant', async () => {
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const answer = await standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
    if (!/^\/expense-reports\/\d+$/.test(path)) return answer;
    // JSON leaves out a field that is undefined, so the answer lacks it altogether. Missing must
    // not be taken for false, which would turn the button off.
    return Response.json({ ...(await answer.json()), claimant_payouts_ready: undefined });
  });
  await open('', { number: 'EXP-104' });
  expect((await button('Pay')).disabled).toBe(false);
});

it('pays what the question names, and asks for no second payment in QuickBooks', async () => {
  const { notice } = await open('', { number: 'EXP-104' });
  await press('Pay');
  // The name of the question must carry the amount. The buttons are then looked up inside it,
  // because the page has a "Pay" of its own.
  const question = within(await screen.findByRole('alertdialog', { name: /^Pay \$402\.50 to \w/ }));
  // Up to here nothing has been sent; only the answer to the question pays.
  expect(notice()).toBeUndefined();
  await userEvent.click(question.getByRole('button', { name: 'Pay' }));
  await expect.poll(notice).toBe('Reimbursement sent');
  await press('Record in QuickBooks');
  await screen.findByText('This report is paid. Schedule no payment for it in QuickBooks.');
  // The offer goes away together with the refusal, so it can't be pressed a second time.
  expect(screen.queryByRole('button', { name: 'Record in QuickBooks' })).toBeNull();
});

// The first failure is passed on in its own words. The second is told as a delay that ends by
// itself, so the claimant isn't led to think that the payment has failed.
it.each([
  ['Card declined.', 'The reimbursement has failed: Card declined.'],
  ['Insufficient platform balance', /^We received the company bank payment\. The claimant will be paid automatically/],
])('says why a reimbursement is held up: %s', async (reimbursement_failure, expected) => {
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const answer = await standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
    if (!/^\/expense-reports\/\d+$/.test(path)) return answer;
    return Response.json({ ...(await answer.json()), status: 'paying', reimbursement_failure });
  });
  await open('', { number: 'EXP-104' });
  await screen.findByText(expected);
});

it('pays without an email to the claimant when that is unticked', async () => {
  const { notice } = await open('', { number: 'EXP-103' });
  await press('Mark as paid');
  await userEvent.click(screen.getByLabelText(/^Email the claimant/));
  await press('Confirm paid');
  // The text must lack the "claimant notified" that follows when the box stays ticked.
  await expect.poll(notice).toBe('Marked as paid');
});

it.each([
  ['is lost', true, 'This report is paid. The claimant was notified.'],
  ['is that the email failed', false, 'This report is paid. The email could not be sent.'],
])('claims an email only if it went out, when the answer to "Confirm paid" %s', async (_, isMailed, expected) => {
  const { notice } = await open('', { number: 'EXP-103' });
  await press('Mark as paid');
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const body = ask?.body && JSON.stringify({ ...JSON.parse(`${ask.body}`), email_claimant: isMailed });
    const answer = await standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, { ...ask, body }));
    if (!path.endsWith('/mark-paid')) return answer;
    if (isMailed) throw new TypeError('Failed to fetch');
    return Response.json({ detail: 'The email could not be sent' }, { status: 503 });
  });
  await press('Confirm paid');
  await expect.poll(notice).toBe(expected);
});

it('offers a claimant no payment of their own report', async () => {
  await open('', { email: 'vendor+ana@x.co', number: 'EXP-103' });
  // Shows that the report has been drawn, so the missing buttons below are truly not offered and
  // not just late.
  await button('Notify for payment');
  expect(screen.queryByRole('button', { name: /^(Pay|Mark as paid)$/ })).toBeNull();
});

it.each([
  [['view_bills'], false],
  [['view_bills', 'manage_bills'], true],
])(
  'with the rights %j, people can change who sees a report, and go on with its review: %s',
  async (permissions, isOffered) => {
    const { w } = await open('');
    const { server } = w.getState();
    if (!server) throw new Error('Nobody is signed in');
    // With the role emptied, the rights come from the listed permissions. `view_bills` alone still
    // shows list and report; selecting and going on with a review need `manage_bills` too.
    const user = { ...server.me.user, role: '', permissions };
    act(() => takeSession(w, { ...server, user: null, me: { ...server.me, user } }));
    await screen.findByText('EXP-103');
    expect(screen.queryByRole('checkbox', { name: 'Select EXP-103' }) !== null).toBe(isOffered);
    await press('EXP-106');
    await screen.findByText('Tern Cabs.pdf');
    expect(screen.queryByRole('button', { name: 'Continue review' }) !== null).toBe(isOffered);
  },
);

it('sends a report back to its review', async () => {
  const { notice } = await open('', { number: 'EXP-105' });
  await button('Resend request');
  await press('Request changes');
  // This button returns only when the report is open for review again, so it proves the change on
  // the page and not just in the notice.
  await button('Continue review');
  expect(notice()).toBe('Sent back for changes');
});
