import { chatOn, navigationShell } from '../person';
import type { State } from '../state';
import type { Place } from './place';

/** The place, corrected to what this person may see. */
export function settle(state: State): Place {
  const { place, server, chat } = state;
  if (navigationShell(state) === 'workspace') return place;
  if (place.nav === 'settings') {
    // Two-step verification is set up under My Account: its reminder leads there.
    const isTheirs = place.settingsSection === 'Payment methods' || place.settingsSection === 'My Account';
    const settled = isTheirs && place.settingsPanel === 'main';
    return settled ? place : { ...place, settingsSection: 'Payment methods', settingsPanel: 'main' };
  }
  // While nobody knows yet whether there is a chat, a link into it must not lead away.
  if (place.nav === 'chat' && (chatOn(state) || (server && !chat.loaded))) return place;
  const tabExists = place.moneyTab === 'bills' || place.moneyTab === 'payables';
  return place.nav === 'money' && tabExists ? place : { ...place, nav: 'money', moneyTab: 'bills' };
}
