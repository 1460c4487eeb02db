import { use, useState } from 'react';
import { RequestSignatureContext, SignatureRevisionContext } from '../../esign/signature-contexts';
import { signatureStatusLabel, signatureStatusTone } from '../../esign/signature-labels';
import { listDocuments } from '../../files/file-api';
import { PrimaryButton } from '../../kit/Button';
import { DownloadButton } from '../../kit/DownloadButton';
import { TickBox } from '../../kit/fields/TickBox';
import { StatusPill } from '../../kit/StatusPill';
import { useLoad } from '../../kit/use-load';
import { fullDayLabel } from '../../state/day-labels';
import type { Detail } from './invoice-actions';

type InvoiceFilesTabProps = { detail: Detail; fileName: string; onDownload: () => unknown };

/** The invoice's PDF, which can be downloaded or sent for signing. */
export function InvoiceFilesTab({ detail: { invoice, getToken }, fileName, onDownload }: InvoiceFilesTabProps) {
  const requestSignature = use(RequestSignatureContext);
  const [isTicked, setTicked] = useState(false);
  const { value: documents } = useLoad(() => listDocuments(getToken), [getToken, use(SignatureRevisionContext)]);
  const inSigning = (documents ?? []).filter(
    ({ subject_type, subject_id, signature_status }) =>
      subject_type === 'invoice' && subject_id === invoice.id && signatureStatusLabel(signature_status),
  );
  return (
    <div className="space-y-3">
      <div className="flex justify-end">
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
        <DownloadButton className="max-md:tap" onDownload={onDownload} />
      </div>
      {inSigning.map(({ id, filename, created_at, signature_status: status }) => (
        // Another document of this invoice may have been signed, or the invoice as it was before it was changed.
        <p key={id} className="flex flex-wrap items-center gap-x-2 gap-y-1 text-ink-2 text-xs [overflow-wrap:anywhere]">
          <StatusPill tone={signatureStatusTone(status)}>{signatureStatusLabel(status)}</StatusPill>
          {filename} · {fullDayLabel(created_at)}
        </p>
      ))}
    </div>
  );
}
