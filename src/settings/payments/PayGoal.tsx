/*
 * Draws the card for the company's bank and starts the requests that authorize, replace, verify or
 * remove it. The bank, its last error and a Stripe session left open by a failed return come from
 * the shared `panel`, which also runs the requests; the card itself keeps only whether the removal
 * question is open. A removal first reads the bank again and compares it with the one on screen.
 * `Bank` draws the body for a connected, a pending or a missing bank.
 */
import { useState } from 'react';
import {
  completeStripeDebitReturn,
  getStripeDebit,
  removeStripeDebit,
  type StripeDebit,
  startStripeDebit,
} from '../../connections/stripe-api';
import { LinkButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { Note } from '../../kit/Note';
import { FailedState } from '../../kit/states';
import { openExternal } from '../../lib/device/open-external';
import type { TokenGetter } from '../../lib/requests/api';
import { asShown } from '../../lib/requests/same-record';
import { GoalCard, RemovalQuestion } from './GoalCard';
import type { PaymentsPanel } from './use-payments';

/** The code that Stripe publishes for verifying a bank in its test mode. */
const TEST_DESCRIPTOR_CODE = 'SM11AA';

/** Removes the bank that is shown. If a colleague has replaced it, their bank is shown first. */
async function removeBank(shown: StripeDebit, panel: PaymentsPanel, getToken: TokenGetter) {
  await asShown({
    shown,
    // A bank that is no longer connected is read as null, so it is not compared as if it were
    // still a bank.
    read: () => getStripeDebit(getToken).then((now) => (now.connected ? now : null)),
    // These are the two values that `Bank` prints, so the comparison is about what the person saw,
    // not about the session or verification fields.
    sees: ({ bank_name, last4 }) => [bank_name, last4],
    show: (now) => panel.put('debit', now),
    what: 'The company bank',
  });
  // The request names no bank, so it has to wait for the check above. If that check rejects,
  // nothing is removed.
  return removeStripeDebit(getToken);
}

/** The company's bank, from which reimbursements are pulled. */
export function PayGoal({ panel }: { panel: PaymentsPanel }) {
  const [isAsking, setIsAsking] = useState(false);
  const { value: debit, error } = panel.debit;
  // An error counts as a failed load only while there is no bank to show. With a bank loaded, the
  // same error appears below it and the buttons stay.
  const hasFailed = !debit && error !== undefined;
  async function removeDebitBank() {
    // The question closes only after a successful change. After a failure it stays open, so the
    // person can look at the bank now shown and press again.
    if (debit && (await panel.change('debit', (getToken) => removeBank(debit, panel, getToken)))) setIsAsking(false);
  }
  const { openSession } = panel;
  // An open session has to be completed again, because a plain read would not finish the
  // authorization. This calls Stripe's return directly and not through `callOnce`, which would
  // hand back the promise that has already failed.
  const readAgain = () =>
    openSession
      ? panel.change('debit', (getToken) => completeStripeDebitReturn(openSession, getToken))
      : panel.readAgain('debit');
  const authorizeDebitBank = () => panel.openStripe('debit', startStripeDebit);
  const authorizeLabel = debit?.connected ? 'Replace bank' : 'Authorize bank';
  return (
    <GoalCard
      title="Pay reimbursed expenses"
      detail="The company bank, connected through Stripe. Money for those reimbursements is pulled from here."
      actions={
        !hasFailed && (
          <>
            {debit?.connected && (
              <SecondaryButton disabled={panel.isBusy} onClick={() => setIsAsking(true)}>
                Remove
              </SecondaryButton>
            )}
            <PrimaryButton disabled={panel.isLocked || !debit} onClick={authorizeDebitBank}>
              {debit ? authorizeLabel : 'Checking…'}
            </PrimaryButton>
          </>
        )
      }
    >
      {hasFailed ? (
        <FailedState title="The company bank could not be loaded" why={error} onRetry={readAgain} />
      ) : (
        <div className="border-line border-t pt-4 text-ink-2">
          {debit ? <Bank panel={panel} debit={debit} /> : 'Checking…'}
        </div>
      )}
      {isAsking && (
        <RemovalQuestion
          text="Remove this bank? Reimbursements will no longer be pulled from it."
          label="Remove bank"
          busy={panel.isBusy}
          onRemove={removeDebitBank}
          onCancel={() => setIsAsking(false)}
        />
      )}
      {debit && openSession && (
        <Note tone="warning">
          The bank that you authorized may not be connected yet.{' '}
          <LinkButton disabled={panel.isBusy} onClick={readAgain}>
            Try again
          </LinkButton>
        </Note>
      )}
      {debit && <FormError>{error}</FormError>}
    </GoalCard>
  );
}

/**
 * A connected bank wins over a pending verification. "New Bank" with "7731" is drawn as "New Bank
 * ···· 7731", and a bank without name or digits as "Bank".
 */
function Bank({ panel, debit }: { panel: PaymentsPanel; debit: StripeDebit }) {
  const { connected, bank_name, last4, pending_verification, verification_url, session_id } = debit;
  if (connected)
    return <p className="figures font-medium text-ink">{`${bank_name || 'Bank'}${last4 ? ` ···· ${last4}` : ''}`}</p>;
  if (!pending_verification) return 'No company bank authorized yet.';
  // The empty fallback only satisfies the type, since the button is disabled without a session id.
  const checkAgain = () => panel.change('debit', (getToken) => completeStripeDebitReturn(session_id ?? '', getToken));
  return (
    <div className="rounded-md bg-warning-soft p-3">
      <p className="text-ink">
        Stripe needs a quick bank verification (small deposits). Finish that, then check again here.
      </p>
      <p className="mt-1 text-xs">
        In Stripe test mode, open the verification page and enter descriptor code <code>{TEST_DESCRIPTOR_CODE}</code>.
      </p>
      <div className="mt-3 flex flex-wrap gap-2">
        {verification_url && (
          <SecondaryButton
            disabled={panel.isBusy}
            onClick={() => panel.send('debit', () => openExternal(verification_url))}
          >
            Verify with Stripe
          </SecondaryButton>
        )}
        <SecondaryButton disabled={panel.isBusy || !session_id} onClick={checkAgain}>
          I’ve verified — check again
        </SecondaryButton>
      </div>
    </div>
  );
}
