import { ADMIN } from '../site-frame/admin-addresses';

/** Where an earlier address of the console leads now. Any other path gives null. */
export function movedTo(pathname: string) {
  const path = pathname.replace(/\/$/, '');
  if (path === '/signups') return ADMIN.signups;
  if (path === '/newsletter/admin') return ADMIN.issues;
  return /^\/newsletter\/(subscribers|issues(\/\w+)?)$/.test(path) ? ADMIN.home + path : null;
}
