import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { mayHaveArrived } from '../../lib/requests/writes';
import {
  createSignatureRequest,
  discardSignatureRequest,
  type SignatureRequestChanges,
  sendSignatureRequest,
  updateSignatureRequest,
} from '../signature-api';
import type { SignatureRequestIntent } from '../signature-contexts';
import type { SignatureRequest } from '../signature-records';
import { suggestAssignees } from './assignees';
import { addRecipient, type Draft, draftOf, type Edit, newRecipient } from './draft';
import { changesOf, sentNotice } from './sending';

export type PreparationEvents = { onClose: () => void; onSent: (message: string) => void };

/** The requests whose invitations are out, or may be. These are never discarded. */
const maybeSent = new WeakSet<SignatureRequest>();

async function sendForSignature(request: SignatureRequest, changes: SignatureRequestChanges, getToken: TokenGetter) {
  await updateSignatureRequest(request.id, changes, getToken);
  const wasInDoubt = maybeSent.has(request);
  maybeSent.add(request);
  return sendSignatureRequest(request.id, getToken).catch((failure) => {
    if (!wasInDoubt && !mayHaveArrived(failure)) maybeSent.delete(request);
    throw failure;
  });
}

/** Creates a request for the intent, holds its draft and sends it. An unsent request is discarded with its screen. */
export function usePreparation(
  intent: SignatureRequestIntent,
  ownEmail: string,
  { onClose, onSent }: PreparationEvents,
) {
  const { getToken } = useAuth();
  const { fileIds = [], invoiceIds = [], batchName = '', visibility = 'public', access = [] } = intent;
  const input = {
    file_ids: fileIds,
    invoice_ids: invoiceIds,
    batch_name: batchName.trim(),
    visibility,
    access: visibility === 'private' ? access : [],
  };
  const [draft, setDraft] = useState<Draft>();
  const [signingLink, setSigningLink] = useState<string>();
  const { busy, error, save } = useSaving();

  const opening = useLoad(
    getToken && (() => createSignatureRequest(input, getToken)),
    [JSON.stringify(input), getToken],
    {
      onLoaded(created) {
        setDraft(draftOf(created, batchName));
        setSigningLink(undefined);
      },
      release(created) {
        // A request that could not be discarded stays unsent, and no screen shows it.
        if (getToken && !maybeSent.has(created)) discardSignatureRequest(created.id, getToken).catch(() => {});
      },
    },
  );
  const request = opening.value;
  const onEdit = (edit: Edit) => setDraft((now) => now && edit(now));

  function addSigner() {
    if (!request || !draft || !getToken) return;
    const added = newRecipient();
    onEdit(addRecipient(added));
    if (draft.recipients.length === 1 && draft.fields.length > 0) {
      void suggestAssignees(request.id, [...draft.recipients, added], draft.fields, getToken).then(onEdit);
    }
  }

  const send = () =>
    save(async () => {
      if (!request || !draft || !getToken) return;
      const changes = changesOf(draft, ownEmail);
      const { email_sent, signing_url } = await sendForSignature(request, changes, getToken);
      onSent(sentNotice(changes, email_sent));
      if (email_sent) onClose();
      else setSigningLink(signing_url ?? '');
    });

  return { opening, draft, onEdit, addSigner, send, isSending: busy, error, signingLink };
}
