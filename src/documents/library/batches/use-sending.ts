import { use, useState } from 'react';
import { useAuth } from '../../../auth/AuthProvider';
import { type DocumentSharing, lastSharing } from '../../../esign/last-sharing';
import { getSignatureRequestSharing } from '../../../esign/signature-api';
import { RequestSignatureContext, type SignatureRequestIntent } from '../../../esign/signature-contexts';
import { getDocumentBatch, type LibraryDocument } from '../../../files/file-api';
import { useLoad } from '../../../kit/use-load';
import type { TokenGetter } from '../../../lib/requests/api';
import { batchOfSelection, type DocumentBatchGroup, defaultBatchName, isNamedBatch, type NamedBatch } from './batches';

/** What is to be sent. The documents of a private `batch` go out without a question. */
type Documents = { fileIds: number[]; name: string; batch?: NamedBatch };
/** `sharing` is what the dialog starts with. */
type Draft = Documents & { sharing: DocumentSharing };
type SendingOptions = { onSent: () => void; onError: (why: string | null) => void };

/** The people with whom a private batch is shared. */
export async function readBatchAccess({ kind, batchId }: NamedBatch, getToken: TokenGetter) {
  const readSharing = kind === 'upload' ? getDocumentBatch : getSignatureRequestSharing;
  const { access } = await readSharing(batchId, getToken);
  return access;
}

async function sharingOf({ fileIds, batch }: Documents, getToken: TokenGetter): Promise<DocumentSharing> {
  if (!batch) return lastSharing(fileIds, getToken);
  return { visibility: 'private', access: await readBatchAccess(batch, getToken) };
}

/** Hands documents on for e-signature. While `draft` is set, their name and sharing must be asked for first. */
export function useSending({ onSent, onError }: SendingOptions) {
  const { getToken } = useAuth();
  const requestSignature = use(RequestSignatureContext);
  const [draft, setDraft] = useState<Draft | null>(null);
  /** The documents whose sharing is being read. */
  const [reading, setReading] = useState<Documents | null>(null);

  const send = (intent: SignatureRequestIntent) => {
    setDraft(null);
    onSent();
    requestSignature(intent);
  };

  useLoad(reading && getToken && (() => sharingOf(reading, getToken)), [reading], {
    onLoaded(sharing) {
      setReading(null);
      if (reading?.batch) send({ fileIds: reading.fileIds, batchName: reading.name, ...sharing });
      else setDraft(reading && { ...reading, sharing });
    },
    onFailed(why) {
      setReading(null);
      onError(why);
      setDraft(reading && { ...reading, sharing: { visibility: 'private' } });
    },
  });
  function read(documents: Documents) {
    onError(null);
    setReading(documents);
  }

  function sendBatch(group: DocumentBatchGroup) {
    const fileIds = group.documents.map(({ id }) => id);
    const name = group.title.trim() ? group.title : defaultBatchName(group.documents);
    if (!isNamedBatch(group)) return read({ fileIds, name });
    // The visibility is left out, and so looked up: a document of a public batch may have been sent privately since.
    if (group.visibility === 'public') return send({ fileIds, batchName: name });
    read({ fileIds, name, batch: group });
  }

  /** `fileIds` are in the order in which they were ticked. */
  function sendSelection(fileIds: number[], documents: LibraryDocument[]) {
    const selected = documents.filter(({ id }) => fileIds.includes(id));
    const group = batchOfSelection(selected);
    if (group) sendBatch(group);
    else read({ fileIds, name: defaultBatchName(selected) });
  }

  return { draft, setDraft, isReading: reading !== null, send, sendBatch, sendSelection };
}
export type Sending = ReturnType<typeof useSending>;
