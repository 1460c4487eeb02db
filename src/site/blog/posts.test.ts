import { existsSync } from 'node:fs';
import { expect, it } from 'vitest';
import { PRICING_COLUMNS, PRICING_COMPARE_ROWS, PRICING_PROMOTION } from '../plans';
import { type ContentBlock, postMeta, postTopic } from './blog-post';
import { BLOG_POSTS, POST_TEASERS } from './posts.server';
import { splitQuestions } from './questions';

const count = (blocks: ContentBlock[], type: ContentBlock['type']) =>
  blocks.filter((block) => block.type === type).length;

// Columns: path, topic, byline, blocks, tables, lists, questions
const SHAPES = [
  ['/solutions/contract-to-invoice', 'Contracts', 'Sep 16, 2026 · 4 min read', 51, 1, 1, 3],
  ['/solutions/automated-invoice-follow-ups', 'Payments', 'Sep 18, 2026 · 4 min read', 57, 1, 0, 3],
  ['/resources/best-invoicing-software-consulting-firms', 'Invoicing', 'Sep 20, 2026 · 4 min read', 56, 1, 0, 3],
  ['/solutions/e-signature-invoicing', 'Contracts', 'Sep 22, 2026 · 3 min read', 45, 0, 1, 3],
  ['/product/features', 'Product updates', 'Sep 24, 2026 · 4 min read', 59, 0, 0, 4],
  ['/pricing', 'Product updates', 'Nov 3, 2026 · 3 min read', 40, 2, 0, 4],
  ['/resources/bill-alternatives', 'Invoicing', 'Sep 28, 2026 · 3 min read', 51, 1, 0, 3],
  ['/resources/free-invoicing-software', 'Invoicing', 'Sep 30, 2026 · 3 min read', 62, 1, 0, 3],
  ['/guides/milestone-recurring-billing', 'Invoicing', 'Oct 2, 2026 · 4 min read', 67, 2, 0, 4],
  ['/guides/accounts-receivable-automation', 'Payments', 'Oct 4, 2026 · 4 min read', 59, 0, 1, 3],
  ['/solutions/invoices-expenses', 'Operations', 'Oct 6, 2026 · 3 min read', 59, 0, 0, 3],
  ['/resources/quickbooks-alternatives', 'Invoicing', 'Oct 8, 2026 · 3 min read', 51, 1, 1, 3],
  ['/solutions/marketing-agencies', 'Growth', 'Oct 10, 2026 · 3 min read', 50, 1, 0, 3],
  ['/resources/architecture-firm-billing', 'Invoicing', 'Oct 12, 2026 · 3 min read', 56, 1, 1, 3],
  ['/solutions/professional-services', 'Operations', 'Oct 14, 2026 · 4 min read', 60, 0, 0, 3],
  ['/resources/ai-invoicing-automation', 'Invoicing', 'Oct 16, 2026 · 3 min read', 54, 0, 1, 3],
  ['/legal/security', 'Operations', 'Oct 18, 2026 · 3 min read', 39, 0, 1, 0],
  ['/guides/getting-started', 'Product updates', 'Oct 20, 2026 · 4 min read', 62, 1, 1, 4],
];

it('the articles have their order, topics, dates and lengths', () => {
  const shapes = BLOG_POSTS.map((post) => [
    post.path,
    postTopic(post),
    postMeta(post),
    post.blocks.length,
    count(post.blocks, 'table'),
    count(post.blocks, 'list'),
    splitQuestions(post.blocks).questions.length,
  ]);
  expect(shapes).toEqual(SHAPES);
  const blocks = BLOG_POSTS.flatMap((post) => post.blocks);
  expect([count(blocks, 'paragraph'), count(blocks, 'heading'), count(blocks, 'links')]).toEqual([711, 228, 18]);
  expect(POST_TEASERS.slice(0, 4).map(({ id }) => id)).toEqual(['a06', 'a18', 'a17', 'a16']);
});

it.each(BLOG_POSTS.map((post, at) => ({ post, number: String(at + 1).padStart(2, '0') })))(
  'the fields of $post.path agree with each other',
  ({ post, number }) => {
    expect(post).toEqual({
      id: `a${number}`,
      title: expect.any(String),
      description: expect.any(String),
      path: `/${post.section}${post.slug && `/${post.slug}`}`,
      section: expect.any(String),
      slug: expect.any(String),
      priority: number <= '06',
      reviewed: expect.any(String),
      excerpt: number === '06' ? expect.not.stringContaining(post.description) : post.description,
      cover: `/blog/covers/${number}.png`,
      blocks: expect.any(Array),
    });
    expect(existsSync(`public${post.cover}`)).toBe(true);
    expect(post.blocks.at(-1)).toMatchObject({ items: [{ href: '/product/features' }, { href: '/early-access' }] });
    for (const table of post.blocks.filter((block) => block.type === 'table'))
      for (const row of table.rows) expect(row).toHaveLength(table.headers.length);
  },
);

it('the pricing article says what the plans say', () => {
  const blocks = BLOG_POSTS.find(({ path }) => path === '/pricing')?.blocks;
  const inWords = (value: boolean | string) => (value === true ? 'Yes' : value || 'No');
  expect(blocks).toContainEqual({
    type: 'table',
    headers: ['Feature', ...PRICING_COLUMNS],
    rows: PRICING_COMPARE_ROWS.map(({ feature, values }) => [feature, ...values.map(inWords)]),
  });
  expect(blocks).toContainEqual({ type: 'paragraph', text: PRICING_PROMOTION });
});
