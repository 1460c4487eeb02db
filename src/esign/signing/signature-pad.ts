type Point = { x: number; y: number };

const INK = '#0f172a';
const LINE_WIDTH = 2.2;

/** Makes a canvas a drawing pad, which starts with `image` if there is one. `onInk` tells when it is no longer empty. */
export function openPad(canvas: HTMLCanvasElement, image: string | undefined, onInk: () => void) {
  // The client size ignores the dialog's opening animation, which scales the bounding box.
  const { clientWidth: width, clientHeight: height } = canvas;
  const ratio = window.devicePixelRatio || 1;
  canvas.width = Math.floor(width * ratio);
  canvas.height = Math.floor(height * ratio);
  const pen = canvas.getContext('2d');
  if (!pen) return;
  pen.scale(ratio, ratio);
  Object.assign(pen, { lineCap: 'round', lineJoin: 'round', strokeStyle: INK, fillStyle: INK, lineWidth: LINE_WIDTH });

  const listening = new AbortController();
  const { signal } = listening;
  let stroke: { pointerId: number; last: Point } | undefined;

  // The canvas is stretched when the phone is turned, and the ink must still come out under the finger.
  function pointOf({ clientX, clientY }: PointerEvent): Point {
    const box = canvas.getBoundingClientRect();
    return { x: ((clientX - box.left) * width) / box.width, y: ((clientY - box.top) * height) / box.height };
  }
  const begin = (event: PointerEvent) => {
    if (stroke || event.button !== 0) return;
    event.preventDefault();
    canvas.setPointerCapture(event.pointerId);
    stroke = { pointerId: event.pointerId, last: pointOf(event) };
    // A tap leaves a dot, as over an i.
    pen.beginPath();
    pen.arc(stroke.last.x, stroke.last.y, LINE_WIDTH / 2, 0, 2 * Math.PI);
    pen.fill();
    onInk();
  };
  const draw = (event: PointerEvent) => {
    if (stroke?.pointerId !== event.pointerId) return;
    // A screen samples a finger more often than it reports it. Without those samples, quick curves have corners.
    const samples = event.getCoalescedEvents?.() ?? [];
    pen.beginPath();
    pen.moveTo(stroke.last.x, stroke.last.y);
    for (const sample of samples.length > 0 ? samples : [event]) {
      stroke.last = pointOf(sample);
      pen.lineTo(stroke.last.x, stroke.last.y);
    }
    pen.stroke();
  };
  const end = ({ pointerId }: PointerEvent) => {
    if (stroke?.pointerId === pointerId) stroke = undefined;
  };
  canvas.addEventListener('pointerdown', begin, { signal });
  canvas.addEventListener('pointermove', draw, { signal });
  for (const type of ['pointerup', 'pointercancel', 'pointerleave'] as const) {
    canvas.addEventListener(type, end, { signal });
  }

  if (image) {
    const picture = new Image();
    const show = () => {
      // The drawing comes back in the size in which it was drawn, or as large as a pad allows that is smaller by now.
      const scale = Math.min(1, canvas.width / picture.width, canvas.height / picture.height);
      const across = picture.width * scale;
      const down = picture.height * scale;
      const left = Math.round((canvas.width - across) / 2);
      const top = Math.round((canvas.height - down) / 2);
      pen.resetTransform();
      pen.drawImage(picture, left, top, across, down);
      pen.scale(ratio, ratio);
      onInk();
    };
    picture.addEventListener('load', show, { signal });
    picture.src = image;
  }
  return () => listening.abort();
}

/**
 * What is drawn on a pad, as a PNG data address. It is cut to its ink, because the signed copy fits the whole picture
 * into the field: with the empty pad around it, a signature would come out tiny.
 */
export function drawingOn(canvas: HTMLCanvasElement) {
  const { width, height } = canvas;
  const pixels = canvas.getContext('2d')?.getImageData(0, 0, width, height).data ?? [];
  let left = width;
  let top = height;
  let right = 0;
  let bottom = 0;
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const opacity = pixels[(y * width + x) * 4 + 3];
      if (!opacity) continue;
      left = Math.min(left, x);
      top = Math.min(top, y);
      right = Math.max(right, x + 1);
      bottom = Math.max(bottom, y + 1);
    }
  }
  const cut = document.createElement('canvas');
  cut.width = right - left;
  cut.height = bottom - top;
  cut.getContext('2d')?.drawImage(canvas, -left, -top);
  return cut.toDataURL('image/png');
}
