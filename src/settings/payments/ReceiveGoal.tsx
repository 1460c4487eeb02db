/*
 * Draws the card through which a person connects the bank account they are paid into. Until an
 * account is connected, `Onboarding` asks for a name, has a code emailed and opens Stripe with
 * both. Afterwards `OwnAccount` shows the account as a table row that can be named, reopened in
 * Stripe or removed. The recipient, its error and the busy flags live in the shared `panel`, while
 * typed text and the open question are kept by the components here.
 */
import { type SyntheticEvent, useState } from 'react';
import {
  nameStripeRecipient,
  refreshStripeRecipient,
  removeStripeRecipient,
  requestStripeRecipientCode,
  type StripeRecipient,
  startStripeRecipient,
} from '../../connections/stripe-api';
import { buttonClass, SubmitButton } from '../../kit/Button';
import { FormError, fieldClass, TextField } from '../../kit/fields/Field';
import { Note } from '../../kit/Note';
import { RowActions } from '../../kit/pop-ups/RowActions';
import { FailedState } from '../../kit/states';
import { AccountRow, AccountsTable } from './AccountsTable';
import { CodeField, GoalCard, OPENING_STRIPE, RemovalQuestion } from './GoalCard';
import { isWholeCode, noticeTexts, recipientPill, recipientRowPill, recipientSetupHint } from './payment-labels';
import type { PaymentsPanel } from './use-payments';

/** The person's own bank account. */
export function ReceiveGoal({ panel, isVendor }: { panel: PaymentsPanel; isVendor: boolean }) {
  const { value: recipient, error } = panel.recipient;
  // The literal types matter: `recipientSetupHint` accepts just these two words and puts them at
  // the start of a sentence.
  const paid = isVendor ? 'Bills' : 'Reimbursements';
  // With a recipient already loaded, an error is shown below the account and does not replace it.
  const hasFailed = !recipient && error !== undefined;
  return (
    <GoalCard
      title={isVendor ? 'Receive bill payments' : 'Receive reimbursed expenses'}
      pill={hasFailed ? undefined : recipientPill(recipient, panel.isChecking)}
      detail={`Your bank account, connected through Stripe. ${isVendor ? 'Bills' : 'Reimbursed expenses'} are paid into it.`}
    >
      {hasFailed && (
        <FailedState
          title="Your account could not be loaded"
          why={error}
          onRetry={() => panel.readAgain('recipient')}
        />
      )}
      {recipient?.connected && !recipient.ready && !panel.isChecking && (
        <Note tone="warning">{recipientSetupHint(recipient, paid)}</Note>
      )}
      {recipient &&
        (recipient.connected ? (
          <OwnAccount panel={panel} recipient={recipient} paid={paid} />
        ) : (
          <Onboarding panel={panel} />
        ))}
      {recipient && <FormError>{error}</FormError>}
    </GoalCard>
  );
}

/**
 * The rules address the first and the last child, so each form has to hold its field first and its
 * button last.
 */
const FIELD_WITH_BUTTON = 'flex max-w-md items-end gap-2 *:first:min-w-0 *:first:flex-1 *:last:h-9';

/**
 * Uses two separate forms, so that Enter in the name field asks for a code and Enter in the code
 * field opens Stripe. The name stays editable in between, and the value at the moment of opening
 * is the one sent.
 */
function Onboarding({ panel }: { panel: PaymentsPanel }) {
  const [nickname, setNickname] = useState('');
  /** Null until a code has been sent. */
  const [code, setCode] = useState<string | null>(null);
  async function sendRecipientCode(event: SyntheticEvent) {
    // Without this the browser would submit the form itself and load a page, losing the typed name
    // and code.
    event.preventDefault();
    // An empty string makes the code form appear. When a second email is asked for, `typed ?? ''`
    // keeps what is already in the field. If sending fails, the state stays as it was.
    if (await panel.send('recipient', requestStripeRecipientCode)) setCode((typed) => typed ?? '');
  }
  function startRecipientOnboarding(event: SyntheticEvent) {
    event.preventDefault();
    // The code cannot be null here, because this form is drawn only after one was sent; the
    // fallback is for the type.
    void panel.openStripe('recipient', (getToken) => startStripeRecipient(code ?? '', nickname, getToken));
  }
  return (
    <>
      <form onSubmit={sendRecipientCode} className={FIELD_WITH_BUTTON}>
        <TextField
          label="Account name"
          placeholder="e.g. Personal"
          value={nickname}
          onChange={({ target }) => setNickname(target.value)}
        />
        <button
          type="submit"
          disabled={panel.isLocked || !nickname.trim()}
          className={buttonClass(code === null ? 'primary' : 'secondary')}
        >
          Email me a code
        </button>
      </form>
      {code !== null && (
        <form onSubmit={startRecipientOnboarding} className={FIELD_WITH_BUTTON}>
          <CodeField code={code} onCode={setCode} />
          <SubmitButton busy={panel.isOpening} disabled={panel.isLocked || !isWholeCode(code)}>
            {panel.isOpening ? OPENING_STRIPE : 'Open Stripe'}
          </SubmitButton>
        </form>
      )}
    </>
  );
}

function OwnAccount({ panel, recipient, paid }: { panel: PaymentsPanel; recipient: StripeRecipient; paid: string }) {
  const [isAsking, setIsAsking] = useState(false);
  const { isChecking, isOpening } = panel;
  // After a return the account may be read several times while `isChecking` is set. Opening or
  // removing it has to wait until that has ended.
  const isLocked = panel.isLocked || isChecking;
  // Spaces alone save nothing, and "  Personal " is saved as "Personal".
  function saveRecipientNickname(typed: string) {
    if (typed.trim()) void panel.change('recipient', (getToken) => nameStripeRecipient(typed.trim(), getToken));
  }
  const openRecipientInStripe = () => panel.openStripe('recipient', refreshStripeRecipient);
  const removeRecipient = () => panel.change('recipient', removeStripeRecipient);
  // Shown in the row only while the account has no name. The input is uncontrolled, so its text is
  // read from the element on Enter or when focus leaves.
  const nameField = (
    <input
      aria-label="Account name"
      placeholder="Account name"
      className={`${fieldClass} max-w-64 font-normal`}
      onBlur={({ target }) => saveRecipientNickname(target.value)}
      onKeyDown={({ key, currentTarget }) => key === 'Enter' && saveRecipientNickname(currentTarget.value)}
    />
  );
  // Stripe is opened in the same way in both cases; an unfinished account merely gets a label that
  // says there is more to do.
  const openLabel = recipient.ready ? 'Open Stripe' : 'Continue in Stripe';
  return (
    <>
      <AccountsTable>
        <AccountRow
          name={recipient.name?.trim() || nameField}
          warnings={isChecking ? [] : noticeTexts(recipient.notices)}
          pill={recipientRowPill(recipient, isChecking)}
          actions={
            <RowActions
              name="the bank account"
              openInMenu={false}
              openLabel={isOpening || isChecking ? 'Checking…' : openLabel}
              openDisabled={isLocked}
              onOpen={openRecipientInStripe}
              actions={[{ label: 'Remove', danger: true, disabled: isLocked, onClick: () => setIsAsking(true) }]}
            />
          }
        />
      </AccountsTable>
      {isAsking && (
        <RemovalQuestion
          text={`Remove this account? ${paid} will no longer be paid into it.`}
          label="Remove account"
          busy={panel.isBusy}
          onRemove={removeRecipient}
          onCancel={() => setIsAsking(false)}
        />
      )}
    </>
  );
}
