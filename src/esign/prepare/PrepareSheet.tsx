import type { DragEvent, KeyboardEvent, PointerEvent } from 'react';
import { PageSheet } from '../../files/preview/PageSheet';
import { ARROW_STEPS, boxStyle, pointerToPagePercent } from '../../files/preview/page-geometry';
import { XIcon } from '../../kit/icons';
import { trackPointer } from '../../lib/device/track-pointer';
import { findFieldType } from '../signature-fields';
import {
  type DraftProps,
  displayName,
  type Edit,
  giveField,
  givenName,
  isFaded,
  moveField,
  newFieldKey,
  type PlacedField,
  placeField,
  pressField,
  removeField,
  resizeField,
  selectField,
  set,
  signerIndexOf,
} from './draft';
import { signerColor } from './signer-colors';

type PrepareSheetProps = DraftProps & { page: number; filename: string; image?: string };

/** One page of the current document, with its fields. */
export function PrepareSheet({ draft, onEdit, page, filename, image }: PrepareSheetProps) {
  function drop(event: DragEvent<HTMLElement>) {
    event.preventDefault();
    const type = findFieldType(event.dataTransfer.getData('field'));
    const point = pointerToPagePercent(event.currentTarget, event);
    if (type && point) onEdit(placeField({ key: newFieldKey(), type: type.id, page, x: point.x, y: point.y }));
  }
  return (
    <PageSheet
      data-sheet
      image={image}
      alt={`Page ${page + 1} of ${filename}`}
      className="isolate mx-auto max-w-204"
      onDragOver={(event) => event.preventDefault()}
      onDrop={drop}
      onPointerDown={({ target }) => {
        if (!(target as Element).closest('[data-field-key]')) onEdit(set({ selectedKey: undefined }));
      }}
    >
      {draft.fields
        .filter((field) => field.request_file_id === draft.documentId && field.page === page)
        .map((field) => (
          <FieldBox key={field.key} draft={draft} onEdit={onEdit} field={field} />
        ))}
    </PageSheet>
  );
}

/** A hand is never quite still. A pointer that moves no further than this, in pixels, has pressed and not dragged. */
const STILL = 3;

/**
 * The handlers with which a pointer or the arrow keys drag an element. `by` gets distances in percent of the page, and
 * `onPress` is called after a press without a drag.
 */
const dragging = (onEdit: DraftProps['onEdit'], by: (dx: number, dy: number) => Edit, onPress = () => {}) => ({
  onPointerDown(down: PointerEvent<HTMLElement>) {
    const sheet = down.currentTarget.closest('[data-sheet]')?.getBoundingClientRect();
    if (!sheet?.width || !sheet.height) return;
    // Tracking the pointer prevents the press from focusing the element, and the arrow keys need the focus.
    down.currentTarget.focus({ preventScroll: true });
    let isDrag = false;
    const move = (dx: number, dy: number) => {
      isDrag ||= Math.hypot(dx, dy) > STILL;
      onEdit(by((dx / sheet.width) * 100, (dy / sheet.height) * 100));
    };
    trackPointer(down, move, () => isDrag || onPress());
  },
  onKeyDown(event: KeyboardEvent) {
    const step = ARROW_STEPS[event.key];
    if (!step) return;
    event.preventDefault();
    onEdit(by(...step));
  },
});

/** The selected field lies on top, and those of other signers lie below all. */
function layerOf(draft: DraftProps['draft'], field: PlacedField) {
  if (field.key === draft.selectedKey) return 'z-2';
  return isFaded(draft, field) ? 'opacity-30' : 'z-1';
}

type FieldBoxProps = DraftProps & { field: PlacedField };

function FieldBox({ draft, onEdit, field }: FieldBoxProps) {
  const { key, x, y, width, height, field_type } = field;
  const isSelected = key === draft.selectedKey;
  const signer = signerIndexOf(draft, field);
  const label = findFieldType(field_type)?.label ?? field_type;
  const press = () => onEdit(pressField(field));
  const move = dragging(onEdit, (dx, dy) => moveField(key, x + dx, y + dy), press);
  return (
    <div
      data-field-key={key}
      style={boxStyle(field)}
      className={`absolute scroll-m-12 ${signerColor(signer)} ${layerOf(draft, field)}`}
    >
      <button
        type="button"
        aria-label={label}
        aria-pressed={isSelected}
        // A pointer's click also ends a drag. One without a pointer comes from the keyboard.
        onClick={({ detail }) => detail === 0 && press()}
        onKeyDown={move.onKeyDown}
        onPointerDown={(down) => {
          onEdit(selectField(field));
          move.onPointerDown(down);
        }}
        className="absolute inset-0 flex size-full cursor-move touch-none select-none items-center justify-center rounded-xs border border-(--signer) bg-(--signer)/15 font-medium text-2xs ring-(--signer)/35 before:absolute before:-inset-1 aria-pressed:ring-3"
      >
        {field_type === 'checkbox' ? (
          <span className="size-3/5 border border-current" />
        ) : (
          <span className="truncate px-1">{label}</span>
        )}
      </button>
      {draft.recipients.length > 1 &&
        (isSelected ? (
          <SignerSwitch draft={draft} onEdit={onEdit} field={field} />
        ) : (
          <NameTag draft={draft} signer={signer} />
        ))}
      {isSelected && (
        <>
          <button
            type="button"
            aria-label="Remove field"
            title="Remove field"
            onClick={({ currentTarget }) => {
              currentTarget.closest<HTMLElement>('[role=dialog]')?.focus();
              onEdit(removeField(key));
            }}
            className="absolute -top-5 -right-5 flex size-6 items-center justify-center"
          >
            <XIcon size={16} className="rounded-full bg-paper-ink p-0.5 text-paper" />
          </button>
          <button
            type="button"
            aria-label="Resize field"
            title="Resize field"
            {...dragging(onEdit, (dx, dy) => resizeField(key, width + dx, height + dy))}
            className="absolute -right-4.5 -bottom-4.5 flex size-6 cursor-nwse-resize touch-none p-0.5"
          >
            <span className="size-3 rounded-full border-(--signer) border-2 bg-paper" />
          </button>
        </>
      )}
    </div>
  );
}

function NameTag({ draft, signer }: { draft: DraftProps['draft']; signer: number }) {
  const recipient = draft.recipients[signer];
  const name = (recipient && givenName(recipient)) || `S${signer + 1}`;
  const letters = [...name];
  return (
    <span className="pointer-events-none absolute bottom-full left-0 whitespace-nowrap rounded-t-xs bg-[color-mix(in_srgb,var(--signer)_65%,black)] px-1 font-medium text-2xs text-white leading-3.5">
      {letters.length > 10 ? `${letters.slice(0, 9).join('')}…` : letters.join('')}
    </span>
  );
}

const SignerSwitch = ({ draft, onEdit, field }: FieldBoxProps) => (
  <fieldset
    aria-label="Switch signer"
    // The group opens towards the middle of the page, and stays clear of the remove button.
    className={`absolute bottom-full mb-5 flex items-center rounded-full border border-paper-line bg-paper py-0.5 pr-1 pl-2.5 shadow-raise ${
      field.x > 60 ? 'right-0' : 'left-0'
    }`}
  >
    <span className="mr-1 font-medium text-2xs text-paper-ink-2">Signer</span>
    {draft.recipients.map((recipient, index) => {
      const name = `Switch signer to ${displayName(recipient, index)}`;
      return (
        <button
          key={recipient.key}
          type="button"
          aria-label={name}
          title={name}
          aria-pressed={recipient.key === field.recipientKey}
          onClick={() => onEdit(giveField(field.key, recipient.key))}
          className={`size-6 rounded-full border-2 border-transparent p-0.5 aria-pressed:border-(--signer) ${signerColor(index)}`}
        >
          <span className="block size-full rounded-full bg-(--signer)" />
        </button>
      );
    })}
  </fieldset>
);
