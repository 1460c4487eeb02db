import { ADDRESS_CHANGED, placeInHistory } from '../../lib/address-bar';
import { isMobileBuild } from '../../lib/build-settings';
import { BACK_ON_FIRST_PAGE, guardBack, hasUnsaved, turnPage } from '../../lib/leaving';
import { innermost } from './layers';

/** The place in the tab's history of the page that is shown. */
let shown: number | undefined;
/** How far Back or Forward wanted to go, and the timer that returns the browser to the page that is shown. */
type HeldPress = { steps: number; returning: ReturnType<typeof setTimeout> };
let held: HeldPress | undefined;
/** The next move was agreed to, and is let through. */
let isAgreed = false;

const noteShown = () => {
  // On its way back to the page that is shown, the browser is at another one for a moment.
  if (!held) shown = placeInHistory();
};

/**
 * Call when a layer opens or something is unsaved. Back then closes the innermost layer in place of turning the page, or
 * asks about what is unsaved.
 */
export function watchBack() {
  noteShown();
  guardBack(holdPage);
  // Adding a listener again changes nothing.
  window.addEventListener(ADDRESS_CHANGED, noteShown);
  if (isMobileBuild) window.addEventListener(BACK_ON_FIRST_PAGE, closeInnermost);
}

function closeInnermost(event: Event) {
  const top = innermost();
  if (!top) return;
  event.preventDefault();
  top.leave();
}

function holdPage(event: PopStateEvent) {
  const place = placeInHistory();
  const isFree = !held && !innermost() && !hasUnsaved();
  if (isAgreed || isFree || place === undefined || shown === undefined) {
    isAgreed = false;
    held = undefined;
    return noteShown();
  }
  const steps = place - shown;
  // Of several quick presses, only the last one's timer runs: each would return further than the one before.
  clearTimeout(held?.returning);
  if (steps !== 0) {
    event.stopImmediatePropagation();
    held = { steps, returning: setTimeout(() => window.history.go(-steps)) };
    return;
  }
  // A link within the workspace raises this event too, once its page is shown.
  if (!held) return;
  event.stopImmediatePropagation();
  const { steps: wanted } = held;
  held = undefined;
  answerPress(wanted);
}

/** Closes the innermost layer or, without one, goes where the press wanted to go once that is agreed to. */
function answerPress(steps: number) {
  const top = innermost();
  if (top) return top.leave();
  turnPage(() => {
    isAgreed = true;
    window.history.go(steps);
  });
}
