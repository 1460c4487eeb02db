import { Suspense } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { LockIcon } from '../../kit/icons';
import { late } from '../../kit/late';
import { useLoad } from '../../kit/use-load';
import { BrandLink } from '../../site-frame/BrandLink';
import { TokenPage, useLinkToken } from '../../site-frame/TokenPage';
import { BAR_BUTTON, LoadingDocuments, ProgressRow, SigningBar } from './SigningBar';
import { openSigningLink } from './signing-link';

const PURPOSE = 'Secure document signing';

const SigningBody = late(async () => (await import('./SigningBody')).SigningBody);

/** The page on which one signer fills in and signs the documents of a request. It needs no sign-in. */
export function SigningPage() {
  const token = useLinkToken();
  // The record and the code that shows it are asked for together.
  const link = useLoad(token === null ? null : () => openSigningLink(token), [token]);
  const code = useLoad(SigningBody.fetch, []);
  return (
    <TokenPage header={<SigningHeader />} purpose={PURPOSE} fillsFrom="sm">
      {token === null || code.loading ? (
        <Starting />
      ) : (
        <Suspense fallback={<Starting />}>
          <SigningBody key={token} token={token} link={link} />
        </Suspense>
      )}
    </TokenPage>
  );
}

const SigningHeader = () => (
  <header className="flex h-12 shrink-0 items-center justify-between gap-4 border-line border-b bg-panel px-4 sm:px-6">
    <BrandLink priority inNewTab />
    <p className="flex items-center gap-1.5 text-ink-3 text-xs">
      <LockIcon size={14} />
      {PURPOSE}
    </p>
  </header>
);

const Starting = () => (
  <>
    <SigningBar
      actions={
        <>
          <SecondaryButton disabled className={BAR_BUTTON}>
            Decline
          </SecondaryButton>
          <PrimaryButton disabled className={BAR_BUTTON}>
            Finish
          </PrimaryButton>
        </>
      }
    >
      <ProgressRow />
    </SigningBar>
    <LoadingDocuments />
  </>
);
