import { fileSignature } from '../esign/signature-api';
import type { SignatureRequestIntent } from '../esign/signature-contexts';
import { signedBy } from '../esign/signature-records';
import { listFileVersions } from '../files/file-api';
import { hasNewerVersion } from '../files/stored-file';
import { isolate, joinParts } from '../lib/formats/names';
import type { TokenGetter } from '../lib/requests/api';
import { getNegotiate } from '../negotiation/negotiation-api';
import { isApproved } from '../negotiation/review-records';

/** What people should know before documents go out for signature. It is empty when nothing speaks against it. */
export async function doubtsAboutSending(
  { fileIds = [], isVersionChosen = false }: SignatureRequestIntent,
  getToken: TokenGetter,
) {
  const doubts = await Promise.all(fileIds.map((id) => doubtsAbout(id, isVersionChosen, getToken)));
  return doubts.flat().filter(Boolean).join(' ');
}

async function doubtsAbout(fileId: number, isVersionChosen: boolean, getToken: TokenGetter) {
  const [versions, signature, review] = await Promise.all([
    listFileVersions(fileId, getToken),
    fileSignature(fileId, getToken),
    getNegotiate(fileId, getToken),
  ]);
  const chosen = versions.find(({ id }) => id === fileId);
  const name = chosen ? `${isolate(chosen.filename)} (version ${chosen.version_number})` : 'This document';
  const accepted = review && isApproved(review) && versions.find(({ id }) => id === review.current_file_id);
  const signers = joinParts(signedBy(signature), ', ');
  return [
    accepted && accepted !== chosen
      ? `${name} is not what was accepted in the review: that is version ${accepted.version_number}.`
      : !isVersionChosen && hasNewerVersion(fileId, versions) && `${name} has a newer version.`,
    signature?.status === 'signed'
      ? `${name} is signed: a new request replaces the signed copy.`
      : signers && `${name} has been signed by ${signers}: a new request replaces what they signed.`,
  ];
}
