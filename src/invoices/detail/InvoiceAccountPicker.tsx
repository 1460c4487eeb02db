/*
 * Lets the user choose which account receives the money of one invoice and saves a new choice at
 * once. With nothing stored, the primary account is shown as the value and the hint says so, which
 * keeps the default apart from a choice that was made.
 */
import { useId } from 'react';
import { AppSelect } from '../../kit/fields/AppSelect';
import { Captioned } from '../../kit/fields/Field';
import { accountOptions, primaryStripeAccountId } from '../invoice-api';
import { chooseAccount, type Detail } from './invoice-actions';

type InvoiceAccountPickerProps = { detail: Detail; compact?: boolean; onSaved: () => void };

/** Chooses the account that receives the invoice's money. It shows only where there is more than one. */
export function InvoiceAccountPicker({ detail, compact = false, onSaved }: InvoiceAccountPickerProps) {
  const id = useId();
  const { stripe_accounts: accounts, stripe_account_row_id: saved } = detail.invoice;
  // With no list or a single account there is nothing to choose.
  if (!accounts || accounts.length < 2) return null;
  const hint = saved
    ? 'Pay links use this account. Changes are recorded in Activity.'
    : 'Pay links use this account — Primary is used if you leave this as is.';
  return (
    <div className="max-w-96">
      <Captioned id={id} label="Account that receives this invoice" hint={hint}>
        <AppSelect
          id={id}
          size={compact ? 'sm' : 'md'}
          placeholder="Choose an account"
          disabled={detail.saving.busy}
          value={String(saved ?? primaryStripeAccountId(accounts))}
          options={accountOptions(accounts)}
          onChange={(value) => {
            // The select works with text and the invoice with numbers, hence the conversion.
            // Reporting the stored account again saves nothing. While none is stored, picking even
            // the primary one is saved, which turns the default into a recorded choice.
            if (Number(value) !== saved) void chooseAccount(detail, Number(value), onSaved);
          }}
        />
      </Captioned>
    </div>
  );
}
