import { expect, it } from 'vitest';
import { earlyAccessSource } from './early-access-api';

it.each([
  [null, 'direct'],
  [' Blog.Post_1-a ', 'blog.post_1-a'],
  ['a'.repeat(64), 'a'.repeat(64)],
  ['a'.repeat(65), 'direct'],
  ['-blog', 'direct'],
  ['two words', 'direct'],
])('the source "%s" is stored as "%s"', (value, tag) => expect(earlyAccessSource(value)).toBe(tag));
