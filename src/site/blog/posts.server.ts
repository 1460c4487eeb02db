import { type BlogPost, postTeaser, sortPostsByReviewed } from './blog-post';

/** The articles in the order of their files' names. Only loaders may import them. */
export const BLOG_POSTS = Object.values(
  import.meta.glob<BlogPost>('./posts/*.json', { eager: true, import: 'default' }),
);

/** The articles without their bodies, newest first. */
export const POST_TEASERS = sortPostsByReviewed(BLOG_POSTS).map(postTeaser);
