import { Suspense } from 'react';
import { AuthProvider } from '../auth/AuthProvider';
import { SecondaryButton } from '../kit/Button';
import { late } from '../kit/late';
import { useLoad } from '../kit/use-load';
import { useAddress, writeAddress } from '../lib/address-bar';
import { SiteHeader } from '../site-frame/SiteHeader';
import { NO_TOKEN, PageLoading, TokenPage, useLinkToken } from '../site-frame/TokenPage';
import { loadBillLink, type OpenedBillLink } from './bill-link';

const BillLinkBody = late(async () => (await import('./BillLinkBody')).BillLinkBody);

/** Removes the query keys that have been acted on, so that a reload does not act on them again. */
function dropSpentKeys({ isBackFromBank, extracts }: OpenedBillLink) {
  if (!isBackFromBank && !extracts) return;
  const address = new URL(window.location.href);
  for (const key of extracts ? ['extract'] : ['bank', 'next', 'sig']) address.searchParams.delete(key);
  writeAddress(address.pathname + address.search + (extracts ? address.hash : ''), 'replace');
}

const LINE = 'py-10 text-center text-base text-ink-2';

/** The page on which a vendor sends or revises a bill, or a member logs one. It needs no sign-in. */
export function BillLinkPage() {
  const token = useLinkToken();
  const address = useAddress();
  const isBlank = token === NO_TOKEN;
  const open = token && !isBlank ? () => loadBillLink(token, new URLSearchParams(window.location.search)) : null;
  const { value: opened, error, loading, reload } = useLoad(open, [token], { onLoaded: dropSpentKeys });
  const code = useLoad(BillLinkBody.fetch, []);
  const isWaiting = token === null || code.loading || loading;
  const isLogging = opened?.link.logging || address?.searchParams.get('log') === '1';
  const waiting = <PageLoading label="Loading the bill…" height="min-h-dvh" />;

  function content() {
    if (isBlank) return <h1 className={LINE}>Open the bill link from the email.</h1>;
    if (isWaiting) return waiting;
    if (!opened) {
      return (
        <div className={LINE}>
          <div role="alert">
            <h1>{error}</h1>
          </div>
          <SecondaryButton className="tap mt-4" onClick={reload}>
            Try again
          </SecondaryButton>
        </div>
      );
    }
    return (
      <Suspense fallback={waiting}>
        {/* Without the key, lines and bank details would be carried into another organization's bill. */}
        <BillLinkBody key={token} token={token} opened={opened} isLogging={isLogging} />
      </Suspense>
    );
  }

  return (
    // The form does not depend on who is signed in, so the sign-in loads after it.
    <AuthProvider waits={isWaiting}>
      <TokenPage
        header={<SiteHeader inNewTab />}
        purpose={isLogging ? 'Secure bill logging' : 'Secure bill submission'}
        className="items-center max-sm:bg-panel sm:px-6 sm:py-10"
      >
        <div className="w-full max-w-2xl bg-panel px-4 py-6 text-sm [overflow-wrap:anywhere] sm:rounded-xl sm:border sm:border-line sm:p-8 sm:shadow-card">
          {content()}
        </div>
      </TokenPage>
    </AuthProvider>
  );
}
