import { expect, it } from 'vitest';
import type { TeamMember } from '../state/data';
import { eligibleMembers } from './members';

it('offers as an approver whoever has an account and has not left', () => {
  const members = [
    { id: '4', name: 'Ana', status: 'Active' },
    { id: '5', name: 'Ben', status: 'Invited' },
    { id: '6', name: 'Cleo', status: 'Disabled' },
    { id: 'sample-7', name: 'Dan', status: 'Active' },
  ] as TeamMember[];
  expect(eligibleMembers(members).map(({ name }) => name)).toEqual(['Ana', 'Ben']);
});
