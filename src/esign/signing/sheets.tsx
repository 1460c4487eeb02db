/*
 * Draws one page with its fields on top, either to be filled in or as a preview of the values. The
 * caller owns values and positions: typing, dropping, dragging and nudging report through
 * callbacks, and the changed fields come back as props. The sheets themselves remember just the
 * tab order from when they were mounted and, in the preview, the shape of the page. Moving and
 * resizing go through the same gesture functions in both.
 */
import { type ComponentProps, type DragEvent, useState } from 'react';
import { PageSheet } from '../../files/preview/PageSheet';
import { boxStyle, pointerToPagePercent } from '../../files/preview/page-geometry';
import { XIcon } from '../../kit/icons';
import { type FieldType, findFieldType } from '../signature-fields';
import { FieldInput } from './FieldInput';
import { dragFieldGeometry, type GeometryCallbacks, nudgeField } from './field-gestures';
import { FieldPreviewValue, ReadOnlyFieldBox } from './field-values';
import { type FieldValues, type StoredField, typeLabel } from './signing-rules';

/**
 * Used as the page's shape until the sheet reports one through `onShape`, so that values can be
 * drawn from the first render.
 */
const PAGE_ASPECT_FALLBACK = 11 / 8.5;

/**
 * `fields` holds the fields of this page alone, and all of them have an id. `mayEdit` is asked for
 * each field and decides whether it gets handles.
 */
type SheetProps = GeometryCallbacks & {
  image: string | undefined;
  alt: string;
  fields: StoredField[];
  values: FieldValues;
  mayEdit: (field: StoredField) => boolean;
};

type SigningSheetProps = SheetProps & {
  /** The field that is highlighted, because the signer was just led to it. */
  visitingId: number | undefined;
  onChange: (id: number, value: string) => void;
  /**
   * `x` and `y` are percentages of the page, not pixels, and at most 90.
   */
  onDrop: (type: FieldType, x: number, y: number) => void;
  /**
   * Offered for fields the signer may edit that are also marked `added_by_signer`.
   */
  onRemove: (field: StoredField) => void;
};

/**
 * `isolate` gives the page its own stacking context. The raised layer of a focused field then
 * counts within the page and does not compete with the bar above it.
 */
const Sheet = (props: ComponentProps<typeof PageSheet>) => (
  <PageSheet data-sign-sheet className={props.image ? 'isolate' : 'isolate bg-press!'} {...props} />
);

/** The keyboard walks through the fields as the eye does. A field keeps its first place in that order while it moves. */
function useReadingOrder(fields: StoredField[]) {
  // The initial function runs once, at mount, so later moves do not change this list: a field
  // dragged from the top to the bottom keeps its tab position. The array is copied because `sort`
  // would reorder the caller's.
  const [order] = useState(() => [...fields].sort((a, b) => a.y - b.y || a.x - b.x).map(({ id }) => id));
  // A field added later is not in `order` and goes last. With three known ids they rank 0 to 2 and
  // new ones 3; the sort is stable, so several new ones stay in the order of `fields`.
  const rank = ({ id }: StoredField) => (order.includes(id) ? order.indexOf(id) : order.length);
  return [...fields].sort((a, b) => rank(a) - rank(b));
}

/** A page on which the signer fills in, moves and adds fields. */
export function SigningSheet(props: SigningSheetProps) {
  const { image, alt, values, mayEdit, visitingId, onChange, onDrop, onRemove } = props;
  const fields = useReadingOrder(props.fields);
  function drop(event: DragEvent) {
    // The browser would open a dropped file in place of this page, and all that was filled in would be lost.
    event.preventDefault();
    // Reads what the add-field panel stored at the start of the drag. If no type is found for it,
    // the drop adds nothing.
    const type = findFieldType(event.dataTransfer.getData('field'));
    const point = pointerToPagePercent(event.currentTarget, event);
    // Keeps the new field's corner off the right and bottom edges: a drop at 97, 40 is passed on
    // as 90, 40.
    if (type && point) onDrop(type.id, Math.min(point.x, 90), Math.min(point.y, 90));
  }
  // `dragover` must be cancelled too, or the browser does not let the page take the drop.
  return (
    <Sheet image={image} alt={alt} onDragOver={(event) => event.preventDefault()} onDrop={drop}>
      {fields.map((field) => {
        const value = values[field.id] ?? '';
        if (!mayEdit(field)) return <ReadOnlyFieldBox key={field.id} field={field} value={value} />;
        // The move bar sits above the box, which leaves the box itself free for typing, and the
        // highlight lets clicks through to the input. The move and resize handles are out of the
        // tab order, so Tab goes from input to input, past any remove button.
        return (
          <div
            key={field.id}
            data-field-id={field.id}
            style={boxStyle(field)}
            className={`absolute ring-1 ring-accent focus-within:z-sticky ${value ? 'bg-accent-soft/50' : 'bg-accent-soft'}`}
          >
            {field.id === visitingId && (
              <span className="-inset-1.5 pointer-events-none absolute rounded-sm ring-3 ring-warning motion-safe:animate-breathe" />
            )}
            <FieldInput field={field} value={value} onChange={(next) => onChange(field.id, next)} />
            <button
              type="button"
              tabIndex={-1}
              aria-label="Move field"
              title="Drag to move"
              onPointerDown={(down) => dragFieldGeometry(down, field, 'move', props)}
              className="-inset-x-px after:-top-1.5 absolute bottom-full h-1 cursor-move! touch-none rounded-t-xs bg-accent after:absolute after:inset-0 md:h-1.5"
            />
            {field.added_by_signer && (
              <button
                type="button"
                aria-label={`Remove ${findFieldType(field.field_type)?.label ?? 'this'} field`}
                title="Remove this field"
                onClick={() => onRemove(field)}
                className="-ml-1 after:-top-2 after:-right-2 absolute bottom-full left-full flex size-4.5 items-center justify-center rounded-full bg-invert text-on-invert after:absolute after:inset-0"
              >
                <XIcon size={10} strokeWidth={3} />
              </button>
            )}
            <ResizeHandle name="Resize field" field={field} callbacks={props} />
          </div>
        );
      })}
    </Sheet>
  );
}

/** A page with its values as they will be printed. The signer's own can still be moved. */
export function ReviewSheet(props: SheetProps) {
  const { image, alt, values, mayEdit } = props;
  // The order is taken afresh when the preview mounts, so it follows the places the fields have by
  // then.
  const fields = useReadingOrder(props.fields);
  const [shape, setShape] = useState(PAGE_ASPECT_FALLBACK);
  // The field's box ignores the pointer, and the handles switch it on again for themselves.
  // Nothing is typed here, so the move button can cover the whole field.
  return (
    <Sheet image={image} alt={alt} onShape={setShape}>
      {fields.map((field) => (
        <div key={field.id} data-field-id={field.id} style={boxStyle(field)} className="pointer-events-none absolute">
          <FieldPreviewValue field={field} value={values[field.id] ?? ''} shape={shape} />
          {mayEdit(field) && (
            <>
              <button
                type="button"
                aria-label={`Move ${typeLabel(field)}`}
                title="Drag to move. Arrow keys nudge it."
                onPointerDown={(down) => {
                  // The drag prevents the press from giving the focus, which the arrow keys need.
                  down.currentTarget.focus({ preventScroll: true });
                  dragFieldGeometry(down, field, 'move', props);
                }}
                onKeyDown={(event) => nudgeField(event, field, props)}
                className="-inset-px pointer-events-auto absolute cursor-move! touch-none border border-accent border-dashed hover:bg-accent/5"
              />
              <ResizeHandle name={`Resize ${typeLabel(field)}`} field={field} callbacks={props} />
            </>
          )}
        </div>
      ))}
    </Sheet>
  );
}

/**
 * The sheets pass their whole props as `callbacks`, which fits because `SheetProps` includes
 * `GeometryCallbacks`.
 */
type ResizeHandleProps = { name: string; field: StoredField; callbacks: GeometryCallbacks };

/** The handle's touch area reaches outward only, so that it never covers a small field. */
const ResizeHandle = ({ name, field, callbacks }: ResizeHandleProps) => (
  <button
    type="button"
    tabIndex={-1}
    aria-label={name}
    onPointerDown={(down) => dragFieldGeometry(down, field, 'resize', callbacks)}
    className="-m-0.5 after:-right-3 after:-bottom-3 pointer-events-auto absolute top-full left-full size-2 cursor-nwse-resize! touch-none border border-accent bg-paper after:absolute after:inset-0 md:-m-1 md:size-2.5"
  />
);
