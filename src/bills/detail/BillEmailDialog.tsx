import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { useSaving } from '../../kit/use-saving';
import { joinEmailList } from '../../lib/formats/email-list';
import { formatMoneyExact } from '../../lib/formats/money';
import { BLANK_EMAIL, EmailComposeDialog, type EmailDraft } from '../../records/email/EmailComposeDialog';
import { emailPlainText } from '../../records/email/message-html';
import { plainMessage } from '../../records/email/placeholders';
import type { PlatformBill } from '../../state/bill';
import type { BillMessage } from '../bill-api';

type BillEmailDialogProps = {
  kind: 'changes' | 'void';
  bill: PlatformBill;
  asVendor: boolean;
  onSend: (message: BillMessage) => Promise<unknown>;
  onClose: () => void;
};

function proposedEmail({ kind, bill, asVendor }: BillEmailDialogProps, sender: string): EmailDraft {
  const { number, amount, organizationName, vendorEmail } = bill;
  const named = `bill ${number} (${formatMoneyExact(amount)})`;
  const addressed = { ...BLANK_EMAIL, to: asVendor ? '' : (vendorEmail?.trim() ?? '') };
  if (kind === 'void') {
    const message = plainMessage(`${sender || 'We'} voided ${named}.\n\nIt will not be paid.`);
    return { ...addressed, subject: `Bill ${number} voided`, message };
  }
  const message = plainMessage(
    `${organizationName?.trim() || 'We'} asked for changes on ${named}.\n\nOpen the link to update the invoice and send it again.`,
  );
  return { ...addressed, subject: `Changes requested on ${number}`, message };
}

/** The e-mail that goes with a request for changes or with voiding a bill. */
export function BillEmailDialog(props: BillEmailDialogProps) {
  const { kind, bill, asVendor, onSend, onClose } = props;
  const user = useAuth().me?.user;
  const selfEmail = user?.email?.trim() ?? '';
  const [typed, setTyped] = useState<Partial<EmailDraft>>({});
  // The rest follows the bill, whose amount may change while the dialog is open.
  const draft = { ...proposedEmail(props, user?.display_name?.trim() || selfEmail), ...typed };
  const { busy, error, save } = useSaving({ onDone: onClose });
  const texts =
    kind === 'changes'
      ? {
          title: `Ask for changes on ${bill.number}`,
          description: 'Email the vendor, reopen their bill link, and mark this Needs Review.',
          sendLabel: 'Send request',
        }
      : {
          title: `Void ${bill.number}`,
          description: asVendor
            ? 'Email the company, leave a message, and cancel this bill.'
            : 'Email the vendor, leave a message, and cancel this bill.',
          sendLabel: 'Void and send',
        };
  function send() {
    const message = draft.message.trim();
    return onSend({
      to: joinEmailList(draft.to),
      cc: joinEmailList(draft.cc),
      copy_self: draft.copySelf,
      subject: draft.subject.trim(),
      message,
      // The note stands in the bill's history, which shows text only.
      note: emailPlainText(message),
    });
  }
  return (
    <EmailComposeDialog
      {...texts}
      draft={draft}
      selfEmail={selfEmail}
      busy={busy}
      error={error}
      label={kind === 'changes' ? 'Ask for change' : 'Void bill'}
      toPlaceholder={asVendor ? 'accounts@company.com' : 'billing@vendor.com'}
      onDraft={(changes) => setTyped((now) => ({ ...now, ...changes }))}
      onCancel={onClose}
      onSend={() => save(send)}
    />
  );
}
