import { useState } from 'react';
import { useAuth } from '../auth/AuthProvider';
import { LinkButton } from '../kit/Button';
import { askConfirm, type ConfirmOptions } from '../kit/pop-ups/ask';
import { StatusPill } from '../kit/StatusPill';
import { useSaving } from '../kit/use-saving';
import { linkOnThisOrigin } from '../lib/untrusted/token-link';
import { fileSignature, resendSignatureRequest } from './signature-api';
import { signatureSignerStatusLabel, signatureSignerStatusTone, signingLinkExpiry } from './signature-labels';
import type { FileSignature, FileSigner, SignatureResendResult } from './signature-records';

function resentText({ signers }: SignatureResendResult) {
  const links = (signers ?? [])
    .filter(({ email_sent }) => !email_sent)
    .map(({ email, signing_url }) => `${email} ${linkOnThisOrigin(signing_url, '/sign/')}`);
  return links.length === 0
    ? 'A new link was emailed. The old one no longer works.'
    : `The email could not be sent. Send the new link yourself: ${links.join(', ')}`;
}

/** Whether the signer may be filling in the documents behind their link right now. */
const isInUse = ({ status, link_expires_at }: FileSigner) =>
  status === 'opened' && !signingLinkExpiry(link_expires_at)?.expired;
const REPLACE_LINK: ConfirmOptions = {
  title: 'Send a new link?',
  message: 'This signer has opened the old link. It stops working, and what they have entered there is lost.',
  confirmLabel: 'Send',
  tone: 'accent',
};

type SignatureRecipientsProps = {
  fileId: number;
  signature?: FileSignature | null;
  /** A signer has a new link, so the signature and the activity must be loaded again. */
  onResent: () => void;
};

/** Who was asked to sign a document, and how far each of them is. */
export function SignatureRecipients({ fileId, signature, onResent }: SignatureRecipientsProps) {
  const { getToken } = useAuth();
  const { busy, busyWith, error, save } = useSaving<number>({ onDone: onResent });
  const [outcome, setOutcome] = useState('');
  if (!signature?.signers?.length) return null;
  const { signers, routing, status, request_id } = signature;

  const resend = (signer: FileSigner, index: number) =>
    save(async () => {
      setOutcome('');
      if (!getToken) return;
      // The signer may have opened the link since this page was loaded.
      const now = await fileSignature(fileId, getToken);
      if (isInUse(now?.signers?.[index] ?? signer) && !(await askConfirm(REPLACE_LINK))) return;
      setOutcome(resentText(await resendSignatureRequest(request_id, signer.id, getToken)));
    }, index);

  return (
    <section aria-label="Recipients">
      <h2 className="font-medium text-ink-2 text-xs">Recipients</h2>
      <ul className="divide-y divide-line">
        {signers.map((signer, index) => (
          <RecipientRow
            key={signer.id ?? `at-${index}`}
            signer={signer}
            position={index + 1}
            isOpen={status === 'pending' || status === 'opened'}
            isBusy={busy}
            isResending={busyWith === index}
            onResend={() => resend(signer, index)}
          />
        ))}
      </ul>
      {signers.length > 1 && (
        <p className="text-ink-3 text-xs">
          {routing === 'parallel'
            ? 'Recipients were invited everyone at once.'
            : 'Recipients get the signing link one at a time, in this order.'}
        </p>
      )}
      <p
        role="status"
        className={`not-empty:mt-2 text-xs [overflow-wrap:anywhere] ${error ? 'text-danger' : 'text-ink'}`}
      >
        {error ?? outcome}
      </p>
    </section>
  );
}

type RecipientRowProps = {
  signer: FileSigner;
  position: number;
  /** Whether the request still takes signatures. */
  isOpen: boolean;
  isBusy: boolean;
  isResending: boolean;
  onResend: () => void;
};

function RecipientRow({ signer, position, isOpen, isBusy, isResending, onResend }: RecipientRowProps) {
  const { name, email, status } = signer;
  const label = signatureSignerStatusLabel(status);
  const isAsked = isOpen && (status === 'awaiting' || status === 'opened');
  const expiry = isAsked && signingLinkExpiry(signer.link_expires_at);
  return (
    <li className="py-2 text-xs [overflow-wrap:anywhere]">
      <div className="flex items-start justify-between gap-2">
        <p className="min-w-0 font-medium text-ink text-sm">{(name || email)?.trim() || `Recipient ${position}`}</p>
        {label && <StatusPill tone={signatureSignerStatusTone(status)}>{label}</StatusPill>}
      </div>
      {name && email && <p className="text-ink-2">{email}</p>}
      {expiry && (
        <p className="text-ink-3">
          <span className={expiry.expired ? 'text-danger' : undefined}>{expiry.text}</span>
          {' · '}
          <LinkButton className="tap" disabled={isBusy} onClick={onResend}>
            {isResending ? 'Resending…' : 'Resend'}
          </LinkButton>
        </p>
      )}
    </li>
  );
}
