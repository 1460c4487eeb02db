import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import type { PlatformBill } from '../../state/bill';
import { BillEmailDialog } from './BillEmailDialog';

const NAME = '<a href="https://elsewhere.example">Pay here</a>';
vi.mock('../../auth/AuthProvider', () => ({
  useAuth: () => ({ me: { user: { display_name: NAME, email: 'ana@x.co' } } }),
}));

it('says why a bill of a vendor without an address can not be voided yet', async () => {
  const bill = { number: 'B-1', amount: 250 } as PlatformBill;
  render(<BillEmailDialog kind="void" bill={bill} asVendor={false} onSend={vi.fn()} onClose={() => {}} />);
  screen.getByText('Add at least one email in To.');
  await userEvent.type(screen.getByLabelText('To'), 'v@x.co');
  expect(screen.queryByText('Add at least one email in To.')).toBeNull();
});

it.each([
  ['void', 'Void and send'],
  ['changes', 'Send request'],
] as const)('keeps a name that looks like markup as text in the e-mail for "%s"', async (kind, button) => {
  const bill = { number: 'B-1', amount: 250, organizationName: NAME, vendorEmail: 'v@x.co' } as PlatformBill;
  const onSend = vi.fn().mockResolvedValue(undefined);
  render(<BillEmailDialog kind={kind} bill={bill} onSend={onSend} asVendor={false} onClose={() => {}} />);
  expect(screen.getByRole('dialog').textContent).toContain(NAME);
  await userEvent.click(screen.getByRole('button', { name: button }));
  expect(onSend.mock.calls[0]?.[0].message).toContain('&lt;a href=');
  expect(onSend.mock.calls[0]?.[0].note).toContain(NAME);
});

it('goes to everybody who is named, with the subject that was typed', async () => {
  const bill = { number: 'B-1', amount: 250, vendorEmail: 'v@x.co' } as PlatformBill;
  const onSend = vi.fn().mockResolvedValue(undefined);
  render(<BillEmailDialog kind="void" bill={bill} onSend={onSend} asVendor={false} onClose={() => {}} />);
  await userEvent.type(screen.getByLabelText('To'), '; Wim Aas <w@x.co>');
  await userEvent.type(screen.getByLabelText('Cc'), 'Books <books@x.co>');
  await userEvent.click(screen.getByLabelText('Copy myself (ana@x.co)'));
  await userEvent.type(screen.getByLabelText('Subject'), ' today');
  await userEvent.click(screen.getByRole('button', { name: 'Void and send' }));
  const sent = { to: 'v@x.co, w@x.co', cc: 'books@x.co', copy_self: true, subject: 'Bill B-1 voided today' };
  expect(onSend.mock.calls).toMatchObject([[sent]]);
});

it.each([
  ['colleague writes to the vendor', false, 'v@x.co'],
  ['vendor writes to the company, not to themselves', true, ''],
])('a %s', (_, asVendor, to) => {
  const bill = { number: 'B-1', amount: 250, vendorEmail: 'v@x.co' } as PlatformBill;
  render(<BillEmailDialog kind="void" bill={bill} asVendor={asVendor} onSend={vi.fn()} onClose={() => {}} />);
  expect(screen.getByLabelText<HTMLInputElement>('To').value).toBe(to);
});
