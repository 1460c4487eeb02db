/*
 * Checks the functions that give posts their byline, order, address and topic, and the one that
 * parts questions from the body. They are called directly with small made-up posts, and nothing is
 * rendered.
 */
import { afterEach, expect, it, vi } from 'vitest';
import {
  type ContentBlock,
  newsletterIssueToPost,
  postHref,
  postMeta,
  postTeaser,
  postTopic,
  sortPostsByReviewed,
} from './blog-post';
import { splitQuestions } from './questions';

const paragraph = (text: string): ContentBlock => ({ type: 'paragraph', text });
const heading = (level: 2 | 3, text: string): ContentBlock => ({ type: 'heading', level, text });

// Takes back the time zone that a case has set, so that it can't reach the next test.
afterEach(() => void vi.unstubAllEnvs());

// At 220 words a minute, 329 words are 1.495 minutes and round to 1, while 330 are exactly 1.5 and
// round to 2. "Marching" stays whole because it only begins like a month.
it.each([
  [' September 16, 2026 ', 0, 'Sep 16, 2026 · 1 min read'],
  ['May 2, 2026', 329, 'May 2, 2026 · 1 min read'],
  ['Marching on', 330, 'Marching on · 2 min read'],
  ['', 0, '1 min read'],
])('the byline of "%s" with %i words is "%s"', (reviewed, words, byline) => {
  expect(postMeta({ reviewed, blocks: [paragraph('word  '.repeat(words))] })).toBe(byline);
});

it('sorts a copy: newest first, one day in its order, no date last', () => {
  // The list is frozen, so sorting it in place would throw.
  const posts = Object.freeze(
    ['soon', 'May 2, 2026', '2026-06-01', 'May 2, 2026'].map((reviewed, at) => ({ reviewed, at })),
  );
  expect(sortPostsByReviewed(posts).map(({ at }) => at)).toEqual([2, 1, 3, 0]);
});

it('leads to the security guide on its legal page, and files an unknown post under Operations', () => {
  expect(postHref({ id: 'a17', path: '/legal/security' })).toBe('/legal/security#questions');
  expect(postTopic({ id: 'a99' })).toBe('Operations');
});

// Two in the morning UTC is still nine in the evening of the day before in New York. A date that
// can't be read is passed on as it is.
it.each([
  ['UTC', '2026-11-05T02:00:00Z', 'November 5, 2026'],
  ['America/New_York', '2026-11-05T02:00:00Z', 'November 4, 2026'],
  ['UTC', 'one day', 'one day'],
])('in %s, an issue released at %s is a product update of %s', (zone, released_at, reviewed) => {
  vi.stubEnv('TZ', zone);
  const post = newsletterIssueToPost({ id: 7, subject: 'News', excerpt: 'In short', released_at });
  expect(postTeaser(post)).toMatchObject({
    title: 'News',
    reviewed,
    topic: 'Product updates',
    href: '/blog/updates/7',
  });
});

it('takes only answered questions out of the body', () => {
  const before = [heading(2, 'Steps'), heading(3, '1. Begin'), paragraph('Like so.')];
  const after = [heading(2, 'Offer'), heading(3, 'For whom?'), paragraph('For all.')];
  // Only the first paragraph after a question is its answer; the second returns to the body. The
  // last heading has no answer and comes back as a paragraph. The next heading of level 2 ends the
  // section, so "For whom?" stays in the body.
  const asked = [heading(3, 'Why?'), paragraph('Because.'), paragraph('Aside.'), heading(3, 'Closing line')];
  expect(splitQuestions([...before, heading(2, 'Frequently asked questions'), ...asked, ...after])).toEqual({
    body: [...before, paragraph('Aside.'), paragraph('Closing line'), ...after],
    questions: [{ question: 'Why?', answer: 'Because.' }],
  });
});
