import type { ComponentProps } from 'react';
import { Link as RouterLink } from 'react-router';

/** Ends the path with a slash. Without one, the router finds no data file of a pre-built page and shows an error. */
const withSlash = (to: string) => to.replace(/^(\/[^?#]*[^/?#])(?=$|[?#])/, '$1/');

/** A link to a page of the site that opens without a page load. */
export const Link = ({ to, ...rest }: Omit<ComponentProps<typeof RouterLink>, 'to'> & { to: string }) => (
  <RouterLink to={withSlash(to)} {...rest} />
);
