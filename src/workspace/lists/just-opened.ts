import { isEqual } from '../../lib/is-equal';
import type { ListName, State } from '../state';

const screenOf = ({ place }: State) => [place.nav, place.moneyTab, place.moneyDirectory];

/** The lists that the open dialog offers to choose from. "New project" reads its clients by itself. */
function offeredIn({ smartCreate, invoicePanel, billRequestDialog, newDocument, searchOpened }: State): ListName[] {
  if (searchOpened) return ['works', 'directory', 'invoices', 'bills'];
  const isDialogOpen = smartCreate || invoicePanel || billRequestDialog || newDocument;
  return isDialogOpen ? ['works', 'directory', 'templates'] : [];
}

/** The lists that a screen or a dialog may show which has opened since `before`. */
export function listsJustOpened(state: State, before: State): ListName[] {
  const isOtherScreen = !isEqual(screenOf(state), screenOf(before));
  if (isOtherScreen) return Object.keys(state.lists) as ListName[];
  const wasDialogOpen = offeredIn(before).length > 0;
  return wasDialogOpen ? [] : offeredIn(state);
}
