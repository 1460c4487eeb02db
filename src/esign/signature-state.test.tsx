/*
 * Renders the two views of a signature's progress with made-up signers: the page that stands in
 * for the signed copy, and the recipient list with its Resend button. `signatureOf` builds the
 * data for both. The resend tests replace `fetch` and the confirm question, so they can check that
 * a link in use is replaced only after a yes.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, test, vi } from 'vitest';
import { AuthContext, type AuthContextValue } from '../auth/AuthProvider';
import { registerConfirmAsk } from '../kit/pop-ups/ask';
import { SignatureRecipients } from './SignatureRecipients';
import { SignedCopyView } from './SignedCopyView';
import type { DocumentSignatureStatus, FileSignature, SignerStatus } from './signature-records';

// Both are global, so a stub left in place would leak into the next test.
afterEach(() => {
  registerConfirmAsk(null);
  vi.unstubAllGlobals();
});

const HOUR = 3_600_000;
/**
 * Kim has a name but no email and Lee an email but no name, so both ways of naming a signer are
 * used. `hours` counts from now to the expiry of Lee's link: -1 makes it an hour old.
 */
const signatureOf = (
  status: DocumentSignatureStatus,
  kim: SignerStatus,
  lee: SignerStatus,
  hours = 1,
): FileSignature => ({
  request_id: 1,
  request_file_id: 2,
  status,
  page_count: 1,
  sensitive: false,
  signer_name: 'Kim',
  signers: [
    { id: 3, name: 'Kim', status: kim },
    { id: 4, email: 'lee@x.co', status: lee, link_expires_at: new Date(Date.now() + hours * HOUR).toISOString() },
  ],
});

// The last row has no signer list, so the name has to come from `signer_name`.
test.each([
  [signatureOf('opened', 'awaiting', 'opened'), 'Opened', 'lee@x.co opened the agreement and has not finished yet.'],
  [signatureOf('pending', 'awaiting', 'awaiting'), 'Waiting for a signature', 'Sent to Kim, lee@x.co.'],
  [signatureOf('declined', 'signed', 'declined'), 'Declined', 'Sent to lee@x.co.'],
  [signatureOf('voided', 'awaiting', 'opened'), 'Voided', 'This document was voided and can no longer be signed.'],
  [{ ...signatureOf('opened', 'signed', 'signed'), signers: null }, 'Opened', /^Kim opened/],
])('in place of the signed copy, a page tells what the signers did (%#)', (signed, title, text) => {
  render(<SignedCopyView signed={signed} />);
  screen.getByText(title);
  screen.getByText(text);
});

const showRecipients = (signature: FileSignature) =>
  render(
    <AuthContext value={{ getToken: async () => '' } as unknown as AuthContextValue}>
      <SignatureRecipients fileId={5} signature={signature} onResent={() => {}} />
    </AuthContext>,
  );

const AWAITING = signatureOf('pending', 'signed', 'awaiting');
const OPENED = signatureOf('opened', 'signed', 'opened');
const EXPIRED = signatureOf('opened', 'signed', 'opened', -1);

// `shown` is what the page was given and `stored` what the server answers when asked again. In the
// second row they differ: the page still says `awaiting`, yet the question must come.
test.each([
  { who: 'has the link open', shown: OPENED, stored: OPENED, isAsked: true },
  { who: 'has opened it since the page was loaded', shown: AWAITING, stored: OPENED, isAsked: true },
  { who: 'has an expired link', shown: EXPIRED, stored: null, isAsked: false },
  { who: 'has not opened it', shown: AWAITING, stored: AWAITING, isAsked: false },
])('a signer who $who gets a new one, after a question if the old one is in use', async (given) => {
  const { shown, stored, isAsked } = given;
  const send = vi.fn(async (_body: unknown) => Response.json({ signers: [{ email: 'lee@x.co', email_sent: true }] }));
  // Reading the signature of file 5 gives `stored`; a request to any other address counts as a
  // resend and lands in `send`.
  vi.stubGlobal('fetch', (address: string, { body }: RequestInit) =>
    address.endsWith('/files/5/signature') ? Promise.resolve(Response.json(stored)) : send(body),
  );
  // The first question is answered no and later ones yes, so where a question is due the first
  // click must send nothing.
  const confirm = vi.fn(async () => true).mockResolvedValueOnce(false);
  registerConfirmAsk(confirm);
  showRecipients(shown);
  const resend = async () => userEvent.click(await screen.findByRole('button', { name: 'Resend' }));
  if (isAsked) await resend();
  expect(send).not.toHaveBeenCalled();
  await resend();
  await screen.findByText(/^A new link was emailed/);
  // One request, for Lee alone. Kim has signed and has no Resend button, or the search for a
  // single button would fail.
  expect(send.mock.calls).toEqual([['{"signer_id":4}']]);
  expect(confirm).toHaveBeenCalledTimes(isAsked ? 2 : 0);
});

// Lee's `opened` status would otherwise allow a resend, as the rows above show.
test('nobody gets a new link to a voided document', () => {
  showRecipients(signatureOf('voided', 'awaiting', 'opened'));
  expect(screen.queryByRole('button')).toBeNull();
});
