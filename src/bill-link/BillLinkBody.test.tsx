import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { hasUnsaved } from '../lib/leaving';
import { BillLinkBody } from './BillLinkBody';
import type { BillLinkState } from './bill-link';

vi.mock('../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));
vi.mock('../auth/AuthProvider', () => ({ useAuth: () => ({}) }));
afterEach(() => {
  sessionStorage.clear();
  vi.unstubAllGlobals();
});

const LINK = {
  organization_name: 'Elm',
  supplier_name: 'Oak',
  number: 'B-1',
  payment_terms: 'Net 30',
  purpose: '',
  billing_line1: '4 Mill Lane',
  lines: [],
  files: [],
  payouts_ready: true,
} as unknown as BillLinkState;

function open(link: Partial<BillLinkState> & { currency?: string }) {
  const opened = { link: { ...LINK, ...link }, isBackFromBank: false, extracts: false };
  return render(<BillLinkBody token="t" opened={opened} isLogging={false} />);
}
const type = (label: string, text: string) => userEvent.type(screen.getByLabelText(label), text);
const send = async () => userEvent.click(await screen.findByRole('button', { name: 'Send bill' }));

it('asks a vendor who trades in euros for dollars, as the bill is stored', async () => {
  open({ currency: 'EUR' });
  await type('Amount of line 1', '1000.50');
  expect(screen.getByText(/^USD/).textContent).toBe('USD 1000.50');
});

it('keeps what was typed when the phone drops the page, until the bill has arrived', async () => {
  const { unmount } = open({});
  await type('Description of line 1', 'Shelves');
  unmount();
  const reopened = open({});
  expect(screen.getByLabelText<HTMLInputElement>('Description of line 1').value).toBe('Shelves');
  expect(hasUnsaved()).toBe(true);
  reopened.unmount();
  open({ submitted: true }).unmount();
  open({ revising: true, lines: [{ description: 'Desk', amount: 12 }] });
  expect(screen.getByLabelText<HTMLInputElement>('Description of line 1').value).toBe('Desk');
});

it('shows the bill that an earlier try has stored, beside the words that say so', async () => {
  let isStored = false;
  vi.stubGlobal('fetch', async (_: string, { method = 'GET' }: RequestInit = {}) => {
    if (method === 'POST') throw new TypeError('Failed to fetch');
    return Response.json({ ...LINK, submitted: isStored });
  });
  open({});
  await type('Description of line 1', 'Shelves');
  await type('Amount of line 1', '12');
  await send();
  await screen.findByText(/can't be reached/);
  isStored = true;
  await type('Description of line 1', ', oak');
  await send();
  await screen.findByText(/^Your earlier attempt was saved after all\./);
  await screen.findByText('Bill B-1 was sent.');
  expect(screen.queryByRole('button', { name: 'Send bill' })).toBeNull();
});

it('does not ask to try again beside a bill that has arrived', async () => {
  let reads = 0;
  vi.stubGlobal('fetch', async (_: string, { method = 'GET' }: RequestInit = {}) => {
    if (method === 'POST' || ++reads === 1) throw new TypeError('Failed to fetch');
    return Response.json({ ...LINK, submitted: true });
  });
  open({});
  await type('Description of line 1', 'Shelves');
  await type('Amount of line 1', '12');
  await send();
  await screen.findByText(/can't be reached/);
  await send();
  await screen.findByText(/^Bill B-1 is in Plovrin\./);
  expect(screen.queryByText(/can't be reached/)).toBeNull();
});

it('tells a vendor that a voided bill will not be paid', async () => {
  open({ submitted: true, cancelled: true });
  await screen.findByText('Bill B-1 was voided. It will not be paid.');
});
