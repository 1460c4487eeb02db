type Unsaved = {
  /** May ask the person, and resolves to whether the unsaved work may be left. */
  mayLeave: () => Promise<boolean>;
  isInDialog: boolean;
};

/** What is unsaved on the page, the latest last. */
const unsaved: Unsaved[] = [];

export const hasUnsaved = () => unsaved.length > 0;

/** What would be lost if the page were closed or loaded anew. */
const atStake = new Set<object>();
/** Until when the browser may tell of a mail link, which opens beside the page, as if the page were left. */
let mailUntil = 0;
const askInBrowser = (event: Event) => {
  if (Date.now() > mailUntil) event.preventDefault();
};
const noteMail = ({ target }: Event) => {
  if (target instanceof Element && target.closest('a[href^="mailto:"]')) mailUntil = Date.now() + 1000;
};

/** While anything is at stake, the browser asks before it closes the page or loads it anew. */
export function setAtStake(what: object, isAtStake: boolean) {
  if (isAtStake) atStake.add(what);
  else atStake.delete(what);
  if (atStake.size > 0) window.addEventListener('beforeunload', askInBrowser);
  else window.removeEventListener('beforeunload', askInBrowser);
}
export const isAnythingAtStake = () => atStake.size > 0;
/** For whoever has deleted their account or organization: what they have typed there can't be sent any more. */
export function giveUpAll() {
  for (const what of atStake) setAtStake(what, false);
}

/** Until the returned function is called, `turnPage` and the browser ask before the page is left. */
export function addUnsaved(mayLeave: Unsaved['mayLeave'], isInDialog = false) {
  const own = { mayLeave, isInDialog };
  unsaved.push(own);
  setAtStake(own, true);
  return () => {
    unsaved.splice(unsaved.indexOf(own), 1);
    setAtStake(own, false);
  };
}

/** Raised on the window when Android's Back is pressed on the app's first page. Without `preventDefault`, the app hides. */
export const BACK_ON_FIRST_PAGE = 'plovrin:back';

type BackGuard = (event: PopStateEvent) => void;
let guard: BackGuard | undefined;
export function guardBack(hold: BackGuard) {
  guard = hold;
}
// A window tells its listeners in the order of their adding, and this file is loaded before the router starts. A later
// listener would hear of Back only when the screen with its unsaved work is gone.
if (typeof window !== 'undefined') {
  window.addEventListener('popstate', (event) => guard?.(event));
  window.addEventListener('click', noteMail, true);
}

/** Turns the page, but only once everything unsaved on it may be left. */
export const turnPage = (turn: () => void) => turnOnceLeft(unsaved, turn);

/** Like `turnPage`, for steps that a dialog may take itself: it goes on from its own save before it has closed. */
export const turnScreen = (turn: () => void) =>
  turnOnceLeft(
    unsaved.filter(({ isInDialog }) => !isInDialog),
    turn,
  );

function turnOnceLeft(left: Unsaved[], turn: () => void) {
  if (left.length === 0) return turn();
  void mayLeaveAll(left).then((mayLeave) => mayLeave && turn());
}

async function mayLeaveAll(left: Unsaved[]) {
  for (const { mayLeave } of left.toReversed()) if (!(await mayLeave())) return false;
  return true;
}
