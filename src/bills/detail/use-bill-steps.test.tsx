import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { ApiError } from '../../lib/requests/api-error';
import type { PlatformBill } from '../../state/bill';
import { type BillOperations, useBillSteps } from './use-bill-steps';

vi.mock('../../auth/AuthProvider', () => ({ useAuth: () => ({}) }));

const onToast = vi.fn();
function Steps({ amount, ...operations }: BillOperations & { amount: number }) {
  const bill = { id: 'live-1', number: 'B-1', status: 'Ready to Pay', vendorEmail: 'ida@x.co', amount } as PlatformBill;
  const { takers, dialog } = useBillSteps({ bill, ...operations, onToast });
  return (
    <>
      <button type="button" onClick={takers.approve}>
        Approve
      </button>
      <button type="button" onClick={takers.mark}>
        Mark
      </button>
      <button type="button" onClick={takers.void}>
        Void
      </button>
      {dialog}
    </>
  );
}
const press = async (name: string) => userEvent.click(await screen.findByText(name));

it('a bill that is revised behind the open question is agreed to as it was', async () => {
  const paid: number[] = [];
  const onMarkBillPaid = async (shown: PlatformBill) => paid.push(shown.amount);
  const { rerender } = render(<Steps amount={900} onMarkBillPaid={onMarkBillPaid} />);
  await press('Mark');
  rerender(<Steps amount={9000} onMarkBillPaid={onMarkBillPaid} />);
  await press('Mark as paid');
  expect(paid).toEqual([900]);
});

it('a bill that its vendor has corrected is voided at the second press, with the amount that it has now', async () => {
  const sent: string[] = [];
  const onVoidBill: BillOperations['onVoidBill'] = async (shown, { message }, onChanged) => {
    if (shown.amount === 9000) return sent.push(message);
    onChanged({ ...shown, amount: 9000 });
    throw new Error('This bill has changed.');
  };
  render(<Steps amount={900} onVoidBill={onVoidBill} />);
  await press('Void');
  await press('Void and send');
  await screen.findByText('This bill has changed.');
  await press('Void and send');
  expect(sent).toEqual([expect.stringContaining('voided bill B-1 ($9,000.00)')]);
});

it('asks whether to approve anyway only when the amounts differ, and once', async () => {
  const onApproveBill = vi.fn().mockRejectedValueOnce(new ApiError(403, 'Not your turn.', 'forbidden'));
  render(<Steps amount={900} onApproveBill={onApproveBill} />);
  await press('Approve');
  expect(onToast).toHaveBeenLastCalledWith('Not your turn.', 'error');
  expect(screen.queryByRole('alertdialog')).toBeNull();
  onApproveBill.mockRejectedValue(new ApiError(409, 'The amounts differ.', 'amounts_mismatch'));
  await press('Approve');
  await press('Approve anyway');
  expect(onToast).toHaveBeenLastCalledWith('The amounts differ.', 'error');
  expect(screen.queryByRole('alertdialog')).toBeNull();
  expect(onApproveBill.mock.calls.map(([, anyway]) => anyway)).toEqual([false, false, true]);
});
