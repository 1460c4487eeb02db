import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import type { PlatformBill } from '../../state/bill';
import { useBillSteps } from './use-bill-steps';

const paid: number[] = [];
function Steps({ amount }: { amount: number }) {
  const bill = { id: 'live-1', number: 'B-1', status: 'Ready to Pay', amount } as PlatformBill;
  const onMarkBillPaid = async (shown: PlatformBill) => paid.push(shown.amount);
  const { takers, dialog } = useBillSteps({ bill, onMarkBillPaid, onToast: () => {} });
  return (
    <>
      <button type="button" onClick={takers.mark}>
        Mark
      </button>
      {dialog}
    </>
  );
}

it('a bill that is revised behind the open question is agreed to as it was', async () => {
  const { rerender } = render(<Steps amount={900} />);
  await userEvent.click(screen.getByText('Mark'));
  rerender(<Steps amount={9000} />);
  await userEvent.click(screen.getByText('Mark as paid'));
  expect(paid).toEqual([900]);
});
