/*
 * Renders the payment part of the bill's form: the choice between two ways of payment and, below
 * it, either a text area for bank details or the Stripe status with its connect button. It keeps
 * no state: choices and keystrokes leave through `change` and come back in `form`, while the
 * status is read from `link`. `isLogging` alters the wording, and marks the bank details as
 * optional.
 */
import type { Ref } from 'react';
import { SecondaryButton } from '../kit/Button';
import { TextArea } from '../kit/fields/Field';
import { RadioGroup } from '../kit/fields/RadioGroup';
import type { PayHow } from './bill-form';
import type { BillLinkState } from './bill-link';
import { FormBox } from './FormBox';
import type { BillEditor } from './use-bill-form';

/**
 * `achRef` has an element behind it only while Direct ACH is chosen. Code that switches to Direct
 * ACH and then wants the focus there must let the render finish first, as `chooseDirectAch` in the
 * form does with `flushSync`.
 */
export function PaymentBox(props: BillEditor & { achRef: Ref<HTMLTextAreaElement> }) {
  const { form, change, link, isLogging, running, connectBank, achRef } = props;
  const { payouts_ready, bank_connected } = link;
  // `payouts_ready` is tested first, so a link with both flags set reads "Change bank".
  // `bank_connected` alone means a setup that was begun but not finished.
  const connectLabel = payouts_ready ? 'Change bank' : bank_connected ? 'Finish connecting Stripe' : 'Connect Stripe';
  return (
    <FormBox title={isLogging ? 'Payment details' : 'How you get paid'}>
      <p className="-mt-2 text-ink-2">
        {isLogging
          ? 'Optional. Add Direct ACH notes or connect Stripe if you already have them.'
          : 'Choose Direct ACH with your bank details, or Stripe so they can pay in Plovrin.'}
      </p>
      <RadioGroup<PayHow>
        label="Way of payment"
        isLabelHidden
        asCards
        value={form.payHow}
        onChange={(payHow) => change({ payHow })}
        options={[
          {
            value: 'direct_ach',
            label: 'Direct ACH',
            hint: isLogging
              ? 'Bank details for Finance to pay outside Plovrin.'
              : 'Leave bank name, routing, and account for them to pay outside Plovrin.',
          },
          {
            value: 'stripe',
            label: 'Stripe',
            hint: isLogging
              ? 'Connect a bank if this vendor is paid in Plovrin.'
              : `Connect a bank so ${link.organization_name.trim() || 'they'} can pay in Plovrin.`,
          },
        ]}
      />
      {form.payHow === 'direct_ach' ? (
        <TextArea
          ref={achRef}
          label={isLogging ? 'Bank details for Direct ACH (optional)' : 'Bank details for Direct ACH *'}
          placeholder="Bank name, routing number, account number, and account holder name"
          rows={3}
          autoComplete="off"
          spellCheck={false}
          value={form.achNotes}
          onChange={(event) => change({ achNotes: event.target.value })}
        />
      ) : (
        <div className="flex flex-wrap items-center justify-between gap-3 rounded-md bg-sunken px-3 py-2.5 text-ink-2">
          <BankStatus {...link} />
          <SecondaryButton
            className="tap"
            busy={running === 'bank'}
            disabled={running !== undefined}
            onClick={() => connectBank(payouts_ready)}
          >
            {running === 'bank' ? 'Opening Stripe…' : connectLabel}
          </SecondaryButton>
        </div>
      )}
    </FormBox>
  );
}

/**
 * Two statuses share one wording, and an unlisted one is shown with a capital, so "verified"
 * becomes "Verified". An empty status stays empty, which lets `BankStatus` drop it.
 */
function bankStatusLabel(status: string) {
  if (status === 'new') return 'Pending';
  if (status === 'errored' || status === 'verification_failed') return 'Could not be verified';
  return status.charAt(0).toUpperCase() + status.slice(1);
}

/**
 * The account is shown only when the link is ready and also carries a bank; otherwise the text
 * falls back to `bank_connected`. Missing facts leave no stray dot: holder "Oak", no currency and
 * status "new" give " · Oak · Pending".
 */
function BankStatus({ payouts_ready, bank_connected, bank }: BillLinkState) {
  if (payouts_ready && bank) {
    const facts = [bank.holder_name, bank.currency, bankStatusLabel(bank.status ?? '')].filter(Boolean);
    return (
      <p>
        <strong className="font-semibold text-ink">
          {bank.bank_name || 'Bank account'}
          {bank.last4 && ` ····${bank.last4}`}
        </strong>
        {facts.map((fact) => ` · ${fact}`).join('')}
      </p>
    );
  }
  return (
    <p role="status" aria-label={bank_connected ? 'Stripe bank setup not finished' : 'No Stripe bank connected'}>
      {bank_connected ? 'Stripe bank setup not finished — connect to finish.' : 'No Stripe bank connected yet.'}
    </p>
  );
}
