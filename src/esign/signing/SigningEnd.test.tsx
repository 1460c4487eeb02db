import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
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
import { browserAsks } from '../../../tests/question';
import { API_BASE_URL } from '../../lib/build-settings';
import { SAVED_EARLIER } from '../../lib/requests/write-once';
import type { SignerStatus, SigningRecord } from '../signature-records';

it("sends only the signer's own values, from all documents, and keeps them through a failure", async () => {
  record.documents[1]?.fields.push(field(6, { value: 'Ortiz Ltd' }));
  answers.POST = refusal(500);
  openSigningPage();
  await userEvent.click(await screen.findByRole('checkbox'));
  await fillAndReview();
  screen.getByRole('region', { name: 'Preview of Rules.pdf' });
  expect(browserAsks()).toBe(true);
  await press('Confirm and sign');
  expect(await errorLine()).toBe('The signature could not be saved');
  await press('Confirm and sign');
  await heading("You're done");
  expect(browserAsks()).toBe(false);
  expect(sent.at(-1)).toEqual({ call: 'POST', body: { values: { 1: 'Sam Ortiz', 2: 'Sam', 3: '', 6: 'Ortiz Ltd' } } });
});

it('finds out that a signature has arrived when its answer is lost', async () => {
  answers.POST = () => {
    const documents = record.documents.map((one) => ({ ...one, status: one.id === 1 ? 'signed' : 'pending' }));
    Object.assign(record, { status: 'completed', active_signer: { id: 7, status: 'signed' }, documents });
    return drop();
  };
  openSigningPage();
  await fillAndReview();
  await press('Confirm and sign');
  const copy = await screen.findByRole('link', { name: /^Download/ });
  expect(copy.getAttribute('href')).toBe(`${API_BASE_URL}/sign/a%2Fb%3F/signed-pdf/1`);
  expect(sent).toHaveLength(1);
});

it('says that a signature had arrived after all, though the entries were changed since', async () => {
  answers.POST = () => {
    const documents = [{ id: 1, filename: 'Lease.pdf', page_count: 1, fields: [field(2, { value: 'Stored name' })] }];
    Object.assign(record, { documents, active_signer: { id: 7, status: 'signed' } });
    answers.GET = drop;
    return drop();
  };
  openSigningPage();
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
  const documents = [{ id: 1, filename: 'Lease.pdf', page_count: 1, fields: [field(2, { value: 'Stored name' })] }];
  answers.POST = refuse({ documents, active_signer: { id: 7, status: 'signed' } });
  const { unmount } = openSigningPage();
  await fillAndReview();
  await press('Confirm and sign');
  await heading("You're done");
  await screen.findByText('Stored name');
  expect(screen.queryByRole('alert')).toBeNull();
  unmount();

  record.active_signer = { id: 7, status: 'opened' };
  answers['POST /decline'] = refuse({ status: 'voided' });
  openSigningPage();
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
  openSigningPage();
  await screen.findByText(text);
});

it('says "Declined" only when the server has taken it', async () => {
  answers['POST /decline'] = refusal(409, 'Too late.');
  openSigningPage();
  await heading('Lease');
  await press('Decline');
  expect(await errorLine()).toBe('Too late.');
  await press('Decline');
  await heading('Declined');
});
