/*
 * Checks which roles chatPeople offers when the person may or may not chat with outsiders.
 */
import { expect, it } from 'vitest';
import { openWorkspace, standIn } from '../../../tests/open-workspace';
import { chatPeople } from './chat-people';

it.each([
  ['colleagues and vendors', ['use_chat', 'chat_with_outsiders'], ['Administrator', 'Business', 'Finance', 'Vendor']],
  ['colleagues only', ['use_chat'], ['Administrator', 'Business', 'Finance']],
])('offers %s for a chat', async (_, permissions, roles) => {
  standIn.people.find('vendor+ana@x.co');
  const { w } = await openWorkspace('ana@x.co', '/app');
  const { server, data } = w.getState();
  // Replaces the permissions in place, so it has to come before the first call of chatPeople
  // below.
  Object.assign(server?.me.user ?? {}, { permissions });
  // Chat ids are numbers and member ids are strings, so they are turned into strings to be
  // compared.
  const offered = new Set(chatPeople(w.getState()).map(({ id }) => `${id}`));
  const rolesOffered = data.teamMembers.filter(({ id }) => offered.has(id)).map(({ role }) => role);
  // Several members may share a role, hence the set; the sorting is why the expected roles stand
  // in alphabetical order.
  expect([...new Set(rolesOffered)].sort()).toEqual(roles);
});
