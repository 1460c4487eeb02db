import { listFileVersions } from '../files/file-api';
import type { TokenGetter } from '../lib/requests/api';
import type { AccessGrant } from '../state/sharing';
import { fileSignature, getSignatureRequestSharing } from './signature-api';
import type { SignatureRequestIntent } from './signature-contexts';

/**
 * The sharing of documents that are sent without a choice of it: private if one of them was so when it was sent last.
 * Otherwise a private document would be open to everybody once it is sent again.
 */
export async function lastSharing(
  fileIds: number[],
  getToken: TokenGetter,
): Promise<Pick<SignatureRequestIntent, 'visibility' | 'access'>> {
  const circles = await Promise.all(fileIds.map((id) => readCircle(id, getToken)));
  const [first, ...others] = circles.filter((circle) => circle !== null);
  if (!first) return { visibility: 'public' };
  // Documents of different circles go to those who may open all of them.
  const mayOpen = (circle: AccessGrant[], id: string) => circle.some(({ userId }) => userId === id);
  return { visibility: 'private', access: first.filter(({ userId }) => others.every((one) => mayOpen(one, userId))) };
}

/** The people who may open a private document. Gives null for a public one, and for one that was never sent. */
async function readCircle(fileId: number, getToken: TokenGetter): Promise<AccessGrant[] | null> {
  for (const { id, signature_status } of await listFileVersions(fileId, getToken)) {
    const signature = signature_status ? await fileSignature(id, getToken) : null;
    if (!signature) continue;
    const { visibility, access } = await getSignatureRequestSharing(signature.request_id, getToken);
    return visibility === 'private' ? access : null;
  }
  return null;
}
