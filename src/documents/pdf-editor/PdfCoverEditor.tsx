import { useAuth } from '../../auth/AuthProvider';
import { useStoredPages } from '../../files/preview/use-stored-pages';
import { LinkButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { FullWindow } from '../../kit/pop-ups/FullWindow';
import { LoadingState } from '../../kit/states';
import { useSaving } from '../../kit/use-saving';
import { editsOf } from './boxes';
import { EditablePage } from './EditablePage';
import { savePdfEdits } from './pdf-edit-api';
import { Toolbar } from './Toolbar';
import { useBoxes } from './use-boxes';

type PdfCoverEditorProps = {
  fileId: number;
  filename: string;
  /** The newest version that the person knows of. */
  newestId?: number;
  onClose?: () => void;
  onSaved: (newVersionId: number) => void;
  /** "modal" covers the whole window; "inline" is framed within the page. */
  variant?: 'modal' | 'inline';
};

/** Covers parts of a stored PDF and adds text to it. Saving makes a new version. */
export const PdfCoverEditor = (props: PdfCoverEditorProps) => <Editor key={props.fileId} {...props} />;

function Editor({ fileId, newestId = fileId, filename, onClose, onSaved, variant = 'modal' }: PdfCoverEditorProps) {
  const { getToken } = useAuth();
  const { pages, error: pagesError, retry } = useStoredPages(fileId);
  const editing = useBoxes();
  const { busy, error, setError, save } = useSaving({ onDone: onClose, staysBusy: true });
  const edits = editsOf(editing.boxes);
  const hasEdits = edits.covers.length + edits.texts.length > 0;

  async function send() {
    if (!hasEdits) return setError('Add a cover or a text field with content');
    if (!getToken) return;
    await save(async () => {
      const { id } = await savePdfEdits(fileId, newestId, edits, getToken);
      return onSaved(id);
    });
  }

  const isModal = variant === 'modal';
  const title = isModal ? `Edit · ${filename}` : filename;
  const size = isModal ? 'md' : 'sm';
  const content = (
    <>
      <div className="flex min-h-14 shrink-0 flex-wrap items-center justify-end gap-2 border-line border-b px-4 py-2">
        <div className="min-w-0 flex-1 max-sm:basis-full">
          <h2 className="truncate font-semibold text-base">{title}</h2>
          {pages.length > 1 && <p className="text-ink-2 text-xs">{pages.length} pages · scroll to move between them</p>}
        </div>
        <SecondaryButton size={size} disabled={editing.boxes.length === 0} onClick={editing.clear}>
          Clear all
        </SecondaryButton>
        {isModal && onClose && <SecondaryButton onClick={onClose}>Cancel</SecondaryButton>}
        <PrimaryButton size={size} busy={busy} disabled={!hasEdits} onClick={send}>
          {busy ? 'Saving…' : 'Save'}
        </PrimaryButton>
      </div>
      <Toolbar editing={editing} />
      {(error || pagesError) && (
        <div className="grid gap-2 bg-sunken px-4 pt-3">
          <FormError>{error}</FormError>
          {pagesError && (
            <FormError>
              {pagesError} <LinkButton onClick={retry}>Try again</LinkButton>
            </FormError>
          )}
        </div>
      )}
      {/* A finger draws on a page, so it scrolls in the wide margins beside the pages. */}
      <section
        aria-label="Pages"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard can scroll the area only while it has the focus.
        tabIndex={0}
        className="-outline-offset-2 min-h-0 flex-1 overflow-y-auto overscroll-contain bg-sunken px-8 pt-2 pb-8"
      >
        {pages.length === 0 && !pagesError && <LoadingState label="Loading pages…" />}
        <div inert={busy} className="mx-auto grid max-w-3xl gap-3">
          {pages.map((page) => (
            <EditablePage key={page.index} {...page} editing={editing} />
          ))}
        </div>
      </section>
    </>
  );
  if (!isModal)
    return <div className="flex h-full flex-col overflow-hidden rounded-lg border border-line bg-panel">{content}</div>;
  return (
    // Escape must not throw away boxes that have been drawn.
    <FullWindow label={title} onClose={() => onClose?.()} isFirm={editing.boxes.length > 0} busy={busy}>
      {content}
    </FullWindow>
  );
}
