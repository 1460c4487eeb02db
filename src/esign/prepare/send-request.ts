import type { TokenGetter } from '../../lib/requests/api';
import { mayHaveArrived, writeOnce } from '../../lib/requests/write-once';
import {
  fileSignature,
  type SignatureRequestChanges,
  sendSignatureRequest,
  updateSignatureRequest,
} from '../signature-api';
import type { SignatureRequest, SignatureSendResult } from '../signature-records';

/** What came of sending. With `found`, the answer was lost, and nobody knows whether the e-mail went out. */
export type Sending = SignatureSendResult & { found?: { reason?: string } };

/** The requests whose invitations are out, or may be. These are never discarded. */
const maybeSent = new WeakSet<SignatureRequest>();
export const mayBeSent = (request: SignatureRequest) => maybeSent.has(request);

async function saveAndSend(request: SignatureRequest, changes: SignatureRequestChanges, getToken: TokenGetter) {
  await updateSignatureRequest(request.id, changes, getToken);
  const wasInDoubt = maybeSent.has(request);
  maybeSent.add(request);
  return sendSignatureRequest(request.id, getToken).catch((failure) => {
    if (!wasInDoubt && !mayHaveArrived(failure)) maybeSent.delete(request);
    throw failure;
  });
}

/** An invoice becomes a file only by being sent, so nobody can look for it after a lost answer. */
async function sendUnseen(request: SignatureRequest, send: () => Promise<Sending>) {
  try {
    return await send();
  } catch (failure) {
    if (!mayBeSent(request)) throw failure;
    throw new Error('The request may have been sent. Ask the signer before you send it again.');
  }
}

/** A file tells in which request it was sent last, so that no signer is asked twice after a lost answer. */
function sendOnce(request: SignatureRequest, fileId: number, send: () => Promise<Sending>, getToken: TokenGetter) {
  async function check(reason?: string) {
    const signature = await fileSignature(fileId, getToken);
    if (signature?.request_id !== request.id) return 'missing';
    return { answer: { email_sent: false, signing_url: '', found: { reason } } };
  }
  const place = `signature of file ${fileId}`;
  return writeOnce<Sending>({ place, body: request.id, adds: true, prepare: () => check, send }, getToken);
}

/** Saves and sends a request. `fileId` is one of its files, if it has any. */
export function sendForSignature(
  request: SignatureRequest,
  changes: SignatureRequestChanges,
  fileId: number | undefined,
  getToken: TokenGetter,
) {
  const send = () => saveAndSend(request, changes, getToken);
  return fileId === undefined ? sendUnseen(request, send) : sendOnce(request, fileId, send, getToken);
}
