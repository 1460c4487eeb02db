import { writeAddress } from '../../lib/address-bar';
import type { Workspace } from '../state';
import { buildWorkspacePath, parseWorkspacePath } from './path';
import { type Place, START } from './place';
import { buildWorkspaceQuery, readEntryQuery, readQuery } from './query';
import { settle } from './settle';
import type { Step } from './steps';

/** The place that an address names. What it says nothing of stays as it was. */
export function placeAt(address: URL, before: Place): Place {
  const place = { ...before, settingsList: false, ...parseWorkspacePath(address.pathname) };
  return { ...place, ...readQuery(address, place) };
}

/** The place with which the page begins. */
export const firstPlace = (address: URL): Place => placeAt(address, { ...START, ...readEntryQuery(address) });

/** A person comes back from another company's page: the screen that sent them there has yet to read what it says. */
function isReturn(path: string, { pathname, searchParams: query }: URL) {
  // No other screen reads it: there it would only keep that screen's own selection out of the address.
  if (buildWorkspacePath(parseWorkspacePath(pathname)) !== path) return false;
  return (
    /\/(return|refresh)$/.test(pathname) ||
    query.has('state') ||
    query.has('session_id') ||
    (path.endsWith('/integrations') && (query.has('slack') || query.has('google')))
  );
}

/** The address of a place, seen from the one that the page has now. */
export function addressOf(place: Place, now: URL): string {
  const path = buildWorkspacePath(place);
  return path + (isReturn(path, now) ? now.search : buildWorkspaceQuery(place, now.search));
}

const here = () => new URL(window.location.href);

function move(w: Workspace, steps: Step[], how: 'push' | 'replace') {
  const before = w.getState();
  // The same place stays the same object: a phone's open sheet takes another one for a step and closes.
  const place: Place = steps.length > 0 ? Object.assign({}, before.place, ...steps) : before.place;
  w.setState({ place: settle({ ...before, place }) });
  const address = here();
  const path = addressOf(w.getState().place, address);
  if (path !== address.pathname + address.search) writeAddress(path, how);
}

/** A step that the person takes: Back undoes it. */
export const go = (w: Workspace, ...steps: Step[]) => goFromRow(w, null, ...steps);

/** The same from a row of a list, to which Back then leads again. */
export function goFromRow(w: Workspace, fromRow: string | null, ...steps: Step[]) {
  move(w, steps, 'push');
  w.setState({ fromRow });
}

/** What the workspace puts right by itself adds nothing to the history, else Back would lead into it again and again. */
export const correct = (w: Workspace, ...steps: Step[]) => move(w, steps, 'replace');

/** The address at which a workspace was last stopped. */
const leftAt = new WeakMap<Workspace, string>();

/** Follows Back, Forward and links from elsewhere on the page. */
export function watchAddress(w: Workspace): () => void {
  const follow = () => {
    // The page outside the workspace is the router's business.
    if (/^\/app(\/|$)/.test(window.location.pathname)) correct(w, placeAt(here(), w.getState().place));
  };
  // A notice may have been opened while a check stood in front of the workspace.
  if ((leftAt.get(w) ?? window.location.href) === window.location.href) correct(w);
  else follow();
  window.addEventListener('popstate', follow);
  return () => {
    leftAt.set(w, window.location.href);
    window.removeEventListener('popstate', follow);
  };
}
