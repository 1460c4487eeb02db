import { afterEach, expect, it, vi } from 'vitest';
import type { TokenGetter } from '../lib/requests/api';
import { announceGoogleResult, onGoogleResult, readGoogleResult, readQuickBooksResult } from './connect-results';
import { receivedText, senderName } from './gmail/mail-labels';
import {
  downloadGmailAttachment,
  type GmailAttachment,
  type GoogleService,
  listGmailAttachments,
  listGmailMessages,
} from './google-api';
import { connectGoogleInBrowser } from './google-consent';
import { getQuickBooksStatus, listQuickBooksAccounts, syncQuickBooksBills } from './quickbooks-api';
import { quickBooksRecordedBillLink } from './quickbooks-bill-link';
import { getSlackMembership } from './slack/link-api';
import { getSlackStatus, mayLinkSlack } from './slack/slack-api';
import { getStripeStatus, removeStripeAccount, saveStripePaymentMethods } from './stripe-api';

vi.mock('./leave-for', () => ({ openBrowserUntilClosed: async () => {} }));
afterEach(() => vi.unstubAllGlobals());

const getToken = async (isFresh: boolean) => (isFresh ? 'fresh' : 'old');
function answerWith(...answers: Response[]) {
  const fetch = vi.fn(async (_: string, __: RequestInit) => answers.shift());
  vi.stubGlobal('fetch', fetch);
  return fetch;
}

it('reads only a service’s own results from a query', () => {
  expect(readGoogleResult('?google=read_denied')).toBe('read_denied');
  expect(readQuickBooksResult('quickbooks=read_denied')).toBeUndefined();
  expect(readQuickBooksResult('?google=connected')).toBeUndefined();
});

it('passes on only valid results from other windows', async () => {
  const listener = vi.fn();
  const stop = onGoogleResult(listener);
  const channel = new BroadcastChannel('plovrin-google-connect');
  for (const message of [null, {}, { result: 'maybe' }]) channel.postMessage(message);
  channel.close();
  announceGoogleResult('denied');
  await vi.waitFor(() => expect(listener.mock.calls).toEqual([['denied']]));
  stop();
});

it.each<[GoogleService[], object | null, string]>([
  [['gmail', 'drive'], { gmail: true, drive: true }, 'connected'],
  [['gmail', 'drive'], { gmail: true }, 'denied'],
  [['gmail', 'drive', 'gmail_read'], { gmail: true, drive: true }, 'read_denied'],
  [['gmail', 'gmail_read'], {}, 'denied'],
  [['gmail_read'], {}, 'read_denied'],
  [['gmail'], null, 'error'],
])('on a phone, asking for %j and finding %j gives %s', async (services, status, result) => {
  answerWith(Response.json({ url: 'https://consent.example' }), Response.json(status, { status: status ? 200 : 500 }));
  expect(await connectGoogleInBrowser(services, getToken)).toBe(result);
});

it.each<{ what: string; read: (getToken: TokenGetter) => Promise<unknown>; answer: object; shown: object }>([
  {
    what: 'Slack status',
    read: getSlackStatus,
    answer: { people: null, workspace: null },
    shown: { people: [], workspace: '', matched: 0, total: 0 },
  },
  {
    what: 'list of Slack members',
    read: (token) => getSlackMembership('work', 1, token),
    answer: { slack_only: null },
    shown: { plovrin_only: [] },
  },
  {
    what: 'Stripe status',
    read: getStripeStatus,
    answer: { accounts: [{ id: 1, nickname: null }] },
    shown: { accounts: [{ nickname: '' }] },
  },
  {
    what: 'Stripe status without accounts',
    read: (token) => removeStripeAccount(1, token),
    answer: { accounts: null },
    shown: { accounts: [] },
  },
  {
    what: 'QuickBooks status',
    read: getQuickBooksStatus,
    answer: { preferences: null },
    shown: { preferences: {} },
  },
  {
    what: 'QuickBooks sync',
    read: syncQuickBooksBills,
    answer: { failed: null },
    shown: { synced: [], failed: [] },
  },
  {
    what: 'list of mails',
    read: listGmailMessages,
    answer: { messages: [{ sender: null }] },
    shown: { messages: [{ sender: '', subject: '' }] },
  },
  {
    what: 'list of files',
    read: (token) => listGmailAttachments('all', '', token),
    answer: { attachments: null },
    shown: { attachments: [] },
  },
])('a $what with empty fields can be shown', async ({ read, answer, shown }) => {
  answerWith(Response.json(answer));
  expect(await read(getToken)).toMatchObject(shown);
});

it('downloads an attachment after one 401, with the answer’s type when it has none', async () => {
  const fetch = answerWith(
    new Response('', { status: 401 }),
    new Response(new Blob(['%PDF'], { type: 'application/pdf' })),
  );
  const attachment = { message_id: 'a/b', attachment_id: '?1', filename: 'Bill', mime_type: '' } as GmailAttachment;
  const file = await downloadGmailAttachment(attachment, getToken);
  expect([file.name, file.type, await file.text()]).toEqual(['Bill', 'application/pdf', '%PDF']);
  const [path, ask] = fetch.mock.calls[1] ?? [];
  expect(path).toMatch(/\/messages\/a%2Fb\/attachments\/%3F1$/);
  expect(new Headers(ask?.headers).get('Authorization')).toBe('Bearer fresh');
});

it.each([
  [[{ id: '1' }], [{ id: '1' }]],
  [{ accounts: [{ id: '1' }] }, [{ id: '1' }]],
  [{}, []],
])('reads the accounts in %j', async (answer, accounts) => {
  answerWith(Response.json(answer));
  expect(await listQuickBooksAccounts(getToken)).toEqual({ accounts });
});

it('links to a recorded bill, under its id when it has no number', () => {
  expect(quickBooksRecordedBillLink({ billId: ' ', billNumber: '7' })).toBeNull();
  expect(quickBooksRecordedBillLink({ billId: ' 4&2 ', billNumber: ' ', sandbox: true })).toMatchObject({
    href: expect.stringMatching(/sandbox.*\/app\/bill\?txnId=4%262$/),
    billNumber: '4&2',
  });
});

it.each([
  [undefined, 'Schedule Payment in QuickBooks'],
  ['This bill is paid', 'Open Bill in QuickBooks'],
])('of a bill that is settled by %j, the link reads "%s"', (settled, label) =>
  expect(quickBooksRecordedBillLink({ billId: '7', settled })?.label).toBe(label),
);

it.each([
  [{ card: false }, { card: true, bank_debit: false }, { card: false, bank_debit: false }],
  [{ card: false }, {}, { card: false, bank_debit: true }],
  [{ bank_debit: false }, {}, { card: true, bank_debit: false }],
])('switching payments to %j leaves the other way as %j has it', async (change, stored, expected) => {
  const sent: unknown[] = [];
  vi.stubGlobal('fetch', async (_: string, ask: RequestInit) => {
    if (ask.method === 'PATCH') sent.push(JSON.parse(String(ask.body)));
    return Response.json({ ready: true, accounts: [], ...stored });
  });
  await saveStripePaymentMethods(change, getToken);
  expect(sent).toEqual([expected]);
});

it.each([
  [{ connected: true, can_manage: true }, true],
  [{ connected: true, can_manage: false }, false],
  [{ connected: false, can_manage: true }, false],
])('with a Slack that is %j, offering a channel is %s', async (status, isOffered) => {
  answerWith(Response.json(status));
  expect(await mayLinkSlack(getToken)).toBe(isOffered);
});

it('shows a sender’s name, else the address, and no unreadable date', () => {
  expect(['"Lind, Casper" <c@x.co>', '<c@x.co>', 'c@x.co'].map(senderName)).toEqual([
    'Lind, Casper',
    'c@x.co',
    'c@x.co',
  ]);
  expect(receivedText('soon')).toBe('');
});
