import type { KeyboardEvent, PointerEvent } from 'react';
import { clampToRange } from '../../files/preview/page-geometry';
import { trackPointer } from '../../lib/device/track-pointer';
import type { StoredField } from './signing-rules';

export type GeometryCallbacks = {
  /** Called at every movement. */
  onGeometry: (field: StoredField) => void;
  /** Called once, with the place where the field has come to rest. */
  onGeometryCommit: (field: StoredField) => void;
};

/** `dx` and `dy` are in percent of the page. */
const CHANGES = {
  move: (field: StoredField, dx: number, dy: number) => ({
    ...field,
    x: clampToRange(field.x + dx, 0, 95),
    y: clampToRange(field.y + dy, 0, 95),
  }),
  resize: (field: StoredField, dx: number, dy: number) => ({
    ...field,
    width: clampToRange(field.width + dx, 1.2, 80),
    height: clampToRange(field.height + dy, 1.2, 40),
  }),
};

export function dragFieldGeometry(
  down: PointerEvent,
  field: StoredField,
  mode: keyof typeof CHANGES,
  { onGeometry, onGeometryCommit }: GeometryCallbacks,
) {
  down.stopPropagation();
  const sheet = down.currentTarget.closest('[data-sign-sheet]')?.getBoundingClientRect();
  if (!sheet) return;
  let last: StoredField | undefined;
  trackPointer(
    down,
    (dx, dy) => {
      last = CHANGES[mode](field, (dx / sheet.width) * 100, (dy / sheet.height) * 100);
      onGeometry(last);
    },
    () => last && onGeometryCommit(last),
  );
}

const ARROWS: Record<string, [dx: number, dy: number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

export function nudgeField(event: KeyboardEvent, field: StoredField, callbacks: GeometryCallbacks) {
  const arrow = ARROWS[event.key];
  if (!arrow) return;
  event.preventDefault();
  const step = event.shiftKey ? 2 : 0.5;
  const moved = CHANGES.move(field, arrow[0] * step, arrow[1] * step);
  callbacks.onGeometry(moved);
  callbacks.onGeometryCommit(moved);
}
