import { isDialogOpen } from '../../kit/pop-ups/layers';
import type { Workspace } from '../state';

/**
 * Call when something slow begins. The returned function tells whether the person has since gone elsewhere or opened a
 * dialog. Then the end of the slow work must not take them away: a notice is enough.
 */
export function watchMovingOn(w: Workspace): () => boolean {
  const { place } = w.getState();
  return () => w.getState().place !== place || isDialogOpen();
}
