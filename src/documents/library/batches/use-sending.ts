import { use, useState } from 'react';
import { useAuth } from '../../../auth/AuthProvider';
import { getSignatureRequestSharing } from '../../../esign/signature-api';
import { RequestSignatureContext, type SignatureRequestIntent } from '../../../esign/signature-contexts';
import { getDocumentBatch, type LibraryDocument } from '../../../files/file-api';
import { useLoad } from '../../../kit/use-load';
import type { TokenGetter } from '../../../lib/requests/api';
import { batchOfSelection, type DocumentBatchGroup, defaultBatchName, isNamedBatch, type NamedBatch } from './batches';

type Draft = { fileIds: number[]; name: string; isPrivate?: boolean };
type SendingOptions = { onSent: () => void; onError: (why: string | null) => void };

/** The people with whom a private batch is shared. */
export async function readBatchAccess({ kind, batchId }: NamedBatch, getToken: TokenGetter) {
  const readSharing = kind === 'upload' ? getDocumentBatch : getSignatureRequestSharing;
  const { access } = await readSharing(batchId, getToken);
  return access;
}

/** Hands documents on for e-signature. While `draft` is set, their name and sharing must be asked for first. */
export function useSending({ onSent, onError }: SendingOptions) {
  const { getToken } = useAuth();
  const requestSignature = use(RequestSignatureContext);
  const [draft, setDraft] = useState<Draft | null>(null);
  /** The private batch whose sharing is being read. */
  const [reading, setReading] = useState<(Draft & { batch: NamedBatch }) | null>(null);

  const send = (intent: SignatureRequestIntent) => {
    setDraft(null);
    onSent();
    requestSignature(intent);
  };

  useLoad(reading && getToken && (() => readBatchAccess(reading.batch, getToken)), [reading], {
    onLoaded(access) {
      setReading(null);
      send({ fileIds: reading?.fileIds, batchName: reading?.name, visibility: 'private', access });
    },
    onFailed(why) {
      setReading(null);
      onError(why);
      setDraft(reading && { ...reading, isPrivate: true });
    },
  });

  function sendBatch(group: DocumentBatchGroup) {
    const fileIds = group.documents.map(({ id }) => id);
    const name = group.title.trim() ? group.title : defaultBatchName(group.documents);
    if (!isNamedBatch(group)) return setDraft({ fileIds, name });
    if (group.visibility === 'public') return send({ fileIds, batchName: name, visibility: 'public' });
    if (!getToken) return setDraft({ fileIds, name });
    onError(null);
    setReading({ fileIds, name, batch: group });
  }

  /** `fileIds` are in the order in which they were ticked. */
  function sendSelection(fileIds: number[], documents: LibraryDocument[]) {
    const selected = documents.filter(({ id }) => fileIds.includes(id));
    const group = batchOfSelection(selected);
    if (group) sendBatch(group);
    else setDraft({ fileIds, name: defaultBatchName(selected) });
  }

  return { draft, setDraft, isReading: reading !== null, send, sendBatch, sendSelection };
}
export type Sending = ReturnType<typeof useSending>;
