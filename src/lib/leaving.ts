/** What is unsaved on the page, the latest last. Each may ask the person, and resolves to whether it may be left. */
const unsaved: (() => Promise<boolean>)[] = [];

export const hasUnsaved = () => unsaved.length > 0;

const askInBrowser = (event: Event) => event.preventDefault();

/** Until the returned function is called, `turnPage` and the browser ask before the page is left. */
export function addUnsaved(mayLeave: () => Promise<boolean>) {
  unsaved.push(mayLeave);
  window.addEventListener('beforeunload', askInBrowser);
  return () => {
    unsaved.splice(unsaved.indexOf(mayLeave), 1);
    if (!hasUnsaved()) window.removeEventListener('beforeunload', askInBrowser);
  };
}

type BackGuard = (event: PopStateEvent) => void;
let guard: BackGuard | undefined;
export function guardBack(hold: BackGuard) {
  guard = hold;
}
// A window tells its listeners in the order of their adding, and this file is loaded before the router starts. A later
// listener would hear of Back only when the screen with its unsaved work is gone.
if (typeof window !== 'undefined') window.addEventListener('popstate', (event) => guard?.(event));

/** Turns the page, but only once everything unsaved on it may be left. */
export function turnPage(turn: () => void) {
  if (!hasUnsaved()) return turn();
  void mayLeaveAll().then((mayLeave) => mayLeave && turn());
}

async function mayLeaveAll() {
  for (const mayLeave of unsaved.toReversed()) if (!(await mayLeave())) return false;
  return true;
}
