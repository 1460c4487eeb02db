import { useAuth } from '../../auth/AuthProvider';
import { fileDownloadUrl, type LibraryDocument } from '../../files/file-api';
import { OfficeViewer } from '../../files/office/OfficeViewer';
import { Picture } from '../../files/Picture';
import { PdfPagesPreview } from '../../files/preview/PdfPagesPreview';
import { PinchZoom } from '../../files/preview/PinchZoom';
import { StoredWordPreview } from '../../files/preview/StoredWordPreview';
import { describeSensitiveError } from '../../files/sensitive';
import { SecondaryButton } from '../../kit/Button';
import { EmptyState, LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { isImage, isInlinePreviewable, isPdf, isWord } from './document-facts';

type FileViewProps = {
  document: LibraryDocument;
  editorOn: boolean;
  /** While the office editor is open, the viewer is gone. It then opens anew, with what was saved. */
  isEditing: boolean;
  onError: (why: string) => void;
};

/** The file as it is stored, without signatures. */
export function FileView({ document, editorOn, isEditing, onError }: FileViewProps) {
  const { getToken } = useAuth();
  const { id, filename, sensitive } = document;
  const inline = useLoad(
    getToken && isInlinePreviewable(document) ? () => fileDownloadUrl(id, getToken, true, { sensitive }) : null,
    [id, getToken, sensitive],
    { describe: describeSensitiveError, onFailed: onError },
  );

  if (isWord(document)) {
    if (editorOn && isEditing) return <EmptyState title="Editing in the window above…" />;
    if (editorOn && !sensitive) return <OfficeViewer fileId={id} filename={filename} />;
    return (
      <PinchZoom reflows>
        <StoredWordPreview fileId={id} filename={filename} />
      </PinchZoom>
    );
  }
  if (isPdf(document)) {
    return (
      <PinchZoom>
        <PdfPagesPreview fileId={id} filename={filename} />
      </PinchZoom>
    );
  }
  if (!isImage(document)) {
    return (
      <EmptyState
        title="No preview"
        detail="Download this file to open it. Send for e-signature is available for PDFs and Word."
      />
    );
  }
  if (inline.error) {
    // The page shows the reason above the preview.
    const retry = () => {
      onError('');
      inline.reload();
    };
    return (
      <EmptyState title="Preview unavailable" action={<SecondaryButton onClick={retry}>Try again</SecondaryButton>} />
    );
  }
  if (!inline.value) return <LoadingState label="Loading preview…" />;
  return (
    <PinchZoom>
      <Picture src={inline.value} alt={filename} className="mx-auto max-w-full bg-paper text-paper-ink shadow-card" />
    </PinchZoom>
  );
}
