/** Where a signed-in person goes on: only into the workspace, whatever the address asks for. */
export const safeNextPath = (next: string | null | undefined) =>
  next && /^\/app(?:[/?#]|$)/.test(next) && !next.includes('\\') ? next : '/app';

export const nextFromLocation = ({ pathname, search }: Pick<Location, 'pathname' | 'search'>) => pathname + search;

/** The login page that leads back to where the person was. */
export function loginPath(location: Pick<Location, 'pathname' | 'search'>) {
  const next = nextFromLocation(location);
  return /^\/app\/?$/.test(next) ? '/login/' : `/login/?next=${encodeURIComponent(next)}`;
}
