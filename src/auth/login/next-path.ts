import { routable } from '../../lib/address-bar';

/** The path to open after sign-in. Anything outside the workspace is replaced by /app. */
export const safeNextPath = (next: string | null | undefined) =>
  next && /^\/app(?:[/?#]|$)/.test(next) && !next.includes('\\') ? routable(next) : '/app';

export const nextFromLocation = ({ pathname, search }: Pick<Location, 'pathname' | 'search'>) => pathname + search;

/** The path of the login page, with a `next` parameter that leads back to the given location. */
export function loginPath(location: Pick<Location, 'pathname' | 'search'>) {
  const next = nextFromLocation(location);
  return /^\/app\/?$/.test(next) ? '/login/' : `/login/?next=${encodeURIComponent(next)}`;
}
