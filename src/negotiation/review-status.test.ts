import { expect, it } from 'vitest';
import { reviewStatusLine } from './review-status';

it.each([
  ['awaiting_them', 'noor@x.co', /^Waiting for noor@x.co to review\./],
  ['awaiting_us', '', /^the other party replied/],
  ['ready_to_sign', '', /^Agreement accepted\./],
  ['on_legal_hold', 'noor@x.co', /^on legal hold$/],
])('the status line of a review that is %s', (status, counterparty_email, line) => {
  expect(reviewStatusLine({ status, counterparty_email })).toMatch(line);
});
