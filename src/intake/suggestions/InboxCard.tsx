import type { ReactNode, Ref } from 'react';
import { SecondaryButton } from '../../kit/Button';
import { LoadFailure } from '../../kit/LoadFailure';
import { LoadingState } from '../../kit/states';

type InboxCardProps = { count?: number; status?: ReactNode; children: ReactNode; ref?: Ref<HTMLElement> };

/** The frame of the suggestions. The home draws it before the suggestions' own code has arrived. */
export const InboxCard = ({ count = 0, status, children, ref }: InboxCardProps) => (
  <section
    ref={ref}
    id="inbox-suggestions"
    aria-label="Inbox suggestions"
    tabIndex={-1}
    className="divide-y divide-line overflow-clip rounded-lg border border-line bg-panel shadow-card outline-none"
  >
    <div className="flex min-h-12 flex-wrap items-center justify-between gap-x-3 gap-y-1 px-4 py-2.5">
      <h2 className="font-semibold text-base">
        Inbox suggestions {count > 0 && <span className="figures ml-1 font-normal text-ink-3">{count}</span>}
      </h2>
      {status}
    </div>
    {children}
  </section>
);

/** Says why there are no suggestions to show, with the button that may mend it. */
export const InboxTrouble = ({ why, action, onPress }: { why: string; action: string; onPress: () => void }) => (
  <div className="flex items-center justify-between gap-3 p-4">
    <p role="alert" className="min-w-0 text-danger text-sm [overflow-wrap:anywhere]">
      {why}
    </p>
    <SecondaryButton onClick={() => onPress()}>{action}</SecondaryButton>
  </div>
);

/** The card until the first suggestions are there. */
export const PendingInbox = ({ error, onRetry }: { error: string | null; onRetry: () => void }) => (
  <InboxCard>
    {error ? (
      <div className="p-4">
        <LoadFailure onRetry={onRetry}>{error}</LoadFailure>
      </div>
    ) : (
      <LoadingState label="Checking your inbox…" />
    )}
  </InboxCard>
);
