import { use, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { fileSignature } from '../../esign/signature-api';
import { SignatureRevisionContext } from '../../esign/signature-contexts';
import { listFileActivity } from '../../files/file-api';
import { hasNewerVersion } from '../../files/stored-file';
import { useLoad } from '../../kit/use-load';
import { useUnseenWrites } from '../../kit/use-unseen-writes';
import { getDocumentSummary } from '../../negotiation/negotiation-api';
import { listVersionsAndComments } from './versions';

/** What the page shows about a document besides the file itself. `refresh` keeps what is shown until it is replaced. */
export function useDocumentData(id: number) {
  const { getToken } = useAuth();
  const activity = useLoad(getToken && (() => listFileActivity(id, getToken)), [id, getToken]);
  const history = useLoad(getToken && (() => listVersionsAndComments(id, getToken)), [id, getToken]);
  const signature = useLoad(getToken && (() => fileSignature(id, getToken)), [id, getToken]);
  const summary = useLoad(getToken && (() => getDocumentSummary(id, getToken)), [id, getToken]);

  // The review is loaded elsewhere, again whenever this count goes up.
  const [refreshes, setRefreshes] = useState(0);
  function refreshAround() {
    summary.reload();
    activity.reload();
    history.reload();
    signature.reload();
  }
  function refresh() {
    setRefreshes((count) => count + 1);
    refreshAround();
  }
  useUnseenWrites(refresh);
  const revision = use(SignatureRevisionContext);
  const [loadedRevision, setLoadedRevision] = useState(revision);
  if (revision !== loadedRevision) {
    setLoadedRevision(revision);
    // Others can cause this at any time. A new draft in the review would open by itself over the one that is being read.
    refreshAround();
  }

  return {
    activity,
    history,
    summary,
    refreshes,
    refresh,
    signature: signature.value ?? null,
    signing: signature,
    /** Undefined until that is known. */
    hasNewer: history.loading && !history.value ? undefined : hasNewerVersion(id, history.value?.versions ?? []),
  };
}
export type DocumentData = ReturnType<typeof useDocumentData>;
