import type { ChatPerson } from '../../chat/chat-types';
import { derived } from '../derived';
import { chatOn, personMay } from '../person';
import type { State } from '../state';

/** Whether the person has chat only because somebody added them to a conversation. */
export const chatOutsider = (state: State) => chatOn(state) && !personMay(state, 'use_chat');

/** The members whom the person may add to a conversation. */
export const chatPeople = derived(
  [({ data }) => data.teamMembers, (state) => personMay(state, 'chat_with_outsiders')],
  (members, withVendors): ChatPerson[] =>
    members
      .filter(({ id, status, role }) => /^\d+$/.test(id) && status !== 'Disabled' && (withVendors || role !== 'Vendor'))
      .map(({ id, name, email, role }) => ({ id: Number(id), name, email, external: role === 'Vendor' })),
);
