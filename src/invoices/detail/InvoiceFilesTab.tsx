import { use, useState } from 'react';
import { RequestSignatureContext, SignatureRevisionContext } from '../../esign/signature-contexts';
import { signatureStatusLabel, signatureStatusTone } from '../../esign/signature-labels';
import { listDocuments } from '../../files/file-api';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { TickBox } from '../../kit/fields/TickBox';
import { StatusPill } from '../../kit/StatusPill';
import { useLoad } from '../../kit/use-load';
import type { Detail } from './invoice-actions';

type InvoiceFilesTabProps = { detail: Detail; fileName: string; onDownload: () => void };

/** The invoice's PDF, which can be downloaded or sent for signing. */
export function InvoiceFilesTab({ detail: { invoice, getToken }, fileName, onDownload }: InvoiceFilesTabProps) {
  const requestSignature = use(RequestSignatureContext);
  const [isTicked, setTicked] = useState(false);
  const { value: documents } = useLoad(() => listDocuments(getToken), [getToken, use(SignatureRevisionContext)]);
  const status = documents?.find(
    ({ subject_type, subject_id, signature_status }) =>
      subject_type === 'invoice' && subject_id === invoice.id && signature_status,
  )?.signature_status;
  const label = signatureStatusLabel(status);
  return (
    <div className="space-y-3">
      <div className="flex flex-wrap items-center justify-end gap-2">
        {label && <StatusPill tone={signatureStatusTone(status)}>{label}</StatusPill>}
        <PrimaryButton
          size="sm"
          className="max-md:tap"
          disabled={!isTicked}
          onClick={() => requestSignature({ invoiceIds: [invoice.id] })}
        >
          Send for e-signature
        </PrimaryButton>
      </div>
      <div className="flex min-h-11 items-center gap-2.5 border-line border-y">
        <TickBox name={`Select ${fileName}`} checked={isTicked} onChange={setTicked} />
        <span className="min-w-0 flex-1 truncate font-medium">{fileName}</span>
        <SecondaryButton size="sm" className="max-md:tap" onClick={onDownload}>
          Download
        </SecondaryButton>
      </div>
    </div>
  );
}
