import { afterEach, expect, it, vi } from 'vitest';
import { duringPress } from '../lib/requests/presses';
import { loadBillLink, readBillLink } from './bill-link';
import { type BillSubmitBody, submitBillLink, uploadBillFile } from './bill-link-api';

vi.hoisted(() => vi.stubEnv('PLOVRIN_API_URL', '/api'));
afterEach(() => void vi.unstubAllGlobals());

const BODY = { number: 'B-1', lines: [{ description: 'Oak', amount: '1200.00' }] } as BillSubmitBody;

/** Answers the requests one after another. Null stands for a connection that is lost. */
function answerWith(...answers: (object | null)[]) {
  const fetch = vi.fn(async (_: string, _ask: RequestInit) => {
    const answer = answers.shift();
    if (!answer) throw new TypeError('Failed to fetch');
    return Response.json(answer);
  });
  vi.stubGlobal('fetch', fetch);
  return fetch;
}

const FILES = { files: [{ id: 1, filename: null }] };
const NAMED = { files: [{ id: 1, filename: 'File' }] };
it.each<[string, () => Promise<unknown>, object, object]>([
  ['link', () => readBillLink('t'), FILES, { ...NAMED, organization_name: '', supplier_name: '', lines: [] }],
  [
    'sent bill',
    () => submitBillLink('t', BODY),
    { ...FILES, self_email: null },
    { ...NAMED, number: 'B-1', amount_label: '$1,200.00', owner_email: '', self_email: '', supplier_name: '' },
  ],
  ['attached file', () => uploadBillFile('t', new File([], 'oak.pdf'), []), { id: 1 }, { id: 1, filename: 'oak.pdf' }],
])('a %s has its texts when the server leaves them out', async (_, ask, answer, expected) => {
  answerWith(answer);
  expect(await ask()).toMatchObject(expected);
});

it('a bill that the server stores late is found at the next press, whatever was pressed between', async () => {
  const send = () => duringPress({}, () => submitBillLink('late', BODY));
  const fetch = answerWith(null, { submitted: false }, { submitted: true, number: 'B-7' });
  await expect(send()).rejects.toThrow("can't be reached");
  expect(await send()).toMatchObject({ number: 'B-7', amount_label: '$1,200.00' });
  expect(fetch.mock.calls.filter(([, { method }]) => method === 'POST')).toHaveLength(1);
});

it('a file whose answer was lost is not taken for the older one of its name', async () => {
  const old = { id: 1, filename: 'oak.pdf' };
  answerWith(null, { files: [old] });
  await expect(uploadBillFile('t', new File(['x'], 'oak.pdf'), [old])).rejects.toThrow("can't be reached");
});

it.each([
  ['bank=1&next=n&sig=s', '/bank/sync?next=n&sig=s'],
  ['bank=refresh&next=n&sig=s', '/bank?next=n&sig=s'],
  ['bank=refresh&next=n', '/bank'],
  ['log=1', ''],
])('a vendor who comes with "%s" goes on where the bank has sent them from', async (query, path) => {
  const fetch = answerWith({ url: '' });
  void loadBillLink('t', new URLSearchParams(query)).catch(() => {});
  await vi.waitFor(() => expect(fetch.mock.calls[0]?.[0]).toBe(`/api/bill-links/t${path}`));
});
