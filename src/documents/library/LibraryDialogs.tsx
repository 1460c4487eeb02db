import { DownloadVersionDialog } from '../../esign/DownloadVersionDialog';
import { BatchDraft } from './batches/BatchDraft';
import { ConnectDocumentsDialog } from './ConnectDocumentsDialog';
import type { Library } from './use-library';

/** The dialogs that open above the list, the batch page and the detail alike. */
export function LibraryDialogs({ library }: { library: Library }) {
  const { list, sending, connectIds, setConnectIds, setSelection, downloading, setDownloading } = library;
  const settleConnect = (remaining: number[]) => {
    const nextIds = remaining.length > 0 ? remaining : null;
    // The dialog may have been cancelled meanwhile, and opened again for other documents.
    setConnectIds((now) => (now === connectIds ? nextIds : now));
    setSelection(remaining);
    list.reload();
  };
  return (
    <>
      {connectIds && (
        <ConnectDocumentsDialog
          fileIds={connectIds}
          onClose={() => setConnectIds(null)}
          onDone={() => settleConnect([])}
          onPartial={settleConnect}
        />
      )}
      <BatchDraft sending={sending} />
      {downloading && (
        <DownloadVersionDialog
          fileId={downloading.id}
          filename={downloading.filename}
          sensitive={downloading.sensitive}
          onClose={() => setDownloading(null)}
        />
      )}
    </>
  );
}
