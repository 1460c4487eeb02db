import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { createRoutesStub } from 'react-router';
import { afterEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { deferred } from '../../../tests/deferred';
import { fakeOfficeEditor } from '../../../tests/office-editor';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { listDocuments } from '../../files/file-api';
import { MAYBE_SAVED } from '../../lib/requests/write-once';
import { closeNegotiate, commentNegotiate, startNegotiate, uploadNegotiateVersion } from '../negotiation-api';
import { KeyPointsPanel } from './KeyPointsPanel';
import { NegotiatePage } from './NegotiatePage';
import { readNegotiateLink } from './review-link';

afterEach(() => vi.unstubAllGlobals());

function visit(token: string) {
  const Site = createRoutesStub([{ path: '/negotiate/:token', Component: NegotiatePage }]);
  render(<Site initialEntries={[`/negotiate/${token}`]} />);
}

async function askForReview() {
  const standIn = createStandIn();
  const asked: string[] = [];
  const editors = fakeOfficeEditor();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    asked.push(path);
    return standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
  });
  const { getToken } = await testSession(standIn, 'ana@x.co');
  const id = (await listDocuments(getToken)).find(({ filename }) => filename === 'Mutual NDA.docx')?.id ?? 0;
  const request = { email: 'noor@y.co', name: 'Noor', message: 'Have a look', subject: 'NDA', notify: true };
  await startNegotiate(id, request, getToken);
  const token = standIn.messages.at(-1)?.content.split('/').at(-1) ?? '';
  const { editorConfig } = await (await fetch(`/negotiate-links/${token}/editor-config`)).json();
  /** Tells the document server what was typed. The next save stores that. */
  const reportTyped = () => standIn.fetch(new Request(editorConfig.callbackUrl, { method: 'PUT', body: 'Typed' }));
  return { standIn, asked, editors, token, id, getToken, reportTyped, end: () => closeNegotiate(id, getToken) };
}

it.each([
  ['{"detail":"Expired"}', 'Expired'],
  ['<h1>Bad gateway</h1>', 'Link not valid'],
  ['{"detail":[{"msg":"Field required"}]}', 'Link not valid'],
  ['{"detail":""}', 'This link is not valid'],
])('a link that is answered with %s fails with "%s"', async (body, message) => {
  const fetch = vi.fn(async (_: string) => new Response(body, { status: 422 }));
  vi.stubGlobal('fetch', fetch);
  await expect(readNegotiateLink('a/../b')).rejects.toMatchObject({ message });
  expect(fetch.mock.calls[0]?.[0]).toMatch(/\/negotiate-links\/a%2F\.\.%2Fb$/);
});

it('a review without texts still names its agreement and numbers its versions', async () => {
  const comments = [{ id: 3, author: null, body: 'One year is enough' }];
  const answer = {
    file_id: 2,
    filename: null,
    version_number: null,
    ball: null,
    comments,
    versions: [{ id: 2 }, { id: 1 }],
  };
  vi.stubGlobal('fetch', async () => Response.json(answer));
  visit('t');
  await screen.findByRole('heading', { name: 'Agreement' });
  screen.getByText('Your turn to review · v2');
  screen.getByText('One year is enough');
  screen.getByRole('button', { name: /^v1/ });
});

it('the pre-built address asks for nothing and shows nothing', () => {
  const fetch = vi.fn();
  vi.stubGlobal('fetch', fetch);
  visit('_');
  expect(screen.getByRole('main').textContent).toBe('');
  expect(fetch).not.toHaveBeenCalled();
});

it('the link of a review that has ended says so', async () => {
  const { token, end } = await askForReview();
  await end();
  visit(token);
  expect((await screen.findByRole('alert')).textContent).toBe('This review has ended.');
});

it('the other party comments once, uploads, renews the key points, submits and approves', async () => {
  const { standIn, token } = await askForReview();
  const user = userEvent.setup();
  const press = async (name: string) => user.click(await screen.findByRole('button', { name }));
  visit(token);
  await screen.findByText('Have a look');
  // The link was sent to Noor, but Ida is the one who answers.
  await user.clear(screen.getByLabelText('Your name'));
  await user.type(screen.getByLabelText('Your name'), 'Ida');
  await user.type(screen.getByLabelText('Comment or request a change'), 'One year is enough');
  for (const name of ['Submit', 'Approve']) {
    await press(name);
    await screen.findByText(/^Your comment is not posted yet/);
  }
  standIn.next(`POST /api/negotiate-links/${token}/comments`, 'lost');
  await press('Post comment');
  await screen.findByText('· One year is enough');

  await user.upload(screen.getByLabelText('Choose a file'), new File(['NDA\nIt has a term of one year.'], 'NDA.doc'));
  await screen.findByText('Summary may be from an earlier version.');
  screen.getByRole('button', { name: /^v2 .*Ida$/ });
  await press('Regenerate');
  await screen.findByText('It has a term of one year.');

  standIn.next(`POST /api/negotiate-links/${token}/submit`, { status: 409, detail: 'Not now.' });
  await press('Submit');
  await screen.findByText('Not now.');
  await press('Submit');
  await screen.findByText('Submitted — waiting on the organization.');
  await press('Approve');
  await screen.findByText('Approved · v2');
  expect(screen.queryByLabelText('Choose a file')).toBeNull();
  expect(standIn.messages.filter(({ to }) => to === 'ana@x.co').map(({ about }) => about)).toEqual([
    'Ida commented on Mutual NDA.docx',
    'Ida replied on NDA.doc',
    'Ida approved NDA.doc',
  ]);
});

it('a new version leaves the editor alone, and is neither submitted nor approved before it is open', async () => {
  const { asked, token, id, getToken, editors } = await askForReview();
  const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole('button', { name }));
  visit(token);
  await screen.findByText(/^Save drafts anytime/);
  const [editor] = editors;
  await uploadNegotiateVersion(id, new File(['Ours'], 'Ours.docx'), getToken);
  for (const name of ['Submit', 'Approve']) {
    await press(name);
    await screen.findByText('A new version has arrived. Open version 2 first.');
  }
  expect([...editors]).toEqual([editor]);
  await press('Open version 2');
  await screen.findByText(/^Save drafts anytime/);
  expect(editors).not.toContain(editor);

  await press(/^v1/);
  await screen.findByText('Viewing v1 — read only');
  expect(asked.at(-1)).toMatch(new RegExp(`/editor-config\\?mode=view&file_id=${id}$`));
  await press('Approve');
  await screen.findByText(/^You were reading an earlier version/);
  await screen.findByText(/^Save drafts anytime/);
  await press('Approve');
  await screen.findByText('Approved · v2');
  expect(screen.getByRole('alert').textContent).toBe('This agreement is approved.');
});

it('a comment that the page has not shown stops an approval once', async () => {
  const { token, id, getToken } = await askForReview();
  const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }));
  await commentNegotiate(id, 'Have a look at the term', getToken);
  visit(token);
  await screen.findByText('· Have a look at the term');
  await commentNegotiate(id, 'Only for one year', getToken);
  await press('Approve');
  await screen.findByText('The discussion has a new comment. Read it before you approve.');
  screen.getByText('· Only for one year');
  await press('Approve');
  await screen.findByText('Approved · v1');
});

it('a draft goes over a new version only once that was open, and typed text leads on to it', async () => {
  const { token, getToken, id, reportTyped } = await askForReview();
  const user = userEvent.setup();
  visit(token);
  await screen.findByText(/^Save drafts anytime/);
  await uploadNegotiateVersion(id, new File(['Ours'], 'Ours.docx'), getToken);
  await user.upload(screen.getByLabelText('Choose a file'), new File(['Theirs'], 'Theirs.docx'));
  await screen.findByText('A new version has arrived. Open version 2 first.');
  expect(screen.queryByText('Your turn to review · v3')).toBeNull();

  await reportTyped();
  await user.click(screen.getByRole('button', { name: 'Save edits' }));
  await screen.findByText('Viewing v2 — read only', undefined, { timeout: 4000 });
  expect(screen.queryByText('A new version has arrived. Open version 2 first.')).toBeNull();
  await user.click(screen.getByRole('button', { name: 'Back to current' }));
  await screen.findByText(/^Save drafts anytime/);
  screen.getByText('Your turn to review · v3');
});

it('text that was typed is saved before its version is submitted, approved or replaced', async () => {
  const { token, editors, reportTyped } = await askForReview();
  const user = userEvent.setup();
  visit(token);
  await screen.findByText(/^Save drafts anytime/);
  const file = new File(['Theirs'], 'Theirs.docx');
  for (const act of [
    () => user.click(screen.getByRole('button', { name: 'Submit' })),
    () => user.click(screen.getByRole('button', { name: 'Approve' })),
    () => user.upload(screen.getByLabelText('Choose a file'), file),
  ]) {
    for (const editor of editors) editor.type();
    await act();
    await screen.findByText(/^What you have typed in the document is not saved yet/);
    await reportTyped();
    await user.click(screen.getByRole('button', { name: 'Save edits' }));
    await waitFor(() => expect(screen.getByRole('button', { name: 'Save edits' })).toHaveProperty('disabled', false), {
      timeout: 4000,
    });
  }
  await user.click(screen.getByRole('button', { name: 'Approve' }));
  await screen.findByText('Approved · v4');
});

it('text that is stored late is submitted as the version that it has become', async () => {
  const { asked, token, editors, reportTyped } = await askForReview();
  const link = `/negotiate-links/${token}`;
  const user = userEvent.setup();
  visit(token);
  await screen.findByText(/^Save drafts anytime/);
  for (const editor of editors) editor.type();
  await user.click(screen.getByRole('button', { name: 'Save edits' }));
  await waitFor(() => expect(asked.at(-1)).toBe(link), { timeout: 4000 });
  await reportTyped();
  await fetch(`${link}/editor-forcesave`, { method: 'POST' });
  await waitFor(() => expect(screen.getByRole('button', { name: 'Submit' })).toHaveProperty('disabled', false), {
    timeout: 4000,
  });
  await user.click(screen.getByRole('button', { name: 'Submit' }));
  expect((await screen.findByRole('alert')).textContent).toBe('Submitted — waiting on the organization.');
  screen.getByText('Waiting on the organization · v2');
});

it('a version waits for the text that is being saved, and text that cannot be saved gives way to a file', async () => {
  const { standIn, asked, token, editors } = await askForReview();
  const user = userEvent.setup();
  visit(token);
  await screen.findByText(/^Save drafts anytime/);
  for (const editor of editors) editor.type();
  const answer = deferred();
  const failure = answer.promise.then(() => Promise.reject(new TypeError('Failed to fetch')));
  standIn.next(`POST /api/negotiate-links/${token}/editor-forcesave`, { after: failure });
  await user.click(screen.getByRole('button', { name: 'Save edits' }));
  expect(screen.getByRole('button', { name: 'Submit' })).toHaveProperty('disabled', true);
  expect(document.querySelector('[inert]')).not.toBeNull();
  await waitFor(() => expect(asked.at(-1)).toMatch(/forcesave$/));
  answer.resolve();
  await screen.findByText(/upload a marked-up file from the sidebar/);
  expect(document.querySelector('[inert]')).toBeNull();
  await user.click(screen.getByRole('button', { name: 'Submit' }));
  await screen.findByText(/^What you have typed in the document is not saved yet/);
  await user.upload(screen.getByLabelText('Choose a file'), new File(['Theirs'], 'Theirs.docx'));
  await screen.findByText('Your turn to review · v2');
  expect(screen.queryByText(/upload a marked-up file from the sidebar/)).toBeNull();
});

it('what is typed while a comment is on its way stays in the field', async () => {
  const { standIn, token } = await askForReview();
  const user = userEvent.setup();
  visit(token);
  const field = await screen.findByLabelText<HTMLTextAreaElement>('Comment or request a change');
  const answer = deferred();
  standIn.next(`POST /api/negotiate-links/${token}/comments`, { after: answer.promise });
  await user.type(field, 'One year');
  await user.click(screen.getByRole('button', { name: 'Post comment' }));
  await user.type(field, ' is enough');
  answer.resolve();
  await screen.findByText('· One year');
  expect(field.value).toBe('One year is enough');
});

it('late key points take back no comment, and know that the draft has changed', async () => {
  const { standIn, token } = await askForReview();
  const user = userEvent.setup();
  const press = async (name: string) => user.click(await screen.findByRole('button', { name }));
  visit(token);
  const answer = deferred();
  standIn.next(`POST /api/negotiate-links/${token}/summary`, { after: answer.promise });
  const keyPoints = within(await screen.findByRole('region', { name: 'Key points' }));
  await user.click(keyPoints.getByRole('button', { name: 'Refresh' }));
  await user.type(screen.getByLabelText('Comment or request a change'), 'One year is enough');
  await press('Post comment');
  await user.upload(screen.getByLabelText('Choose a file'), new File(['NDA'], 'NDA.doc'));
  await screen.findByText('Your turn to review · v2');
  answer.resolve();
  await waitFor(() => expect(screen.getByRole('button', { name: 'Regenerate' })).toHaveProperty('disabled', false));
  screen.getByText('· One year is enough');
  screen.getByText('Your turn to review · v2');
});

it('an upload that failed is not mistaken for another new version, which then shows', async () => {
  const { standIn, token, getToken, id } = await askForReview();
  visit(token);
  const field = await screen.findByLabelText('Choose a file');
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    if (ask?.method === 'POST' && path.endsWith(`${token}/files`)) {
      await uploadNegotiateVersion(id, new File(['Ours'], 'Ours.docx'), getToken);
      return Response.json({ detail: 'Out of order.' }, { status: 500 });
    }
    return standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
  });
  await userEvent.upload(field, new File(['Theirs'], 'Theirs.docx'));
  await screen.findByText(`Out of order. ${MAYBE_SAVED}`);
  await screen.findByText(/Ours\.docx/);
});

it('saved edits take back no comment either', async () => {
  const { standIn, asked, token } = await askForReview();
  const user = userEvent.setup();
  const link = `/negotiate-links/${token}`;
  visit(token);
  await screen.findByText(/^Save drafts anytime/);
  const answer = deferred();
  standIn.next(`GET /api${link}`, { after: answer.promise });
  await user.click(screen.getByRole('button', { name: 'Save edits' }));
  await waitFor(() => expect(asked.at(-1)).toBe(link));
  await user.type(screen.getByLabelText('Comment or request a change'), 'One year is enough');
  await user.click(screen.getByRole('button', { name: 'Post comment' }));
  await screen.findByText('· One year is enough');
  answer.resolve();
  await waitFor(() => expect(screen.getByRole('button', { name: 'Save edits' })).toHaveProperty('disabled', false));
  screen.getByText('· One year is enough');
});

it('key points that are blank or no texts are left out, and a short list is not folded', () => {
  const points = { fees: '$10', term: ' ', renewal: 3, counterparty: 'Noor', obligations: ['', null] };
  render(<KeyPointsPanel summary={{ present: true, points }} />);
  expect(screen.getAllByRole('term').map((term) => term.textContent)).toEqual(['Counterparty', 'Fees']);
  expect(screen.queryByText('Show more')).toBeNull();
});
