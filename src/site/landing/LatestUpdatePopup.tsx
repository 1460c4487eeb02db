/*
 * Two things must come together before the dialog shows: a stage that a timer moves from `waiting`
 * to `open`, and a post to offer. The issues load independently of the timer and are merged with
 * the article passed in. Closing lasts until the component mounts anew, since nothing leads back
 * from `closed`.
 */
import { useEffect, useState } from 'react';
import { buttonClass, SecondaryButton } from '../../kit/Button';
import { useLoad } from '../../kit/use-load';
import { fetchPublicNewsletterIssues } from '../../newsletter/public-newsletter-api';
import { Link } from '../../site-frame/Link';
import { newsletterIssueToPost, type PostTeaser, postTeaser, sortPostsByReviewed } from '../blog/blog-post';
import { Greeting } from './Greeting';

const OPENS_AFTER_MS = 2000;

/** Offers the newest article or released issue. While `isHeldBack`, its timer is paused. */
export function LatestUpdatePopup({ newestPost, isHeldBack }: { newestPost?: PostTeaser; isHeldBack: boolean }) {
  const [stage, setStage] = useState<'waiting' | 'open' | 'closed'>('waiting');
  const { value: issues = [] } = useLoad(fetchPublicNewsletterIssues, []);
  useEffect(() => {
    // A hold clears the timer, and its end starts a full one: held after 1.5 seconds, the dialog
    // still needs another 2.
    if (isHeldBack || stage !== 'waiting') return;
    const timer = setTimeout(() => setStage('open'), OPENS_AFTER_MS);
    return () => clearTimeout(timer);
  }, [isHeldBack, stage]);

  const updates = issues.map((issue) => postTeaser(newsletterIssueToPost(issue)));
  // Sorted anew in each render, so issues that arrive late can still change the post.
  const [post] = sortPostsByReviewed(newestPost ? [...updates, newestPost] : updates);
  // The stage may already be `open` without a post; the dialog then appears once one arrives.
  if (stage !== 'open' || !post) return null;
  const close = () => setStage('closed');
  return (
    <Greeting label={post.title} onClose={close}>
      <img src={post.cover} alt="" className="aspect-16/10 w-full bg-sunken object-cover" />
      <div className="p-5">
        <p className="caps text-accent-ink">{post.topic}</p>
        <h2 className="mt-2 font-semibold text-xl [overflow-wrap:anywhere]">{post.title}</h2>
        <p className="mt-2 line-clamp-3 text-base text-ink-2">{post.excerpt}</p>
        <p className="mt-2 text-ink-3 text-xs">{post.byline}</p>
        <div className="mt-5 grid grid-cols-2 gap-2">
          <Link to={post.href} onClick={close} className={buttonClass('primary', 'lg')}>
            Read update
          </Link>
          <SecondaryButton size="lg" onClick={close}>
            Not now
          </SecondaryButton>
        </div>
      </div>
    </Greeting>
  );
}
