import { writeAddress } from '../../lib/address-bar';
import { turnScreen } from '../../lib/leaving';
import type { Workspace } from '../state';
import { isReturnPath, readRequest } from './entry';
import { buildWorkspacePath, parseWorkspacePath } from './path';
import { type Place, START } from './place';
import { buildWorkspaceQuery, readEntryQuery, readQuery } from './query';
import { settle } from './settle';
import type { Step } from './steps';

/** What no address tells. The way back would otherwise name the page from which another record was opened. */
const UNTOLD = { settingsList: false, moneyDirectory: null, previewBack: null };

/** The place that an address names. Other sections' fields keep their value from `before`. */
export function placeAt(address: URL, before: Place): Place {
  const place = { ...before, ...UNTOLD, ...parseWorkspacePath(address.pathname) };
  return { ...place, ...readQuery(address, place) };
}

/** The initial place of a page opened at `address`. */
export const firstPlace = (address: URL): Place => placeAt(address, { ...START, ...readEntryQuery(address) });

/** Whether the address is a return from an external service, with a query that the screen has yet to read. */
function isReturn(path: string, { pathname, searchParams: query }: URL) {
  // Only the returning screen reads that query. On other screens it would keep their own query out of the address.
  if (buildWorkspacePath(parseWorkspacePath(pathname)) !== path) return false;
  return (
    isReturnPath(pathname) ||
    query.has('state') ||
    query.has('session_id') ||
    (path.endsWith('/integrations') && ['slack', 'google', 'quickbooks'].some((key) => query.has(key)))
  );
}

/** The address of a place, given the page's current address. */
export function addressOf(place: Place, now: URL): string {
  const path = buildWorkspacePath(place);
  return path + (isReturn(path, now) ? now.search : buildWorkspaceQuery(place, now.search));
}

const here = () => new URL(window.location.href);

/**
 * The address at which each stopped workspace was left. A stopped workspace writes no address: after a sign-out, the
 * end of a slow creation would otherwise change the address of the next person's page.
 */
const leftAt = new WeakMap<Workspace, string>();

function move(w: Workspace, steps: Step[], how: 'push' | 'replace', fromRow = w.getState().fromRow) {
  const before = w.getState();
  // Without steps the place keeps its identity: a new object would close the phone's open sheet.
  const place: Place = steps.length > 0 ? Object.assign({}, before.place, ...steps) : before.place;
  w.setState({ place: settle({ ...before, place }), fromRow });
  const address = here();
  const path = addressOf(w.getState().place, address);
  if (path !== address.pathname + address.search && !leftAt.has(w)) writeAddress(path, how);
}

/** Navigates and adds a history entry. */
export const go = (w: Workspace, ...steps: Step[]) => goFromRow(w, null, ...steps);

/** Like `go`, and remembers the list row that Back should return to. */
export function goFromRow(w: Workspace, fromRow: string | null, ...steps: Step[]) {
  const { place } = w.getState();
  const to: Place = Object.assign({}, place, ...steps);
  const turn = () => move(w, steps, 'push', fromRow);
  if (SCREEN_FIELDS.some((field) => to[field] !== place[field])) turnScreen(turn);
  else turn();
}

/** A change of one of these fields takes the current screen away, with what is unsaved on it. */
const SCREEN_FIELDS = [
  'nav',
  'settingsPanel',
  'settingsSection',
  'openTemplateId',
  'moneyTab',
  'moneyDirectory',
  'selectedExpenseId',
  'expenseWizard',
] as const;

/** Navigates without adding a history entry. For automatic corrections, which would otherwise trap Back in a loop. */
export const correct = (w: Workspace, ...steps: Step[]) => move(w, steps, 'replace');

/** Follows Back, Forward and links from elsewhere on the page. */
export function watchAddress(w: Workspace): () => void {
  const follow = () => {
    // Addresses outside /app are handled by the router.
    if (!/^\/app(\/|$)/.test(window.location.pathname)) return;
    w.setState(({ entry }) => ({ entry: { ...entry, ...readRequest(here()) } }));
    correct(w, placeAt(here(), w.getState().place));
  };
  // The address may have changed while a two-step check paused the workspace, for example by a click on a notice.
  const isSameAddress = (leftAt.get(w) ?? window.location.href) === window.location.href;
  leftAt.delete(w);
  if (isSameAddress) correct(w);
  else follow();
  window.addEventListener('popstate', follow);
  return () => {
    leftAt.set(w, window.location.href);
    window.removeEventListener('popstate', follow);
  };
}
