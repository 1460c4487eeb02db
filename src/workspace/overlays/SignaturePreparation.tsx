import { useState } from 'react';
import { doubtsAboutSending } from '../../documents/doubts-about-sending';
import { lastSharing } from '../../esign/last-sharing';
import { SignaturePrepare } from '../../esign/prepare/SignaturePrepare';
import type { SignatureRequestIntent } from '../../esign/signature-contexts';
import { ConfirmModal } from '../../kit/pop-ups/ConfirmModal';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import type { TokenGetter } from '../../lib/requests/api';
import { refreshWork } from '../actions/works';
import { showNotice } from '../notice';
import { useHandle, useWorkspace } from '../workspace';

const NARROWER =
  'One of these documents is private. Sent together, all of them will be open to the same few people only.';

/** Reads what speaks against sending, and how the documents are shared if the person was not asked about that. */
async function examine(intent: SignatureRequestIntent, getToken: TokenGetter, hasColleagues: boolean) {
  const [doubts, { visibility, access, isNarrower }] = await Promise.all([
    doubtsAboutSending(intent, getToken),
    intent.visibility ? { ...intent, isNarrower: false } : lastSharing(intent.fileIds ?? [], getToken),
  ]);
  const question = isNarrower && hasColleagues ? `${doubts} ${NARROWER}`.trim() : doubts;
  return { doubts, question, visibility, access };
}

/**
 * Mounts the preparation of a signature request, after a question if something speaks against sending these documents.
 * Lists that show signature states load again when it closes.
 */
export function SignaturePreparation() {
  const w = useHandle();
  const intent = useWorkspace((state) => state.signatureIntent);
  const getToken = useWorkspace((state) => state.server?.getToken);
  // An empty list has not been read yet, so it doesn't mean that there are no colleagues.
  const hasColleagues = useWorkspace(({ data }) => data.teamMembers.length !== 1);
  const [isSure, setIsSure] = useState(false);
  const [newerDoubts, setNewerDoubts] = useState<string>();
  function close() {
    w.setState(({ signatureRevision }) => ({ signatureIntent: null, signatureRevision: signatureRevision + 1 }));
    void refreshWork(w, w.getState().place.openWorkId);
  }
  const { value: found } = useLoad(
    intent &&
      (async () => (getToken ? examine(intent, getToken, hasColleagues) : { ...intent, doubts: '', question: '' })),
    [intent],
    {
      onFailed(why) {
        showNotice(w, why, 'error');
        close();
      },
    },
  );
  if (!intent) return null;
  /** A colleague may have sent the documents too, and a new request would replace what is signed by now. */
  async function checkAgain() {
    const doubts = intent && getToken ? await doubtsAboutSending(intent, getToken) : '';
    setNewerDoubts(doubts);
    const knownDoubts = newerDoubts ?? found?.doubts;
    if (doubts && doubts !== knownDoubts) throw new Error(`${doubts} Send it again if that is what you want.`);
  }
  if (!found) {
    return (
      <Dialog title="Send for e-signature" onClose={close}>
        <LoadingState label="Checking what is sent…" />
      </Dialog>
    );
  }
  return found.question && !isSure ? (
    <ConfirmModal
      title="Send for e-signature?"
      message={found.question}
      confirmLabel="Continue"
      tone="accent"
      onConfirm={() => setIsSure(true)}
      onCancel={close}
    />
  ) : (
    <SignaturePrepare
      {...intent}
      visibility={found.visibility}
      access={found.access}
      onClose={close}
      onSending={checkAgain}
      onSent={(message) => showNotice(w, message)}
    />
  );
}
