import { chatOn, isMember } from '../person';
import type { State } from '../state';
import type { Place } from './place';

/** The place, corrected to what this person may see. */
export function settle(state: State): Place {
  const { place, server, chat } = state;
  // A wizard that stayed open behind another screen would start a second draft when it is shown again.
  if (place.expenseWizard && (place.nav !== 'money' || place.moneyTab !== 'payables' || place.selectedExpenseId)) {
    return settle({ ...state, place: { ...place, expenseWizard: null } });
  }
  // Vendors have the bell too, and its "View more" leads to the notifications.
  if (isMember(state) || place.nav === 'notifications') return place;
  if (place.nav === 'settings') {
    // Vendors may open My Account too, because the two-step reminder links to it.
    const isTheirs = place.settingsSection === 'Payment methods' || place.settingsSection === 'My Account';
    const settled = isTheirs && place.settingsPanel === 'main';
    return settled ? place : { ...place, settingsSection: 'Payment methods', settingsPanel: 'main' };
  }
  // A link into the chat is kept until the chat's availability is known.
  if (place.nav === 'chat' && (chatOn(state) || (server && !chat.loaded))) return place;
  const tabExists = place.moneyTab === 'bills' || place.moneyTab === 'payables';
  return place.nav === 'money' && tabExists ? place : { ...place, nav: 'money', moneyTab: 'bills' };
}
