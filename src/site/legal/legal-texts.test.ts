/*
 * Compares the loaded legal documents with counts written down by hand, so that a lost or added
 * section, paragraph or list item fails the test.
 */
import { expect, it } from 'vitest';
import { POSTAL_ADDRESS, SUPPORT_EMAIL } from '../../lib/build-settings';
import { LEGAL_TEXTS } from './legal-texts.server';

/**
 * `upTo(2)` gives `1.` and `2.`, while `upTo(2, '6.', '')` gives `6.1` and `6.2`.
 */
const upTo = (last: number, prefix = '', suffix = '.') =>
  Array.from({ length: last }, (_, at) => `${prefix}${at + 1}${suffix}`);
/**
 * Subsections follow their parent, as in `6.`, `6.1`, `6.2`, `6.3`, `7.`; this makes 37 + 3 + 5 =
 * 45 numbers.
 */
const TERMS_NUMBERS = upTo(37).flatMap((number) => [number, ...upTo({ '6.': 3, '34.': 5 }[number] ?? 0, number, '')]);

it.each([
  // Columns: slug, last update, sections, paragraphs, lists, their items, introductory paragraphs, heading numbers
  ['terms', 'October 15, 2026', 46, 132, 15, 110, 6, TERMS_NUMBERS],
  ['privacy', 'November 13, 2026', 13, 42, 0, 0, 1, upTo(12)],
  ['dpa', 'October 15, 2026', 16, 46, 0, 0, 1, [...upTo(12), 'Appendix A', 'Appendix B', 'Appendix C']],
  ['security', 'October 15, 2026', 8, 17, 0, 0, 1, []],
  ['accessibility', 'October 15, 2026', 5, 9, 0, 0, 1, []],
])('the document "%s" has its shape and says how to reach the operator', (slug, ...shape) => {
  // An unknown slug gives no sections, so the comparison below fails instead of this line.
  const { lastUpdated, sections = [] } = LEGAL_TEXTS.find((legal) => legal.slug === slug) ?? {};
  const blocks = sections.flatMap(({ blocks }) => blocks);
  const lists = blocks.filter((block) => block.type === 'list');
  expect([
    lastUpdated,
    sections.length,
    blocks.length - lists.length,
    lists.length,
    lists.flatMap(({ items }) => items).length,
    sections.filter(({ heading }) => !heading).flatMap(({ blocks }) => blocks).length,
    sections.flatMap(({ heading }) => heading?.match(/^[\d.]+|^Appendix ./) ?? []),
  ]).toEqual(shape);
  const text = JSON.stringify(sections);
  // Two pieces mean that the address occurs exactly once.
  expect(text.split(`${POSTAL_ADDRESS.street}, ${POSTAL_ADDRESS.city}`)).toHaveLength(2);
  expect(text).toContain(SUPPORT_EMAIL);
  expect(text).not.toMatch(/\{\w+\}/);
});
