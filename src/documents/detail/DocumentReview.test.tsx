import { act, screen, waitFor, within } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { deferred } from '../../../tests/deferred';
import { openDocument, requestSignature, type StandIn, tellOfSigning, told } from '../../../tests/open-document';
import { listDocuments } from '../../files/file-api';
import { isAnythingAtStake } from '../../lib/leaving';
import type { TokenGetter } from '../../lib/requests/api';
import { commentNegotiate, getNegotiate, startNegotiate } from '../../negotiation/negotiation-api';

afterEach(() => vi.unstubAllGlobals());

it('a review goes from a link that could not be mailed, over a comment whose answer is lost, to its end', async () => {
  const { standIn, id, user, press } = await openDocument(/Mutual NDA/);
  await press('Details');
  await press('Ask for review');
  await user.type(screen.getByLabelText('Emails'), 'noor{Enter}');
  await within(screen.getByRole('dialog', { name: 'Ask for review' })).findByText(/not a valid email address/);
  await user.keyboard('@mail.invalid{Enter}');
  await screen.findByText('Email could not be sent. Copy this link and send it to noor@mail.invalid yourself.');
  await press('Done');
  await screen.findByRole('tab', { name: 'Review' });

  const comments = `POST /api/files/${id}/negotiate/comments`;
  await user.type(screen.getByLabelText('Comment for the reviewer'), 'See clause 3');
  await press(/^Activity/, 'tab');
  await press('Review', 'tab');
  standIn.next(comments, { status: 409, detail: 'Not now.' });
  await press('Post comment');
  await within(screen.getByRole('dialog', { name: /details$/ })).findByText('Not now.');
  standIn.next(comments, 'lost');
  await press('Post comment');
  await screen.findByRole('tab', { name: /^Review ?1/ });
  await waitFor(() => expect(screen.getByLabelText<HTMLTextAreaElement>('Comment for the reviewer').value).toBe(''));

  await user.upload(screen.getByLabelText('Upload new version', { selector: 'input' }), new File(['x'], 'NDA 2.pdf'));
  await screen.findByText('Version 2');
  await user.type(screen.getByLabelText('Comment for the reviewer'), 'If');
  await press('Accept');
  await within(screen.getByRole('dialog', { name: /details$/ })).findByText(/^Your comment is not posted yet/);
  await user.clear(screen.getByLabelText('Comment for the reviewer'));
  await press('Accept');
  await screen.findByText('Agreement accepted. You can send it for e-signature when ready.');
  expect(screen.queryByLabelText('Comment for the reviewer')).toBeNull();
  await press('End review');
  await within(await screen.findByRole('alertdialog')).findByText(/^Its discussion leaves this page/);
  await user.click(within(screen.getByRole('alertdialog')).getByRole('button', { name: 'End review' }));
  await screen.findByText('Review ended');
  expect(screen.queryByRole('tab', { name: /^Review/ })).toBeNull();
});

it('a comment that was not posted goes with its review, and the browser asks about it no more', async () => {
  const { id, user, press, getToken } = await openDocument(/Mutual NDA/, async (id, getToken) => {
    await startNegotiate(id, { email: 'noor@y.co', name: '', message: '', subject: 'NDA', notify: true }, getToken);
  });
  await press('Details');
  await press('Review', 'tab');
  await user.type(await screen.findByLabelText('Comment for the reviewer'), 'Never mind');
  expect(isAnythingAtStake()).toBe(true);
  await press('End review');
  await user.click(within(await screen.findByRole('alertdialog')).getByRole('button', { name: 'End review' }));
  await screen.findByText('Review ended');
  expect(await getNegotiate(id, getToken)).toBeNull();
  expect(isAnythingAtStake()).toBe(false);
});

const linkIn = ({ messages }: StandIn) =>
  new URL(messages.at(-1)?.content ?? '').pathname.replace('negotiate', 'negotiate-links');

/** The other side uploads a draft. */
async function uploadDraft(standIn: StandIn) {
  const link = linkIn(standIn);
  const upload = new FormData();
  upload.append('upload', new File(['x'], 'NDA by Noor.docx'));
  await fetch(`${link}/files`, { method: 'POST', body: upload });
  return link;
}

async function expectSent(filename: string, getToken: TokenGetter) {
  const file = (await listDocuments(getToken)).find((one) => one.filename === filename);
  expect(requestSignature).toHaveBeenCalledExactlyOnceWith({ fileIds: [file?.id], isVersionChosen: false });
}

it('only a draft that was shown is accepted, and that one is signed', async () => {
  const { standIn, getToken, asked, press, user } = await openDocument(/Mutual NDA/);
  await press('Details');
  await press('Ask for review');
  await user.type(screen.getByLabelText('Emails'), 'noor@x.co{Enter}');
  await press('Done');
  await screen.findByText('Waiting on them');
  const link = await uploadDraft(standIn);
  act(tellOfSigning);
  await screen.findByRole('tab', { name: /^Versions ?2/ });
  await press('Accept');
  await screen.findByText(/^There is a newer draft of this agreement\./);

  await fetch(`${link}/accept`, { method: 'POST', body: '{}' });
  const answer = deferred();
  standIn.next('GET /api/files/library', { after: answer.promise });
  await press('Refresh');
  await waitFor(() => expect(asked.at(-1)).toBe('/files/library'));
  expect(screen.queryByText('Accepted')).toBeNull();
  answer.resolve();
  await screen.findByText('Accepted');
  await press('Send for e-signature');
  await expectSent('NDA by Noor.docx', getToken);
});

it('a page that was opened from an old list goes on to the accepted draft', async () => {
  const { getToken, press } = await openDocument(/Mutual NDA/, async (id, token, standIn) => {
    await startNegotiate(id, { email: 'noor@x.co', name: '', message: '', subject: '', notify: true }, token);
    await fetch(`${await uploadDraft(standIn)}/accept`, { method: 'POST', body: '{}' });
  });
  await press('Details');
  await screen.findByText('Accepted');
  await press('Send for e-signature');
  await expectSent('NDA by Noor.docx', getToken);
  await press(/^Versions/, 'tab');
  await press(/^Version 1/);
  // An older version that the person has chosen stays open.
  await screen.findByRole('tab', { name: 'Review', selected: true });
  expect(told.filter((step) => step !== 'reload')).toEqual(['open version 2', 'open version 1']);
});

it('a review that waits for us opens its tab, and the key points come from the text', async () => {
  const { press, id, getToken } = await openDocument(/Berth map agreement/);
  await press('Details');
  await screen.findByText('Their turn is done');
  const comments = Number(screen.getByRole('tab', { name: /^Review/ }).textContent?.match(/\d+/)?.[0] ?? 0);
  await press('Key points', 'tab');
  await screen.findByText('$3,000 in all');
  await press('Show more');
  await press(/^Activity/, 'tab');
  await press('Key points', 'tab');
  await press('Show less');

  await commentNegotiate(id, 'Agreed', getToken);
  await press('Void');
  await screen.findByRole('tab', { name: `Review ${comments + 1}` });
  screen.getByRole('tab', { name: 'Key points', selected: true });
});

const REQUEST = { email: 'noor@x.co', name: '', message: '', subject: '', notify: true };

it('a review that a colleague has begun, or that could not be read, is shown and not handed to somebody else', async () => {
  const { standIn, id, getToken, press, user } = await openDocument(/Mutual NDA/, async (fileId, token, api) => {
    await startNegotiate(fileId, REQUEST, token);
    api.next(`GET /api/files/${fileId}/negotiate`, { status: 500 });
  });
  await press('Details');
  await press('Ask for review');
  await user.type(screen.getByLabelText('Emails'), 'other@x.co{Enter}');
  const dialog = within(screen.getByRole('dialog', { name: 'Ask for review' }));
  await dialog.findByText('The review of this document has changed since you opened it. Look at it again.');
  await dialog.findByText(/^Waiting for noor@x\.co to review\./);
  await press('Resend link');
  await screen.findByText(/^We emailed noor@x\.co\./);
  expect((await getNegotiate(id, getToken))?.counterparty_email).toBe('noor@x.co');
  expect(standIn.messages.filter(({ to }) => to === 'other@x.co')).toEqual([]);
});

it('a comment that the page has not shown stops an acceptance once, and no upload', async () => {
  const { standIn, press, user } = await openDocument(/Mutual NDA/, (id, token) => startNegotiate(id, REQUEST, token));
  await press('Details');
  await press('Review');
  const link = linkIn(standIn);
  const comment = (body: string) => fetch(`${link}/comments`, { method: 'POST', body: JSON.stringify({ body }) });
  await comment('Only for one year');
  await press('Accept');
  await screen.findByText('The discussion of this review has changed since you opened it. Look at it again.');
  screen.getByText('· Only for one year');
  await comment('And in euros');
  await user.upload(screen.getByLabelText('Upload new version', { selector: 'input' }), new File(['x'], 'Ours.pdf'));
  await screen.findByText('· And in euros');
  await press('Accept');
  await screen.findByText('Accepted');
});

it('a review that goes to several people has the name of none, and an emptied subject is filled', async () => {
  const { standIn, id, getToken, press, user } = await openDocument(/Mutual NDA/);
  await press('Details');
  await press('Ask for review');
  await user.type(screen.getByLabelText('Emails'), 'Noor Aas <noor@x.co>; bo@x.co');
  await user.clear(screen.getByLabelText('Subject'));
  await user.type(screen.getByLabelText('Name'), 'Noor{Enter}');
  screen.getByText(/^We emailed noor@x.co, bo@x.co\./);
  await press('Done');
  expect(standIn.messages.at(-1)?.about).toBe('Please review this agreement');
  expect((await getNegotiate(id, getToken))?.counterparty_name).toBe('');
});

it('a draft that can’t be opened is asked for once', async () => {
  const { standIn, press } = await openDocument(/Mutual NDA/, (id, token) => startNegotiate(id, REQUEST, token));
  await press('Details');
  await press('Review');
  await uploadDraft(standIn);
  const pass = fetch;
  let tries = 0;
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    if (path !== '/files/library') return pass(path, ask);
    tries++;
    return Response.json({ detail: 'Out of order.' }, { status: 500 });
  });
  await press('Refresh');
  await within(screen.getByRole('dialog', { name: /details$/ })).findByText('Out of order.');
  await press(/^Activity/, 'tab');
  await press('Review', 'tab');
  expect(tries).toBe(1);
});

it('accepting a draft from the page of an older version opens that draft', async () => {
  const { standIn, getToken, press } = await openDocument(/Mutual NDA/, (id, token) =>
    startNegotiate(id, REQUEST, token),
  );
  await press('Details');
  await press('Review');
  await uploadDraft(standIn);
  await press('Refresh');
  await press(/^Versions/, 'tab');
  await press(/^Version 1/);
  await press('Review', 'tab');
  await press('Accept');
  await screen.findByText('Accepted');
  await press('Send for e-signature');
  await expectSent('NDA by Noor.docx', getToken);
});

it('a new draft goes to the other party only after theirs was shown', async () => {
  const { standIn, press, user } = await openDocument(/Mutual NDA/, (id, token) => startNegotiate(id, REQUEST, token));
  await press('Details');
  await press('Review');
  await uploadDraft(standIn);
  const upload = () =>
    user.upload(screen.getByLabelText('Upload new version', { selector: 'input' }), new File(['x'], 'Ours.pdf'));
  await upload();
  await screen.findByText(/^There is a newer draft of this agreement\./);
  await press('Refresh');
  await waitFor(() => expect(told).toContain('open version 2'));
  await upload();
  await waitFor(() => expect(told).toContain('open version 3'));
});

it('a review stays on the page when its acceptance is answered without a record', async () => {
  const { press } = await openDocument(/Mutual NDA/, async (id, getToken) => {
    await startNegotiate(id, { email: 'noor@x.co', name: '', message: '', subject: 'NDA', notify: true }, getToken);
  });
  const server = fetch;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const answer = await server(path, ask);
    return path.endsWith('/accept') ? new Response(null, { status: 204 }) : answer;
  });
  await press('Details');
  await press('Review', 'tab');
  await press('Accept');
  await screen.findByText('Agreement accepted');
  await press('Review', 'tab');
  await screen.findByText('Accepted');
});
