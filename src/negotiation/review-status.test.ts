import { expect, it } from 'vitest';
import { reviewStatusLine } from './review-status';

it.each([
  ['awaiting_them', 'noor@x.co', /^Waiting for noor@x.co to review\./],
  ['awaiting_us', '', /^the other party replied/],
  ['ready_to_sign', '', /^Agreement accepted\./],
  ['on_legal_hold', 'noor@x.co', /^on legal hold$/],
])('the status line of a review that is %s', (status, counterparty_email, line) => {
  expect(reviewStatusLine({ status, counterparty_email }, 1)).toMatch(line);
});

it('an agreement is called accepted only beside the version at which its review stands', () => {
  const versions = [{ id: 5, version_number: 2, created_at: '', filename: '' }];
  const lineOn = (shownId: number) => reviewStatusLine({ status: 'accepted', current_file_id: 5, versions }, shownId);
  expect(lineOn(5)).toMatch(/^Agreement accepted\./);
  expect(lineOn(6)).toMatch(/^The review is at version 2, not at the one that is open here\./);
});
