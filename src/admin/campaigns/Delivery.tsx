/*
 * Reports how the sending of a campaign goes: totals on top and the recipients below. Both parts
 * read the same load, so the totals always count the rows in the table.
 */
import { LoadFailure } from '../../kit/LoadFailure';
import { StatusPill } from '../../kit/StatusPill';
import { LoadingState, Spinner } from '../../kit/states';
import type { Load } from '../../kit/use-load';
import type { NewsletterRecipient } from '../../newsletter/newsletter-api';
import { type Column, Table, timeColumn } from '../Table';

/**
 * Looked up by a recipient's status, so each status needs an entry. `pending` and `sending` look
 * alike, as both are counted as queued.
 */
const TONES = {
  pending: 'warning',
  sending: 'warning',
  sent: 'success',
  failed: 'danger',
  skipped: 'neutral',
} as const;

/**
 * The cells depend on nothing but their row, so one set serves each render.
 */
const COLUMNS: Column<NewsletterRecipient>[] = [
  { head: 'Email', cell: ({ email }) => email, className: 'font-medium text-ink' },
  {
    head: 'Status',
    cell: ({ status }) => <StatusPill tone={TONES[status]}>{status}</StatusPill>,
    className: 'capitalize',
  },
  timeColumn('Queued', (row) => row.created_at),
  timeColumn('Sent', (row) => row.sent_at),
  timeColumn('Failed', (row) => row.failed_at),
  { head: 'Error', cell: ({ error }) => error },
];

function Recipients({ list }: { list: Load<NewsletterRecipient[]> }) {
  // The order of the checks matters. Rows win over loading and error, so a reload that still has
  // the old rows keeps the table on screen.
  const { value: rows = [], loading, error, reload } = list;
  if (rows.length > 0) {
    return <Table label="Recipients" columns={COLUMNS} rows={rows} className="max-h-120 -outline-offset-2" />;
  }
  if (loading) return <LoadingState label="Loading delivery status…" />;
  // Reached only without rows to show, so a failed refresh doesn't take away a list that is still
  // there.
  if (error) {
    return (
      <div className="p-4">
        <LoadFailure onRetry={reload}>{error}</LoadFailure>
      </div>
    );
  }
  return <p className="py-10 text-center text-ink-2">No recipients yet.</p>;
}

export function Delivery({ recipients, isSending }: { recipients: Load<NewsletterRecipient[]>; isSending: boolean }) {
  // Before the first load the totals are 0.
  const rows = recipients.value ?? [];
  // Counts the rows in any of the given statuses: 3 pending and 2 sending make "Queued 5".
  const count = (...statuses: NewsletterRecipient['status'][]) =>
    rows.filter(({ status }) => statuses.includes(status)).length;
  return (
    <>
      <p className="figures flex flex-wrap items-center gap-x-5 gap-y-1 border-line border-b px-4 py-3 font-medium">
        <span>Queued {count('pending', 'sending')}</span>
        <span>Sent {count('sent')}</span>
        <span>Failed {count('failed')}</span>
        {count('skipped') > 0 && <span>Skipped {count('skipped')}</span>}
        {isSending && (
          <span className="flex items-center gap-2 font-normal text-ink-2">
            <Spinner size={14} />
            Sending in batches…
          </span>
        )}
      </p>
      <Recipients list={recipients} />
    </>
  );
}
