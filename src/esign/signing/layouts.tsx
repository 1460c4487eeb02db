/*
 * Lays out the two views of a signing session: one in which fields are added, moved and filled in,
 * and one that previews all documents with their values. Both get the same `signing` object and
 * image lookup, and build the props of each page with one shared helper, so fields, values and
 * edit rights are worked out alike. No state is kept here: a click, drop or tab choice calls a
 * function of `signing`, and the result comes back through the props.
 */
import { buttonClass } from '../../kit/Button';
import { FieldIcon } from '../FieldIcon';
import { pagesOf, SIGNATURE_FIELDS } from '../signature-fields';
import type { SigningDocument } from '../signature-records';
import { LoadingDocuments } from './SigningBar';
import { ReviewSheet, SigningSheet } from './sheets';
import { documentProgressLine, isStored, progressOf } from './signing-rules';
import type { Signing } from './use-signing';

/**
 * `imageOf` gives undefined for a page that has no image yet. The page is drawn all the same, with
 * its fields.
 */
type LayoutProps = { signing: Signing; imageOf: (documentId: number, page: number) => string | undefined };

// With a mouse, people enlarge a page by the browser's zoom, so there it keeps its width and scrolls sideways. In a narrow
// or low window the well is so low that its lower scroll bar is within reach.
const SIDEWAYS =
  'max-lg:pointer-fine:overflow-x-auto max-sm:pointer-fine:max-h-[80dvh] max-lg:low:pointer-fine:max-h-[80dvh]';
// A field may run past the page's right edge, and must not widen the window then.
const WELL = `min-h-0 flex-1 overflow-x-clip bg-sunken px-2 py-4 sm:overflow-y-auto sm:p-6 ${SIDEWAYS}`;
/**
 * The fixed width for a mouse below `lg` is what gives the well something to scroll sideways.
 * Elsewhere the column shrinks with the window.
 */
const COLUMN = 'mx-auto max-w-204 space-y-4 max-lg:pointer-fine:w-204 sm:space-y-6';

/**
 * Gives the props that both kinds of sheet share, for one page. `page` counts from zero, so page 0
 * is read out as "Page 1 of …". Fields without an id are dropped first, because values are looked
 * up by id.
 */
function sheetProps({ signing, imageOf }: LayoutProps, document: SigningDocument, page: number) {
  const { values, mayEdit, onGeometry, onGeometryCommit } = signing;
  return {
    image: imageOf(document.id, page),
    alt: `Page ${page + 1} of ${document.filename}`,
    fields: document.fields.filter(isStored).filter((field) => field.page === page),
    values,
    mayEdit,
    onGeometry,
    onGeometryCommit,
  };
}

export function EditingLayout({ isLoading, ...layout }: LayoutProps & { isLoading: boolean }) {
  const { signing } = layout;
  // From `sm` up, the strip above the pages hides itself unless it holds an element with
  // `data-documents`. The quick-add row is hidden at that width, so without a document bar only an
  // empty, bordered strip would remain.
  return (
    <div className="flex min-h-0 flex-1">
      <AddFieldPanel signing={signing} />
      <div className="flex min-w-0 flex-1 flex-col">
        <div className="top-(--sign-bar-h) z-sticky shrink-0 border-line border-b bg-panel max-sm:not-low:sticky sm:not-has-[[data-documents]]:hidden">
          {signing.current && <DocumentBar signing={signing} />}
          <QuickAdd signing={signing} />
        </div>
        {!signing.current && (isLoading ? <LoadingDocuments /> : <div className={WELL} />)}
        {/* The other documents stay mounted: their pages then have their true heights when a field is scrolled to. */}
        {signing.documents.map((document) => (
          <div key={document.id} hidden={document.id !== signing.current?.id} className={WELL}>
            <div className={COLUMN}>
              {pagesOf(document).map((page) => (
                <SigningSheet
                  key={page}
                  {...sheetProps(layout, document, page)}
                  visitingId={signing.visitingId}
                  onChange={signing.setValue}
                  onDrop={(type, x, y) => signing.addField(type, { page, x, y })}
                  onRemove={signing.removeField}
                />
              ))}
            </div>
          </div>
        ))}
      </div>
    </div>
  );
}

/**
 * Shows the documents below one another in a single scrolling well. The sheets still get the
 * geometry callbacks, so fields can be moved here, but nothing for typing, adding or removing.
 */
export function ReviewLayout(layout: LayoutProps) {
  const { documents } = layout.signing;
  return (
    <div className={`${WELL} space-y-8`}>
      {documents.map((document, index) => (
        <section key={document.id} aria-label={`Preview of ${document.filename}`} className={COLUMN}>
          {documents.length > 1 && (
            <h2 className="mb-2! font-semibold text-base [overflow-wrap:anywhere] max-sm:px-2">
              {`${index + 1}. ${document.filename}`}
            </h2>
          )}
          {pagesOf(document).map((page) => (
            <ReviewSheet key={page} {...sheetProps(layout, document, page)} />
          ))}
        </section>
      ))}
    </div>
  );
}

/**
 * A drag carries just the type's id, under the key 'field'. The sheet's drop handler reads the
 * same key, so the two must change together. A click passes no position, unlike a drop.
 */
const AddFieldPanel = ({ signing: { mayAdd, addField } }: { signing: Signing }) => (
  <aside
    aria-label="Add field"
    className="w-48 shrink-0 overflow-y-auto border-line border-r p-3 max-sm:hidden lg:w-56"
  >
    <h2 className="caps px-2 pt-1 pb-2 text-ink-3">Add field</h2>
    {SIGNATURE_FIELDS.map(({ id, label }) => (
      <button
        key={id}
        type="button"
        disabled={!mayAdd}
        draggable={mayAdd}
        onDragStart={({ dataTransfer }) => dataTransfer.setData('field', id)}
        onClick={() => addField(id)}
        className="flex h-8 w-full items-center gap-2.5 rounded-md px-2 font-medium text-ink-2 transition-colors enabled:hover:bg-press enabled:hover:text-ink disabled:opacity-45"
      >
        <FieldIcon type={id} />
        {label}
      </button>
    ))}
    <p className="mt-3 border-line border-t px-2 pt-3 text-ink-3 text-xs">
      Drag onto the page or click to add. Drag the bar above any of your fields to move it, the sender's included, or
      use the corner to resize. Only fields you added can be removed.
    </p>
  </aside>
);

/**
 * Replaces the side panel below `sm`, by tapping alone. It offers the first five types, so the
 * order of `SIGNATURE_FIELDS` decides which ones appear.
 */
const QuickAdd = ({ signing: { mayAdd, addField } }: { signing: Signing }) => (
  <div className="no-scrollbar flex gap-1.5 overflow-x-auto px-4 py-1.5 sm:hidden">
    {SIGNATURE_FIELDS.slice(0, 5).map(({ id, label }) => (
      <button
        key={id}
        type="button"
        disabled={!mayAdd}
        onClick={() => addField(id)}
        className={buttonClass('secondary', 'md', 'grow px-2! text-xs!')}
      >
        {`+ ${label}`}
      </button>
    ))}
  </div>
);

/** Brings the current tab into view when "Next empty field" has changed the document. */
const revealTab = (tab: HTMLElement | null) => tab?.parentElement?.scrollTo({ left: tab.offsetLeft - 48 });

function DocumentBar({ signing: { documents, current, required, chooseDocument } }: { signing: Signing }) {
  function progress(id: number) {
    const counts = progressOf(required.filter(({ documentId }) => documentId === id));
    // With no required fields, `left` is 0 as well. The check on `total` keeps such a document
    // from being coloured as complete while its text says "No required fields".
    const isDone = counts.total > 0 && counts.left === 0;
    return (
      <span className={`figures shrink-0 font-normal text-xs ${isDone ? 'text-success' : 'text-ink-3'}`}>
        {documentProgressLine(counts)}
      </span>
    );
  }
  if (current && documents.length === 1) {
    return (
      <div data-documents className="flex items-baseline justify-between gap-4 px-4 pt-2 sm:px-6 sm:pb-2">
        <h2 className="truncate font-medium">{current.filename}</h2>
        {progress(current.id)}
      </div>
    );
  }
  // `relative` makes this element the origin of each tab's `offsetLeft`, which `revealTab` scrolls
  // by: a tab at 200 scrolls the bar to 152, so part of the tab before it stays visible.
  // `revealTab` is one constant function, so React calls it when a tab becomes current and not on
  // each render. `aria-current` is left out on the other tabs, because the styles ask only whether
  // it is present.
  return (
    <nav
      data-documents
      aria-label="Documents"
      className="relative flex overflow-x-auto px-1 max-sm:no-scrollbar sm:px-3"
    >
      {documents.map(({ id, filename }, index) => (
        <button
          key={id}
          ref={id === current?.id ? revealTab : undefined}
          type="button"
          title={filename}
          aria-current={id === current?.id || undefined}
          onClick={() => chooseDocument(id)}
          className="-outline-offset-2 relative flex max-w-44 shrink-0 flex-col px-3 pt-1 pb-1.5 text-left text-ink-2 after:absolute after:inset-x-3 after:bottom-0 after:h-0.5 hover:text-ink aria-[current]:text-ink aria-[current]:after:bg-accent sm:max-w-72 sm:py-2"
        >
          <span className="w-full truncate font-medium">{`${index + 1}. ${filename}`}</span>
          {progress(id)}
        </button>
      ))}
    </nav>
  );
}
