// An object address has this site's origin. Bytes from outside that a browser read as HTML or SVG would run their
// scripts as the signed-in person, so every object address is made here.

const PDF = 'application/pdf';
const RASTER_PICTURE = /^image\/(png|jpeg|gif|webp|avif|bmp|heic|heif|tiff)$/;

/** The type under which a frame, window or tab may show a file. Null for a file that may only be saved. */
export function shownTypeOf(file: { type: string; name?: string }, name = file.name ?? ''): string | null {
  const type = file.type.replace(/;.*/s, '').trim().toLowerCase();
  if (type === PDF || RASTER_PICTURE.test(type)) return type;
  return /\.pdf$/i.test(name) ? PDF : null;
}

/** An object address that shows a PDF or a raster picture, and saves anything else. The caller revokes it. */
export const objectAddress = (file: Blob, name?: string) =>
  URL.createObjectURL(new Blob([file], { type: shownTypeOf(file, name) ?? 'application/octet-stream' }));

/** An object address that revokes itself after `lifetime` milliseconds. */
export function passingAddress(file: Blob, name: string | undefined, lifetime: number): string {
  const address = objectAddress(file, name);
  setTimeout(() => URL.revokeObjectURL(address), lifetime);
  return address;
}
