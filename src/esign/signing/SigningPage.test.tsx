import { fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { MemoryRouter, Route, Routes } from 'react-router';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { deferred } from '../../../tests/deferred';
import { API_BASE_URL } from '../../lib/build-settings';
import { SAVED_EARLIER } from '../../lib/requests/write-once';
import type { SignatureField, SignerStatus, SigningRecord } from '../signature-records';
import { SigningPage } from './SigningPage';

const field = (id: number, more: Partial<SignatureField>): SignatureField => ({
  ...{ id, request_file_id: 1, page: 0, x: 10, y: 10, width: 20, height: 4, field_type: 'name', signer_id: 7 },
  ...more,
});

let record: SigningRecord;
let sent: { call: string; body?: unknown }[];
/** Answers that replace the usual one once, by method and the path after the token. */
let answers: Record<string, () => Response | Promise<Response>>;
const drop = () => Promise.reject(new TypeError('Failed to fetch'));
const refusal = (status: number, detail?: string) => () => Response.json({ detail }, { status });

beforeEach(() => {
  const lease = [
    field(1, { field_type: 'signature', y: 80 }),
    field(2, { required: true, label: 'Full  name: ___' }),
    field(3, { field_type: 'checkbox', value: 'yes' }),
    field(4, { field_type: 'date', signer_id: 8, value: '2026-01-02' }),
  ];
  record = {
    status: 'sent',
    active_signer: { id: 7, status: 'opened' },
    subject: 'Lease',
    message: '<p>Sign&nbsp;here</p><p>today &lt;b&gt;</p>',
    documents: [
      { id: 1, filename: 'Lease.pdf', page_count: 2, fields: lease },
      { id: 2, filename: 'Rules.pdf', page_count: 1, fields: [field(5, { field_type: 'date', signer_id: null })] },
    ],
  };
  sent = [];
  answers = {};
  vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:page');
  vi.stubGlobal('fetch', async (address: string, { method, body }: RequestInit) => {
    const call = `${method} ${address.replace(`${API_BASE_URL}/sign/a%2Fb%3F`, '')}`.trim();
    if (method !== 'GET') sent.push({ call, body: body && JSON.parse(String(body)) });
    const answer = answers[call];
    delete answers[call];
    return answer ? answer() : Response.json(record);
  });
});
afterEach(() => void vi.unstubAllGlobals());

const open = (token = 'a%2Fb%3F') =>
  render(
    <MemoryRouter initialEntries={[`/sign/${token}`]}>
      <Routes>
        <Route path="sign/:token" element={<SigningPage />} />
      </Routes>
    </MemoryRouter>,
  );
const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole('button', { name }));
const heading = (name: string) => screen.findByRole('heading', { name });
const errorLine = async () => (await screen.findByRole('alert')).textContent;

async function fillAndReview() {
  await userEvent.type(await screen.findByRole('textbox', { name: 'Name' }), 'Sam');
  await press('Add Signature');
  await press('Type');
  await userEvent.keyboard(' Sam Ortiz {Enter}');
  await press('Finish');
}

it.each([
  [{ status: 'completed', documents: [{ id: 1, status: 'signed', filename: null }] }, 'Signed'],
  [{ status: 'declined' }, 'Declined'],
  [{ status: 'voided', active_signer: { id: 7, status: 'signed' } }, 'Voided'],
  [{ active_signer: { id: 7, status: 'signed' } }, "You're done"],
  [{ subject: null, message: null, documents: [{ id: 1, filename: 'Lease.pdf', fields: null }] }, 'Sign documents'],
  [{ documents: null }, 'Lease'],
])('a record with %j opens on "%s"', async (changes, title) => {
  Object.assign(record, changes);
  open();
  await heading(title);
});

it('shows a page that holds a field when the number of pages is missing', async () => {
  Object.assign(record, { documents: [{ id: 1, fields: [field(1, { page: 1 })] }] });
  open();
  await screen.findByAltText('Page 2 of Document');
});

it('tells a signer whose turn has not come', async () => {
  answers.GET = refusal(409);
  open();
  await heading('Not your turn yet');
});

it('asks nothing with a token that would change the path', async () => {
  open('%2E%2E');
  expect(await errorLine()).toContain('This signing link is not valid');
});

it('opens the links around the documents in a new tab, where they take no entries away', async () => {
  open();
  await heading('Lease');
  const links = screen.getAllByRole('link').filter((link) => !link.getAttribute('href')?.startsWith('mailto:'));
  expect(links.map((link) => [link.getAttribute('href'), link.getAttribute('target')])).toEqual([
    ['/', '_blank'],
    ['/', '_blank'],
    ['/legal/terms/', '_blank'],
    ['/legal/privacy/', '_blank'],
  ]);
});

it('leads through the fields that are empty or blank, and ignores the unassigned ones of another document', async () => {
  open();
  await screen.findByText('0 of 2 required · 2 left');
  screen.getByText('Sign here today');
  for (const name of ['Name', 'Add Signature', 'Name']) {
    await press('Next empty field');
    expect(document.activeElement?.getAttribute('aria-label')).toBe(name);
  }
  await userEvent.type(screen.getByRole('textbox', { name: 'Name' }), '  ');
  await press(/^2\. Rules/);
  await press('Finish');
  const entries = within(screen.getByRole('list', { name: 'Empty required fields' })).getAllByRole('button');
  expect(entries.map((entry) => entry.textContent)).toEqual([
    'Full name1. Lease.pdf · Page 1Go to field',
    'Signature1. Lease.pdf · Page 1Go to field',
  ]);
  await press(/^Full name/);
  expect(document.activeElement).toBe(screen.getByRole('textbox', { name: 'Name' }));
});

it("sends only the signer's own values, and keeps them through a failure", async () => {
  answers.POST = refusal(500);
  open();
  await userEvent.click(await screen.findByRole('checkbox'));
  await fillAndReview();
  await press('Confirm and sign');
  expect(await errorLine()).toBe('The signature could not be saved');
  await press('Confirm and sign');
  await heading("You're done");
  expect(sent.at(-1)).toEqual({ call: 'POST', body: { values: { 1: 'Sam Ortiz', 2: 'Sam', 3: '' } } });
});

it('finds out that a signature has arrived when its answer is lost', async () => {
  answers.POST = () => {
    const documents = record.documents.map((one) => ({ ...one, status: one.id === 1 ? 'signed' : 'pending' }));
    record = { ...record, status: 'completed', active_signer: { id: 7, status: 'signed' }, documents };
    return drop();
  };
  open();
  await fillAndReview();
  await press('Confirm and sign');
  const copy = await screen.findByRole('link', { name: /^Download/ });
  expect(copy.getAttribute('href')).toBe(`${API_BASE_URL}/sign/a%2Fb%3F/signed-pdf/1`);
  expect(sent).toHaveLength(1);
});

it('says that a signature had arrived after all, though the entries were changed since', async () => {
  answers.POST = () => {
    const documents = [{ id: 1, filename: 'Lease.pdf', page_count: 1, fields: [field(2, { value: 'Stored name' })] }];
    record = { ...record, documents, active_signer: { id: 7, status: 'signed' } };
    answers.GET = drop;
    return drop();
  };
  open();
  await fillAndReview();
  await press('Confirm and sign');
  expect(await errorLine()).toContain("can't be reached");
  await press('Back to editing');
  await userEvent.type(screen.getByRole('textbox', { name: 'Name' }), ' Ortiz');
  await press('Finish');
  await press('Confirm and sign');
  expect(await errorLine()).toBe(SAVED_EARLIER);
  await heading("You're done");
  await screen.findByText('Stored name');
  expect(screen.queryByRole('button')).toBeNull();
  expect(sent).toHaveLength(1);
});

it('a signature given in another tab counts, and one that comes too late shows what became of the documents', async () => {
  const refuse = (changes: Partial<SigningRecord>) => () => {
    Object.assign(record, changes);
    return refusal(409, 'Too late.')();
  };
  answers.POST = refuse({ active_signer: { id: 7, status: 'signed' } });
  const { unmount } = open();
  await fillAndReview();
  await press('Confirm and sign');
  await heading("You're done");
  expect(screen.queryByRole('alert')).toBeNull();
  unmount();

  record.active_signer = { id: 7, status: 'opened' };
  answers['POST /decline'] = refuse({ status: 'voided' });
  open();
  await heading('Lease');
  await press('Decline');
  await heading('Voided');
  expect(await errorLine()).toBe('Too late.');
});

it.each<[SignerStatus, RegExp]>([
  ['declined', /^You declined/],
  ['signed', /^Somebody declined/],
  ['opened', /^Somebody declined/],
])('tells a signer who has %s who it was that declined', async (status, text) => {
  Object.assign(record, { status: 'declined', active_signer: { id: 7, status } });
  open();
  await screen.findByText(text);
});

it('says "Declined" only when the server has taken it', async () => {
  answers['POST /decline'] = refusal(409, 'Too late.');
  open();
  await heading('Lease');
  await press('Decline');
  expect(await errorLine()).toBe('Too late.');
  await press('Decline');
  await heading('Declined');
});

it('adds a field, and removes only that one', async () => {
  answers['POST /fields'] = () => Response.json(field(9, { field_type: 'initial', added_by_signer: true }));
  open();
  await heading('Lease');
  await press('+ Initial');
  await press(/^Remove/);
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Add Initial' })).toBeNull());
  const box = { page: 0, x: 12, y: 12, width: 10, height: 3.4 };
  expect(sent).toEqual([
    { call: 'POST /fields', body: { request_file_id: 1, ...box, field_type: 'initial', required: false } },
    { call: 'DELETE /fields/9' },
  ]);
});

it('a field that is added late leaves the focus where the signer types by then', async () => {
  const { promise, resolve } = deferred<Response>();
  answers['POST /fields'] = () => promise;
  open();
  await heading('Lease');
  await press('+ Initial');
  const name = screen.getByRole('textbox', { name: 'Name' });
  await userEvent.type(name, 'Sam');
  resolve(Response.json(field(9, { field_type: 'initial' })));
  await screen.findByRole('button', { name: 'Add Initial' });
  expect(document.activeElement).toBe(name);
});

it('saves a drag once at its end, and every nudge', async () => {
  open();
  await fillAndReview();
  const box = screen.getByRole('button', { name: 'Move Name' });
  vi.spyOn(box.closest('[data-sign-sheet]') ?? box, 'getBoundingClientRect').mockReturnValue(
    new DOMRect(0, 0, 200, 400),
  );
  const drag = (handle: HTMLElement, ...points: number[][]) => {
    fireEvent.pointerDown(handle, { clientX: 0, clientY: 0 });
    for (const [clientX, clientY] of points) fireEvent.pointerMove(window, { clientX, clientY, buttons: 1 });
    fireEvent.pointerUp(window);
  };
  drag(box);
  drag(box, [5, 5], [900, 40]);
  drag(screen.getByRole('button', { name: 'Resize Name' }), [900, -900]);
  await userEvent.keyboard('{Shift>}{ArrowLeft}{/Shift}{ArrowUp}');
  expect(sent.map(({ body }) => body)).toEqual([
    { x: 80, y: 20, width: 20, height: 4 },
    { x: 80, y: 20, width: 20, height: 1.2 },
    { x: 78, y: 20, width: 20, height: 1.2 },
    { x: 78, y: 19.5, width: 20, height: 1.2 },
  ]);
});

it('signs only when the moved fields have been stored, and else shows them where they are', async () => {
  const [stored, refused] = [deferred<Response>(), deferred<Response>()];
  open();
  await fillAndReview();
  const signatures = () => sent.filter(({ call }) => call === 'POST').length;
  const isBack = () => screen.getByRole('button', { name: 'Move Name' }).parentElement?.style.top === '10%';
  const moveAndSign = async (answer: Promise<Response>) => {
    answers['PATCH /fields/2'] = () => answer;
    fireEvent.keyDown(screen.getByRole('button', { name: 'Move Name' }), { key: 'ArrowUp' });
    await press('Confirm and sign');
    await screen.findByRole('button', { name: 'Signing…' });
    expect(signatures()).toBe(0);
  };
  await moveAndSign(refused.promise);
  refused.resolve(refusal(500)());
  expect(await errorLine()).toBe('Could not update the field');
  expect(isBack()).toBe(true);

  answers['PATCH /fields/2'] = refusal(500);
  fireEvent.keyDown(screen.getByRole('button', { name: 'Move Name' }), { key: 'ArrowDown' });
  await errorLine();
  expect(isBack()).toBe(false);
  await press('Confirm and sign');
  await waitFor(() => expect(isBack()).toBe(true));
  expect(signatures()).toBe(0);

  await moveAndSign(stored.promise);
  stored.resolve(Response.json({}));
  await heading("You're done");
  expect(signatures()).toBe(1);
});

it('keeps the pages that arrived before the connection dropped, and fetches the others on request', async () => {
  answers['GET /pages/1/1'] = drop;
  open();
  expect(await errorLine()).toContain('Some pages could not be loaded.');
  screen.getByAltText('Page 1 of Lease.pdf');
  answers['GET /pages/1/0'] = drop;
  await press('Try again');
  await screen.findByAltText('Page 1 of Rules.pdf');
  expect(screen.queryByRole('alert')).toBeNull();
});
