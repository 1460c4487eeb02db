import { BRAND_NAME } from '../../lib/build-settings';

export type ContentBlock =
  | { type: 'paragraph'; text: string }
  | { type: 'heading'; level: 2 | 3; text: string }
  | { type: 'list'; ordered?: boolean; items: string[] }
  | { type: 'table'; headers: string[]; rows: string[][] }
  | { type: 'links'; items: { label: string; href: string }[] };

export type BlogPost = {
  id: string;
  title: string;
  description: string;
  /** The path of the post's page, without a slash at its end. */
  path: string;
  section: string;
  slug: string;
  priority: boolean;
  /** The date of the last review, such as "October 2, 2026". */
  reviewed: string;
  excerpt: string;
  cover: string;
  blocks: ContentBlock[];
};

export const BLOG_TOPICS = ['Invoicing', 'Contracts', 'Payments', 'Operations', 'Growth', 'Product updates'] as const;
export type BlogTopic = (typeof BLOG_TOPICS)[number];

const TOPIC_BY_POST: Record<string, BlogTopic> = {
  a01: 'Contracts',
  a02: 'Payments',
  a03: 'Invoicing',
  a04: 'Contracts',
  a05: 'Product updates',
  a06: 'Product updates',
  a07: 'Invoicing',
  a08: 'Invoicing',
  a09: 'Invoicing',
  a10: 'Payments',
  a11: 'Operations',
  a12: 'Invoicing',
  a13: 'Growth',
  a14: 'Invoicing',
  a15: 'Operations',
  a16: 'Invoicing',
  a17: 'Operations',
  a18: 'Product updates',
};

export const postTopic = ({ id }: Pick<BlogPost, 'id'>): BlogTopic =>
  id.startsWith('nl-') ? 'Product updates' : (TOPIC_BY_POST[id] ?? 'Operations');

/** The security guide has no page of its own: it stands below the security statement. */
export const postHref = ({ id, path }: Pick<BlogPost, 'id' | 'path'>) =>
  id === 'a17' ? '/legal/security#questions' : path;

export const topicHref = (topic: BlogTopic) => `/blog?topic=${encodeURIComponent(topic)}`;

/** The document title and description of a page of the public site. */
export const pageMeta = (title: string, description: string) => [
  { title: `${title} — ${BRAND_NAME}` },
  { name: 'description', content: description },
];

export function blockText(block: ContentBlock): string {
  if (block.type === 'paragraph' || block.type === 'heading') return block.text;
  if (block.type === 'list') return block.items.join(' ');
  if (block.type === 'table') return [...block.headers, ...block.rows.flat()].join(' ');
  return block.items.map(({ label }) => label).join(' ');
}

const WORDS_A_MINUTE = 220;
const MONTH = /^(January|February|March|April|May|June|July|August|September|October|November|December)(?= |$)/;

/** The byline, such as "Sep 16, 2026 · 4 min read". */
export function postMeta({ reviewed, blocks }: Pick<BlogPost, 'reviewed' | 'blocks'>) {
  const date = reviewed.trim().replace(MONTH, (month) => month.slice(0, 3));
  const words = blocks.map(blockText).join(' ').match(/\S+/g)?.length ?? 0;
  const reading = `${Math.max(1, Math.round(words / WORDS_A_MINUTE))} min read`;
  return date ? `${date} · ${reading}` : reading;
}

const reviewedAt = ({ reviewed }: Pick<BlogPost, 'reviewed'>) => Date.parse(reviewed) || 0;

/** A copy with the newest first. Posts of one day keep their order, and those without a date come last. */
export const sortPostsByReviewed = <Post extends Pick<BlogPost, 'reviewed'>>(posts: readonly Post[]) =>
  [...posts].sort((a, b) => reviewedAt(b) - reviewedAt(a));

type ReleasedIssue = { id: number; subject: string; excerpt: string; released_at: string };

export function newsletterIssueToPost({ id, subject, excerpt, released_at }: ReleasedIssue): BlogPost {
  const released = new Date(released_at);
  return {
    id: `nl-${id}`,
    title: subject,
    description: excerpt,
    path: `/blog/updates/${id}`,
    section: 'product',
    slug: `newsletter-${id}`,
    priority: true,
    reviewed: Number.isNaN(released.getTime())
      ? released_at
      : released.toLocaleDateString('en-US', { dateStyle: 'long' }),
    excerpt,
    cover: '/blog/covers/05.png',
    blocks: [],
  };
}

/** What a card shows of a post. Pages that list posts get these from their loader, and so ship no article's body. */
export function postTeaser(post: BlogPost) {
  const { id, title, excerpt, cover, reviewed } = post;
  return { id, title, excerpt, cover, reviewed, topic: postTopic(post), href: postHref(post), byline: postMeta(post) };
}
export type PostTeaser = ReturnType<typeof postTeaser>;
