import type { ReactNode, SVGProps } from 'react';

export type IconProps = Omit<SVGProps<SVGSVGElement>, 'ref'> & { size?: number; title?: string };

/** Icons are sized in rem, so that they grow with the browser's text size. */
export const length = (size: number) => `${size / 16}rem`;

/** Screen readers skip an icon unless it has a `title` or an `aria-label`. */
export function Frame({ size = 18, title, style, children, ...rest }: IconProps) {
  const named = Boolean(title || rest['aria-label']);
  return (
    <svg
      // Safari refuses these lengths as attributes.
      style={{ width: length(size), height: length(size), ...style }}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth={1.75}
      strokeLinecap="round"
      strokeLinejoin="round"
      role={named ? 'img' : undefined}
      aria-hidden={named ? undefined : true}
      {...rest}
    >
      {title && <title>{title}</title>}
      {children}
    </svg>
  );
}

/** Makes an icon of a drawing on the 24-unit frame. The annotation lets the bundler drop icons that are not used. */
/* @__NO_SIDE_EFFECTS__ */
export function icon(drawing: ReactNode) {
  return (props: IconProps) => <Frame {...props}>{drawing}</Frame>;
}
