import { useState } from 'react';
import { SecondaryButton } from '../../kit/Button';
import { Checkbox } from '../../kit/fields/Field';
import { MailIcon } from '../../kit/icons';
import { useSaving } from '../../kit/use-saving';
import { joinEmailList } from '../../lib/formats/email-list';
import type { TokenGetter } from '../../lib/requests/api';
import { EmailComposeDialog, type EmailDraft } from '../../records/email/EmailComposeDialog';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import { fullName } from '../../state/sharing';
import { checkExpenseReport, type ExpenseMarkPaidRequest, sendExpenseNotice } from '../expense-api';
import type { ExpenseReport } from '../expense-report';
import {
  approvalDraft,
  type ChainPerson,
  emailOf,
  mailFields,
  paidDraft,
  payersOf,
  paymentDraft,
  sentText,
} from './notice-drafts';
import type { GmailSending } from './use-gmail-sending';

type DialogProps = { report: ExpenseReport; accessUser?: WorkspaceUser; gmail: GmailSending; onClose: () => void };

type NoticeDialogProps = DialogProps & {
  kind: 'approval' | 'payment';
  chainPeople: ChainPerson[];
  /** The chain could not be read, so nobody knows whether there is one. */
  isChainUnknown: boolean;
  teamMembers: TeamMember[];
  /** What was typed into To of the request for approval, which stays for its next opening. */
  keptTo: string;
  onKeepTo: (to: string) => void;
  getToken: TokenGetter;
  /** Gets the report as it is now, if it has changed since it was shown. */
  onChanged: (now: ExpenseReport) => void;
  onSent: (notice: string) => void;
};

const NOTICES = {
  approval: {
    title: 'Notify for approval',
    name: 'Approval request',
    sendLabel: 'Send approval request',
    toPlaceholder: 'approver@company.com, ben@company.com',
    carries: 'with the Excel attached and a link to open this report',
  },
  payment: {
    title: 'Notify for payment',
    name: 'Payment notice',
    sendLabel: 'Send payment notice',
    toPlaceholder: 'payer@company.com',
    carries: 'with a link to open this report',
  },
};

function chainLine({ chainPeople: people, isChainUnknown }: Pick<NoticeDialogProps, 'chainPeople' | 'isChainUnknown'>) {
  if (isChainUnknown) return 'The approval chain could not be loaded. Check who has to approve.';
  return people.length > 0
    ? `Approval chain: ${people.map(({ name }) => name).join(' → ')}. Others get the email only.`
    : 'Team members in To can approve in Plovrin.';
}

/** The e-mail that asks for approval, or tells the payers that a report is ready to pay. */
export function NoticeDialog(props: NoticeDialogProps) {
  const { kind, report, gmail, chainPeople, getToken, onClose } = props;
  const { name, carries, ...texts } = NOTICES[kind];
  const isApproval = kind === 'approval';
  const selfEmail = props.accessUser?.email.trim() ?? '';
  const members = props.teamMembers.filter(({ status }) => status !== 'Disabled');
  const [typed, setTyped] = useState<Partial<EmailDraft>>(() => {
    if (isApproval) return { to: props.keptTo.trim() ? props.keptTo : emailOf(chainPeople[0], members) };
    const payers = payersOf(members).map(({ email }) => email);
    return { to: payers.join(', ') };
  });
  // The rest follows the report, whose amount may change while the dialog is open.
  const proposed = isApproval ? approvalDraft(report) : paymentDraft(report);
  const draft = { ...proposed, ...typed };
  const { busy, error, save } = useSaving({ onDone: onClose });

  const change = (changes: Partial<EmailDraft>) => {
    if (isApproval && changes.to !== undefined) props.onKeepTo(changes.to);
    setTyped((now) => ({ ...now, ...changes }));
  };
  const send = () =>
    save(async () => {
      await checkExpenseReport(report, getToken, props.onChanged);
      const mail = { to: joinEmailList(draft.to), ...mailFields(draft) };
      const result = await sendExpenseNotice(report.id, kind, mail, getToken);
      props.onSent(sentText(name, result, gmail.isGranted));
    });

  return (
    <EmailComposeDialog
      {...texts}
      draft={draft}
      selfEmail={selfEmail}
      busy={busy}
      description={
        gmail.isGranted
          ? `Sends from your Gmail (${gmail.address}) ${carries} in Plovrin.`
          : `Sends ${gmail.otherSender}, ${carries}. Replies come to ${selfEmail || 'you'}.`
      }
      extra={
        <>
          {gmail.isGranted === false && (
            <SecondaryButton onClick={gmail.connectGmailForSending}>
              <MailIcon size={14} />
              Send from my Gmail instead
            </SecondaryButton>
          )}
          <p className="text-ink-2 text-xs">
            {isApproval
              ? chainLine(props)
              : 'Prefills people who can make payments. You can edit the list before sending.'}
          </p>
        </>
      }
      toOptions={isApproval ? members : payersOf(members)}
      error={error ?? gmail.error}
      onDraft={change}
      onCancel={onClose}
      onSend={send}
    />
  );
}

type MarkPaidDialogProps = DialogProps & { busy: boolean; onConfirm: (request: ExpenseMarkPaidRequest) => void };

export function MarkPaidDialog({ report, accessUser, gmail, busy, onConfirm, onClose }: MarkPaidDialogProps) {
  const selfEmail = accessUser?.email.trim() ?? '';
  const claimantEmail = report.claimant_email?.trim() ?? '';
  const [emailsClaimant, setEmailsClaimant] = useState(
    !selfEmail || selfEmail.toLowerCase() !== claimantEmail.toLowerCase(),
  );
  const [typed, setTyped] = useState<Partial<EmailDraft>>({});
  // The rest follows the report, whose amount may change while the dialog is open.
  const sender = (accessUser && fullName(accessUser).trim()) || selfEmail;
  const draft = { ...paidDraft(report, sender), ...typed };
  return (
    <EmailComposeDialog
      draft={draft}
      selfEmail={selfEmail}
      busy={busy}
      title="Mark as paid"
      description="Confirm reimbursement. Optionally email the claimant."
      extra={
        <div className="[overflow-wrap:anywhere]">
          <Checkbox
            label={claimantEmail ? `Email the claimant (${claimantEmail})` : 'Email the claimant'}
            checked={emailsClaimant}
            onChange={setEmailsClaimant}
          />
          {emailsClaimant && !gmail.isGranted && (
            <p className="mt-1 text-ink-2 text-xs">
              Sends {gmail.otherSender}; replies come to {selfEmail || 'you'}.
            </p>
          )}
        </div>
      }
      showTo={false}
      showCompose={emailsClaimant}
      canSend
      sendLabel="Confirm paid"
      busyLabel="Marking…"
      onDraft={(changes) => setTyped((now) => ({ ...now, ...changes }))}
      onCancel={onClose}
      onSend={() => onConfirm({ email_claimant: emailsClaimant, ...mailFields(draft) })}
    />
  );
}
