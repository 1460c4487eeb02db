import { act, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { deferred } from '../../../tests/deferred';
import { choose, createProject, enter, openProject, press, standIn } from '../../../tests/open-project';
import { testSession } from '../../../tests/session';
import { typedBy } from '../../kit/use-typed';
import { getWork, patchWork, putWorkAccess, type WorkBody } from '../../work/work-api';
import { runWorkAction } from '../actions/work-actions';
import { openWorkShown } from '../lists/shown';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

it('the edit dialog closes only when the server has agreed', async () => {
  const { id } = await createProject();
  const w = await openProject(id);
  await press('Edit');
  enter('Amount (optional)', '2,500');
  // The refusal is meant for one request: the first Save meets the 409 and leaves the dialog open,
  // and the second Save goes through.
  standIn.next(`PATCH /api/works/${id}`, { status: 409, detail: 'Not now.' });
  await press('Save');
  expect((await screen.findByRole('alert')).textContent).toBe('Not now.');
  await press('Save');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(openWorkShown(w.getState())?.value).toBe(2500);
  // The saved plan has no payments, so the invoices must stay in sight.
  expect(screen.getByText('No invoices yet.')).toBeDefined();
});

// The last column is what the user's own change adds to the expected result. It is empty for the
// approver, where the check is that the colleague's fields survive.
it.each<[string, () => unknown, WorkBody]>([
  ['a title', () => enter('Title', 'Signs'), { name: 'Signs' }],
  ['an approver', () => choose('Approver', 'Finn Berg'), {}],
])('with %s, a project keeps what a colleague has changed meanwhile', async (_, change, changed) => {
  const { id, getToken } = await createProject();
  await openProject(id);
  await press('Edit');
  const items = [{ label: 'Sign', amount: 700 }];
  const theirs: WorkBody = { value: 700, stage: 'fulfillment', payment: { kind: 'items', pricing: 'fee', items } };
  // Sent while the dialog is already open, so the form still holds the older value, stage and
  // payment when it is saved.
  await patchWork(id, theirs, getToken);
  await change();
  await press('Save');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(await getWork(id, getToken)).toMatchObject({ ...theirs, ...changed });
});

it('a changed fee keeps the fee that a colleague has added meanwhile, and replaces another amount only when told', async () => {
  // Keeps the value equal to the sum of the fees: Sign 900 and Paint 100 give a value of 1000.
  const planOf = (...fees: [string, number][]): WorkBody => ({
    value: fees.reduce((sum, [, amount]) => sum + amount, 0),
    payment: { kind: 'items', pricing: 'fee', items: fees.map(([label, amount]) => ({ label, amount })) },
  });
  const { id, getToken } = await createProject(planOf(['Sign', 900], ['Paint', 100]));
  await openProject(id);
  await press('Edit');
  // The two edits touch different fees. The user takes Sign from 900 to 950, the colleague adds
  // Lamp at 300, and the save merges them into 950, 100 and 300, a value of 1350.
  enter('Payment 1 amount', '950');
  await patchWork(id, planOf(['Sign', 900], ['Paint', 100], ['Lamp', 300]), getToken);
  await press('Save');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(await getWork(id, getToken)).toMatchObject(planOf(['Sign', 950], ['Paint', 100], ['Lamp', 300]));

  await press('Edit');
  enter('Payment 1 amount', '980');
  // Now both have changed the same fee from 950, the colleague to 990 and the user to 980. The
  // first Save stops with a message and already shows the colleague's Lamp at 400. The second Save
  // counts as consent, so 980 replaces 990 and the value becomes 1480.
  await patchWork(id, planOf(['Sign', 990], ['Paint', 100], ['Lamp', 400]), getToken);
  await press('Save');
  await screen.findByText(/^A colleague has changed this project too/);
  expect(screen.getByLabelText<HTMLInputElement>('Payment 3 amount').value).toBe('400');
  await press('Save');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(await getWork(id, getToken)).toMatchObject(planOf(['Sign', 980], ['Paint', 100], ['Lamp', 400]));
});

it('finance can look at a private work, but not change it', async () => {
  const { id, getToken } = await createProject();
  // The id of the finance user is needed first, because a private work has to list that user
  // before they can open it.
  const { user } = await (await testSession(standIn, 'finance+ana@x.co')).getMe();
  await putWorkAccess(
    id,
    { visibility: 'private', access: [{ userId: String(user.id), name: '', role: 'Access' }] },
    getToken,
  );
  const w = await openProject(id, 'finance+ana@x.co');
  expect(screen.getByText(/Your role: Finance/)).toBeDefined();
  expect(screen.queryByRole('button', { name: 'Edit' })).toBeNull();
  await userEvent.type(screen.getByPlaceholderText(/internal comment/), 'Hello');
  await press('Comment');
  await waitFor(() =>
    expect(w.getState().notice?.message).toBe('Your role (Finance) can view this work, not change it.'),
  );
  // The refused comment stays in its box, so the text is not lost.
  expect(screen.getByDisplayValue('Hello')).toBeDefined();
});

// Invoices are the counterpart here: this role may see them, so an empty list reads as none, while
// the bills give the role as the reason.
it('a project manager who may not see bills reads that, and not that there are none', async () => {
  const { id } = await createProject();
  await openProject(id, 'business+ana@x.co');
  await screen.findByText('Your role cannot see bills.');
  await screen.findByText('No invoices yet.');
});

it('uploads nothing when one file is too large, and names the files that a failed upload has left out', async () => {
  const w = await openProject((await createProject()).id);
  await userEvent.click(screen.getByRole('tab', { name: 'Documents' }));
  const [small, large] = [new File(['a'], 'a.txt'), new File(['b'], 'b.txt')];
  // Overrides the size to 26,214,401 bytes, one over the limit, without building a file that
  // large.
  Object.defineProperty(large, 'size', { value: 25 * 1024 * 1024 + 1 });
  await userEvent.upload(screen.getByLabelText('Upload documents'), [small, large]);
  await screen.findByText('Nothing was uploaded. Files can be up to 25 MB, so leave out b.txt.');

  const files = ['a.txt', 'b.txt', 'c.txt'].map((name) => new File([name], name));
  // Holds back the answer for a.txt until the refusal is in place, so that the 409 falls on b.txt.
  // The message then has to name b.txt and also c.txt, which comes after it.
  const first = deferred();
  standIn.next('POST /api/files/upload-url', { after: first.promise });
  await userEvent.upload(screen.getByLabelText('Upload documents'), files);
  standIn.next('POST /api/files/upload-url', { status: 409, detail: 'No room.' });
  first.resolve();
  await screen.findByText('No room. b.txt, c.txt were not stored. Upload them again.');
  expect(w.getState().notice).toBeNull();
});

it('lists no bills of other projects', async () => {
  const { id } = await createProject();
  const w = await openProject(id);
  // Waits until the store does hold bills. Otherwise the empty text could come from a list that
  // has not arrived yet, and would prove nothing about other projects.
  await waitFor(() => expect(w.getState().lists.bills.value).not.toEqual([]));
  await screen.findByText('No bills yet.');
});

it('runs an action on the open work, and tells of it only after the server has agreed', async () => {
  const { id } = await createProject({ stage: 'offer', next_action: 'Send the invoice' });
  const w = await openProject(id);
  // Refuses the first action, whose message must then be the server's own. The next action is
  // accepted and takes the work from offer to agreement.
  standIn.next(`PATCH /api/works/${id}`, { status: 409, detail: 'Not now.' });
  await act(() => runWorkAction(w, { type: 'share_offer' }));
  expect(w.getState().notice?.message).toBe('Not now.');
  await act(() => runWorkAction(w, { type: 'customer_approve' }));
  const work = openWorkShown(w.getState());
  expect(work).toMatchObject({ stage: 'agreement', agreements: [{ name: 'Quote accepted', amount: 1000 }] });
  // This action ends in an open invoice panel, filled in with the company and the project of the
  // open work.
  await act(() => runWorkAction(w, { type: 'generate_invoice' }));
  expect(w.getState().invoicePanel).toEqual({ mode: 'create', companyId: work?.companyId, workId: work?.id });
});

/**
 * The page has a Delete button of its own, so the second press is looked up inside the
 * confirmation.
 */
async function remove() {
  await press('Delete');
  await userEvent.click(within(await screen.findByRole('alertdialog')).getByRole('button', { name: 'Delete' }));
}

it('deletes a work after asking, unless a colleague has just changed it, and leaves its page', async () => {
  const { id, getToken } = await createProject();
  const w = await openProject(id);
  // The page does not know of this change, so the first removal is refused and the page shows the
  // new amount. The second removal starts from the refreshed work and succeeds.
  await patchWork(id, { value: 5000 }, getToken);
  await remove();
  await screen.findByText('$5,000');
  expect(w.getState().notice?.message).toMatch(/^This work has changed/);
  const typed = typedBy('ana');
  // Stands for a comment that was typed but not sent. Deleting the work has to clear it as well.
  typed.setState({ [`comment on work live-${id}`]: { value: 'Call', isWork: true } });
  await remove();
  await waitFor(() => expect(w.getState().notice?.message).toBe('Work deleted'));
  expect(typed.getState()).toEqual({});
  expect(w.getState().place.openWorkId).toBeNull();
});

it('finds at the next press that a work is deleted, when the answer was lost', async () => {
  const { id } = await createProject();
  const w = await openProject(id);
  const answerOf = fetch;
  let isDown = false;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    // The order matters: the DELETE reaches the server first, and only then does the connection
    // count as down. The work is therefore gone while the page sees a network error. Later
    // requests fail without being sent until the flag is reset.
    const answer = isDown ? undefined : await answerOf(path, ask);
    isDown ||= ask?.method === 'DELETE';
    if (isDown || !answer) throw new TypeError('Failed to fetch');
    return answer;
  });
  await remove();
  await waitFor(() => expect(w.getState().notice?.message).toMatch(/can't be reached/));
  isDown = false;
  // The server no longer has the work at this point, and the user should still read that it was
  // deleted.
  await remove();
  await waitFor(() => expect(w.getState().notice?.message).toBe('Work deleted'));
});
