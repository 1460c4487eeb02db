import { Suspense } from 'react';
import { AuthProvider } from '../../auth/AuthProvider';
import { late } from '../../kit/late';
import { useLoad } from '../../kit/use-load';
import { useMatches } from '../../lib/device/use-matches';
import { SiteHeader } from '../../site-frame/SiteHeader';
import { NO_TOKEN, PageLoading, TokenPage, useLinkToken } from '../../site-frame/TokenPage';
import { readNegotiateLink } from './review-link';

const ReviewBody = late(async () => (await import('./ReviewBody')).ReviewBody);

/** The page on which the other party reads, comments on, changes and approves an agreement. It needs no sign-in. */
export function NegotiatePage() {
  const token = useLinkToken();
  const isNarrow = useMatches('(max-width: 1023px)');
  const isBlank = token === NO_TOKEN;
  // The review and the code that shows it are asked for together.
  const link = useLoad(token && !isBlank ? () => readNegotiateLink(token) : null, [token]);
  const code = useLoad(ReviewBody.fetch, []);
  const isWaiting = token === null || code.loading || link.loading;
  // Only the header cares who is signed in, so the sign-in loads after the agreement.
  const header = (
    <AuthProvider waits={isWaiting}>
      <SiteHeader inNewTab />
    </AuthProvider>
  );
  const loading = !isBlank && <PageLoading label="Loading agreement…" />;
  return (
    <TokenPage header={header} purpose={isNarrow ? 'Secure agreement review' : undefined} fillsFrom="lg">
      {isWaiting || isBlank ? (
        loading
      ) : (
        <Suspense fallback={loading}>
          <ReviewBody key={token} token={token} link={link} isNarrow={isNarrow} />
        </Suspense>
      )}
    </TokenPage>
  );
}
