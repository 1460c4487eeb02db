/*
 * Lists the Stripe accounts that receive invoice payments and lets a person add, continue, prefer
 * or remove one. The accounts, their error and the requests belong to the `status` part of the
 * shared `panel`; the state kept here is just which dialog or question is open. Adding opens the
 * dialog at once and asks for a name, whereas continuing an account sends the code first and opens
 * the dialog only if that worked.
 */
import { Fragment, useState } from 'react';
import {
  removeStripeAccount,
  requestStripeCode,
  type StripeAccount,
  setPrimaryStripeAccount,
} from '../../connections/stripe-api';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { PlusIcon } from '../../kit/icons';
import { RowActions } from '../../kit/pop-ups/RowActions';
import { StatusPill } from '../../kit/StatusPill';
import { FailedState } from '../../kit/states';
import { AccountDialog } from './AccountDialog';
import { AccountRow, AccountsTable } from './AccountsTable';
import { GoalCard, RemovalQuestion } from './GoalCard';
import { accountOpenLabel, accountPill, noticeTexts, statusPill } from './payment-labels';
import type { PaymentsPanel } from './use-payments';

/** The accounts into which customers pay their invoices. */
export function InvoicesGoal({ panel }: { panel: PaymentsPanel }) {
  /** Without an `account`, the dialog adds a new one. */
  const [dialog, setDialog] = useState<{ account?: StripeAccount } | null>(null);
  const { value: status, error } = panel.status;
  // The list is empty both before loading and when there are no accounts, so the places below that
  // mean "no accounts" test `status` as well.
  const accounts = status?.accounts ?? [];
  function openNew() {
    // The dialog shows this same error, so an earlier failure would otherwise greet the person in
    // a fresh dialog.
    panel.clearError('status');
    setDialog({});
  }
  // With an account, the dialog starts at the code step, so the code has to be sent before it
  // opens. If sending fails, the dialog stays closed and the card shows the error.
  async function continueAccount(account: StripeAccount) {
    if (await panel.send('status', requestStripeCode)) setDialog({ account });
  }
  const add =
    accounts.length === 0 ? (
      <PrimaryButton disabled={panel.isBusy} onClick={openNew}>
        Connect Stripe
      </PrimaryButton>
    ) : (
      <SecondaryButton disabled={panel.isBusy} onClick={openNew}>
        <PlusIcon size={14} />
        Add account
      </SecondaryButton>
    );
  // The panel's error has several places: a failed state with a retry when nothing was loaded, the
  // dialog while one is open, and otherwise the foot of the card.
  return (
    <GoalCard
      title="Receive invoice payments"
      pill={status && statusPill(status)}
      detail="Customer cards and bank debit, connected through Stripe. Invoice payments settle to the company."
      actions={panel.getToken && status && add}
    >
      {!status && error && (
        <FailedState title="The accounts could not be loaded" why={error} onRetry={() => panel.readAgain('status')} />
      )}
      {status && accounts.length === 0 && (
        <p className="border-line border-t pt-4 text-ink-2">
          Name the account first. We’ll email a one-time code to your login address, then open Stripe.
        </p>
      )}
      {accounts.length > 0 && <Accounts panel={panel} accounts={accounts} onOpen={continueAccount} />}
      {status && !dialog && <FormError>{error}</FormError>}
      {dialog && (
        <AccountDialog
          panel={panel}
          account={dialog.account}
          isFirst={accounts.length === 0}
          onClose={() => setDialog(null)}
        />
      )}
    </GoalCard>
  );
}

const PAYOUT_FAILED = 'A payout to this bank failed. The invoice stays paid. Open Stripe and update that bank.';

type AccountsProps = { panel: PaymentsPanel; accounts: StripeAccount[]; onOpen: (account: StripeAccount) => void };

function Accounts({ panel, accounts, onOpen }: AccountsProps) {
  // Holds a single id, so asking about another account closes the first question. An id whose
  // account has gone matches no row and does no harm.
  const [askedId, setAskedId] = useState<number | null>(null);
  const disabled = panel.isLocked;
  const rows = accounts.map((account) => {
    const { id, nickname } = account;
    // A sole account counts as primary even without the flag, so it gets the pill and no "Set as
    // primary" action. With two or more, the flag decides.
    const isPrimary = account.primary || accounts.length === 1;
    const warnings = noticeTexts(account.notices);
    // Puts the failed payout above the other notices. The array is changed in place, so
    // `noticeTexts` has to return a new one on each call.
    if (account.payout_failed) warnings.unshift(PAYOUT_FAILED);
    // Runs only from the question under the row; the menu's Remove merely opens that question.
    const removeAccount = () => panel.change('status', (getToken) => removeStripeAccount(id, getToken));
    const setPrimaryAccount = () => panel.change('status', (getToken) => setPrimaryStripeAccount(id, getToken));
    return (
      <Fragment key={id}>
        <AccountRow
          name={
            <>
              {nickname} {isPrimary && <StatusPill tone="accent">Primary</StatusPill>}
            </>
          }
          warnings={warnings}
          pill={accountPill(account)}
          actions={
            <RowActions
              name={nickname}
              openInMenu={false}
              openLabel={accountOpenLabel(account)}
              openDisabled={disabled}
              onOpen={() => onOpen(account)}
              actions={[
                !isPrimary && { label: 'Set as primary', disabled, onClick: setPrimaryAccount },
                { label: 'Remove', danger: true, disabled, onClick: () => setAskedId(id) },
              ]}
            />
          }
        />
        {askedId === id && (
          <tr>
            <td colSpan={3} className="max-w-0 pb-3">
              <RemovalQuestion
                text="New invoices will not be paid to it. It can be removed once the unpaid invoices sent through it are paid or void."
                label={`Remove ${nickname}`}
                busy={panel.isBusy}
                onRemove={removeAccount}
                onCancel={() => setAskedId(null)}
              />
            </td>
          </tr>
        )}
      </Fragment>
    );
  });
  // Each entry is a keyed fragment with one `tr`, or two while its question is open, so the
  // entries can go directly into the table body.
  return <AccountsTable>{rows}</AccountsTable>;
}
