import { Suspense } from 'react';
import { late } from '../../kit/late';
import { useLoad } from '../../kit/use-load';
import { useMatches } from '../../lib/device/use-matches';
import { SiteHeader } from '../../site-frame/SiteHeader';
import { TokenPage, useLinkToken } from '../../site-frame/TokenPage';
import { readNegotiateLink } from './review-link';

const ReviewBody = late(async () => (await import('./ReviewBody')).ReviewBody);

/** The page on which the other party reads, comments on, changes and approves an agreement. It needs no sign-in. */
export function NegotiatePage() {
  const token = useLinkToken();
  const isNarrow = useMatches('(max-width: 1023px)');
  // "_" is the token under which the page is pre-built.
  const isBlank = token === '' || token === '_';
  // The review and the code that shows it are asked for together.
  const link = useLoad(token && !isBlank ? () => readNegotiateLink(token) : null, [token]);
  const code = useLoad(ReviewBody.fetch, []);
  const loading = !isBlank && (
    <p role="status" className="py-16 text-center text-ink-2">
      Loading agreement…
    </p>
  );
  return (
    <TokenPage header={<SiteHeader />} purpose={isNarrow ? 'Secure agreement review' : undefined} fillsFrom="lg">
      {!token || isBlank || code.loading || link.loading ? (
        loading
      ) : (
        <Suspense fallback={loading}>
          <ReviewBody key={token} {...{ token, link, isNarrow }} />
        </Suspense>
      )}
    </TokenPage>
  );
}
