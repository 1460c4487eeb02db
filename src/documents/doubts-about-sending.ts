import { fileSignature } from '../esign/signature-api';
import type { SignatureRequestIntent } from '../esign/signature-contexts';
import { signedBy } from '../esign/signature-records';
import { listFileVersions } from '../files/file-api';
import { hasNewerVersion } from '../files/stored-file';
import { isolate, joinParts } from '../lib/formats/names';
import type { TokenGetter } from '../lib/requests/api';
import { ifReadable } from '../lib/requests/writes';
import { getNegotiate } from '../negotiation/negotiation-api';
import { acceptedBeside } from '../negotiation/review-status';

/** What people should know before documents go out for signature. It is empty when nothing speaks against it. */
export async function doubtsAboutSending(
  { fileIds = [], isVersionChosen = false }: SignatureRequestIntent,
  getToken: TokenGetter,
) {
  const doubts = await Promise.all(fileIds.map((id) => doubtsAbout(id, isVersionChosen, getToken)));
  return doubts.flat().join(' ');
}

async function doubtsAbout(fileId: number, isVersionChosen: boolean, getToken: TokenGetter) {
  const [versions, signature, review] = await Promise.all([
    listFileVersions(fileId, getToken),
    ifReadable(fileSignature(fileId, getToken)),
    ifReadable(getNegotiate(fileId, getToken)),
  ]);
  const chosen = versions.find(({ id }) => id === fileId);
  const name = chosen ? `${isolate(chosen.filename)} (version ${chosen.version_number})` : 'This document';
  const reviewed = review && acceptedBeside({ ...review, versions }, fileId);
  const signers = joinParts(signedBy(signature), ', ');

  const doubts: string[] = [];
  if (reviewed) {
    doubts.push(`${name} may not be what was accepted: the review is at version ${reviewed.version_number}.`);
  } else if (!isVersionChosen && hasNewerVersion(fileId, versions)) {
    doubts.push(`${name} has a newer version.`);
  }
  if (signature?.status === 'signed') {
    doubts.push(`${name} is signed: a new request replaces the signed copy.`);
  } else if (signers) {
    doubts.push(`${name} has been signed by ${signers}: a new request replaces what they signed.`);
  }
  return doubts;
}
