/** A place on a page, in percent of its width and height from the top left corner. */
export type PagePoint = { x: number; y: number };
export type PageBox = PagePoint & { width: number; height: number };

export const clampToRange = (value: number, lowest: number, highest: number) =>
  Math.min(highest, Math.max(lowest, value));

/** The box at the nearest place where all of it lies on the page. */
export const keptOnPage = <Box extends PageBox>(box: Box): Box => ({
  ...box,
  x: clampToRange(box.x, 0, 100 - box.width),
  y: clampToRange(box.y, 0, 100 - box.height),
});

/** The pointer's place on a page, held within its edges. A page without a size gives null. */
export function pointerToPagePercent(
  page: Pick<Element, 'getBoundingClientRect'>,
  { clientX, clientY }: Pick<MouseEvent, 'clientX' | 'clientY'>,
): PagePoint | null {
  const { left, top, width, height } = page.getBoundingClientRect();
  if (!width || !height) return null;
  return {
    x: clampToRange(((clientX - left) / width) * 100, 0, 100),
    y: clampToRange(((clientY - top) / height) * 100, 0, 100),
  };
}

/** How far each arrow key moves a box, in percent of the page. */
export const ARROW_STEPS: Record<string, [dx: number, dy: number] | undefined> = {
  ArrowLeft: [-0.5, 0],
  ArrowRight: [0.5, 0],
  ArrowUp: [0, -0.5],
  ArrowDown: [0, 0.5],
};

/** The style that places an `absolute` child of a `PageSheet`. */
export const boxStyle = ({ x, y, width, height }: PageBox) => ({
  left: `${x}%`,
  top: `${y}%`,
  width: `${width}%`,
  height: `${height}%`,
});
