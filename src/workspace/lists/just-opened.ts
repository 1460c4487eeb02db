import { isEqual } from '../../lib/is-equal';
import { isDetailOpen } from '../place/place';
import type { ListName, State } from '../state';

const screenOf = ({ place }: State) => [place.nav, place.moneyTab, place.moneyDirectory];

const isTemplateOpen = ({ place }: State) => place.nav === 'settings' && place.openTemplateId !== null;

/** Whether a record is open from which a way leads back to its list. */
const isRecordOpen = (state: State) => isDetailOpen(state.place) || isTemplateOpen(state);

/** The lists that the open dialog offers to choose from. "New project" reads its clients by itself. */
function offeredIn({ smartCreate, invoicePanel, billRequestDialog, newDocument, searchOpened }: State): ListName[] {
  if (searchOpened) return ['works', 'directory', 'invoices', 'bills'];
  const isDialogOpen = smartCreate || invoicePanel || billRequestDialog || newDocument;
  return isDialogOpen ? ['works', 'directory', 'templates'] : [];
}

/** The lists that a screen or a dialog may show which has opened, or come back into sight, since `before`. */
export function listsJustOpened(state: State, before: State): ListName[] {
  const isOtherScreen = !isEqual(screenOf(state), screenOf(before));
  const isBackAtList = isRecordOpen(before) && !isRecordOpen(state);
  // If a colleague has deleted the open template, reading that would take its half-filled form away.
  const isBackInSight = state.timesBackInSight !== before.timesBackInSight && !isTemplateOpen(state);
  if (isOtherScreen || isBackAtList || isBackInSight) return Object.keys(state.lists) as ListName[];
  const wasDialogOpen = offeredIn(before).length > 0;
  return wasDialogOpen ? [] : offeredIn(state);
}
