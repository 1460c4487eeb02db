import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { createSignatureRequest, discardSignatureRequest } from '../signature-api';
import type { SignatureRequestIntent } from '../signature-contexts';
import { suggestAssignees } from './assignees';
import { addRecipient, type Draft, draftOf, type Edit, hasSameContent, newRecipient } from './draft';
import { mayBeSent, sendForSignature } from './send-request';
import { changesOf, foundNotice, sentNotice } from './sending';

export type PreparationEvents = {
  onClose: () => void;
  onSent: (message: string) => void;
  /** Called before anything is sent. It rejects with what has come up meanwhile, once. */
  onSending?: () => Promise<unknown>;
};

/** Creates a request for the intent, holds its draft and sends it. An unsent request is discarded with its screen. */
export function usePreparation(
  intent: SignatureRequestIntent,
  ownEmail: string,
  { onClose, onSent, onSending }: PreparationEvents,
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
  /** The draft as it was before the sender changed anything. */
  const [untouched, setUntouched] = useState<Draft>();
  /** Set once the request is out without its e-mail. Empty when nobody knows whose link it would be. */
  const [signingLink, setSigningLink] = useState<string>();
  const { busy, error, save } = useSaving();

  const opening = useLoad(
    getToken && (() => createSignatureRequest(input, getToken)),
    [JSON.stringify(input), getToken],
    {
      onLoaded(created) {
        const prepared = draftOf(created, batchName);
        setUntouched(prepared);
        setDraft(prepared);
        setSigningLink(undefined);
      },
      release(created) {
        // A request that could not be discarded stays unsent, and no screen shows it.
        if (getToken && !mayBeSent(created)) discardSignatureRequest(created.id, getToken).catch(() => {});
      },
    },
  );
  const request = opening.value;
  const isChanged = draft !== undefined && untouched !== undefined && !hasSameContent(draft, untouched);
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
      await onSending?.();
      const { email_sent, signing_url, found } = await sendForSignature(request, changes, fileIds[0], getToken);
      onSent(found ? foundNotice(changes, found.reason) : sentNotice(changes, email_sent));
      if (email_sent || found) onClose();
      else setSigningLink((changes.routing !== 'parallel' && signing_url) || '');
    });

  return { opening, draft, isChanged, onEdit, addSigner, send, isSending: busy, error, signingLink };
}
