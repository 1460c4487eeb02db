import { cleanup, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { readText } from '../../stand-in/files/pages.ts';
import { createStandIn } from '../../stand-in/stand-in.ts';
import { findBrokenFields } from '../../tests/broken-fields';
import { browserAsks } from '../../tests/question';
import { TEST_ORIGIN, testSession } from '../../tests/session';
import { AuthContext, type AuthContextValue } from '../auth/AuthProvider';
import { listDocuments, voidDocument } from '../files/file-api';
import { registerConfirmAsk } from '../kit/pop-ups/ask';
import { apiGet } from '../lib/requests/api';
import { SAVED_EARLIER } from '../lib/requests/write-once';
import { DownloadVersionDialog } from './DownloadVersionDialog';
import { SignaturePrepare } from './prepare/SignaturePrepare';
import { SignatureRecipients } from './SignatureRecipients';
import { SignedCopyView } from './SignedCopyView';
import { fileSignature } from './signature-api';
import type { SigningRecord } from './signature-records';

let standIn: ReturnType<typeof createStandIn>;
let auth: Pick<AuthContextValue, 'me'> & { getToken: () => Promise<string> };
/**
 * Holds the method and the path as the app gave it, without the `/api` that `beforeRequest` sees.
 */
let asked: string[];
/** Runs before the stand-in gets a request, with its method and path. */
let beforeRequest: (call: string) => void;
/**
 * This user and the two callbacks below are shared by all tests, so the callbacks' calls have to
 * be cleared after each one.
 */
const user = userEvent.setup();
const onClose = vi.fn();
const onSent = vi.fn();

beforeEach(async () => {
  standIn = createStandIn();
  asked = [];
  beforeRequest = () => {};
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    asked.push(`${ask?.method ?? 'GET'} ${path}`);
    // The hook runs before the request is passed on, so an answer planned in it with
    // `standIn.next` already applies to this very call.
    beforeRequest(`${ask?.method ?? 'GET'} /api${path}`);
    return standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
  });
  const { getToken, getMe } = await testSession(standIn, 'ana@x.co');
  auth = { getToken, me: await getMe() };
});
afterEach(async () => {
  // Closing the layer discards its request, which still needs the stand-in.
  cleanup();
  await fetch('/me');
  vi.clearAllMocks();
  vi.unstubAllGlobals();
});

/**
 * `auth` holds just the user and the token getter, hence the detour through `unknown`.
 */
const show = (screen: ReactNode) =>
  render(<AuthContext value={auth as unknown as AuthContextValue}>{screen}</AuthContext>);
const button = (name: string | RegExp) => screen.getByRole<HTMLButtonElement>('button', { name });
const discards = () => asked.filter((call) => call.startsWith('DELETE'));
/**
 * A signer's mail has the bare link as its content. Only the path is kept, since the replaced
 * `fetch` puts origin and `/api` in front again.
 */
const linksTo = (email: string) =>
  standIn.messages.filter(({ to }) => to === email).map(({ content }) => new URL(content).pathname);
/**
 * Takes the first document whose name contains the text. Without a match it gives 0 instead of
 * failing.
 */
const idOf = async (name: string) =>
  (await listDocuments(auth.getToken)).find(({ filename }) => filename.includes(name))?.id ?? 0;

async function prepare() {
  const fileId = await idOf('Berth map agreement');
  const { unmount } = show(<SignaturePrepare fileIds={[fileId]} onClose={onClose} onSent={onSent} />);
  // The screen first has to create its request, so a test can't edit anything before this region
  // is there.
  await screen.findByRole('region', { name: 'Recipients' });
  return { fileId, unmount };
}

/**
 * The field is cleared first, because a created request may already name its signer and pasting
 * would add to that address.
 */
async function nameSigner(position: number, email: string) {
  const field = within(screen.getByRole('group', { name: `Signer ${position}` })).getByLabelText('Email');
  await user.clear(field);
  await user.paste(email);
}

/** Sends a request that arrives, while neither its answer nor the read after it comes back. */
async function sendInOutage(fileId: number) {
  // Both losses are planned when the send comes in, so a read of the file's signature before it is
  // not affected. With the second one lost too, `sendOnce` can't find out whether the request is
  // out, and the screen shows an error.
  beforeRequest = (call) => {
    if (!call.endsWith('/send')) return;
    standIn.next(call, 'lost');
    standIn.next(`/api/files/${fileId}/signature`, 'lost');
  };
  await user.click(button('Send'));
  await screen.findByRole('alert');
  // From here on, calls are answered normally again, so the test can try a second send.
  beforeRequest = () => {};
}

/**
 * Reads the fields behind a link, enters the same text in each and gives the status of the answer.
 * An empty text stands for a signer who fills in nothing. The default for `link` covers
 * `linksTo(...)[0]` when no mail was found.
 */
async function sign(link = '', text: string) {
  const { documents }: SigningRecord = await (await fetch(link)).json();
  const values = Object.fromEntries(documents.flatMap(({ fields }) => fields.map(({ id }) => [id, text])));
  return (await fetch(link, { method: 'POST', body: JSON.stringify({ values }) })).status;
}

test('"Back" leads from the preview to the fields, and from there asks only about changes', async () => {
  // The answer is no, so a "Back" that asks must leave the screen open.
  const confirm = vi.fn(async () => false);
  registerConfirmAsk(confirm);
  await prepare();
  await user.click(button('Back'));
  // Nothing has been changed yet, so "Back" closes at once and the browser would not hold up
  // leaving the page.
  expect([onClose.mock.calls.length, browserAsks()]).toEqual([1, false]);

  await nameSigner(1, 'kim@x.co');
  expect(browserAsks()).toBe(true);
  await user.click(screen.getAllByRole('button', { name: 'Preview email' })[0] as HTMLElement);
  await user.click(button('Back'));
  // `getByRole` throws when the region is missing, so this line is itself the check that the
  // fields are back.
  screen.getByRole('region', { name: 'Pages' });
  expect(confirm).not.toHaveBeenCalled();
  await user.click(button('Back'));
  // The question came once and was declined, so `onClose` still stands at its one call from before
  // the change.
  expect([onClose.mock.calls.length, confirm.mock.calls.length]).toEqual([1, 1]);
  // The question is registered outside the rendered screen, so unmounting would not take it back.
  registerConfirmAsk(null);
});

test('a page that can’t be loaded says why, and is asked for again', async () => {
  // Every page request is refused while this hook stands. It is replaced before "Try again", so
  // the second attempt can succeed.
  beforeRequest = (call) => {
    if (call.includes('/pages/')) standIn.next(call, { status: 403 });
  };
  await prepare();
  await screen.findByText(/^Could not load the page/);
  beforeRequest = () => {};
  await user.click(button('Try again'));
  await screen.findByAltText(/^Page 1 of/);
  expect(screen.queryByText(/^Could not/)).toBeNull();
});

test('two people sign in order, each in their own fields, and the copy carries both', async () => {
  const { fileId, unmount } = await prepare();
  await nameSigner(1, 'kim@x.co');
  await user.click(button('Add signer'));
  // The button shows the signer's name followed by the number of their fields. Waiting for the 2
  // means that the suggested assignment has arrived; before that, `changesOf` would complain of a
  // signer without fields.
  await screen.findByRole('button', { name: /^Signer 2\s*2/ });
  await nameSigner(2, 'lee@x.co');
  await user.click(button('Send'));
  // This text comes from `changesOf`, so the draft is still intact and can be sent once a routing
  // is chosen.
  await screen.findByText('Choose whether recipients sign in order or everyone at once');
  await user.click(screen.getByRole('radio', { name: /In order/ }));
  await user.click(button('Send'));
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(onSent).toHaveBeenCalledWith('Signing link sent to kim@x.co (1 of 2, in order)');
  unmount();
  // A sent request must survive the closing of its screen, and the second signer gets no link
  // before the first has signed.
  expect([discards(), linksTo('lee@x.co')]).toEqual([[], []]);

  // Empty values are refused, and the refusal doesn't use up the link: the next line signs with
  // the same one.
  expect(await sign(linksTo('kim@x.co')[0], '')).toBe(422);
  await sign(linksTo('kim@x.co')[0], 'Kim Ode');
  await sign(linksTo('lee@x.co')[0], 'Lee Park');
  const headers = { Authorization: `Bearer ${await auth.getToken()}` };
  const copy = await fetch(`/files/${fileId}/signed-pdf`, { headers });
  const text = await readText(new Uint8Array(await copy.arrayBuffer()));
  // Each signer has two fields and entered the name in both, so each name appears twice in the
  // copy.
  expect([text.match(/Kim Ode/g)?.length, text.match(/Lee Park/g)?.length]).toEqual([2, 2]);
});

test('whoever replaces the client’s signer gets the client’s block', async () => {
  await prepare();
  await user.click(button('Add signer'));
  await screen.findByRole('button', { name: /^Signer 2\s*2/ });
  await nameSigner(2, auth.me?.user.email ?? '');
  await user.click(button('Remove signer 1'));
  // The second signer already had two fields, so no recipient was free to take the place.
  // `removeRecipient` therefore gave the removed signer's two to the next in line, which makes 4.
  await screen.findByRole('button', { name: /^ana@x.co\s*4/ });
  // One recipient with fields is left, so adding a signer asks for suggestions again, and the
  // block moves to the newcomer.
  await user.click(button('Add signer'));
  await screen.findByRole('button', { name: /^Signer 2\s*2/ });
  expect(screen.getAllByText(/^Signer 2 · .* · For Sorrelby Marina/)).toHaveLength(2);
});

test('fields are dealt out when the second signer is added, and not again for a third one', async () => {
  await prepare();
  await user.click(button('Add signer'));
  await user.click(button('Add signer'));
  await nameSigner(3, 'max@x.co');
  // `addSigner` asks for suggestions only when there was one recipient before. The second click
  // finds two, so it adds an empty row and leaves the fields alone.
  expect(asked.filter((call) => call.endsWith('/suggest-assignees'))).toHaveLength(1);
  expect(await findBrokenFields()).toEqual([]);
});

test('an invoice becomes a document only when it is sent', async () => {
  const [{ id }] = await apiGet<[{ id: number }]>('/invoices', auth.getToken);
  const before = await listDocuments(auth.getToken);
  show(<SignaturePrepare invoiceIds={[id]} onClose={onClose} onSent={onSent} />);
  await screen.findByRole('region', { name: 'Recipients' });
  // The request exists by now, yet the list of documents has not grown.
  expect(await listDocuments(auth.getToken)).toHaveLength(before.length);
  await nameSigner(1, 'kim@x.co');
  await user.click(button('Send'));
  await waitFor(() => expect(onSent).toHaveBeenCalledWith('Signing link sent to kim@x.co'));
  expect(await listDocuments(auth.getToken)).toContainEqual(
    expect.objectContaining({ subject_type: 'invoice', subject_id: id, signature_status: 'pending' }),
  );
});

test('a link that could not be mailed is shown, and stops working when the document is voided', async () => {
  const { fileId } = await prepare();
  await nameSigner(1, 'kim@nowhere.invalid');
  await user.click(button('Send'));
  const link = await screen.findByRole<HTMLAnchorElement>('link', { name: /\/sign\// });
  expect(button('Sent').disabled).toBe(true);
  // The screen has to stay open, because it is where the sender can copy the link.
  expect(onClose).not.toHaveBeenCalled();
  await voidDocument(fileId, auth.getToken);
  // The link is the same one that was shown; voiding the document is what turns signing into a
  // 409.
  expect(await sign(new URL(link.href).pathname, 'Kim')).toBe(409);
  await user.click(button('Back'));
  expect(onClose).toHaveBeenCalledOnce();
});

test('when one of several mails fails, nobody’s link is offered for somebody else', async () => {
  await prepare();
  await nameSigner(1, 'kim@x.co');
  await user.click(button('Add signer'));
  await nameSigner(2, 'lee@nowhere.invalid');
  // Sending before the fields are dealt out would fail for want of a field for the second signer,
  // and not at the mail.
  await screen.findByRole('button', { name: /^lee@nowhere.invalid\s*2/ });
  await user.click(screen.getByRole('radio', { name: /Everyone at once/ }));
  await user.click(button('Send'));
  await screen.findByText(/^Not everybody got the email. “Resend”/);
  expect(onSent).toHaveBeenCalledWith('The request is waiting for signatures, but not everybody got the email.');
  // With parallel routing the link is set to an empty string, which shows the hint about "Resend"
  // instead of a link.
  expect(screen.queryByRole('link')).toBeNull();
});

test('a refused send leaves the request unsent, and closing discards it', async () => {
  const { unmount } = await prepare();
  beforeRequest = (call) => {
    if (call.endsWith('/send')) standIn.next(call, { status: 422 });
  };
  await user.click(button('Send'));
  await screen.findByRole('alert');
  unmount();
  // Lets the discard arrive first. A refusal, unlike a lost answer, clears the mark in
  // `maybeSent`, so closing may delete the request.
  await fetch('/me');
  expect(discards()).toHaveLength(1);
  expect(onSent).not.toHaveBeenCalled();
});

test('a request whose answer was lost is found by its file, and counts as sent', async () => {
  const { unmount } = await prepare();
  await nameSigner(1, 'kim@x.co');
  // Only the answer to the send is lost. The read of the file's signature works, finds this
  // request's id and so settles that it is out.
  beforeRequest = (call) => {
    if (call.endsWith('/send')) standIn.next(call, 'lost');
  };
  await user.click(button('Send'));
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(onSent).toHaveBeenCalledWith(expect.stringMatching(/^The request is waiting for a signature/));
  unmount();
  await fetch('/me');
  // One mail shows that the lost answer didn't lead to a second send.
  expect([discards(), linksTo('kim@x.co').length]).toEqual([[], 1]);
});

test('a signer is not asked twice after an outage, even from a new request for the same file', async () => {
  const { fileId, unmount } = await prepare();
  await nameSigner(1, 'kim@x.co');
  await sendInOutage(fileId);
  // The request is in doubt, so closing keeps it. The next `prepare` creates another request that
  // `maybeSent` doesn't know; the stop comes from `writeOnce`, whose `place` names the file and
  // not the request.
  unmount();
  await prepare();
  await nameSigner(1, 'kim@x.co');
  await user.click(button('Send'));
  await screen.findByText(SAVED_EARLIER);
  expect([discards(), linksTo('kim@x.co').length]).toEqual([[], 1]);
});

test('a signer who is corrected after an outage gets nothing, and the sender reads who has the request', async () => {
  const { fileId } = await prepare();
  await nameSigner(1, 'kim@x.co');
  await sendInOutage(fileId);
  await nameSigner(1, 'lee@x.co');
  for (const _ of ['once', 'and again']) {
    await user.click(button('Send'));
    await screen.findByText(/^This request went to kim@x.co without your last changes. It must be voided/);
  }
  expect([onSent.mock.calls, linksTo('lee@x.co')]).toEqual([[], []]);
  // With the old address back, the changes look the same as those sent. The send may go on to the
  // check, which finds the request and reports it as waiting.
  await nameSigner(1, 'kim@x.co');
  await user.click(button('Send'));
  await waitFor(() => expect(onSent).toHaveBeenCalledWith(expect.stringMatching(/^The request is waiting/)));
});

test('an invoice can’t be looked up after a lost answer, so it may have been sent; a later refusal says why', async () => {
  const [{ id }] = await apiGet<[{ id: number }]>('/invoices', auth.getToken);
  show(<SignaturePrepare invoiceIds={[id]} onClose={onClose} onSent={onSent} />);
  await screen.findByRole('region', { name: 'Recipients' });
  await nameSigner(1, 'kim@x.co');
  beforeRequest = (call) => {
    if (call.endsWith('/send')) standIn.next(call, 'lost');
  };
  await user.click(button('Send'));
  await screen.findByText(/^The request may have been sent to kim@x.co/);
  // The hook still loses every answer to `/send`, so the refusal read here answers the save that
  // comes before it. As that failure can't have sent anything, `sendUnseen` passes it on
  // unchanged.
  await user.click(button('Send'));
  await screen.findByText('This request has been sent already.');
  expect(onSent).not.toHaveBeenCalled();
});

test('"Back" waits while the request is being sent', async () => {
  await prepare();
  beforeRequest = (call) => {
    // The promise never settles, which keeps the send under way for the rest of the test.
    if (call.endsWith('/send')) standIn.next(call, { after: new Promise(() => {}) });
  };
  await user.click(button('Send'));
  // The draft is saved before it is sent, so the click alone doesn't mean that `/send` has been
  // reached.
  await waitFor(() => expect(asked.join()).toContain('/send'));
  expect(button('Back').disabled).toBe(true);
});

test('a request that arrives after the layer has closed is discarded', async () => {
  // Unmounting right after rendering leaves no time for the created request to arrive. `useLoad`
  // then has to release a value that no screen ever showed.
  show(<SignaturePrepare fileIds={[await idOf('Rate card')]} onClose={onClose} onSent={onSent} />).unmount();
  await waitFor(() => expect(discards()).toHaveLength(1));
});

test('an expired link is sent again', async () => {
  const fileId = await idOf('Trail catalogue');
  const signature = await fileSignature(fileId, auth.getToken);
  const onResent = vi.fn();
  show(<SignatureRecipients fileId={fileId} signature={signature} onResent={onResent} />);
  screen.getByText(/^Link expired /);
  await user.click(button('Resend'));
  await screen.findByText('A new link was emailed. The old one no longer works.');
  expect(onResent).toHaveBeenCalledOnce();
  // Signing with the mailed link shows that it really works, beyond the message on the screen.
  expect(await sign(linksTo(signature?.signers?.[0]?.email ?? '')[0], 'Kim')).toBe(200);
});

test('a signed copy shows what the signers entered, and a locked one is not loaded', async () => {
  const signed = await fileSignature(await idOf('Marrowick Hotels master'), auth.getToken);
  const pages = () => asked.filter((call) => call.includes('/pages/'));
  const { unmount } = show(<SignedCopyView locked signed={signed} />);
  await screen.findByText(/Your role can't open it/);
  // Waiting for the locked text first matters: an empty list right after rendering would prove
  // nothing.
  expect(pages()).toEqual([]);
  unmount();
  show(<SignedCopyView signed={signed} />);
  await screen.findByAltText('Page 1 of the signed copy');
  expect(pages()[0]).toMatch(/filled=true$/);
});

test('a failed download leaves the choice open, and the next one closes it', async () => {
  const fileId = await idOf('Marrowick Hotels master');
  show(<DownloadVersionDialog fileId={fileId} filename="Lease.pdf" onClose={onClose} />);
  expect(screen.queryByText('After signing, numbers shown')).toBeNull();
  // The spy keeps the test from following the link, and its contexts record the anchor on which
  // `click` was called.
  const download = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
  standIn.next(`/api/files/${fileId}/signed-pdf`, { status: 500 });
  // Enter alone starts the download of the signed copy, which meets the planned 500.
  await user.keyboard('{Enter}');
  await screen.findByText('Trouble: 500');
  expect(onClose).not.toHaveBeenCalled();
  await user.click(button(/^After signing/));
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  // The list has a single entry, so the failed attempt never got as far as saving a file.
  expect(download.mock.contexts).toMatchObject([{ download: 'Lease-signed.pdf' }]);
});

test('a download that ends after its dialog was cancelled closes nothing', async () => {
  const fileId = await idOf('Marrowick Hotels master');
  const { unmount } = show(<DownloadVersionDialog fileId={fileId} filename="Lease.pdf" onClose={onClose} />);
  const download = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
  let answer = () => {};
  const after = new Promise<void>((resolve) => {
    answer = resolve;
  });
  standIn.next(`/api/files/${fileId}/signed-pdf`, { after });
  await user.click(button(/^After signing/));
  unmount();
  answer();
  // The download still finishes after the unmount. Waiting for it makes the next check meaningful,
  // since a late `onClose` could close whatever has been opened since.
  await waitFor(() => expect(download).toHaveBeenCalled());
  expect(onClose).not.toHaveBeenCalled();
});
