/*
 * Runs the whole People page against a stubbed `fetch`, from the first read to what is sent and
 * shown. Each test keeps its server data in local variables and changes them midway to play a
 * colleague who acts at the same time. The signed-in user and the rights come in through
 * `AuthContext`. The later tests share `openNoor`, which records writes without applying them,
 * while the earlier ones stub `fetch` themselves because their answers have to change or fail.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { findBrokenFields } from '../../tests/broken-fields';
import { AuthContext, type AuthContextValue } from '../auth/AuthProvider';
import { RequestSignatureContext } from '../esign/signature-contexts';
import { EmployeesPage } from './EmployeesPage';
import type { Employee } from './employee';
import { emptyEmployeeForm } from './employee-form';

// The page gives out no token for reading unless the API counts as configured, so without this
// nothing would load.
vi.mock('../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));
// Takes away the stubbed `fetch` and `confirm`, so that no test inherits another one's answers.
afterEach(() => vi.unstubAllGlobals());

/**
 * Waits for the button to appear, which lets a test press it while the page is still loading.
 */
const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }));

// With null the edit starts from the row menu in the list, with 3 from the button on the
// employee's own page. Both have to show the saved values.
it.each([null, 3])('an employee is edited again from what was just saved, with %s open', async (openId) => {
  // Plays the record on the server. It is replaced, not mutated, whenever the page or the
  // colleague changes it.
  let noor: Employee = { ...emptyEmployeeForm(), id: 3, first_name: 'Noor', last_name: 'Lund', manager_name: null };
  let isSlow = false;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    if (ask?.method === 'PATCH') {
      // The page loads again after the save, and must not need the answers.
      isSlow = true;
      // Merges only the fields in the request. Had the form sent its old department along, it
      // would overwrite the colleague's Kitchen here and fail the last check on that field.
      noor = { ...noor, ...JSON.parse(String(ask.body)) };
    } else if (isSlow) return new Promise(() => {});
    // Any other path is answered with an empty list, so that side requests do not fail.
    return Response.json(path === '/employees' ? [noor] : path === '/employees/3' ? noor : []);
  });
  const me = { user: { id: 1, role: 'Administrator', permissions: ['view_employees', 'manage_employees'] } };
  render(
    <AuthContext value={{ me, getToken: async () => 'token' } as unknown as AuthContextValue}>
      <EmployeesPage selectedEmployeeId={openId} onSelectEmployee={() => {}} />
    </AuthContext>,
  );
  // Opens the form by whichever way the current case offers.
  const edit = async () => {
    if (openId) return press('Edit employee');
    await press('More actions for Noor Lund');
    await userEvent.click(await screen.findByRole('menuitem', { name: 'Edit' }));
  };
  await edit();
  fireEvent.change(screen.getByLabelText('Job title'), { target: { value: 'Baker' } });
  // A colleague's change must survive the save, and one of the same field stops it once.
  noor = { ...noor, department: 'Kitchen', job_title: 'Cook' };
  // The form started with no job title, the user typed Baker and the server now says Cook, so this
  // first press has to end in the warning.
  await press('Save changes');
  await screen.findByText(/^A colleague has changed this employee too/);
  // Baker here would mean that the first press had written despite the warning.
  expect(noor.job_title).toBe('Cook');
  // The second press, made after the warning, goes through.
  await press('Save changes');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  await edit();
  // Reads no longer settle by now, so Baker and Kitchen can only come from the answer to the save.
  expect(screen.getByLabelText<HTMLInputElement>('Job title').value).toBe('Baker');
  expect(screen.getByLabelText<HTMLInputElement>('Department').value).toBe('Kitchen');
  expect(await findBrokenFields()).toEqual([]);
});

// The first case differs in upper and lower case only and still counts as the same address. In the
// last one the employee has no address to compare, while the user's display name is the employee's
// name, as in all three cases.
it.each([
  ['NOOR@x.co', 'noor@x.co', true],
  ['noor@x.co', 'ana@x.co', false],
  ['', 'noor@x.co', true],
])('at the work address %j, %s may submit expenses: %s', async (work_email, email, isOwn) => {
  const noor = { ...emptyEmployeeForm(), id: 3, first_name: 'Noor', last_name: 'Lund', work_email };
  // A report that names no employee. The closing “No expenses” check shows that it must not be
  // listed under Noor.
  const ofNobody = { id: 9, status: 'draft' };
  vi.stubGlobal('fetch', async (path: string) =>
    Response.json(path === '/employees/3' ? noor : path.startsWith('/expense-reports') ? [ofNobody] : []),
  );
  const me = { user: { email, display_name: 'Noor Lund', role: 'Administrator', permissions: [] } };
  render(
    <AuthContext value={{ me, getToken: async () => 'token' } as unknown as AuthContextValue}>
      <EmployeesPage selectedEmployeeId={3} onSelectEmployee={() => {}} onSubmitExpense={() => {}} />
    </AuthContext>,
  );
  await userEvent.click(await screen.findByRole('tab', { name: 'Expenses' }));
  // `queryByRole` gives null for a missing button where `getByRole` would throw, so one line
  // covers both outcomes.
  expect(screen.queryByRole('button', { name: 'Submit expense' }) !== null).toBe(isOwn);
  await screen.findByText('No expenses');
});

it('shows what a colleague has decided on time off meanwhile, and never takes a failed read for no leave types', async () => {
  const noor = { ...emptyEmployeeForm(), id: 3, first_name: 'Noor', last_name: 'Lund' };
  // The stub serializes this object anew at each read, so changing its status later is enough to
  // change what the page reads next.
  const request = { id: 5, status: 'pending', can_decide: true, start_date: '2031-03-03', end_date: '2031-03-04' };
  const sent: string[] = [];
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    // Only the paths of POST requests are kept, as a decision on the request must not be posted.
    if (ask?.method === 'POST') sent.push(path);
    // Fails on purpose: the dialog has to say that the types could not be loaded, which is not the
    // same as there being none.
    if (path.startsWith('/leave/types')) return Response.json({}, { status: 500 });
    return Response.json(path === '/employees/3' ? noor : path.startsWith('/leave/requests') ? [request] : []);
  });
  const me = { user: { role: 'Administrator', permissions: [] } };
  render(
    <AuthContext value={{ me, getToken: async () => 'token' } as unknown as AuthContextValue}>
      <EmployeesPage selectedEmployeeId={3} onSelectEmployee={() => {}} />
    </AuthContext>,
  );
  await userEvent.click(await screen.findByRole('tab', { name: 'Time off' }));
  await press('Request time off');
  await screen.findByText(/could not be loaded/);
  expect(screen.queryByText('No leave types yet')).toBeNull();
  await press('Cancel');
  await press('View request');
  // The colleague decides while the dialog still shows the request as pending and offers Approve.
  request.status = 'rejected';
  await press('Approve');
  await screen.findByText('rejected');
  expect((await screen.findByRole('alert')).textContent).toContain('This request has changed');
  expect(screen.queryByRole('button', { name: 'Approve' })).toBeNull();
  // Pressing Approve must have led to another read and not to a decision over the colleague's.
  expect(sent).toEqual([]);
});

it('no longer lists an employee whom a colleague has removed first', async () => {
  const noor = { ...emptyEmployeeForm(), id: 3, first_name: 'Noor', last_name: 'Lund' };
  // Answers yes and records the question, whose wording is checked at the end.
  const confirm = vi.fn((_question: string) => true);
  vi.stubGlobal('confirm', confirm);
  let isThere = true;
  // The deletion is refused with 404 in any case, while the list read depends on `isThere`.
  vi.stubGlobal('fetch', async (_: string, ask?: RequestInit) =>
    ask?.method === 'DELETE'
      ? Response.json({ detail: 'Gone.' }, { status: 404 })
      : Response.json(isThere ? [noor] : []),
  );
  const me = { user: { role: 'Administrator', permissions: [] } };
  render(
    <AuthContext value={{ me, getToken: async () => 'token' } as unknown as AuthContextValue}>
      <EmployeesPage selectedEmployeeId={null} onSelectEmployee={() => {}} />
    </AuthContext>,
  );
  await press('More actions for Noor Lund');
  // Switched only once the row menu is open, so the page still lists Noor when Delete is pressed.
  // The reload after the refusal then finds nobody.
  isThere = false;
  await userEvent.click(await screen.findByRole('menuitem', { name: 'Delete' }));
  await screen.findByText('No employees yet');
  // The refusal has to remain visible after that reload, which clears older errors.
  screen.getByText('Gone.');
  const advice = 'To keep their documents, leave this person listed as “Terminated” instead.';
  expect(confirm).toHaveBeenCalledExactlyOnceWith(`Remove Noor Lund?\n\nThis cannot be undone. ${advice}`);
});

it('reads the list again when the workspace says so, as on the way back from an employee', async () => {
  const noor = { ...emptyEmployeeForm(), id: 3, first_name: 'Noor', last_name: 'Lund' };
  vi.stubGlobal('fetch', async (path: string) =>
    Response.json(path === '/employees' ? [noor] : path === '/employees/3' ? noor : []),
  );
  const me = { user: { role: 'Administrator', permissions: ['view_employees'] } };
  // Built once and shared by both renders. The page's loads depend on `getToken`, so a new
  // function on the second render would read the list again by itself and hide whether `reloadKey`
  // did it.
  const session = { me, getToken: async () => 'token' } as unknown as AuthContextValue;
  const page = (id: number | null) => (
    <AuthContext value={session}>
      <EmployeesPage selectedEmployeeId={id} onSelectEmployee={() => {}} reloadKey={id === null ? 1 : 0} />
    </AuthContext>
  );
  const { rerender } = render(page(3));
  await screen.findByRole('heading', { name: 'Noor Lund' });
  // The list was already requested under the old name while the employee was open, so “Nora Lund”
  // can only come from a second read.
  noor.first_name = 'Nora';
  rerender(page(null));
  await screen.findByText('Nora Lund');
});

const MANAGER = ['view_employees', 'manage_employees', 'view_sensitive_documents'];
/**
 * Only the third file is sensitive, the one whose marking a test tries to remove.
 */
const FILES = [1, 2, 3].map((id) => ({ id, filename: `${id}.pdf`, sensitive: id === 3 }));
/**
 * Has no `can_decide`, unlike the request in the earlier test, so even a manager is offered no
 * decision on it.
 */
const REQUEST = { id: 5, status: 'pending', start_date: '2031-03-03', end_date: '2031-03-04' };

/** Shows Noor, or the list with her, to somebody with these rights. Gives what is sent, as path and body. */
function openNoor(permissions: string[], selectedEmployeeId: number | null = 3) {
  const noor = { ...emptyEmployeeForm(), id: 3, first_name: 'Noor', last_name: 'Lund' };
  const sent: [string, unknown][] = [];
  vi.stubGlobal('fetch', async (path: string, { method = 'GET', body }: RequestInit = {}) => {
    if (method !== 'GET') {
      // A JSON body is parsed and a form body turned into a plain object, so both can be compared
      // alike. A missing body gives an empty object.
      sent.push([path, typeof body === 'string' ? JSON.parse(body) : Object.fromEntries((body as FormData) ?? [])]);
      // Any write is answered with Noor's record under id 4, so an added employee differs from the
      // one listed as 3.
      return Response.json({ ...noor, id: 4 });
    }
    if (path === '/employees') return Response.json([noor]);
    if (path === '/employees/3') return Response.json(noor);
    if (path.startsWith('/files')) return Response.json(FILES);
    if (path.startsWith('/leave/types')) return Response.json([{ id: 7, name: 'Vacation' }]);
    return Response.json(path.startsWith('/leave/requests') ? [REQUEST] : []);
  });
  const me = { user: { id: 1, role: 'Clerk', permissions } };
  const requestSignature = vi.fn();
  render(
    <AuthContext value={{ me, getToken: async () => 'token' } as unknown as AuthContextValue}>
      <RequestSignatureContext value={requestSignature}>
        <EmployeesPage selectedEmployeeId={selectedEmployeeId} onSelectEmployee={() => {}} />
      </RequestSignatureContext>
    </AuthContext>,
  );
  return { sent, requestSignature };
}
/**
 * Opens the dropdown first, as its options are looked up only after that click.
 */
const choose = async (field: string, option: string) => {
  await userEvent.click(await screen.findByLabelText(field));
  await userEvent.click(await screen.findByRole('option', { name: option }));
};
/**
 * Sets the whole value in a single change event. The field must already be on screen, because the
 * lookup does not wait.
 */
const type = (field: string, value: string) => fireEvent.change(screen.getByLabelText(field), { target: { value } });

it('a new employee has no manager once that is taken back, and no onboarding when it is switched off', async () => {
  const { sent } = openNoor(MANAGER, null);
  await press('Add employee');
  type('First name', 'Ida');
  type('Last name', 'Berg');
  await choose('Manager', 'Noor Lund');
  // Taking the choice back has to send null, not Noor's id 3 and not a missing field.
  await choose('Manager', 'Not assigned');
  await userEvent.click(screen.getByRole('switch', { name: /^Include onboarding docs/ }));
  await press('Save employee');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  // The list holds exactly one entry, which also rules out a further request for onboarding.
  expect(sent).toEqual([['/employees', expect.objectContaining({ first_name: 'Ida', manager_employee_id: null })]]);
});

it('an uploaded tax form is stored as one, an unmarking that is refused sends nothing, and only ticked documents go out', async () => {
  // Declines the question that unmarking a document asks.
  vi.stubGlobal('confirm', () => false);
  const { sent, requestSignature } = openNoor(MANAGER);
  await press('More actions for 3.pdf');
  await userEvent.click(await screen.findByRole('menuitem', { name: 'Unmark sensitive' }));
  await choose('Document type', 'Form W-4');
  await userEvent.upload(screen.getByLabelText('Upload documents'), new File(['W-4'], 'w4.pdf'));
  // One entry means the upload alone: a request from the declined unmarking would make it two.
  await waitFor(() => expect(sent).toHaveLength(1));
  expect(sent[0]).toEqual(['/files/upload-sensitive', expect.objectContaining({ document_kind: 'w4' })]);
  await userEvent.click(screen.getByLabelText('Select 2.pdf'));
  await press('Send');
  // Three files are listed but only the second is ticked, so only its id may be handed over.
  expect(requestSignature).toHaveBeenCalledExactlyOnceWith({ fileIds: [2] });
});

it('time off is requested with its days and notes, and approved only by those who may', async () => {
  const { sent } = openNoor(MANAGER);
  await userEvent.click(await screen.findByRole('tab', { name: 'Time off' }));
  await press('View request');
  await screen.findByRole('button', { name: 'Cancel request' });
  // The pattern is anchored at both ends, so only a button named exactly Approve or Reject would
  // match.
  expect(screen.queryByRole('button', { name: /^(Approve|Reject)$/ })).toBeNull();
  await userEvent.keyboard('{Escape}');
  await press('Request time off');
  type('Start', '2031-04-07');
  type('End', '2031-04-11');
  type('Notes', 'Back on Monday');
  await press('Submit request');
  await waitFor(() => expect(sent).toHaveLength(1));
  const days = { start_date: '2031-04-07', end_date: '2031-04-11' };
  // No type was picked in the test: 7 is the id of the only leave type the stub offers.
  expect(sent[0]?.[1]).toEqual({ employee_id: 3, leave_type_id: 7, ...days, notes: 'Back on Monday' });
});

it('whoever may only see employees is not offered to change or delete one', async () => {
  openNoor(['view_employees'], null);
  await press('More actions for Noor Lund');
  // Compares the whole menu, so any extra entry fails as well.
  expect((await screen.findAllByRole('menuitem')).map(({ textContent }) => textContent)).toEqual(['Open']);
  expect(screen.queryByRole('button', { name: /^(Add employee|Edit|Delete)$/ })).toBeNull();
});
