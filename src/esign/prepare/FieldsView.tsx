import { useRef } from 'react';
import { flushSync } from 'react-dom';
import { pluralize } from '../../lib/formats/plural';
import { placeInView } from '../place-in-view';
import { pagesOf } from '../signature-fields';
import type { RequestDocument } from '../signature-records';
import { type DraftProps, type Edit, newFieldKey, placeField, pressField, set } from './draft';
import { FieldList } from './FieldList';
import { FieldsToolbar } from './FieldsToolbar';
import { PrepareSheet } from './PrepareSheet';

type FieldsViewProps = DraftProps & {
  documents: RequestDocument[];
  imageOf: (documentId: number, page: number) => string | undefined;
};

/** The distance of a new field from the left and the top of a page, in percent. */
const MARGIN = 8;

/** The toolbar, the list of all fields and the pages on which they lie. */
export function FieldsView({ draft, onEdit, documents, imageOf }: FieldsViewProps) {
  const pages = useRef<HTMLElement>(null);
  const current = documents.find(({ id }) => id === draft.documentId);

  /** The edit is drawn at once, because it may be what puts the field's box on the screen. */
  function editAndShow(edit: Edit, key: string, block: ScrollLogicalPosition) {
    flushSync(() => onEdit(edit));
    pages.current?.querySelector(`[data-field-key="${key}"]`)?.scrollIntoView({ behavior: 'smooth', block });
  }

  return (
    <div className="flex min-w-0 flex-1 flex-col">
      <FieldsToolbar
        draft={draft}
        onEdit={onEdit}
        onPlace={(type) => {
          const sheets = pages.current?.querySelectorAll('[data-sheet]');
          if (!current || !sheets) return;
          const key = newFieldKey();
          const fields = draft.fields.filter(({ request_file_id }) => request_file_id === current.id);
          const { page, x, y } = placeInView(type, sheets, fields, MARGIN);
          editAndShow(placeField({ key, type, page, x, y }), key, 'nearest');
        }}
      />
      <div className="flex min-h-0 flex-1 max-lg:flex-col">
        <FieldList
          draft={draft}
          onEdit={onEdit}
          documents={documents}
          onShow={(field) => editAndShow(pressField(field), field.key, 'center')}
        />
        <div className="flex min-h-0 min-w-0 flex-1 flex-col bg-sunken">
          {documents.length > 1 && <DocumentButtons draft={draft} onEdit={onEdit} documents={documents} />}
          {current && (
            <section
              key={current.id}
              ref={pages}
              aria-label="Pages"
              // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll pages without fields
              tabIndex={0}
              className="-outline-offset-2 grid grid-cols-1 content-start gap-4 overflow-y-auto overflow-x-hidden p-4 max-md:max-h-[70dvh] xl:p-6"
            >
              {pagesOf(current).map((page) => (
                <PrepareSheet
                  key={page}
                  draft={draft}
                  onEdit={onEdit}
                  page={page}
                  filename={current.filename}
                  image={imageOf(current.id, page)}
                />
              ))}
            </section>
          )}
        </div>
      </div>
    </div>
  );
}

const DocumentButtons = ({ draft, onEdit, documents }: DraftProps & { documents: RequestDocument[] }) => (
  <div className="flex shrink-0 gap-2 overflow-x-auto border-line border-b px-4 py-2">
    {documents.map(({ id, filename }, index) => {
      const count = draft.fields.filter(({ request_file_id }) => request_file_id === id).length;
      return (
        <button
          key={id}
          type="button"
          title={filename}
          aria-pressed={id === draft.documentId}
          onClick={() => onEdit(set({ documentId: id }))}
          className="max-w-56 shrink-0 rounded-md border border-line bg-panel px-3 py-1.5 text-left transition-colors hover:border-edge aria-pressed:border-accent"
        >
          <span className="block truncate font-medium">
            {index + 1}. {filename}
          </span>
          <span className="text-ink-2 text-xs">{count === 0 ? 'No fields yet' : pluralize(count, 'field')}</span>
        </button>
      );
    })}
  </div>
);
