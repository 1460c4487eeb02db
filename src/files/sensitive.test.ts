/*
 * Checks the order in which access to sensitive documents is decided, the choice of text for a
 * failure, and the names and links of signed copies, by calling the functions directly with small
 * literal records.
 */
import { expect, it } from 'vitest';
import type { MeRecord } from '../auth/me';
import { ApiError } from '../lib/requests/api-error';
import { describeSensitiveError, SENSITIVE_ERROR_TEXT, sensitiveReadiness, signerCopies } from './sensitive';

const ALLOWED = ['view_sensitive_documents'];

it.each([
  [[], { enrolled: true, verified: true }, 'no_permission'],
  [ALLOWED, undefined, 'enroll'],
  [ALLOWED, { enrolled: true, verified: false }, 'verify'],
  [ALLOWED, { enrolled: true, verified: true }, 'ready'],
])('an administrator with %j and %j is at "%s"', (permissions, mfa, readiness) => {
  expect(sensitiveReadiness({ user: { role: 'Administrator', permissions }, mfa } as MeRecord)).toBe(readiness);
});

// "constructor" is a name that plain objects inherit, so a lookup by key in the table of texts
// would find a function. The code has to match one of the table's own entries, or the server's
// text is shown.
it.each([
  ['sensitive_upload', SENSITIVE_ERROR_TEXT.sensitive_upload],
  ['google_reconnect', 'From the server'],
  ['constructor', 'From the server'],
])('describes a failure with the code %s', (code, text) => {
  expect(describeSensitiveError(new ApiError(403, 'From the server', code))).toBe(text);
});

// A blank name counts as "document.pdf" before its ending is cut, and the slash in the token must
// arrive as %2F, or it would split the path.
it('links the signed documents only, under the names of their copies', () => {
  const copies = signerCopies('a/b', [
    { id: 1, filename: 'Lease.PDF', status: 'signed' },
    { id: 2, filename: 'Open.pdf', status: 'pending' },
    { id: 3, filename: ' ', status: 'signed' },
  ]);
  expect(copies).toEqual([
    { filename: 'Lease-signed.pdf', url: expect.stringMatching(/\/sign\/a%2Fb\/signed-pdf\/1$/) },
    { filename: 'document-signed.pdf', url: expect.stringMatching(/\/3$/) },
  ]);
});
