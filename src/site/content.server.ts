import { BLOG_POSTS, POST_TEASERS } from './blog/posts.server';
import { LEGAL_TEXTS } from './legal/legal-texts.server';
import { movedTo } from './moved-pages';

/** What the page at a path shows, and nothing more: it is written into that page when the site is built. */
export function contentAt(path: string) {
  if (movedTo(path)) return { kind: 'moved' } as const;
  if (path === '/blog') return { kind: 'blog', teasers: POST_TEASERS } as const;
  const post = BLOG_POSTS.find((post) => post.path === path);
  const legal = LEGAL_TEXTS.find(({ slug }) => `/legal/${slug}` === path);
  if (legal) return { kind: 'legal', legal, guide: post } as const;
  return post ? ({ kind: 'article', post } as const) : null;
}
