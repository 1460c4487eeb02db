import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { apiGet } from '../lib/requests/api';
import { MissingVendorDocsHost } from './MissingVendorDocsHost';
import { confirmVendorCompliance } from './vendor-compliance';

vi.mock('../lib/requests/api');

const slots = [
  { id: 'w9', label: 'W-9' },
  { id: 'insurance_certificate', label: 'Insurance' },
];
function pay(required_missing: string[], companyId = 7) {
  vi.mocked(apiGet).mockResolvedValueOnce({ slots, required_missing });
  return confirmVendorCompliance(companyId, async () => 'token', 'Pay');
}
const press = (name: string) => userEvent.click(screen.getByRole('button', { name }));

beforeEach(() => localStorage.clear());
afterEach(() => void vi.restoreAllMocks());

it('silences the W-9 of one vendor only when the person goes on', async () => {
  render(<MissingVendorDocsHost />);
  for (const [button, goesOn] of [['Cancel', false] as const, ['Pay anyway', true] as const]) {
    const answer = pay(['insurance_certificate', 'w9']);
    await screen.findByText('W-9, Insurance are missing for this vendor. Pay anyway?');
    await userEvent.click(screen.getByRole('checkbox', { checked: false }));
    await press(button);
    expect(await answer).toBe(goesOn);
  }
  expect(await pay(['w9'])).toBe('unasked');

  void pay(['w9', 'insurance_certificate']);
  await screen.findByText('Insurance is missing for this vendor. Pay anyway?');
  expect(screen.queryByRole('checkbox')).toBeNull();
  void pay(['w9'], 8);
  await screen.findByText('W-9 is missing for this vendor. Pay anyway?');
});

it('stops a caller whose question is replaced or loses its host', async () => {
  const { unmount } = render(<MissingVendorDocsHost />);
  const first = pay(['w9']);
  const second = pay(['other']);
  await screen.findByText('Required documents are missing for this vendor. Pay anyway?');
  expect(await first).toBe(false);
  unmount();
  expect(await second).toBe(false);
});

it('asks without a host, and goes on when the check fails', async () => {
  vi.stubGlobal('confirm', () => false);
  expect(await pay(['w9'])).toBe(false);
  vi.mocked(apiGet).mockRejectedValueOnce(new Error('Offline'));
  expect(await confirmVendorCompliance(7, async () => 'token')).toBe('unasked');
  vi.unstubAllGlobals();
});
