import { joinParts } from '../../lib/formats/names';
import type { TokenGetter } from '../../lib/requests/api';
import { looksSame } from '../../lib/requests/same-record';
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

/** What each request holds whose invitations are out, or may be. These requests are never discarded. */
const maybeSent = new WeakMap<SignatureRequest, SignatureRequestChanges>();
export const mayBeSent = (request: SignatureRequest) => maybeSent.has(request);

const invitedBy = ({ routing, signers }: SignatureRequestChanges) =>
  joinParts(
    signers.slice(0, routing === 'parallel' ? undefined : 1).map(({ name, email }) => email || name),
    ', ',
  );

async function saveAndSend(request: SignatureRequest, changes: SignatureRequestChanges, getToken: TokenGetter) {
  await updateSignatureRequest(request.id, changes, getToken);
  const wasInDoubt = maybeSent.has(request);
  maybeSent.set(request, changes);
  return sendSignatureRequest(request.id, getToken).catch((failure) => {
    if (!wasInDoubt && !mayHaveArrived(failure)) maybeSent.delete(request);
    throw failure;
  });
}

/** An invoice becomes a file only by being sent, so nobody can look for it after a lost answer. */
async function sendUnseen(request: SignatureRequest, changes: SignatureRequestChanges, getToken: TokenGetter) {
  try {
    return await saveAndSend(request, changes, getToken);
  } catch (failure) {
    const sent = maybeSent.get(request);
    if (!sent || !mayHaveArrived(failure)) throw failure;
    throw new Error(`The request may have been sent to ${invitedBy(sent)}. Ask them before you send it again.`);
  }
}

/** A file tells in which request it was sent last, so that no signer is asked twice after a lost answer. */
async function sendOnce(
  request: SignatureRequest,
  changes: SignatureRequestChanges,
  fileId: number,
  getToken: TokenGetter,
) {
  const isOut = async () => (await fileSignature(fileId, getToken))?.request_id === request.id;
  const sent = maybeSent.get(request);
  // Without this, a signer who was corrected after a lost answer would be waited for, and has got nothing.
  if (sent && !looksSame(sent, changes) && (await isOut())) {
    const to = invitedBy(sent);
    throw new Error(
      `This request went to ${to} without your last changes. It must be voided before it can go to somebody else.`,
    );
  }

  async function check(reason?: string) {
    if (!(await isOut())) return 'missing';
    return { answer: { email_sent: false, signing_url: '', found: { reason } } };
  }
  const write = {
    place: `signature of file ${fileId}`,
    body: request.id,
    adds: true,
    prepare: () => check,
    send: () => saveAndSend(request, changes, getToken),
  };
  return writeOnce<Sending>(write, getToken);
}

/** Saves and sends a request. `fileId` is one of its files, if it has any. */
export function sendForSignature(
  request: SignatureRequest,
  changes: SignatureRequestChanges,
  fileId: number | undefined,
  getToken: TokenGetter,
): Promise<Sending> {
  return fileId === undefined ? sendUnseen(request, changes, getToken) : sendOnce(request, changes, fileId, getToken);
}
