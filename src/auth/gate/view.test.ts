/*
 * Checks the decision about what a protected page shows, as a table over one signed-in session.
 * Each row changes a few fields, names the view before and expects the view after. The view before
 * matters because an open page survives a reload of the account, and a gate stays until it is
 * completed or the sign-in ends.
 */
import { expect, it } from 'vitest';
import type { MeRecord, MfaStatus } from '../me';
import { nextView, type View } from './view';

/**
 * The state that asks for nothing more; rows override single fields to bring up one gate at a
 * time.
 */
const verified: MfaStatus = {
  enrolled: true,
  verified: true,
  required: true,
  grace_until: null,
  sign_in_check: false,
  recovery_codes_left: 8,
};
const me = (mfa: Partial<MfaStatus> = {}): MeRecord => ({
  user: { id: 1, email: 'ana@x.co', display_name: 'Ana', role: 'admin', permissions: [], organization_id: 1 },
  organizations: [],
  platform_admin: false,
  mfa: { ...verified, ...mfa },
});
const user = { uid: 'ana', email: 'ana@x.co', displayName: null, photoURL: null, getIdToken: async () => '' };
const signedIn: Parameters<typeof nextView>[0] = {
  configured: true,
  loading: false,
  user,
  me: null,
  meLoading: false,
  meError: null,
  notInvited: false,
  meRefusal: null,
};
/**
 * Carries both an error and the missing invitation, because the invitation is looked at only when
 * there is an error. The row that adds a refusal code shows that a gate comes before either.
 */
const refused = { ...signedIn, meError: 'No.', notInvited: true };
/**
 * Taken from the real clock, because `nextView` passes no time of its own and the rules compare
 * against now.
 */
const inAnHour = new Date(Date.now() + 3_600_000).toISOString();

// Columns are the name, the changes to the session, the view before and the view expected. For
// example, with `meLoading` set, "waiting" stays "waiting" but "open" stays "open", so a
// background load doesn't hide the page from somebody at work.
it.each<[string, Partial<typeof signedIn>, View, View]>([
  ['nobody known yet', { loading: true, user: null }, 'waiting', 'waiting'],
  ['signed out', { user: null }, 'open', 'signed-out'],
  ['me record under way', { meLoading: true }, 'waiting', 'waiting'],
  ['me record loads again while the person works', { meLoading: true }, 'open', 'open'],
  ['me record failed', { meError: 'No connection.' }, 'waiting', 'failed'],
  ['not invited', refused, 'waiting', 'not-invited'],
  ['all passed', { me: me() }, 'waiting', 'open'],
  ['enrolled, not verified', { me: me({ verified: false }) }, 'open', 'challenge'],
  ['a sign-in check as well', { me: me({ verified: false, sign_in_check: true }) }, 'waiting', 'risky-challenge'],
  ['set-up that can wait', { me: me({ enrolled: false, verified: false, grace_until: inAnHour }) }, 'waiting', 'open'],
  [
    'set-up that can no longer wait',
    { me: me({ enrolled: false, verified: false, grace_until: '2020-01-01T00:00:00Z' }) },
    'waiting',
    'enrolment',
  ],
  [
    'only a sign-in check',
    { me: me({ enrolled: false, required: false, sign_in_check: true }) },
    'open',
    'sign-in-check',
  ],
  ['the me record refused for want of a code', { ...refused, meRefusal: 'mfa_required' }, 'waiting', 'challenge'],
  ['a gate outlives the record that passes it', { me: me() }, 'enrolment', 'enrolment'],
  ['a gate ends with the sign-in', { user: null }, 'enrolment', 'signed-out'],
])('%s', (_, changes, before, after) => {
  expect(nextView({ ...signedIn, ...changes }, before, true)).toBe(after);
});

it('opens at once where there is neither sign-in nor an API', () => {
  // The last argument tells whether there is an API. Without sign-in it alone decides: false opens
  // the page, true treats the visitor as signed out.
  expect(nextView({ ...signedIn, configured: false, user: null }, 'waiting', false)).toBe('open');
  expect(nextView({ ...signedIn, configured: false, user: null }, 'waiting', true)).toBe('signed-out');
});
