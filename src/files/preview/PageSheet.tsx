import type { ComponentProps } from 'react';

type PageSheetProps = ComponentProps<'div'> & {
  /** The address of the page's image. Without it, the sheet is blank and has the shape of US Letter. */
  image: string | undefined;
  alt: string;
  /** The text on the blank sheet. */
  placeholder?: string;
  /** Receives the page's height divided by its width, once the image has loaded. */
  onShape?: (shape: number) => void;
};

/**
 * One page of a document, as wide as its column. Children are placed on it with `absolute` and `boxStyle`, and can
 * size their text in percent of the page's width with the unit `cqw`.
 */
export const PageSheet = ({ image, alt, placeholder, onShape, className = '', children, ...sheet }: PageSheetProps) => (
  <div
    className={`@container relative w-full bg-paper text-paper-ink shadow-card ring-1 ring-paper-line ${className}`}
    {...sheet}
  >
    {image ? (
      <img
        src={image}
        alt={alt}
        draggable={false}
        onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) => {
          if (naturalWidth > 0 && naturalHeight > 0) onShape?.(naturalHeight / naturalWidth);
        }}
        // The sheet keeps the shape of the blank one until the image has a size, so that the column does not jump.
        className="pointer-events-none block aspect-[auto_8.5/11] w-full select-none"
      />
    ) : (
      <div className="flex aspect-[8.5/11] select-none items-center justify-center text-paper-ink-2 text-sm">
        {placeholder}
      </div>
    )}
    {children}
  </div>
);
