import { BRAND_LOGO_SRC, BRAND_NAME } from '../lib/build-settings';

const SIZES = { sm: 24, md: 28, lg: 32 };
const CORNERS = { md: 'rounded-md', lg: 'rounded-lg' };

type PlovrinLogoProps = {
  size?: keyof typeof SIZES;
  rounded?: keyof typeof CORNERS;
  className?: string;
  /** Loads the image eagerly, for a logo that is visible on the first paint. */
  priority?: boolean;
  /** Pass an empty `alt` beside the written brand name, or screen readers read the name twice. */
  alt?: string;
};

export const PlovrinLogo = ({
  size = 'md',
  rounded = 'md',
  className = '',
  priority = false,
  alt = BRAND_NAME,
}: PlovrinLogoProps) => (
  <img
    src={BRAND_LOGO_SRC}
    alt={alt}
    width={SIZES[size]}
    height={SIZES[size]}
    loading={priority ? 'eager' : 'lazy'}
    fetchPriority={priority ? 'high' : undefined}
    className={`aspect-square shrink-0 object-cover ${CORNERS[rounded]} ${className}`}
  />
);
