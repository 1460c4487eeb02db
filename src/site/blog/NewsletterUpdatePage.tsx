/*
 * Shows one released newsletter issue as a blog post, or says why it can't. `readUpdate` returns
 * an issue or a refusal as a value and throws the other failures, which `useLoad` reports as
 * `error`. Only an `error` brings the button to try again. A loaded issue fills `PostLayout`,
 * while the other states stand in the bare `PostFrame`.
 */
import { useLayoutEffect, useRef } from 'react';
import { buttonClass, SecondaryButton } from '../../kit/Button';
import { LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { isUnanswered } from '../../lib/requests/api-error';
import { cleanHtml, dropBrokenImages } from '../../lib/untrusted/clean-html';
import { failureText, fetchPublicNewsletterIssue } from '../../newsletter/public-newsletter-api';
import { Link } from '../../site-frame/Link';
import { newsletterIssueToPost } from './blog-post';
import { PostFrame, PostLayout } from './PostLayout';

const NOT_FOUND = 'That update was not found.';

/** A refusal means that there is no such update. When the server fails or can't be reached, the update may exist. */
async function readUpdate(id: number) {
  try {
    // The `await` must stay inside the `try`: without it, a rejected request would slip past the
    // `catch`.
    return { issue: await fetchPublicNewsletterIssue(id) };
  } catch (failure) {
    if (isUnanswered(failure)) throw failure;
    return { refusal: failureText(failure, NOT_FOUND) };
  }
}

/** A released campaign as a post of the blog. `issueId` is null until the address can be read. */
export function NewsletterUpdatePage({ issueId }: { issueId: number | null }) {
  // An id that is not a number, or is below 1, such as 0, is never requested. It ends at "Update
  // not found" with the general text, as there is neither an error nor a refusal.
  const isPossible = issueId !== null && Number.isFinite(issueId) && issueId >= 1;
  const { value, error, loading, reload } = useLoad(isPossible ? () => readUpdate(issueId) : null, [issueId], {
    describe: failureText,
  });
  const issue = value?.issue;

  // An issue at hand comes first, whatever `loading` and `error` say.
  if (issue) {
    return (
      <PostLayout post={newsletterIssueToPost(issue)} hasCover={false} firstCard={<SubscribeCard />}>
        <CampaignBody html={issue.html_body ?? ''} />
      </PostLayout>
    );
  }
  // A null id counts as loading. Nothing is requested for it, so without that check the page would
  // claim that the update doesn't exist before its address is known.
  return (
    <PostFrame topic="Product updates">
      {issueId === null || loading ? (
        <LoadingState label="Loading…" />
      ) : (
        <div className="mt-8">
          <h1 className="font-semibold text-2xl text-ink">
            {error ? 'The update could not be loaded' : 'Update not found'}
          </h1>
          <p className="mt-2 text-ink-2 text-lg">{error ?? value?.refusal ?? NOT_FOUND}</p>
          {error && (
            <SecondaryButton size="lg" className="mt-6 mr-2" onClick={reload}>
              Try again
            </SecondaryButton>
          )}
          <Link to="/blog" className={buttonClass('secondary', 'lg', 'mt-6')}>
            Back to blog
          </Link>
        </div>
      )}
    </PostFrame>
  );
}

/** The HTML is cleaned, because this origin holds the reader's sign-in. */
function CampaignBody({ html }: { html: string }) {
  const box = useRef<HTMLDivElement>(null);
  // A layout effect runs before the browser paints, so the reader doesn't first see an empty box.
  // The images can only be looked through once the cleaned HTML is in the box, hence the order of
  // the two steps.
  useLayoutEffect(() => {
    if (!box.current) return;
    box.current.innerHTML = cleanHtml(html);
    dropBrokenImages(box.current);
  }, [html]);
  // The element has no children in JSX, so React leaves the inserted HTML alone when it renders
  // again.
  return (
    <div
      ref={box}
      className="mt-8 overflow-x-auto rounded-lg border border-line p-5 text-ink-2 text-lg/7 *:first:mt-0! sm:p-8 [&_:is(h1,h2,h3)]:mt-8 [&_:is(h1,h2,h3)]:font-semibold [&_:is(h1,h2,h3)]:text-ink [&_:is(h1,h2)]:text-xl [&_:is(ol,ul)]:pl-6 [&_:is(p,ol,ul)]:mt-3 [&_a]:text-accent-ink [&_a]:underline [&_ol]:list-decimal [&_ul]:list-disc"
    />
  );
}

const SubscribeCard = () => (
  <section className="mb-4 rounded-lg border border-line p-5">
    <h2 className="font-semibold text-ink text-lg">Get product updates</h2>
    <p className="mt-1.5 text-base text-ink-2">
      Want these in your inbox? Subscribe to the Plovrin product newsletter.
    </p>
    <Link to="/newsletter" className={buttonClass('secondary', 'lg', 'mt-4 w-full')}>
      Subscribe
    </Link>
  </section>
);
