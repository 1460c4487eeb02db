/*
 * Runs parentFirst on bare selector strings: two shapes that it rewrites, and three that it must
 * hand back unchanged.
 */
import { expect, test } from 'vitest';
import { parentFirst } from './child-selectors.ts';

test.each([
  [':where(.space-y-2\\.5>:not(:last-child))', ':where(.space-y-2\\.5) > :where(:not(:last-child))'],
  [':is(.\\*\\:first\\:mt-0\\! > *):first-child', '.\\*\\:first\\:mt-0\\! > *:first-child'],
])('%s names its parent first', (selector, expected) => {
  expect(parentFirst(selector)).toBe(expected);
});

// A comma, or a class before the wrapper, keeps both patterns from matching.
test.each([':is(.a, .b > *)', '.a :is(.b > *)', ':where(.a, .b > :not(:last-child))'])(
  '%s stays, because it would match other elements',
  (selector) => {
    expect(parentFirst(selector)).toBe(selector);
  },
);
