import { useAuth } from '../auth/AuthProvider';
import { PageSheet } from '../files/preview/PageSheet';
import { usePageImages } from '../files/preview/use-page-images';
import { SecondaryButton } from '../kit/Button';
import { FormError } from '../kit/fields/Field';
import { EmptyState } from '../kit/states';
import { joinParts } from '../lib/formats/names';
import { signaturePageImage } from './signature-api';
import { pagesOf } from './signature-fields';
import { type FileSignature, type SignerStatus, signersAt } from './signature-records';

type SignedCopyViewProps = {
  signed?: FileSignature | null;
  /** The copy is sensitive, and the viewer may not see sensitive documents. */
  locked?: boolean;
};

function textInPlaceOfCopy(signed?: FileSignature | null) {
  if (!signed)
    return { title: 'Not sent yet', detail: 'Send this document for a signature to see the signed copy here.' };
  const { status, signers, signer_name } = signed;
  // `signer_name` is one of the signers, and not always the one who has taken this step.
  const namesAt = (step: SignerStatus) => (signers?.length ? signersAt(step, signed) : [signer_name]);
  if (status === 'signed') {
    return {
      title: 'Signed',
      detail: "The signed copy holds a taxpayer or bank account number. Your role can't open it.",
    };
  }
  if (status === 'opened') {
    const [name] = namesAt('opened');
    return { title: 'Opened', detail: `${name || 'The signer'} opened the agreement and has not finished yet.` };
  }
  if (status === 'voided') {
    return { title: 'Voided', detail: 'This document was voided and can no longer be signed.' };
  }
  const names = joinParts(namesAt(status === 'declined' ? 'declined' : 'awaiting'), ', ');
  return {
    title: status === 'declined' ? 'Declined' : 'Waiting for a signature',
    detail: names ? `Sent to ${names}.` : 'The signer has not finished yet.',
  };
}

/** The signed copy as pages, which it loads itself, or the reason why there is none to show. */
export const SignedCopyView = ({ signed, locked = false }: SignedCopyViewProps) =>
  signed?.status === 'signed' && !locked ? (
    <SignedPages signed={signed} />
  ) : (
    <div className="p-4">
      <EmptyState {...textInPlaceOfCopy(signed)} />
    </div>
  );

function SignedPages({ signed }: { signed: FileSignature }) {
  const { getToken } = useAuth();
  const { request_id: requestId, request_file_id: documentId, page_count } = signed;
  const { images, error, retry } = usePageImages({
    key: `${requestId} ${documentId}`,
    count: page_count,
    fetchPage: getToken && ((page) => signaturePageImage({ requestId, documentId, page, filled: true }, getToken)),
  });
  return (
    <div className="mx-auto box-content grid max-w-180 grid-cols-1 gap-4 p-4">
      {error && (
        <div className="grid grid-cols-[1fr_auto] items-center gap-2">
          <FormError>{error}</FormError>
          <SecondaryButton onClick={retry}>Try again</SecondaryButton>
        </div>
      )}
      {pagesOf(signed).map((page) => (
        <PageSheet key={page} image={images[page]} alt={`Page ${page + 1} of the signed copy`} />
      ))}
    </div>
  );
}
