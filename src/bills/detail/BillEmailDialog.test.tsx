import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import type { PlatformBill } from '../../state/bill';
import { BillEmailDialog } from './BillEmailDialog';

const NAME = '<a href="https://elsewhere.example">Pay here</a>';
vi.mock('../../auth/AuthProvider', () => ({ useAuth: () => ({ me: { user: { display_name: NAME } } }) }));

it.each([
  ['void', 'Void and send'],
  ['changes', 'Send request'],
] as const)('keeps a name that looks like markup as text in the e-mail for "%s"', async (kind, button) => {
  const bill = { number: 'B-1', amount: 250, organizationName: NAME, vendorEmail: 'v@x.co' } as PlatformBill;
  const onSend = vi.fn().mockResolvedValue(undefined);
  render(<BillEmailDialog {...{ kind, bill, onSend }} asVendor={false} onClose={() => {}} />);
  expect(screen.getByRole('dialog').textContent).toContain(NAME);
  await userEvent.click(screen.getByRole('button', { name: button }));
  expect(onSend.mock.calls[0]?.[0].message).toContain('&lt;a href=');
});
