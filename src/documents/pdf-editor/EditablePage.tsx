import { type KeyboardEvent, type PointerEvent, type RefObject, useRef, useState } from 'react';
import { PageSheet } from '../../files/preview/PageSheet';
import {
  ARROW_STEPS,
  boxStyle,
  type PageBox,
  type PagePoint,
  pointerToPagePercent,
} from '../../files/preview/page-geometry';
import { GripVerticalIcon, Trash2Icon } from '../../kit/icons';
import { trackPointer } from '../../lib/device/track-pointer';
import { areaBetween, type Box, movedArea, PDF_TEXT_FONTS, type TextBox } from './boxes';
import type { Boxes } from './use-boxes';

/** Follows a drag in percent of the page, which is measured on every move because it may scroll meanwhile. */
function trackOnPage(
  down: PointerEvent,
  page: Element | null,
  onMove: (start: PagePoint, now: PagePoint) => void,
  onEnd?: (start: PagePoint, last: PagePoint) => void,
) {
  const start = page && pointerToPagePercent(page, down);
  if (!start) return;
  const { clientX, clientY } = down;
  let last = start;
  const move = (dx: number, dy: number) => {
    last = pointerToPagePercent(page, { clientX: clientX + dx, clientY: clientY + dy }) ?? last;
    onMove(start, last);
  };
  trackPointer(down, move, () => onEnd?.(start, last));
}

type EditablePageProps = { index: number; image: string | undefined; editing: Boxes };

export function EditablePage({ index, image, editing }: EditablePageProps) {
  const sheet = useRef<HTMLDivElement>(null);
  const [outline, setOutline] = useState<PageBox | null>(null);

  function startDrawing(down: PointerEvent) {
    if (down.button !== 0 || down.target !== down.currentTarget) return;
    editing.select(null);
    trackOnPage(
      down,
      down.currentTarget,
      (start, now) => setOutline(areaBetween(start, now)),
      (start, last) => {
        setOutline(null);
        editing.draw(index, areaBetween(start, last));
      },
    );
  }

  const label = `Page ${index + 1}`;
  return (
    <div>
      <p className="py-2 font-medium text-ink-2 text-xs">{label}</p>
      <PageSheet
        ref={sheet}
        image={image}
        alt={label}
        placeholder={`Loading page ${index + 1}…`}
        onPointerDown={startDrawing}
        className="cursor-crosshair touch-pinch-zoom"
      >
        {editing.boxes.map(
          (box) => box.page === index && <BoxFrame key={box.id} box={box} sheet={sheet} editing={editing} />,
        )}
        {outline && (
          <div
            style={boxStyle(outline)}
            className={`pointer-events-none absolute min-h-[0.5%] min-w-[0.5%] border border-accent border-dashed ${
              editing.tool === 'cover' ? 'bg-paper' : 'bg-accent/10'
            }`}
          />
        )}
      </PageSheet>
    </div>
  );
}

function BoxFrame({ box, sheet, editing }: { box: Box; sheet: RefObject<Element | null>; editing: Boxes }) {
  const isSelected = editing.selected?.id === box.id;
  const moveBy = (dx: number, dy: number) => editing.change(box.id, { area: movedArea(box.area, dx, dy) });
  const startMoving = (down: PointerEvent) =>
    trackOnPage(down, sheet.current, (start, now) => moveBy(now.x - start.x, now.y - start.y));
  function moveByKey(event: KeyboardEvent) {
    const step = ARROW_STEPS[event.key];
    if (!step) return;
    event.preventDefault();
    moveBy(...step);
  }

  return (
    <fieldset
      aria-label={box.kind === 'cover' ? 'Cover' : undefined}
      style={boxStyle(box.area)}
      onPointerDown={() => editing.press(box)}
      className={`group absolute min-w-0 cursor-default ${box.kind === 'cover' ? 'bg-paper' : ''} ${
        isSelected ? 'z-sticky ring-2 ring-accent' : 'ring-1 ring-paper-ink-2/50'
      }`}
    >
      <div
        className={`absolute bottom-full -left-0.5 flex rounded-t-sm bg-accent text-on-accent ${
          isSelected
            ? ''
            : 'pointer-events-none opacity-0 focus-within:opacity-100 group-hover:pointer-events-auto group-hover:opacity-100'
        }`}
      >
        <button
          type="button"
          title="Drag to move"
          onPointerDown={startMoving}
          onKeyDown={moveByKey}
          className="flex h-6 cursor-move touch-none items-center gap-0.5 pr-1.5 pl-0.5 font-medium text-2xs"
        >
          <GripVerticalIcon size={12} />
          Move
        </button>
        <button
          type="button"
          title="Delete"
          aria-label="Delete"
          // Deleting a box leaves the selection of another box alone.
          onPointerDown={(down) => down.stopPropagation()}
          onClick={() => editing.remove(box.id)}
          className="grid size-6 place-items-center rounded-tr-sm hover:bg-accent-press"
        >
          <Trash2Icon size={12} />
        </button>
      </div>
      {box.kind === 'text' && <TypingArea box={box} editing={editing} />}
    </fieldset>
  );
}

/** The width of a page in points, in which the size of a text is stored. */
const PAGE_WIDTH = 612;

const TypingArea = ({ box: { id, text, style }, editing }: { box: TextBox; editing: Boxes }) => (
  <textarea
    // biome-ignore lint/a11y/noAutofocus: a text box appears only when it has just been drawn, to be typed in.
    autoFocus
    aria-label="Text field"
    placeholder="Type here"
    data-own-size
    value={text}
    onChange={({ target }) => editing.change(id, { text: target.value })}
    onFocus={() => editing.select(id)}
    style={{
      fontFamily: PDF_TEXT_FONTS.find((font) => font.id === style.font)?.stack ?? 'Helvetica, Arial, sans-serif',
      fontSize: `${(style.font_size / PAGE_WIDTH) * 100}cqw`,
      fontWeight: style.bold ? 'bold' : 'normal',
      color: style.color,
    }}
    className="absolute inset-0 size-full resize-none overflow-hidden leading-[1.2] outline-none placeholder:text-paper-ink-2"
  />
);
