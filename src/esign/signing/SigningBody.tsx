import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';
import { LinkButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { AlertCircleIcon, ArrowRightIcon, CheckCircleIcon } from '../../kit/icons';
import { late } from '../../kit/late';
import type { Load } from '../../kit/use-load';
import { messagePlainText } from '../message-plain-text';
import { useDocumentPages } from '../use-document-pages';
import { FinishBlockedDialog } from './FinishBlockedDialog';
import { EditingLayout, ReviewLayout } from './layouts';
import { BAR_BUTTON, ProgressRow, SigningBar } from './SigningBar';
import { fetchSigningPage } from './signing-api';
import type { OpenedLink } from './signing-link';
import { nextEmptyField, progressLine, progressOf } from './signing-rules';
import { type Signing, useSigning } from './use-signing';

const EndScreen = late(async () => (await import('./EndScreen')).EndScreen);

type SigningBodyProps = { token: string; link: Load<OpenedLink> };

export function SigningBody({ token, link }: SigningBodyProps) {
  const signing = useSigning(token, link);
  const { endState, step, documents, required } = signing;
  // An earlier signature was found: what it holds may differ from the last entries, and is there to be checked.
  const isFound =
    (endState === 'signed' || endState === 'waiting') && (signing.error !== null || signing.isStoredOtherwise);
  const pages = useDocumentPages(endState && !isFound ? [] : documents, (documentId, page) =>
    fetchSigningPage(token, documentId, page),
  );
  useStartAtTop(endState ?? step === 'reviewing');
  // The end screen is fetched ahead, so that a poor connection can't hide a signature that was recorded.
  useEffect(() => void EndScreen.fetch(), []);

  let error = signing.error && <ErrorLine text={signing.error} />;
  if (endState) {
    return (
      <>
        {error}
        <EndScreen state={endState} token={token} documents={documents} />
        {isFound && <ReviewLayout signing={signing} imageOf={pages.imageOf} />}
      </>
    );
  }
  if (!error && link.error) error = <ErrorLine text={link.error} onRetry={link.reload} />;
  if (!error && pages.error) error = <ErrorLine text="Some pages could not be loaded." onRetry={pages.retry} />;

  if (step === 'reviewing') {
    return (
      <>
        <ReviewBar signing={signing} error={error} />
        <ReviewLayout signing={signing} imageOf={pages.imageOf} />
      </>
    );
  }
  return (
    <>
      <EditingBar signing={signing} error={error} />
      <EditingLayout signing={signing} imageOf={pages.imageOf} isLoading={link.loading} />
      {step === 'blocked' && (
        <FinishBlockedDialog
          required={required}
          namesDocuments={documents.length > 1}
          onGo={signing.goToField}
          onClose={signing.keepEditing}
        />
      )}
    </>
  );
}

/** The button that leads to another screen is gone with the old one, so the new heading takes the focus. */
function useStartAtTop(screen: unknown) {
  const shown = useRef(screen);
  useLayoutEffect(() => {
    if (shown.current === screen) return;
    shown.current = screen;
    window.scrollTo(0, 0);
    document.querySelector('h1')?.focus({ preventScroll: true });
  }, [screen]);
}

const ErrorLine = ({ text, onRetry }: { text: string; onRetry?: () => void }) => (
  <div role="alert" className="flex gap-2 bg-danger-soft px-4 py-2 text-danger sm:px-6">
    <AlertCircleIcon size={16} className="mt-0.5 shrink-0" />
    <p className="min-w-0 [overflow-wrap:anywhere]">
      {text}
      {onRetry && (
        <LinkButton onClick={() => onRetry()} className="tap ml-2 whitespace-nowrap">
          Try again
        </LinkButton>
      )}
    </p>
  </div>
);

type BarProps = { signing: Signing; error: ReactNode };

function EditingBar({ signing, error }: BarProps) {
  const { record, required, busy } = signing;
  const message = messagePlainText(record?.message ?? '');
  const progress = progressOf(required);
  const actions = (
    <>
      <SecondaryButton disabled={busy} onClick={signing.decline} className={BAR_BUTTON}>
        Decline
      </SecondaryButton>
      <PrimaryButton busy={busy} disabled={!record} onClick={signing.finish} className={BAR_BUTTON}>
        {busy ? 'Saving…' : 'Finish'}
      </PrimaryButton>
    </>
  );
  return (
    <SigningBar title={record?.subject} actions={actions} error={error}>
      {message && (
        <p className="mb-1 max-h-15 max-w-3xl overflow-y-auto text-ink-2 [overflow-wrap:anywhere] max-sm:hidden">
          {message}
        </p>
      )}
      <ProgressRow>
        {record && (
          <p role="status" className="figures flex items-center gap-1.5 font-medium text-ink-2">
            {progress.total > 0 && progress.left === 0 && <CheckCircleIcon size={16} className="text-success" />}
            {progressLine(progress)}
          </p>
        )}
        {nextEmptyField(required) && (
          <button
            type="button"
            onClick={signing.goToNextEmpty}
            className="tap inline-flex h-8 shrink-0 items-center gap-1.5 rounded-md bg-accent-soft px-3 font-medium text-accent-ink transition-colors hover:bg-accent-line/60"
          >
            Next empty field
            <ArrowRightIcon size={14} />
          </button>
        )}
      </ProgressRow>
    </SigningBar>
  );
}

function ReviewBar({ signing: { busy, backToEditing, confirm }, error }: BarProps) {
  const actions = (
    <>
      <SecondaryButton disabled={busy} onClick={backToEditing} className={BAR_BUTTON}>
        Back to editing
      </SecondaryButton>
      <PrimaryButton busy={busy} onClick={confirm} className={BAR_BUTTON}>
        {busy ? 'Signing…' : 'Confirm and sign'}
      </PrimaryButton>
    </>
  );
  return (
    <SigningBar title="Review before you sign" actions={actions} error={error}>
      <p className="max-w-3xl text-ink-2 max-sm:text-xs">
        This is how your entries will appear on the signed document. If a box sits in the wrong place, drag it, or use
        the corner to resize it. Nothing is signed until you confirm.
      </p>
    </SigningBar>
  );
}
