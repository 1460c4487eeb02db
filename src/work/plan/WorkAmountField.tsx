import { TextField } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import { currencySign, formatInvoiceMoney } from '../../state/currencies';
import type { PaymentPlan } from '../../state/payment-plan';
import { oneTimeFeeTotal } from './payment-plan';

type WorkAmountFieldProps = {
  plan: PaymentPlan;
  amount: number | undefined;
  onChange: (amount: number | undefined) => void;
  currency?: string;
};

/** A work's amount. Where its plan has milestone fees, their sum is the amount and nothing can be typed. */
export function WorkAmountField({ plan, amount, onChange, currency }: WorkAmountFieldProps) {
  const fees = oneTimeFeeTotal(plan);
  const label = 'Amount (optional)';
  return fees === 0 ? (
    <NumberField
      label={label}
      prefix={currencySign(currency)}
      kind="money"
      placeholder="Leave blank if unknown"
      value={amount}
      onChange={onChange}
    />
  ) : (
    <TextField
      label={label}
      hint="The sum of the milestone fees"
      readOnly
      className="figures read-only:bg-sunken"
      value={formatInvoiceMoney(fees, currency)}
    />
  );
}
