import type { KeyboardEvent, PointerEvent } from 'react';
import { ARROW_STEPS, keptOnPage } from '../../files/preview/page-geometry';
import { trackPointer } from '../../lib/device/track-pointer';
import { resized } from '../signature-fields';
import type { StoredField } from './signing-rules';

export type GeometryCallbacks = {
  /** Called at every movement. */
  onGeometry: (field: StoredField) => void;
  /** Called once, with the place where the field has come to rest. */
  onGeometryCommit: (field: StoredField) => void;
};

/** `dx` and `dy` are in percent of the page. */
const CHANGES = {
  move: (field: StoredField, dx: number, dy: number) => keptOnPage({ ...field, x: field.x + dx, y: field.y + dy }),
  resize: (field: StoredField, dx: number, dy: number) => resized(field, field.width + dx, field.height + dy),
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

export function nudgeField(event: KeyboardEvent, field: StoredField, callbacks: GeometryCallbacks) {
  const arrow = ARROW_STEPS[event.key];
  if (!arrow) return;
  event.preventDefault();
  const steps = event.shiftKey ? 4 : 1;
  const moved = CHANGES.move(field, arrow[0] * steps, arrow[1] * steps);
  callbacks.onGeometry(moved);
  callbacks.onGeometryCommit(moved);
}
