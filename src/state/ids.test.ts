/*
 * Checks that the kinds of id can be told apart and that numbers survive the way into an id and
 * back.
 */
import { expect, it } from 'vitest';
import { isLiveId, isPendingId, linkedId, liveContactId, liveContactNumber, liveId, liveNumber, makeId } from './ids';

it('asks the server only for records that it knows by that number', () => {
  const ids = [liveId(12), liveContactId(12), 'pending-12', 'live-', 'co-orvik', makeId('co'), ''];
  // "live-c-12" fails because of its letter, "live-" because no digit follows.
  expect(ids.map(isLiveId)).toEqual([true, false, false, false, false, false, false]);
  expect(ids.filter(isPendingId)).toEqual(['pending-12']);
  expect([liveNumber(liveId(12)), liveContactNumber(liveContactId(12))]).toEqual([12, 12]);
  expect([linkedId(null), linkedId(3)]).toEqual(['', 'live-3']);
});
