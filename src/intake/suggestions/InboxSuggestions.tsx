import { useEffect, useRef, useState } from 'react';
import { type InboxScanStatus, setInboxScan } from '../../connections/inbox-scan-api';
import { LinkButton, PrimaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { isFocusLost } from '../../kit/focus';
import { IconTile } from '../../kit/IconTile';
import { MailIcon } from '../../kit/icons';
import { late } from '../../kit/late';
import { useSaving } from '../../kit/use-saving';
import { UNREACHABLE } from '../../lib/requests/api-error';
import { InboxCard, InboxTrouble, PendingInbox } from './InboxCard';
import { type ApproveResult, runInboxScan } from './inbox-api';
import type { ReviewHost } from './review/SuggestionReview';
import { PulseDot, ScanProgress } from './ScanProgress';
import { SuggestionRow } from './SuggestionRow';
import { type InboxBrief, type SuggestionGroup, scanCheckedLabel } from './suggestions';
import { useInbox } from './use-inbox';

const SuggestionReview = late(async () => (await import('./review/SuggestionReview')).SuggestionReview);

type InboxSuggestionsProps = ReviewHost & { onConnectGoogle: () => void; onBrief?: (brief: InboxBrief) => void };

/** The records that the server has found in the person's e-mail. */
export function InboxSuggestions({ onConnectGoogle, onBrief, ...host }: InboxSuggestionsProps) {
  const { getToken } = host;
  const { busy, error: actionError, setError, save } = useSaving();
  const {
    inbox,
    error: loadError,
    reload,
    takeScan,
    removeGroup,
  } = useInbox(getToken, (brief) => {
    setError(null);
    onBrief?.(brief);
  });
  const [reviewed, setReviewed] = useState<SuggestionGroup | null>(null);
  /** By the id of the suggestion that was added: a mail can hold a second bill. */
  const [added, setAdded] = useState<ReadonlyMap<number, ApproveResult>>(new Map());
  const card = useRef<HTMLElement>(null);

  const hasGroups = Boolean(inbox?.groups.length);
  useEffect(() => {
    if (hasGroups) void SuggestionReview.fetch();
  }, [hasGroups]);

  async function review(group: SuggestionGroup) {
    if (await SuggestionReview.fetch()) setReviewed(group);
    else setError(UNREACHABLE);
  }

  if (!inbox) return <PendingInbox error={loadError} onRetry={reload} />;
  const { groups, scan, loadedAt } = inbox;
  const checked = scanCheckedLabel(scan.scanned_at, loadedAt);
  const error = actionError ?? loadError;
  // The card takes the focus from a button that is about to go.
  const focusCard = () => card.current?.focus({ preventScroll: true });
  function startCheck(start: () => Promise<InboxScanStatus>) {
    focusCard();
    return save(async () => takeScan(await start()));
  }
  const checkNow = () => startCheck(() => runInboxScan(getToken));
  const turnOn = () => (scan.gmail_read ? startCheck(() => setInboxScan(true, getToken)) : onConnectGoogle());

  const status = scan.enabled && !scan.error && (
    <div className="flex items-center gap-2 text-ink-3 text-xs">
      <PulseDot />
      {scan.running ? (
        'Reading your inbox…'
      ) : (
        <>
          <span title="Plovrin checks new email for you">{checked}</span>
          <LinkButton className="tap" disabled={busy} onClick={checkNow}>
            Check now
          </LinkButton>
        </>
      )}
    </div>
  );

  return (
    <InboxCard ref={card} count={groups.length} status={status}>
      {scan.enabled && scan.running && <ScanProgress scan={scan} />}
      {error && (
        <div className="p-3">
          <FormError>{error}</FormError>
        </div>
      )}
      {scan.error && <InboxTrouble why={scan.error} action="Reconnect Google" onPress={onConnectGoogle} />}
      {hasGroups && (
        <ul className="divide-y divide-line">
          {groups.map((group) => (
            <SuggestionRow
              key={group[0].id}
              group={group}
              getToken={getToken}
              added={added.get(group[0].id)}
              onReview={() => review(group)}
              onOpenRecord={host.onOpenRecord}
              onGone={() => {
                removeGroup(group[0].group_key);
                if (isFocusLost()) focusCard();
              }}
            />
          ))}
        </ul>
      )}
      {!hasGroups && !scan.error && scan.enabled && (
        <p className="p-4 text-ink-2 text-sm">{nothingNewText(scan, checked)}</p>
      )}
      {!hasGroups && !scan.error && !scan.enabled && (
        <div className="flex items-center gap-4 p-4 xl:flex-col xl:px-10 xl:py-14 xl:text-center">
          <span className="max-xl:hidden">
            <IconTile tone="indigo" size="lg">
              <MailIcon size={22} />
            </IconTile>
          </span>
          <div className="min-w-0 flex-1">
            <h3 className="font-medium text-sm xl:font-semibold xl:text-base">Get suggestions from your inbox</h3>
            <p className="mt-0.5 text-ink-2 text-xs xl:mt-1 xl:max-w-80 xl:text-sm">
              Plovrin reads new email and suggests bills, companies and contacts to add. Nothing is added until you
              review and confirm it.
            </p>
          </div>
          <PrimaryButton busy={busy} onClick={turnOn}>
            Turn on
          </PrimaryButton>
        </div>
      )}
      {reviewed && (
        <SuggestionReview
          {...host}
          key={reviewed[0].id}
          group={reviewed}
          onClose={() => setReviewed(null)}
          onAdded={(result) => {
            setAdded((before) => new Map(before).set(reviewed[0].id, result));
            host.onAdded(result);
          }}
        />
      )}
    </InboxCard>
  );
}

function nothingNewText({ running, scanned_at }: InboxScanStatus, checked: string) {
  if (running) return 'Suggestions appear here as soon as the check finishes.';
  return scanned_at
    ? `Inbox ${checked.toLowerCase()}, nothing new.`
    : 'Not checked yet. Use Check now to read your inbox.';
}
