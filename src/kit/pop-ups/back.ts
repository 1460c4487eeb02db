import { ADDRESS_CHANGED, placeInHistory } from '../../lib/address-bar';
import { guardBack, hasUnsaved, turnPage } from '../../lib/leaving';
import { innermost } from './layers';

/** The place in the tab's history of the page that is shown. */
let shown: number | undefined;
/** How far Back or Forward wanted to go, while the browser returns to the page that is shown. */
let wanted = 0;
/** The next move was agreed to, and is let through. */
let isAgreed = false;
let returning: ReturnType<typeof setTimeout>;

const noteShown = () => {
  // On its way back to the page that is shown, the browser is at another one for a moment.
  if (wanted === 0) shown = placeInHistory();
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
}

function holdPage(event: PopStateEvent) {
  const steps = (placeInHistory() ?? Number.NaN) - (shown ?? Number.NaN);
  const isHeld = wanted !== 0 || innermost() !== undefined || hasUnsaved();
  if (isAgreed || !isHeld || Number.isNaN(steps)) {
    isAgreed = false;
    wanted = 0;
    return noteShown();
  }
  if (steps === 0 && wanted === 0) return; // A link has turned the page.
  event.stopImmediatePropagation();
  if (steps !== 0) {
    wanted = steps;
    // Of several quick presses, only the last one's timer runs: each would return further than the one before.
    clearTimeout(returning);
    returning = setTimeout(() => window.history.go(-steps));
    return;
  }
  const back = wanted;
  wanted = 0;
  const top = innermost();
  if (top) return top.leave();
  turnPage(() => {
    isAgreed = true;
    window.history.go(back);
  });
}
