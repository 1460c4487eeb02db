import { expect, it } from 'vitest';
import { scrubLinkTokens } from './scrub';

const encoded = encodeURIComponent;

it.each([
  ['https://x.co/sign/s3cret', 'https://x.co/sign/…'],
  ['/sign/s3cret/fields/7?page=2', '/sign/…/fields/7?page=2'],
  ['GET /negotiate-links/s3cret/download failed', 'GET /negotiate-links/…/download failed'],
  ['/negotiate/s3cret#top', '/negotiate/…#top'],
  ['/bill/s3cret/', '/bill/…/'],
  ['/bill-links/s3cret/bank', '/bill-links/…/bank'],
  ['/invite/s3cret', '/invite/…'],
  ['/newsletter/confirm?token=s3cret%2B%3D&x=1', '/newsletter/confirm?token=…&x=1'],
  ['/newsletter?invite=s3cret', '/newsletter?invite=…'],
  ['/google-callback?code=s3cret&google=connected&state=s3cret', '/google-callback?code=…&google=connected&state=…'],
  ['code=s3cret&state=s3cret', 'code=…&state=…'],
  ['/callback#access_token=s3cret&type=bearer', '/callback#access_token=…&type=bearer'],
  [`/login?next=${encoded('/sign/s3cret?a=1')}&mode=signup`, '/login?next=%2Fsign%2F…&mode=signup'],
  [`/login?next=${encoded(encoded('/bill/s3cret'))}`, '/login?next=%252Fbill%252F…'],
  [
    `/login?next=${encoded('/newsletter/unsubscribe?token=s3cret')}`,
    '/login?next=%2Fnewsletter%2Funsubscribe%3Ftoken%3D…',
  ],
  ['Refused: Bearer eyJhbGci.eyJzdWIi.s3cret-_', 'Refused: Bearer …'],
  ['/app/money?invoice=live-42#100%', '/app/money?invoice=live-42#100%'],
  ['/bills/42 of the billing state', '/bills/42 of the billing state'],
])('%s', (text, left) => {
  expect(scrubLinkTokens(text)).toBe(left);
});

it('looks into everything that an event holds, and changes nothing of it', () => {
  const error = new Error('kept');
  const event = {
    request: { url: '/sign/s3cret', headers: { Referer: '/bill/s3cret', 'X-MFA-Proof': 's3cret' } },
    breadcrumbs: [{ data: { to: '/invite/s3cret', status_code: 404 } }],
    error,
    itself: {},
  };
  event.itself = event;
  const left = scrubLinkTokens(event);
  expect(left.request).toEqual({ url: '/sign/…', headers: { Referer: '/bill/…', 'X-MFA-Proof': '…' } });
  expect(left.breadcrumbs).toEqual([{ data: { to: '/invite/…', status_code: 404 } }]);
  expect(left.error).toBe(error);
  expect(left.itself).toBe(left);
  expect(event.request.url).toBe('/sign/s3cret');
});
