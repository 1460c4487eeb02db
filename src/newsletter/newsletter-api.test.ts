import { afterEach, expect, it, vi } from 'vitest';
import { setProof } from '../lib/requests/two-step';
import { downloadNewsletterCsv, fetchNewsletterSubscribers } from './newsletter-api';
import { confirmNewsletter, fetchPublicNewsletterIssue } from './public-newsletter-api';

vi.hoisted(() => vi.stubEnv('PLOVRIN_API_URL', '/api'));

afterEach(() => vi.unstubAllGlobals());

function answerWith(body: string, init?: ResponseInit) {
  const fetch = vi.fn(async (_address: string, _ask: RequestInit) => new Response(body, init));
  vi.stubGlobal('fetch', fetch);
  return fetch;
}

it.each([
  ['{"detail":"The link is old."}', 'Gone', 'The link is old.'],
  ['{"detail":[{"msg":"bad"}]}', 'Gone', 'Gone'],
  ['<html>', 'Gone', 'Gone'],
  ['{"detail":""}', '', 'Request failed (410)'],
])('a public request refused with %s and "%s" fails with "%s"', async (body, statusText, message) => {
  answerWith(body, { status: 410, statusText });
  await expect(confirmNewsletter('t')).rejects.toMatchObject({ message, status: 410 });
});

it('a public request encodes its token and says nothing of the device', async () => {
  const fetch = answerWith('{}');
  await confirmNewsletter('a+/=');
  const [address, ask] = fetch.mock.calls[0] ?? [];
  expect(address).toMatch(/\/newsletter\/confirm\?token=a%2B%2F%3D$/);
  expect(ask?.headers).toEqual({ Accept: 'application/json' });
});

it('an issue without texts is an undated product update', async () => {
  answerWith('{"id":7,"subject":null,"excerpt":null,"released_at":null}');
  const texts = { subject: 'Product update', excerpt: '', released_at: '' };
  expect(await fetchPublicNewsletterIssue(7)).toEqual({ id: 7, ...texts });
});

it.each([
  ['', /subscribers$/],
  ['subscribed', /subscribers\?status=subscribed$/],
])('the subscribers are filtered by "%s"', async (status, address) => {
  const fetch = answerWith('[]');
  await fetchNewsletterSubscribers(async () => 'token', status);
  expect(fetch.mock.calls[0]?.[0]).toMatch(address);
});

it('a refused export carried the two-step proof, and asks for no fresh token', async () => {
  setProof('passed');
  const fetch = answerWith('', { status: 401 });
  const getToken = vi.fn(async () => 'token');
  await expect(downloadNewsletterCsv(getToken)).rejects.toThrow('Could not download the subscriber list');
  expect(getToken.mock.calls).toEqual([[false]]);
  expect(fetch.mock.calls[0]?.[1].headers).toMatchObject({ 'X-MFA-Proof': 'passed' });
  setProof(null);
});
