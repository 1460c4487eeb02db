import { expect, it } from 'vitest';
import { cleanLines, formatChangelogDay } from './changelog-text';

it('cleans the lines of the changelog and writes its days', () => {
  expect(cleanLines('  - First\n\n• Second  \n*\n-- Third')).toEqual(['First', 'Second', '- Third']);
  expect(formatChangelogDay('2026-01-01')).toBe('Jan 1, 2026');
});
