/*
 * Checks how audit times are worded around the rounding limits, and how the parts of a server
 * entry are joined into its detail.
 */
import { expect, it } from 'vitest';
import { auditTime, serverLine } from './audit-log';

const now = Date.parse('2026-03-10T12:00:00Z');

// 23 hours and 40 minutes round to 24 hours, which already counts as one day and reads
// "Yesterday".
it.each([
  [-5, 'Just now'],
  [59.4, '59m ago'],
  [90, '2h ago'],
  [23 * 60 + 40, 'Yesterday'],
  [36 * 60, '2d ago'],
  [9 * 24 * 60, expect.stringContaining('2026')],
])('%d minutes ago reads %s', (minutes, text) => {
  expect(auditTime(new Date(now - minutes * 60_000).toISOString(), now)).toEqual(text);
});

it.each([
  ['all', {}, 'Ana'],
  ['all', { actor: null, action: null, object_type: 'Member' }, 'Member'],
  ['all', { source: 'slack', object_type: 'Member', after: 'Finance' }, 'Ana via Slack · Member · — → Finance'],
  ['sensitive', { object_label: 'W-9', before: 'hidden', after: 'opened' }, 'Ana · W-9 · opened'],
] as const)('under "%s", %j reads "%s"', (filter, fields, detail) => {
  // A date that can't be parsed passes through unchanged, so the result doesn't depend on the
  // clock.
  const entry = { id: 1, at: 'some day', actor: 'Ana', action: 'Changed', ...fields };
  expect(serverLine(entry, filter)).toMatchObject({ when: 'some day', detail });
});
