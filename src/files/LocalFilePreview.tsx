import { GhostButton, SecondaryButton } from '../kit/Button';
import { ExternalLinkIcon, FileTextIcon } from '../kit/icons';
import { Overlay } from '../kit/pop-ups/Overlay';
import { useLoad } from '../kit/use-load';
import { isMobileBuild } from '../lib/build-settings';
import { fileSizeText } from '../lib/formats/file-sizes';
import { objectAddress } from '../lib/untrusted/object-address';
import { canFramePdf, isImageFile, isPdfFile } from './local-file';
import { Picture } from './Picture';
import { opensInWindow } from './preview-window';

/** The preview of a file that has not been uploaded yet. */
export const LocalFilePreview = ({
  file,
  others,
  onOpenWindow,
}: {
  file: File;
  /** The number of other chosen files. */
  others: number;
  onOpenWindow: () => void;
}) => (
  <>
    <div className="flex min-h-12 items-center gap-3 border-line border-b bg-raised py-2 pr-3 pl-4">
      <div className="min-w-0 flex-1">
        <p title={file.name} className="truncate font-medium">
          {file.name}
        </p>
        <p className="text-ink-2 text-xs">
          {fileSizeText(file.size)}
          {others > 0 && ` · +${others} more`}
        </p>
      </div>
      {/* The phone app has one window, and another address would take the place of the app. */}
      {!isMobileBuild && opensInWindow(file) && (
        <GhostButton size="sm" title="Open window" onClick={onOpenWindow}>
          <ExternalLinkIcon size={12} />
          Open window
        </GhostButton>
      )}
    </div>
    <Content file={file} />
  </>
);

function Content({ file }: { file: File }) {
  const { value: address } = useLoad(async () => objectAddress(file), [file], {
    release: (made) => URL.revokeObjectURL(made),
  });

  // A picture without a type is recognised by its bytes. An SVG is not, and gets no preview.
  if (isImageFile(file) && (opensInWindow(file) || !file.type)) {
    return (
      <div className="flex min-h-0 flex-1 items-center justify-center p-4">
        <Picture src={address} alt={file.name} className="max-h-full max-w-full object-contain" />
      </div>
    );
  }
  if (isPdfFile(file) && canFramePdf()) {
    return address && <iframe title={file.name} src={address} className="min-h-0 w-full flex-1" />;
  }
  return (
    <div className="flex flex-1 flex-col items-center justify-center p-6 text-center">
      <FileTextIcon size={28} className="text-ink-3" />
      <p className="mt-3 font-semibold text-base">Preview not available</p>
      <p className="mt-1 text-ink-2">
        {/\.docx?$/.test(file.name)
          ? 'Word files open after they’re saved.'
          : 'You’ll see the file after it’s created.'}
      </p>
    </div>
  );
}

/** A card that opens the preview on phones, which have no room for it beside the conversation. */
export const PreviewCard = ({ file, others, onOpen }: { file: File; others: number; onOpen: () => void }) => (
  <button
    type="button"
    onClick={onOpen}
    className="flex items-center gap-3 rounded-lg border border-line bg-panel p-3 text-left shadow-card"
  >
    <FileTextIcon size={18} className="shrink-0 text-ink-3" />
    <span className="min-w-0 flex-1">
      <span className="block truncate font-medium">{file.name}</span>
      <span className="block text-ink-2 text-xs">Tap to open the document{others > 0 && ` · +${others} more`}</span>
    </span>
    <span className="font-medium text-accent-ink text-xs">Open</span>
  </button>
);

/** The full-screen preview for phones. */
export const PreviewSheet = ({ file, onClose }: { file: File; onClose: () => void }) => (
  <Overlay onClose={onClose} className="z-dialog">
    <div
      role="dialog"
      aria-modal="true"
      aria-label={file.name}
      tabIndex={-1}
      className="absolute inset-0 flex animate-sheet flex-col bg-sunken pt-[env(safe-area-inset-top)] pb-[env(safe-area-inset-bottom)] outline-none"
    >
      <div className="flex min-h-12 items-center gap-3 border-line border-b bg-raised px-4 py-2">
        <div className="min-w-0 flex-1">
          <p className="truncate font-medium">{file.name}</p>
          <p className="text-ink-2 text-xs">{fileSizeText(file.size)}</p>
        </div>
        <SecondaryButton aria-label="Close preview" onClick={onClose}>
          Close
        </SecondaryButton>
      </div>
      <Content file={file} />
    </div>
  </Overlay>
);
