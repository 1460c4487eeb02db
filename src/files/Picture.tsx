import { type ComponentProps, useState } from 'react';
import { FileTextIcon } from '../kit/icons';

/** A file's name in place of its picture. */
export const NamedTile = ({ name }: { name: string }) => (
  <span className="flex flex-col items-center justify-center gap-1.5 px-2 py-4 text-center text-xs">
    <FileTextIcon size={20} className="shrink-0 text-ink-3" />
    <span className="line-clamp-3 [overflow-wrap:anywhere]">{name}</span>
  </span>
);

/** A file's picture, or its name where the browser can't draw it: outside Safari, an iPhone's photo or a TIFF. */
export function Picture({ src, alt, ...rest }: ComponentProps<'img'> & { alt: string }) {
  const [failed, setFailed] = useState<string>();
  if (src && src === failed) return <NamedTile name={alt} />;
  return <img src={src} alt={alt} onError={() => setFailed(src)} {...rest} />;
}
