/*
 * Pins down how sharing data is converted between the API and the workspace, who sees a private
 * record, and which people a change leaves on it. The functions under test get plain values and
 * keep no state, so the cases are independent. Ids are strings here and numbers in the API, and
 * many cases turn on ids that are empty or not numeric.
 */
import { describe, expect, it } from 'vitest';
import type { TeamMember } from './data';
import {
  type AccessGrant,
  canSeeShared,
  fromApiGrants,
  grantsToSave,
  ownerDisplayLabel,
  ownerIdsOf,
  type Shareable,
  sharePeopleFor,
  toApiAccessPatch,
  toApiGrants,
  viewerIdFor,
  withAccess,
} from './sharing';

/**
 * Goes through the converter, so the tests below use grants in the workspace's form. The space
 * after Ana survives it and is trimmed only for display.
 */
const access = fromApiGrants([
  { user_id: 7, name: 'Ana ', role: 'Owner' },
  { user_id: 8, name: 'Ben', role: 'Editor' },
]);
/**
 * `Number('tm-1')` is NaN, so `toApiGrants` drops this grant.
 */
const local: AccessGrant = { userId: 'tm-1', name: 'Cleo', role: 'Access' };

it('takes people from the server and sends back those whom it knows', () => {
  expect(access).toEqual([
    { userId: '7', name: 'Ana ', role: 'Owner', owner: true },
    { userId: '8', name: 'Ben', role: 'Access' },
  ]);
  expect(toApiGrants([...access, local])).toEqual([
    { user_id: 7, role: 'Owner' },
    { user_id: 8, role: 'Access' },
  ]);
});

// The second row sends Ana only as owner, since grants marked `owner` are left out of `access`.
// The third loses every `tm-1`, which empties `access` but keeps owner 7. The fourth shows that an
// empty list of owners is sent, not omitted.
it.each([
  [{ visibility: 'public' }, { visibility: 'public' }],
  [
    { visibility: 'private', access, ownerUserId: '7' },
    { visibility: 'private', access: [{ user_id: 8, role: 'Access' }], owner_user_id: 7 },
  ],
  [
    { visibility: 'private', access: [local], ownerUserId: 'tm-1', ownerUserIds: ['7', 'tm-1'] },
    { visibility: 'private', access: [], owner_user_ids: [7] },
  ],
  [
    { visibility: 'public', ownerUserIds: [] },
    { visibility: 'public', owner_user_ids: [] },
  ],
] as const)('the change %j goes out as %j', (patch, body) => {
  // The round trip through JSON removes keys that are undefined, so the comparison sees only what
  // the body would really contain.
  expect(JSON.parse(JSON.stringify(toApiAccessPatch(structuredClone(patch) as never)))).toEqual(body);
});

it('names every owner once', () => {
  // The first spelling wins: `ana` keeps out the grant's name, which is trimmed and compared
  // without regard to case.
  expect(ownerDisplayLabel('ana', access)).toBe('ana');
  expect(ownerDisplayLabel('Dora', access)).toBe('Dora, Ana');
  expect(ownerDisplayLabel('—', [])).toBe('—');
  expect(ownerDisplayLabel('—', [], 'Nobody')).toBe('Nobody');
  // Ana's doubled grant counts once, and Ben is left out because his role is not that of an owner.
  expect(ownerIdsOf('9', [...access, ...access])).toEqual(['9', '7']);
});

describe('a private record', () => {
  const ana = { id: '7', name: 'Ana' };
  // The third viewer is also called Ana but has id 5, so neither owner 9 nor the grants for 7 and
  // 8 match. In the last row both names are empty and equal, which must not count as a match.
  it.each<[string, Shareable, typeof ana, boolean]>([
    ['shows to its owner', { ownerUserId: '7' }, ana, true],
    ['shows to people with access', { ownerUserId: '9', access }, { id: '8', name: '' }, true],
    ['hides from everybody else', { ownerUserId: '9', access }, { id: '5', name: 'Ana' }, false],
    ['goes by the owner’s id when it has one', { ownerUserId: '9', owner: 'Ana' }, { id: '', name: 'Ana' }, false],
    ['else by the name', { owner: 'Ana' }, { id: '', name: 'Ana' }, true],
    ['hides from somebody unknown', { owner: '', ownerUserId: '', access: [] }, { id: '', name: '' }, false],
  ])('%s', (_, record, viewer, shows) => {
    expect(canSeeShared({ ...record, visibility: 'private' }, viewer)).toBe(shows);
    // Without a visibility the same record is open to every viewer.
    expect(canSeeShared(record, viewer)).toBe(true);
  });
});

describe('choosing people', () => {
  const member = (id: string, name: string, status: TeamMember['status'] = 'Active'): TeamMember => ({
    id,
    name,
    status,
    email: '',
    role: 'Admin',
    department: '',
    lastActive: '',
  });
  const members = [member('3', 'Ana Lee'), member('4', 'Gone', 'Disabled'), member('5', 'Ben', 'Invited')];

  it('offers whoever can still sign in, and the person themselves first while the members are unknown', () => {
    // Ana is among the members, so her role comes from there and the `Vendor` passed for her is
    // not used.
    expect(sharePeopleFor(members, { id: '3', name: 'Ana Lee' }, 'Vendor')).toEqual([
      { id: '3', name: 'Ana Lee', role: 'Administrator' },
      { id: '5', name: 'Ben', role: 'Administrator' },
    ]);
    expect(sharePeopleFor([], { id: '3', name: 'Ana Lee' }, 'Vendor')).toEqual([
      { id: '3', name: 'Ana Lee', role: 'Vendor' },
    ]);
    expect(sharePeopleFor([], { id: '', name: '' }, 'Vendor')).toEqual([]);
  });

  it('saves the locked and the ticked people without the owner', () => {
    const people = sharePeopleFor(members, { id: '3', name: 'Ana Lee' }, 'Vendor');
    const ticked = ['3', '8'].map((userId) => ({ userId, name: '', role: 'Finance' }));
    // Id 3 is both locked and ticked but saved once. Its ticked name is empty, so the name comes
    // from `people`. Id 8 is the owner, and the empty id is dropped.
    expect(grantsToSave(['3', ''], ticked, people, '8')).toEqual([{ userId: '3', name: 'Ana Lee', role: 'Access' }]);
  });

  it('knows the person by the server’s id, else by name', () => {
    const user = { firstName: 'Ana', lastName: 'Lee' };
    expect([viewerIdFor(12, user, members), viewerIdFor(undefined, user, members)]).toEqual(['12', '3']);
    expect(viewerIdFor(undefined, { firstName: 'Eve', lastName: '' }, members)).toBe('');
  });

  it('shows a record as it will be once a change of its sharing has been saved', () => {
    const guest = { userId: '5', name: 'Ben', role: 'Access' };
    const record = { visibility: 'public' as const, owner: 'Eve', ownerUserId: '9', access: [guest] };
    // The patch names no owner, so Eve stays. Her id 9 is in neither the members nor the grants,
    // and her name comes from the record itself.
    expect(withAccess(record, { visibility: 'private', access: [] }, members)).toEqual({
      ...record,
      visibility: 'private',
      access: [],
    });
    // Id 3 comes first and becomes the main owner. Ben turns from a guest into a further owner and
    // must not be listed as both.
    expect(withAccess(record, { visibility: 'public', ownerUserIds: ['3', '5'] }, members)).toEqual({
      visibility: 'public',
      owner: 'Ana Lee',
      ownerUserId: '3',
      access: [{ userId: '5', name: 'Ben', role: 'Owner', owner: true }],
    });
  });
});
