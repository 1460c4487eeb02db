/*
 * Lays out a post in two columns, for articles and newsletter issues alike. `PostLayout` derives
 * the topic from the post and passes it with the title to `PostFrame`, which draws the breadcrumb
 * around whatever it is given. `PostFrame` needs only a topic, so a page can use it before it has
 * a post, or when there is none. `Byline` builds its share links from the post's path and title.
 */
import type { ReactNode } from 'react';
import { buttonClass } from '../../kit/Button';
import { ChevronRightIcon } from '../../kit/icons';
import { PlovrinLogo } from '../../kit/PlovrinLogo';
import { BRAND_NAME, SITE_HOST } from '../../lib/build-settings';
import { Link } from '../../site-frame/Link';
import { LinkedInGlyph, XGlyph } from '../../site-frame/network-glyphs';
import { type BlogPost, type BlogTopic, postMeta, postTopic, topicHref } from './blog-post';

/**
 * Shared by the two crumbs that are links. They never shrink, so on a narrow screen it is the
 * post's title that gets cut off.
 */
const CRUMB = 'tap shrink-0 rounded-sm transition-colors hover:text-ink';

type PostLayoutProps = {
  post: BlogPost;
  /**
   * True unless given. `NewsletterUpdatePage` turns it off; the posts made from issues all carry
   * the same cover.
   */
  hasCover?: boolean;
  /** What the sidebar shows above its invitation to sign in. */
  firstCard?: ReactNode;
  /** What the sidebar shows below its invitation to sign in. */
  aside?: ReactNode;
  /** The body, below the cover. */
  children: ReactNode;
};

/** A post with its breadcrumb, heading, byline, cover and sidebar. */
export function PostLayout({ post, hasCover = true, firstCard, aside, children }: PostLayoutProps) {
  // The breadcrumb and the line above the heading use this one value, so they can't disagree. A
  // post `a01` gives "Contracts", and an issue `nl-7` gives "Product updates".
  const topic = postTopic(post);
  // The sidebar needs `self-start`: a grid stretches its items to the height of the row, and a
  // column of full height would have no room to stick while the text scrolls.
  return (
    <PostFrame topic={topic} title={post.title}>
      <div className="mt-8 grid grid-cols-1 gap-12 lg:grid-cols-[minmax(0,1fr)_280px]">
        <div className="border-line lg:border-r lg:pr-12">
          <p className="caps text-accent-ink">{topic}</p>
          <h1 className="mt-3 font-semibold text-2xl text-ink sm:text-3xl">{post.title}</h1>
          {post.description && <p className="mt-4 text-ink-2 text-xl/8">{post.description}</p>}
          <Byline post={post} />
          {hasCover && (
            <img
              src={post.cover}
              alt=""
              loading="lazy"
              fetchPriority="high"
              className="my-8 aspect-video w-full rounded-lg bg-sunken object-cover"
            />
          )}
          {children}
        </div>
        <div className="self-start lg:sticky lg:top-20">
          {firstCard}
          <section className="rounded-lg bg-accent-soft p-5">
            <h2 className="font-semibold text-ink text-lg">Start a free trial</h2>
            <p className="mt-1.5 text-base text-ink-2">
              Sign in to set up contracts, invoices, and payment follow-ups for your own client work.
            </p>
            <Link to="/login" className={buttonClass('primary', 'lg', 'mt-4 w-full')}>
              Start free trial
            </Link>
          </section>
          {aside}
        </div>
      </div>
    </PostFrame>
  );
}

/**
 * Without a title the breadcrumb ends at the topic.
 */
type PostFrameProps = { topic: BlogTopic; title?: string; children: ReactNode };

/** The page's column with the breadcrumb. It also stands alone while a post is loading. */
export const PostFrame = ({ topic, title, children }: PostFrameProps) => (
  <article className="mx-auto max-w-6xl px-4 pt-8 pb-20 sm:px-6">
    <nav aria-label="Breadcrumb" className="flex items-center gap-2 text-ink-3 text-sm">
      <Link to="/blog" className={CRUMB}>
        Blog
      </Link>
      <ChevronRightIcon size={12} className="shrink-0" />
      <Link to={topicHref(topic)} className={CRUMB}>
        {topic}
      </Link>
      {title && (
        <>
          <ChevronRightIcon size={12} className="shrink-0" />
          <span className="truncate">{title}</span>
        </>
      )}
    </nav>
    {children}
  </article>
);

function Byline({ post }: { post: BlogPost }) {
  // The path brings its own leading slash. The whole address is encoded because it becomes the
  // value of a query parameter: `/blog/updates/7` turns into `%2Fblog%2Fupdates%2F7`.
  const url = encodeURIComponent(`https://${SITE_HOST}${post.path}`);
  // Each name serves as key, accessible label and tooltip, since the links show only a glyph. The
  // title is encoded too, or an "&" in it would end the `text` parameter early: "Terms & fees"
  // becomes `Terms%20%26%20fees`.
  const shares = [
    {
      name: 'Share on LinkedIn',
      Glyph: LinkedInGlyph,
      href: `https://www.linkedin.com/sharing/share-offsite/?url=${url}`,
    },
    {
      name: 'Share on X',
      Glyph: XGlyph,
      href: `https://x.com/intent/tweet?url=${url}&text=${encodeURIComponent(post.title)}`,
    },
  ];
  return (
    <div className="mt-6 flex items-center gap-3 border-line border-y py-3">
      <PlovrinLogo size="sm" alt="" />
      <div className="mr-auto">
        <p className="font-semibold text-ink text-sm">{BRAND_NAME}</p>
        <p className="text-ink-3 text-xs">{postMeta(post)}</p>
      </div>
      {shares.map(({ name, Glyph, href }) => (
        <a
          key={name}
          href={href}
          target="_blank"
          rel="noopener noreferrer"
          aria-label={name}
          title={name}
          className="tap grid size-8 place-items-center rounded-md border border-edge text-ink-2 transition-colors hover:bg-hover hover:text-ink"
        >
          <Glyph size={14} />
        </a>
      ))}
    </div>
  );
}
