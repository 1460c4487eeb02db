/*
 * Shows the newsletter's subscribers with a status filter, a field to add an address and an action
 * to unsubscribe. The rows and the filter belong to the parent: a choice goes up through
 * `onStatus`, and the rows for it come back down. Missing rows mean loading and an empty array
 * means no match, so the two must not be mixed up.
 */
import { AppSelect } from '../../kit/fields/AppSelect';
import { RowActions } from '../../kit/pop-ups/RowActions';
import { StatusPill } from '../../kit/StatusPill';
import { Surface } from '../../kit/Surface';
import { LoadingState } from '../../kit/states';
import type { NewsletterSubscriber } from '../../newsletter/newsletter-api';
import { type Column, Table, timeColumn } from '../Table';
import { LineForm } from './LineForm';

const STATUSES = [
  { value: '', label: 'All' },
  { value: 'pending', label: 'Pending' },
  { value: 'subscribed', label: 'Subscribed' },
  { value: 'unsubscribed', label: 'Unsubscribed' },
];
/**
 * Looked up by the status of a row, so each status a subscriber can have needs an entry here.
 */
const TONES = { pending: 'warning', subscribed: 'success', unsubscribed: 'neutral' } as const;

type SubscribersProps = {
  /** Undefined while the rows of `status` are loading. */
  rows: NewsletterSubscriber[] | undefined;
  /**
   * The chosen filter, which is one of the values in `STATUSES`.
   */
  status: string;
  onStatus: (status: string) => void;
  busy: boolean;
  /**
   * Resolves to whether the address was taken. On false the field keeps it, so it can be corrected
   * and sent again.
   */
  onAdd: (email: string) => Promise<boolean>;
  onUnsubscribe: (subscriber: NewsletterSubscriber) => void;
};

export function Subscribers({ rows, status, onStatus, busy, onAdd, onUnsubscribe }: SubscribersProps) {
  // Built on each render, because the action cell reads `busy` and `onUnsubscribe`.
  const columns: Column<NewsletterSubscriber>[] = [
    { head: 'Email', cell: (row) => row.email, className: 'font-medium text-ink' },
    { head: 'Name', cell: (row) => row.name },
    { head: 'Company', cell: (row) => row.company },
    {
      head: 'Status',
      cell: (row) => <StatusPill tone={TONES[row.status]}>{row.status}</StatusPill>,
      className: 'capitalize',
    },
    { head: 'Source', cell: (row) => row.source, className: 'capitalize' },
    timeColumn('Created', (row) => row.created_at),
    timeColumn('Confirmed', (row) => row.confirmed_at),
    {
      head: 'Actions',
      className: 'text-right',
      // Someone who has already unsubscribed gets no menu, as unsubscribing is its only action.
      // Pending subscribers do get it.
      cell: (row) =>
        row.status !== 'unsubscribed' && (
          <RowActions
            name={row.email}
            actions={[{ label: 'Unsubscribe', danger: true, disabled: busy, onClick: () => onUnsubscribe(row) }]}
          />
        ),
    },
  ];
  // The heading's count is blank while the rows load, since `rows?.length` is then undefined, and
  // shows 0 for an empty result.
  return (
    <Surface className="flex min-h-0 flex-1 flex-col overflow-hidden">
      <div className="flex flex-wrap items-center gap-2 border-line border-b px-4 py-3">
        <h2 className="mr-auto font-semibold text-base">
          Subscribers <span className="figures font-normal text-ink-3">{rows?.length}</span>
        </h2>
        <AppSelect aria-label="Status" className="w-36" options={STATUSES} value={status} onChange={onStatus} />
        <LineForm type="email" required label="Add email" action="Send confirm" busy={busy} onSend={onAdd} />
      </div>
      {!rows && <LoadingState label="Loading…" />}
      {rows?.length === 0 && <p className="py-10 text-center text-ink-2">No subscribers in this filter.</p>}
      {rows && rows.length > 0 && (
        <Table label="Subscribers" columns={columns} rows={rows} className="min-h-0 flex-1 -outline-offset-2" />
      )}
    </Surface>
  );
}
