import { createEvent, fireEvent, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { deferred } from '../../../tests/deferred';
import {
  answers,
  drop,
  errorLine,
  field,
  fillAndReview,
  heading,
  openSigningPage,
  press,
  record,
  refusal,
  sent,
} from '../../../tests/open-signing-page';
import type { SigningDocument } from '../signature-records';

it.each([
  [{ status: 'completed', documents: [{ id: 1, status: 'signed', filename: null }] }, 'Signed'],
  [{ status: 'declined' }, 'Declined'],
  [{ status: 'voided', active_signer: { id: 7, status: 'signed' } }, 'Voided'],
  [{ active_signer: { id: 7, status: 'signed' } }, "You're done"],
  [{ subject: null, message: null, documents: [{ id: 1, filename: 'Lease.pdf', fields: null }] }, 'Sign documents'],
  [{ documents: null }, 'Lease'],
])('a record with %j opens on "%s"', async (changes, title) => {
  Object.assign(record, changes);
  openSigningPage();
  await heading(title);
});

it('shows a page that holds a field when the number of pages is missing', async () => {
  Object.assign(record, { documents: [{ id: 1, fields: [field(1, {}), field(2, { page: 1 })] }] });
  openSigningPage();
  await screen.findByAltText('Page 2 of Document');
});

it('has no browser remember a taxpayer or bank account number', async () => {
  Object.assign(record, { documents: [{ id: 1, fields: [field(1, { field_type: 'text', sensitive: true })] }] });
  openSigningPage();
  expect((await screen.findByRole('textbox')).getAttribute('autocomplete')).toBe('off');
});

it('tells a signer whose turn has not come', async () => {
  answers.GET = refusal(409);
  openSigningPage();
  await heading('Not your turn yet');
});

it('asks nothing with a token that would change the path', async () => {
  openSigningPage('%2E%2E');
  expect(await errorLine()).toContain('This signing link is not valid');
});

it('opens the links around the documents in a new tab, where they take no entries away', async () => {
  openSigningPage();
  await heading('Lease');
  const links = screen.getAllByRole('link').filter((link) => !link.getAttribute('href')?.startsWith('mailto:'));
  expect(links.map((link) => [link.getAttribute('href'), link.getAttribute('target')])).toEqual([
    ['/', '_blank'],
    ['/', '_blank'],
    ['/legal/terms/', '_blank'],
    ['/legal/privacy/', '_blank'],
  ]);
});

it('leads through the empty or blank fields of all documents, and ignores the unassigned ones', async () => {
  const [lease, rules] = record.documents as [SigningDocument, SigningDocument];
  const annex = { id: 3, filename: 'Annex.pdf', page_count: 1, fields: [field(6, { field_type: 'date' })] };
  record.documents = [rules, lease, annex];
  openSigningPage();
  await screen.findByText('0 of 3 required · 3 left');
  screen.getByText('Sign here today');
  for (const name of ['Name', 'Add Signature', 'Date', 'Name']) {
    await press('Next empty field');
    expect(document.activeElement?.getAttribute('aria-label')).toBe(name);
    expect(document.activeElement?.closest('[hidden]')).toBeNull();
  }
  await userEvent.type(screen.getByRole('textbox', { name: 'Name' }), '  ');
  await press(/^1\. Rules/);
  await screen.findByRole('img', { name: /^Page 1 of Rules/ });
  await press('Finish');
  const entries = within(screen.getByRole('list', { name: 'Empty required fields' })).getAllByRole('button');
  expect(entries.map((entry) => entry.textContent)).toEqual([
    'Full name2. Lease.pdf · Page 1Go to field',
    'Signature2. Lease.pdf · Page 1Go to field',
    'Date3. Annex.pdf · Page 1Go to field',
  ]);
  await press(/^Full name/);
  expect(document.activeElement).toBe(screen.getByRole('textbox', { name: 'Name' }));
});

it.each([
  { signer_id: 7, editable: ['Name'] },
  { signer_id: null, editable: ['Text', 'Name'] },
])('a field without a signer is for everybody, unless another field has a signer (%j)', async (given) => {
  const fields = [field(1, { field_type: 'text', signer_id: null }), field(2, { signer_id: given.signer_id })];
  Object.assign(record, { documents: [{ id: 1, fields }] });
  openSigningPage();
  const boxes = await screen.findAllByRole('textbox');
  expect(boxes.map((box) => box.getAttribute('aria-label'))).toEqual(given.editable);
});

it('adds a field, and removes only that one', async () => {
  answers['POST /fields'] = () => Response.json(field(9, { field_type: 'initial', added_by_signer: true }));
  openSigningPage();
  await heading('Lease');
  await press('+ Initial');
  // The other document lies behind this one, and must not get the field too.
  await screen.findByRole('button', { name: 'Add Initial', hidden: true });
  await press(/^Remove/);
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Add Initial' })).toBeNull());
  screen.getByRole('button', { name: /^2\. Rules/ });
  const box = { page: 0, x: 12, y: 12, width: 10, height: 3.4 };
  expect(sent).toEqual([
    { call: 'POST /fields', body: { request_file_id: 1, ...box, field_type: 'initial', required: false } },
    { call: 'DELETE /fields/9' },
  ]);
});

it('a signature that is dropped at the right edge lies wholly on its page', async () => {
  openSigningPage();
  const sheet = (await screen.findByAltText('Page 1 of Lease.pdf')).parentElement as HTMLElement;
  vi.spyOn(sheet, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 200, 400));
  const drop = createEvent.drop(sheet, { dataTransfer: { getData: () => 'signature' } });
  Object.defineProperties(drop, { clientX: { value: 195 }, clientY: { value: 40 } });
  fireEvent(sheet, drop);
  await waitFor(() => expect(sent).toMatchObject([{ body: { x: 74, y: 10, width: 26 } }]));
});

it('a field that is added late leaves the focus where the signer types by then', async () => {
  const { promise, resolve } = deferred<Response>();
  answers['POST /fields'] = () => promise;
  openSigningPage();
  await heading('Lease');
  await press('+ Initial');
  const name = screen.getByRole('textbox', { name: 'Name' });
  await userEvent.type(name, 'Sam');
  resolve(Response.json(field(9, { field_type: 'initial' })));
  await screen.findByRole('button', { name: 'Add Initial' });
  expect(document.activeElement).toBe(name);
});

it('saves a drag once at its end, and every nudge', async () => {
  openSigningPage();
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
  openSigningPage();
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
  openSigningPage();
  expect(await errorLine()).toContain('Some pages could not be loaded.');
  screen.getByAltText('Page 1 of Lease.pdf');
  answers['GET /pages/1/0'] = drop;
  await press('Try again');
  await screen.findByAltText('Page 1 of Rules.pdf');
  expect(screen.queryByRole('alert')).toBeNull();
});

it('a document that the server can’t show leaves the next one readable', async () => {
  answers['GET /pages/1/0'] = refusal(500);
  openSigningPage();
  await screen.findByAltText('Page 1 of Rules.pdf');
});
