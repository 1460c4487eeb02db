import type { Workspace } from '../state';
import { go } from './go';
import type { Step } from './steps';

const gathered: Step[] = [];

/** Makes one history entry of all that one press reports. A filter chip, for one, sets both filters. */
export function goTogether(w: Workspace, step: Step) {
  if (gathered.push(step) === 1) queueMicrotask(() => go(w, ...gathered.splice(0)));
}
