/*
 * Shows the blog's front page: a choice of topics, cards for the posts it is handed, and the
 * newsletter issues, which it loads by itself. The chosen topic lives in the address and not in
 * state, so each choice is a plain link. `BlogList` filters the teasers but doesn't sort them, so
 * their order is the caller's. Issues are turned into the same teasers as posts, which lets
 * `Cards` draw both lists.
 */
import { FailedState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { useAddress } from '../../lib/address-bar';
import { fetchPublicNewsletterIssues } from '../../newsletter/public-newsletter-api';
import { Link } from '../../site-frame/Link';
import {
  BLOG_TOPICS,
  newsletterIssueToPost,
  type PostTeaser,
  postTeaser,
  sortPostsByReviewed,
  topicHref,
} from './blog-post';

export const BLOG_DESCRIPTION = 'Guides for service businesses on contracts, invoicing, expenses, and getting paid.';

/** The posts of the topic that the address names. An unknown topic shows all, and the pre-built page none. */
export function BlogList({ teasers }: { teasers: PostTeaser[] }) {
  const address = useAddress();
  if (!address) return null;
  // The search among the known topics also narrows the type from text to a topic.
  // `?topic=Payments` is found, but `?topic=payments` gives undefined, since the comparison is
  // exact. Undefined is also the value of the "All" choice, which is then marked as the current
  // one.
  const topic = BLOG_TOPICS.find((known) => known === address.searchParams.get('topic'));
  const shown = teasers.filter((teaser) => !topic || teaser.topic === topic);
  return (
    <div className="mx-auto max-w-6xl px-4 pt-12 pb-20 sm:px-6">
      <h1 className="font-semibold text-3xl text-ink">Blog</h1>
      <p className="mt-3 text-ink-2 text-lg">{BLOG_DESCRIPTION}</p>
      <nav aria-label="Topics" className="mt-8 flex flex-wrap gap-2">
        {[undefined, ...BLOG_TOPICS].map((choice) => (
          <Link
            key={choice ?? ''}
            to={choice ? topicHref(choice) : '/blog'}
            preventScrollReset
            aria-current={choice === topic ? 'page' : undefined}
            className={`tap inline-flex h-8 items-center rounded-md border px-3 font-medium text-sm transition-colors ${choice === topic ? 'border-invert bg-invert text-on-invert' : 'border-edge text-ink-2 hover:bg-hover'}`}
          >
            {choice ?? 'All'}
          </Link>
        ))}
      </nav>
      <Cards name="Posts" teasers={shown} />
      {(!topic || topic === 'Product updates') && <ReleasedIssues />}
    </div>
  );
}

/** The newsletter's issues stand below the articles, so that their late arrival moves no card. */
function ReleasedIssues() {
  // The empty list stands in until the issues arrive, so the code below needs no check for
  // undefined.
  const { value: issues = [], error, reload } = useLoad(fetchPublicNewsletterIssues, []);
  // Loading and an empty answer both show nothing, not even the heading. A failure must get past
  // this line, or its message and the retry would never be seen.
  if (!error && issues.length === 0) return null;
  return (
    <section className="mt-16 border-line border-t pt-10">
      <h2 className="font-semibold text-2xl text-ink">From the newsletter</h2>
      {error ? (
        <FailedState title="The issues couldn’t be loaded" why={error} onRetry={reload} />
      ) : (
        <Cards
          name="Newsletter issues"
          teasers={sortPostsByReviewed(issues.map(newsletterIssueToPost)).map(postTeaser)}
        />
      )}
    </section>
  );
}

/**
 * The link in the title spreads an invisible layer over its nearest positioned ancestor, which
 * makes the whole card clickable. The `li` must therefore stay `relative`, and the picture needs
 * no link of its own.
 */
const Cards = ({ name, teasers }: { name: string; teasers: PostTeaser[] }) => (
  <ul aria-label={name} className="mt-8 grid grid-cols-1 gap-x-8 gap-y-12 sm:grid-cols-2 lg:grid-cols-3">
    {teasers.map(({ id, cover, topic, title, href, excerpt, byline }) => (
      <li key={id} className="group relative">
        <img src={cover} alt="" loading="lazy" className="aspect-video w-full rounded-lg bg-sunken object-cover" />
        <p className="caps mt-4 text-accent-ink">{topic}</p>
        <h2 className="mt-1.5 break-words font-semibold text-ink text-xl">
          <Link to={href} className="rounded-sm underline-offset-4 after:absolute after:inset-0 group-hover:underline">
            {title}
          </Link>
        </h2>
        <p className="mt-2 line-clamp-3 text-base text-ink-2">{excerpt}</p>
        <p className="mt-3 text-ink-3 text-xs">{byline}</p>
      </li>
    ))}
  </ul>
);
