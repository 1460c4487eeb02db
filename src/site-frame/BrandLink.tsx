import { PlovrinLogo } from '../kit/PlovrinLogo';
import { BRAND_NAME } from '../lib/build-settings';
import { Link } from './Link';

/** The mark and the name, leading to the front page. */
export const BrandLink = ({ size = 'md', priority }: { size?: 'sm' | 'md'; priority?: boolean }) => (
  <Link to="/" className="tap inline-flex shrink-0 items-center gap-2.5 rounded-md font-semibold text-base text-ink">
    <PlovrinLogo size={size} priority={priority} alt="" />
    {BRAND_NAME}
  </Link>
);
