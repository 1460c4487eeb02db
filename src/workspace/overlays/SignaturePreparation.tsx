import { SignaturePrepare } from '../../esign/prepare/SignaturePrepare';
import { refreshWork } from '../actions/works';
import { showNotice } from '../notice';
import { useHandle, useWorkspace } from '../workspace';

/** Mounts the preparation of a signature request. Lists that show signature states load again when it closes. */
export function SignaturePreparation() {
  const w = useHandle();
  const intent = useWorkspace((state) => state.signatureIntent);
  function close() {
    w.setState(({ signatureRevision }) => ({ signatureIntent: null, signatureRevision: signatureRevision + 1 }));
    void refreshWork(w, w.getState().place.openWorkId);
  }
  return intent && <SignaturePrepare {...intent} onClose={close} onSent={(message) => showNotice(w, message)} />;
}
