import { useState } from 'react';
import { requestStripeCode, type StripeAccount, startStripeAccount } from '../../connections/stripe-api';
import { LinkButton } from '../../kit/Button';
import { TextField } from '../../kit/fields/Field';
import { FormDialog } from '../../kit/pop-ups/FormDialog';
import { CodeField, OPENING_STRIPE } from './GoalCard';
import { accountOpenLabel, isWholeCode } from './payment-labels';
import type { PaymentsPanel } from './use-payments';

type AccountDialogProps = {
  panel: PaymentsPanel;
  /** The account to continue, whose code has been sent already. Without one, the dialog asks for a new name first. */
  account?: StripeAccount;
  isFirst: boolean;
  onClose: () => void;
};

function headingOf(account: StripeAccount | undefined, isFirst: boolean) {
  if (account) {
    const next = account.nickname ? `finish setup for ${account.nickname} in Stripe` : 'open Stripe';
    const detail = `Confirm with a one-time code, then ${next}.`;
    return { label: 'Continue Stripe setup', title: accountOpenLabel(account), detail };
  }
  if (isFirst) {
    return { title: 'Connect Stripe', detail: 'Name this account. We’ll email a one-time code, then open Stripe.' };
  }
  return {
    title: 'Add Stripe account',
    detail: 'Use a separate Stripe account when another legal entity or bank should get paid.',
  };
}

/** Asks for the one-time code without which Stripe's pages for an invoice-payment account don't open. */
export function AccountDialog({ panel, account, isFirst, onClose }: AccountDialogProps) {
  const [nickname, setNickname] = useState('');
  /** Null until a code has been sent. */
  const [code, setCode] = useState(account ? '' : null);
  async function requestAccountCode() {
    if (await panel.send('status', requestStripeCode)) setCode((typed) => typed ?? '');
  }
  async function startAccountOnboarding() {
    const which = account ? { account_id: account.id } : { nickname: nickname.trim() };
    if (!(await panel.openStripe('status', (getToken) => startStripeAccount(code ?? '', which, getToken)))) return;
    // The person has returned with the browser's Back button: the code is spent, and the account exists by now.
    onClose();
    void panel.readAgain('status');
  }
  const isNaming = code === null;
  return (
    <FormDialog
      {...headingOf(account, isFirst)}
      error={panel.status.error}
      busy={panel.isOpening}
      busyLabel={OPENING_STRIPE}
      saveLabel={isNaming ? 'Email code & continue' : 'Open Stripe'}
      canSave={!panel.isLocked && (isNaming ? nickname.trim() !== '' : isWholeCode(code))}
      onSave={isNaming ? requestAccountCode : startAccountOnboarding}
      onClose={onClose}
    >
      {isNaming ? (
        <TextField
          label="Account name"
          placeholder="e.g. US entity"
          readOnly={panel.isBusy}
          value={nickname}
          onChange={({ target }) => setNickname(target.value)}
        />
      ) : (
        <>
          <p className="text-ink-2 text-sm">
            We emailed a one-time code to your login address. Enter it to open Stripe.
          </p>
          <CodeField code={code} onCode={setCode} />
          <LinkButton className="tap justify-self-start text-sm" disabled={panel.isBusy} onClick={requestAccountCode}>
            Resend code
          </LinkButton>
        </>
      )}
    </FormDialog>
  );
}
