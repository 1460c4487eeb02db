/*
 * Shows what comes after the form: first an e-mail to the organization that can be edited, then a
 * confirmation. The `email` state decides which of the two is on screen, and `finish` clears it to
 * move on, whether the e-mail was sent or skipped. Logged bills, and links opened again without a
 * result, go straight to the confirmation. Sending runs through the shared `saving`, which also
 * disables the buttons meanwhile.
 */
import { useState } from 'react';
import { useAuth } from '../auth/AuthProvider';
import { FileRow, FileRows } from '../files/FileRow';
import { PrimaryButton, SecondaryButton } from '../kit/Button';
import { TextArea, TextField } from '../kit/fields/Field';
import { Note } from '../kit/Note';
import type { Saving } from '../kit/use-saving';
import { useUnsaved } from '../kit/use-unsaved';
import { joinEmailList } from '../lib/formats/email-list';
import { capitalised } from '../lib/formats/names';
import { pluralize } from '../lib/formats/plural';
import { EmailRecipientsFields } from '../records/email/EmailRecipientsFields';
import type { BillLinkState } from './bill-link';
import { type BillNotifyBody, type BillSubmitResult, notifyBillLink } from './bill-link-api';
import type { BillAction } from './use-bill-form';

/**
 * `typedName` is the contact name from the form, kept as a fallback for a result without a
 * supplier name.
 */
type Result = BillSubmitResult & { typedName: string };

type SentBillProps = {
  token: string;
  link: BillLinkState;
  /** There is no result when the page opens on a link that was used earlier. */
  result?: Result;
  isLogging: boolean;
  saving: Saving<BillAction>;
  refuse: (text: string | null) => void;
  onFinished: () => void;
};

/**
 * `Number.isFinite` does not convert its argument, so null fails the test and its key is left out.
 * Bill 7 of organization 3 gives `/app/money?section=bills&bill=live-7&org=3`; a null bill gives
 * only the section and the organization.
 */
function billsAppPath(billId: number | null, organizationId: number) {
  const query = new URLSearchParams({ section: 'bills' });
  if (Number.isFinite(billId)) query.set('bill', `live-${billId}`);
  if (Number.isFinite(organizationId)) query.set('org', `${organizationId}`);
  return `/app/money?${query}`;
}

const billName = (number?: string) => (number ? `bill ${number}` : 'the bill');

/**
 * Without a supplier name or a typed name, the subject says "vendor" and the message "A vendor".
 * The copy to oneself starts switched on only when there is an address for it.
 */
function proposedEmail({ number, amount_label, owner_email, self_email, supplier_name, typedName }: Result) {
  const name = supplier_name || typedName;
  return {
    to: owner_email,
    cc: '',
    copy_self: Boolean(self_email),
    self_email,
    subject: `${capitalised(billName(number))} from ${name || 'vendor'} (${amount_label})`,
    message: `${name || 'A vendor'} sent ${billName(number)} (${amount_label}).\n\nOpen it in Plovrin to review and pay after you approve it.`,
  };
}

/** What follows the form: the vendor's e-mail to the organization, then the confirmation. */
export function SentBill({ token, link, result, isLogging, saving, refuse, onFinished }: SentBillProps) {
  const { user, me, loading } = useAuth();
  // The proposal is made on the first render only, so a later change of `result` does not
  // overwrite what the user typed. Undefined means that there is no e-mail step, or that it is
  // over.
  const [email, setEmail] = useState(result && !isLogging ? proposedEmail(result) : undefined);
  // Keeps the very object that `email` started with. The comparison below is by identity, and an
  // edit makes a new object, so typing a word and deleting it again still counts as unsaved.
  const [proposed] = useState(email);
  useUnsaved(email !== undefined && email !== proposed && !saving.busy);
  const [emailedTo, setEmailedTo] = useState('');
  // An empty number in the result also falls through to the link's number, because of `||`. The
  // ids below use `??`, so they fall through only on null or undefined.
  const number = result?.number || link.number?.trim();
  const bill = capitalised(billName(number));
  const path = billsAppPath(result?.bill_id ?? link.bill_id, result?.organization_id ?? link.organization_id);
  // Stays falsy until the sign-in has loaded and there is both a user and a `me`; a vendor who is
  // not signed in gets no way into the app.
  const back = user && me && !loading && (
    <SecondaryButton size="lg" disabled={saving.busy} onClick={() => window.location.assign(path)}>
      Back to bills
    </SecondaryButton>
  );

  // The order matters: a voided bill says so even when it was logged, and only a bill that was
  // sent can mention the e-mail's recipients.
  function outcome() {
    if (link.cancelled) return `${bill} was voided. It will not be paid.`;
    if (isLogging) return `${bill} is logged in Plovrin.`;
    const sent = `${bill} was sent${emailedTo && ` and emailed to ${emailedTo}`}.`;
    // A link that is opened again later does not tell whether the bill is approved or paid by then.
    return result ? `${sent} They pay it after they approve it.` : sent;
  }
  function finish() {
    setEmail(undefined);
    saving.setError(null);
    onFinished();
  }
  function notifyOwner({ to, cc, copy_self, self_email, subject, message }: BillNotifyBody) {
    const body = {
      to: joinEmailList(to),
      cc: joinEmailList(cc),
      copy_self,
      self_email,
      subject: subject.trim(),
      message: message.trim(),
    };
    // Tested after `joinEmailList`, on the value that would be sent. The return leaves the e-mail
    // open with its text.
    if (!body.to) return refuse('Add at least one email in To.');
    // The steps after the await run only if the request succeeded. A failure skips them, so the
    // e-mail stays on screen for another try, and the confirmation can't name recipients that got
    // nothing.
    void saving.save(async () => {
      await notifyBillLink(token, body);
      setEmailedTo(body.to);
      finish();
    }, 'emailing');
  }

  if (!email || !result) {
    return (
      <div className="mt-6 grid gap-4">
        <Note tone={link.cancelled ? 'warning' : 'success'} role={result && 'alert'}>
          {outcome()}
        </Note>
        {back && <div className="grid sm:flex">{back}</div>}
      </div>
    );
  }
  const { files } = result;
  const paper = `${number || 'Bill'}.pdf`;
  // Builds on the `email` of this render, so two calls within one event would keep only the second
  // one's changes. Pass fields that change together in a single call.
  const change = (changes: Partial<BillNotifyBody>) => setEmail({ ...email, ...changes });
  return (
    <div className="mt-6 grid grid-cols-1 gap-4">
      <Note tone="success" role="alert">
        {bill} is in Plovrin. Email {link.organization_name || 'them'} so they can review and pay it.
      </Note>
      <p className="text-ink-2">
        Attaches a PDF copy of the bill
        {files.length > 0 && ` plus ${pluralize(files.length, 'file')} you uploaded`}. The email includes a button to
        open the bill in Plovrin.
      </p>
      <EmailRecipientsFields
        to={email.to}
        onTo={(to) => change({ to })}
        toPlaceholder="owner@company.com"
        cc={email.cc}
        onCc={(cc) => change({ cc })}
        copySelf={email.copy_self}
        onCopySelf={(copy_self) => change({ copy_self })}
        selfEmail={email.self_email}
      />
      <TextField label="Subject" value={email.subject} onChange={({ target }) => change({ subject: target.value })} />
      <TextArea
        label="Message"
        rows={5}
        value={email.message}
        onChange={({ target }) => change({ message: target.value })}
      />
      {files.length > 0 ? (
        <div>
          <p className="mb-1.5 font-medium text-xs">Attachments</p>
          <FileRows label="Attachments">
            <FileRow name={paper} />
            {files.map(({ id, filename }) => (
              <FileRow key={id} name={filename} />
            ))}
          </FileRows>
        </div>
      ) : (
        <p className="text-ink-2">Attachment: {paper}</p>
      )}
      <div className="grid gap-2 sm:flex">
        <PrimaryButton size="lg" busy={saving.busy} onClick={() => notifyOwner(email)}>
          Send email
        </PrimaryButton>
        <SecondaryButton size="lg" disabled={saving.busy} onClick={finish}>
          Skip email
        </SecondaryButton>
        {back}
      </div>
    </div>
  );
}
