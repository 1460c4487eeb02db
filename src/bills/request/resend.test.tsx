import { afterEach, expect, it, vi } from 'vitest';
import type { PlatformBill } from '../../state/bill';
import { resendAndCopy } from './resend';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));
afterEach(() => void vi.unstubAllGlobals());

const TEXTS = { sent: 'Sent.', sentLocally: 'Sent, and copied.', unsent: 'Not sent.' };
const LINK = `${window.location.origin}/bill/t`;

it.each([
  [true, LINK, true, 'Sent, and copied.'],
  [true, LINK, false, `Sent. — ${LINK}`],
  [true, null, true, 'Sent.'],
  [false, LINK, true, 'Link renewed and copied. Email could not be sent.'],
  [false, LINK, false, `Not sent. ${LINK}`],
  [false, null, true, 'Not sent.'],
])('with the e-mail sent %s, the link %s and a clipboard that works %s, says: %s', async (...row) => {
  const [email_sent, link, isCopied, expected] = row;
  vi.stubGlobal('fetch', async () => Response.json({ email_sent, link }));
  vi.stubGlobal('navigator', { clipboard: { writeText: () => (isCopied ? Promise.resolve() : Promise.reject()) } });
  expect(await resendAndCopy({ id: 'pending-7' } as PlatformBill, async () => 'token', TEXTS)).toBe(expected);
});
