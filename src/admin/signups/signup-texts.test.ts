/*
 * Checks the cut at 80 letters, where the ellipsis takes the last place, the dash for blank notes,
 * unknown feature keys and address encoding.
 */
import { expect, it } from 'vitest';
import { featureNames, mailLink, truncateNote } from './signup-texts';

it("shows a visitor's texts short and harmless", () => {
  expect(['a'.repeat(80), 'a'.repeat(81), '  '].map((notes) => truncateNote(notes))).toEqual([
    'a'.repeat(80),
    `${'a'.repeat(79)}…`,
    '—',
  ]);
  expect(featureNames(['follow_ups', 'constructor'])).toBe('Follow-ups, constructor');
  expect(mailLink('a@x.co?bcc=b@y.co')).toBe('mailto:a@x.co%3Fbcc%3Db%40y.co');
});
