import { keptOnPage, type PageBox, type PagePoint } from '../../files/preview/page-geometry';

export const PDF_TEXT_FONTS = [
  { id: 'arial', label: 'Arial', stack: 'Arial, Helvetica, sans-serif' },
  { id: 'helvetica', label: 'Helvetica', stack: 'Helvetica, Arial, sans-serif' },
  { id: 'verdana', label: 'Verdana', stack: 'Verdana, Geneva, sans-serif' },
  { id: 'tahoma', label: 'Tahoma', stack: 'Tahoma, Geneva, sans-serif' },
  { id: 'trebuchet', label: 'Trebuchet MS', stack: 'Trebuchet MS, Helvetica, sans-serif' },
  { id: 'times', label: 'Times New Roman', stack: 'Times New Roman, Times, serif' },
  { id: 'georgia', label: 'Georgia', stack: 'Georgia, Times New Roman, serif' },
  { id: 'palatino', label: 'Palatino', stack: 'Palatino, Palatino Linotype, serif' },
  { id: 'garamond', label: 'Garamond', stack: 'Garamond, Times New Roman, serif' },
  { id: 'courier', label: 'Courier New', stack: 'Courier New, Courier, monospace' },
];
export const PDF_TEXT_SIZES = [10, 12, 14, 16, 18, 24, 32];
export const PDF_TEXT_COLORS = [
  { id: '#111827', label: 'Black' },
  { id: '#1d4ed8', label: 'Blue' },
  { id: '#b91c1c', label: 'Red' },
  { id: '#15803d', label: 'Green' },
  { id: '#6b7280', label: 'Gray' },
];

export type TextStyle = { font: string; font_size: number; color: string; bold: boolean };
export const FIRST_STYLE: TextStyle = { font: 'arial', font_size: 12, color: '#111827', bold: false };

type Placed = { id: string; page: number; area: PageBox };
export type TextBox = Placed & { kind: 'text'; text: string; style: TextStyle };
export type Box = (Placed & { kind: 'cover' }) | TextBox;
export type Tool = Box['kind'];

let boxCount = 0;
const nextBoxId = (prefix: Tool) => `${prefix}-${++boxCount}`;

export const areaBetween = (a: PagePoint, b: PagePoint): PageBox => ({
  x: Math.min(a.x, b.x),
  y: Math.min(a.y, b.y),
  width: Math.abs(a.x - b.x),
  height: Math.abs(a.y - b.y),
});

/** The box that a drawing makes. A tiny drawing is taken for a slip of the hand and makes none. */
export function drawnBox(tool: Tool, page: number, area: PageBox, style: TextStyle): Box | null {
  if (area.width < 1.5 || area.height < 1.2) return null;
  const placed = { id: nextBoxId(tool), page, area };
  return tool === 'cover' ? { ...placed, kind: tool } : { ...placed, kind: tool, text: '', style };
}

/** Moves an area, but never off its page. */
export const movedArea = (area: PageBox, dx: number, dy: number) =>
  keptOnPage({ ...area, x: area.x + dx, y: area.y + dy });

/** What the server writes into the file: every cover, and every text that is not blank. */
export const editsOf = (boxes: Box[]) => ({
  covers: boxes.flatMap(({ kind, page, area }) => (kind === 'cover' ? [{ page, ...area }] : [])),
  texts: boxes.flatMap((box) =>
    box.kind === 'text' && box.text.trim() ? [{ page: box.page, ...box.area, text: box.text, ...box.style }] : [],
  ),
});
export type PdfEdits = ReturnType<typeof editsOf>;
