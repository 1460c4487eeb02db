import { PlovrinLogo } from '../kit/PlovrinLogo';
import { BRAND_NAME } from '../lib/build-settings';
import { Link, NewTabLink } from './Link';

type BrandLinkProps = { size?: 'sm' | 'md'; priority?: boolean; inNewTab?: boolean };

/** The mark and the name, leading to the front page. */
export function BrandLink({ size = 'md', priority, inNewTab }: BrandLinkProps) {
  const To = inNewTab ? NewTabLink : Link;
  return (
    <To to="/" className="tap inline-flex shrink-0 items-center gap-2.5 rounded-md font-semibold text-base text-ink">
      <PlovrinLogo size={size} priority={priority} alt="" />
      {BRAND_NAME}
    </To>
  );
}
