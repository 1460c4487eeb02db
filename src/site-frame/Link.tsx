import type { ComponentProps, MouseEvent } from 'react';
import { Link as RouterLink, useNavigate } from 'react-router';
import { isMobileBuild, SITE_HOST } from '../lib/build-settings';
import { hasUnsaved, turnPage } from '../lib/leaving';

/** Ends the path with a slash. Without one, the router finds no data file of a pre-built page and shows an error. */
const withSlash = (to: string) => to.replace(/^(\/[^?#]*[^/?#])(?=$|[?#])/, '$1/');

/** A link to a page of the site that opens without a page load, once what is unsaved here may be left. */
export function Link({ to, onClick, ...rest }: Omit<ComponentProps<typeof RouterLink>, 'to'> & { to: string }) {
  const navigate = useNavigate();
  const follow = (event: MouseEvent<HTMLAnchorElement>) => {
    onClick?.(event);
    if (!hasUnsaved() || event.ctrlKey || event.metaKey || event.shiftKey || event.altKey) return;
    event.preventDefault();
    turnPage(() => void navigate(withSlash(to)));
  };
  return <RouterLink to={withSlash(to)} onClick={follow} {...rest} />;
}

/** The phone app has no tabs, and its own address opens in no browser: there, the link leads to the public site. */
const ORIGIN = isMobileBuild ? `https://${SITE_HOST}` : '';

/** A link to a page of the site for pages with a form: it opens in a new tab, so that nothing typed is lost. */
export const NewTabLink = ({ to, ...rest }: Omit<ComponentProps<'a'>, 'href'> & { to: string }) => (
  <a href={ORIGIN + withSlash(to)} target="_blank" rel="noopener" {...rest} />
);
