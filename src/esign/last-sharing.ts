import { getDocumentBatch, type LibraryDocument, listDocuments, listFileVersions } from '../files/file-api';
import type { TokenGetter } from '../lib/requests/api';
import { isForbidden } from '../lib/requests/api-error';
import type { AccessGrant, Visibility } from '../state/sharing';
import { fileSignature, getSignatureRequestSharing } from './signature-api';

export type DocumentSharing = {
  visibility: Visibility;
  /** The people who may open private documents. Public ones have none. */
  access?: AccessGrant[];
  /** Set if somebody who may open one of the documents now could no longer do so. */
  isNarrower?: boolean;
};

/**
 * The sharing of documents that are sent without a choice of it: private if one of them was so when it was sent last,
 * or when it was uploaded. Otherwise a private document would be open to everybody once it is sent.
 */
export async function lastSharing(fileIds: number[], getToken: TokenGetter): Promise<DocumentSharing> {
  const library = fileIds.length > 0 ? await listDocuments(getToken) : [];
  const circles = await Promise.all(fileIds.map((id) => readCircle(id, library, getToken)));
  const [first, ...others] = circles.filter((circle) => circle !== null);
  if (!first) return { visibility: 'public' };
  // Documents of different circles go to those who may open all of them.
  const mayOpen = (circle: AccessGrant[], id: string) => circle.some(({ userId }) => userId === id);
  const access = first.filter(({ userId }) => others.every((one) => mayOpen(one, userId)));
  const isNarrower = circles.some((circle) => !circle || circle.length > access.length);
  return { visibility: 'private', access, isNarrower };
}

/** The people who may open a private document. Gives null for a public one. */
async function readCircle(fileId: number, library: LibraryDocument[], getToken: TokenGetter) {
  const versions = await listFileVersions(fileId, getToken);
  const document = library.find(({ id }) => versions.some((version) => version.id === id));
  for (const { id, signature_status } of versions) {
    if (!signature_status) continue;
    try {
      const signature = await fileSignature(id, getToken);
      if (!signature) continue;
      const { visibility, access } = await getSignatureRequestSharing(signature.request_id, getToken);
      return visibility === 'private' ? access : null;
    } catch (failure) {
      if (!isForbidden(failure)) throw failure;
      // The library still tells whether the document is public. Otherwise it stays with the person who sends it.
      return document?.signature_batch_visibility === 'public' ? null : [];
    }
  }
  if (!document?.document_batch_id || document.document_batch_visibility !== 'private') return null;
  return (await getDocumentBatch(document.document_batch_id, getToken)).access;
}
