import { useState } from 'react';
import { useAuth } from '../auth/AuthProvider';
import type { GoogleConnectResult } from '../connections/connect-results';
import { type GoogleStatus, getGoogleStatus } from '../connections/google-api';
import { useGoogleConnect } from '../connections/use-google-connect';
import { LinkButton, PrimaryButton, SecondaryButton } from '../kit/Button';
import { FormError } from '../kit/fields/Field';
import { RadioGroup } from '../kit/fields/RadioGroup';
import { Dialog } from '../kit/pop-ups/Dialog';
import { useLoad } from '../kit/use-load';
import { useSaving } from '../kit/use-saving';
import { DEFAULT_SENDER_ADDRESS } from '../lib/build-settings';
import type { SendFromSetting } from '../state/invoice-template';
import type { SendVia } from './template-operations';

type SendFromPickerProps = { value: SendFromSetting; onChange: (via: SendVia) => Promise<void> };

function gmailLabel({ via, gmailSenderName, gmailSenderEmail }: SendFromSetting, myGmail: string, isMine: boolean) {
  if (via !== 'gmail') return myGmail ? `Gmail · ${myGmail}` : 'Gmail';
  const owner = !isMine && gmailSenderName ? ` (connected by ${gmailSenderName})` : '';
  return `Gmail · ${gmailSenderEmail || 'not connected'}${owner}`;
}

function gmailHint(status: GoogleStatus | undefined, hasFailed: boolean) {
  if (!status) return hasFailed ? 'Could not check your Google connection.' : 'Checking your Google connection…';
  return status.configured
    ? 'Invoices and reminders go out from this mailbox and show up in its Sent folder.'
    : 'Google is not set up on this server.';
}

/** Chooses the mailbox of a template's invoices and reminders. A choice is saved at once. */
export function SendFromPicker({ value, onChange }: SendFromPickerProps) {
  const { getToken } = useAuth();
  const google = useLoad(getToken && (() => getGoogleStatus(getToken)), [getToken]);
  const { busy, error, setError, save } = useSaving();
  const [asked, setAsked] = useState<SendVia | null>(null);

  async function finishConnecting(result: GoogleConnectResult) {
    if (result === 'denied') throw new Error('Gmail was not connected.');
    if (result !== 'connected' || !getToken) throw new Error('Gmail could not be connected. Please try again.');
    const now = await getGoogleStatus(getToken).catch(() => null);
    if (now) google.put(now);
    if (!now?.gmail) {
      throw new Error('Google was connected without permission to send email. Connect again and allow sending.');
    }
    await onChange('gmail');
  }
  const consent = useGoogleConnect(getToken, {
    onResult: (result, isOwn) => {
      if (isOwn) void save(() => finishConnecting(result));
    },
  });

  const status = google.value;
  const myGmail = (status?.gmail && status.email) || '';
  const viaGmail = value.via === 'gmail';
  const isMine = viaGmail && myGmail !== '' && myGmail.toLowerCase() === value.gmailSenderEmail.toLowerCase();
  const isSaving = busy || consent.isConnecting;

  function connect() {
    setError(null);
    consent.connect(['gmail']);
  }
  function switchTo(via: SendVia) {
    setAsked(null);
    if (via === 'gmail' && !myGmail) connect();
    else void save(() => onChange(via));
  }

  /** The button below the choice, if there is something to offer. */
  function offeredStep() {
    if (!viaGmail) return myGmail ? undefined : { label: 'Connect Gmail', run: connect };
    if (isMine) return value.gmailSenderReady ? undefined : { label: 'Reconnect Gmail', run: connect };
    return { label: myGmail ? 'Use my Gmail instead' : 'Connect my Gmail instead', run: () => setAsked('gmail') };
  }
  const offer = offeredStep();

  return (
    <div className="space-y-2.5">
      <h2 className="font-semibold">Send from</h2>
      <p className="text-ink-2 text-xs">
        Changes here take effect immediately. They are not part of Save changes and apply to every invoice and reminder
        sent with this template, including invoices already issued.
      </p>
      <RadioGroup
        label="Send from"
        isLabelHidden
        value={value.via}
        disabled={isSaving}
        onChange={(via) => (viaGmail && !isMine ? setAsked(via) : switchTo(via))}
        options={[
          {
            value: 'plovrin',
            label: `Plovrin · ${DEFAULT_SENDER_ADDRESS}`,
            hint: 'Works right away. Replies go to the reply-to address.',
          },
          {
            value: 'gmail',
            label: gmailLabel(value, myGmail, isMine),
            hint: gmailHint(status, google.error !== null),
            disabled: !status?.configured,
          },
        ]}
      />
      {viaGmail && !value.gmailSenderReady && (
        <p className="text-danger text-xs">
          This Gmail can't send right now. Sending an invoice will fail, and reminders go out from{' '}
          {DEFAULT_SENDER_ADDRESS} until it is reconnected.
        </p>
      )}
      <div className="flex items-center gap-3 empty:hidden">
        {!status && google.error && <LinkButton onClick={google.reload}>Try again</LinkButton>}
        {status?.configured && offer && (
          <SecondaryButton disabled={isSaving} onClick={offer.run}>
            {offer.label}
          </SecondaryButton>
        )}
        {isSaving && (
          <span role="status" className="text-ink-2">
            Saving…
          </span>
        )}
      </div>
      <FormError>{error ?? consent.error}</FormError>
      {asked && (
        <SwitchQuestion
          value={value}
          myGmail={myGmail}
          to={asked}
          onConfirm={() => switchTo(asked)}
          onClose={() => setAsked(null)}
        />
      )}
    </div>
  );
}

/** The question before another mailbox sends. Without `myGmail`, the person has yet to connect one. */
function questionFor(to: SendVia, myGmail: string) {
  const from = (address: string) => `Invoices and reminders will go out from ${address} as soon as you confirm.`;
  if (to === 'plovrin') {
    return {
      title: 'Switch to Plovrin?',
      effect: from(DEFAULT_SENDER_ADDRESS),
      confirmLabel: 'Switch to Plovrin',
    };
  }
  if (myGmail) {
    return {
      title: 'Send from your Gmail instead?',
      effect: from(myGmail),
      confirmLabel: 'Use my Gmail',
    };
  }
  return {
    title: 'Connect your Gmail instead?',
    effect: 'Once you connect your Gmail, invoices and reminders will go out from it right away.',
    confirmLabel: 'Connect my Gmail',
  };
}

type SwitchQuestionProps = {
  value: SendFromSetting;
  myGmail: string;
  to: SendVia;
  onConfirm: () => void;
  onClose: () => void;
};

/** Asks before a colleague's Gmail is given up. `askConfirm` would open the consent window after the press has ended. */
function SwitchQuestion({ value, myGmail, to, onConfirm, onClose }: SwitchQuestionProps) {
  const { gmailSenderName: owner, gmailSenderEmail: mailbox } = value;
  const { title, effect, confirmLabel } = questionFor(to, myGmail);
  const gmail = owner ? `${owner}'s Gmail` : 'this Gmail';
  const sender = mailbox ? `${gmail} (${mailbox})` : gmail;
  return (
    <Dialog
      role="alertdialog"
      title={title}
      onClose={onClose}
      detail={`${effect} This takes effect immediately and does not wait for Save changes.`}
      footer={
        <>
          <SecondaryButton onClick={onClose}>Cancel</SecondaryButton>
          <PrimaryButton onClick={onConfirm}>{confirmLabel}</PrimaryButton>
        </>
      }
    >
      <p className="text-ink-2 [overflow-wrap:anywhere]">
        You won't be able to switch back to {sender}. Gmail always sends from the mailbox of the person who chooses it,
        so only {owner || 'its owner'} can choose it again.
      </p>
    </Dialog>
  );
}
