import { useEffectEvent, useInsertionEffect } from 'react';
import { addUnsaved } from '../lib/leaving';
import { askConfirm } from './pop-ups/ask';
import { watchBack } from './pop-ups/back';

/** Asks before unsaved work is dropped, and resolves to whether the person leaves it. */
export const askToLeave = (message = 'What you have not saved here will be lost.') =>
  askConfirm({ title: 'Leave without saving?', message, confirmLabel: 'Leave', tone: 'accent' });

/**
 * While something on a screen is unsaved, the menu, Back and the browser ask before the screen is left. `leave` replaces
 * the question, for a screen that saves by itself: it resolves to whether the screen may be left.
 *
 *     useUnsaved(isChanged && !busy);
 */
export function useUnsaved(isUnsaved: boolean, leave: () => Promise<boolean> = askToLeave, isInDialog = false) {
  const mayLeave = useEffectEvent(() => leave());
  // Other effects end while a two-step check hides the page, which can be left from there too.
  useInsertionEffect(() => {
    if (!isUnsaved) return;
    watchBack();
    return addUnsaved(() => mayLeave(), isInDialog);
  }, [isUnsaved, isInDialog]);
}
