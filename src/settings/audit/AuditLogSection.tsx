/*
 * Shows the audit log as a scrolling list, either read from the server or taken from the sample
 * workspace. The server version loads the entries for the chosen tab and shows an error, a loading
 * state, an empty text or the list. Both versions turn their entries into the same `AuditLine`
 * shape first, so a single list component draws them.
 */
import { useState } from 'react';
import { SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { ClockIcon } from '../../kit/icons';
import { Surface } from '../../kit/Surface';
import { LoadingState } from '../../kit/states';
import { Tabs } from '../../kit/Tabs';
import { useLoad } from '../../kit/use-load';
import type { TokenGetter } from '../../lib/requests/api';
import type { AuditEntry } from '../../state/data';
import {
  AUDIT_LOG_FILTERS,
  type AuditLine,
  type AuditLogFilter,
  listAuditLog,
  localLine,
  serverLine,
} from './audit-log';

/**
 * Keyed by the filter type, so a new filter does not compile until it has its own text for an
 * empty list.
 */
const NOTHING: Record<AuditLogFilter, string> = {
  all: 'No organization events yet. Invites, role changes, removals, and organization edits show up here.',
  sensitive: 'No one has opened, revealed or marked a sensitive document yet.',
};

export function AuditLogSection({ getToken }: { getToken: TokenGetter }) {
  const [filter, setFilter] = useState<AuditLogFilter>('all');
  // The filter is a dependency, so choosing another tab reads the log again with that filter.
  const { value: entries, error, reload } = useLoad(() => listAuditLog(filter, getToken), [filter, getToken]);
  function body() {
    // The error comes first because a failed load may leave no entries, and the check below would
    // then show "Loading…" for good. The Retry button in the header appears under the same
    // condition.
    if (error) {
      return (
        <div className="p-4">
          <FormError>{error}</FormError>
        </div>
      );
    }
    if (!entries) return <LoadingState label="Loading…" />;
    if (entries.length === 0) return <p className="px-4 py-10 text-center text-ink-2 text-sm">{NOTHING[filter]}</p>;
    // The filter goes along with the entry because it decides how the detail is worded: sensitive
    // events show just the outcome, the others show the change from old to new.
    return <Lines lines={entries.map((entry) => serverLine(entry, filter))} />;
  }
  return (
    <Surface>
      <div className="flex items-end justify-between pr-4">
        <Heading />
        {error && (
          <SecondaryButton size="sm" className="tap" onClick={reload}>
            Retry
          </SecondaryButton>
        )}
      </div>
      <Tabs label="Audit log filter" tabs={AUDIT_LOG_FILTERS} active={filter} onTab={setFilter} />
      {body()}
    </Surface>
  );
}

/** The audit log of the sample workspace. */
export const LocalAuditLog = ({ entries }: { entries: AuditEntry[] }) => (
  <Surface>
    <Heading />
    <Lines lines={entries.map(localLine)} />
  </Surface>
);

const Heading = () => (
  <h2 className="flex items-center gap-2 px-4 pt-4 pb-1 font-semibold text-base text-ink">
    <ClockIcon size={16} className="text-ink-3" />
    Audit log
  </h2>
);

/**
 * Rows off screen skip their layout through `content-visibility`, with an assumed height of
 * 2.25rem until they have been drawn once, which keeps a long log quick to scroll.
 */
const Lines = ({ lines }: { lines: AuditLine[] }) => (
  <ol
    aria-label="Events"
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll the list.
    tabIndex={0}
    className="-outline-offset-2 max-h-[max(20rem,100dvh-25rem)] divide-y divide-line overflow-y-auto text-sm"
  >
    {lines.map(({ id, action, when, hint, detail }) => (
      <li
        key={id}
        className="px-4 py-2.5 [contain-intrinsic-size:auto_2.25rem] [content-visibility:auto] [overflow-wrap:anywhere]"
      >
        <p className="flex items-baseline justify-between gap-4">
          <b className="font-semibold text-ink">{action}</b>
          <span title={hint} className="figures shrink-0 text-ink-3 text-xs">
            {when}
          </span>
        </p>
        <p className="text-ink-2 text-xs">{detail}</p>
      </li>
    ))}
  </ol>
);
