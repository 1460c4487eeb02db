import { useState } from 'react';
import type { PageBox } from '../../files/preview/page-geometry';
import { type Box, drawnBox, FIRST_STYLE, type TextStyle, type Tool } from './boxes';

/** The boxes that are being edited, the selection, the tool and the style of the next text. */
export function useBoxes() {
  const [boxes, setBoxes] = useState<Box[]>([]);
  const [selectedId, select] = useState<string | null>(null);
  const [tool, setTool] = useState<Tool>('cover');
  const [defaults, setDefaults] = useState(FIRST_STYLE);
  const selected = boxes.find(({ id }) => id === selectedId);
  const selectedText = selected?.kind === 'text' ? selected : undefined;

  const change = (id: string, changes: { area?: PageBox; text?: string; style?: TextStyle }) =>
    setBoxes((now) => now.map((box) => (box.id === id ? { ...box, ...changes } : box)));

  return {
    boxes,
    selected,
    tool,
    /** What the style controls show. They are hidden while it is undefined. */
    style: selectedText?.style ?? (tool === 'text' ? defaults : undefined),
    setTool,
    select,
    change,
    /** Selects a box, and takes a text's style for the next one. */
    press(box: Box) {
      select(box.id);
      if (box.kind === 'text') setDefaults(box.style);
    },
    draw(page: number, area: PageBox) {
      const box = drawnBox(tool, page, area, defaults);
      if (!box) return;
      setBoxes((now) => [...now, box]);
      select(box.id);
    },
    restyle(changes: Partial<TextStyle>) {
      setDefaults({ ...defaults, ...changes });
      if (selectedText) change(selectedText.id, { style: { ...selectedText.style, ...changes } });
    },
    remove: (id: string) => setBoxes((now) => now.filter((box) => box.id !== id)),
    clear: () => setBoxes([]),
  };
}
export type Boxes = ReturnType<typeof useBoxes>;
