/*
 * Shows the form for sending a push notice above a table of the pushes already sent. The page
 * loads the history once and shares its reload with the form, which calls it after a send, with
 * the retry button and with useUnseenWrites. The cells of the table turn a record into words
 * through the small functions above them.
 */
import { LoadFailure } from '../../kit/LoadFailure';
import { StatusPill } from '../../kit/StatusPill';
import { LoadingState } from '../../kit/states';
import { type Load, useLoad } from '../../kit/use-load';
import { useUnseenWrites } from '../../kit/use-unseen-writes';
import { AdminShell } from '../AdminShell';
import { CONSOLE_PAGES } from '../console-pages';
import type { ScreenProps } from '../screen-props';
import { type Column, Table, timeColumn } from '../Table';
import { PushForm } from './PushForm';
import { listPushes, type PushRecord } from './push-api';
import { describeDevices } from './push-notice';

/**
 * An empty or null name falls back to the general wording, as a record may come without the e-mail
 * or the organization's name.
 */
function addressee(push: PushRecord) {
  if (push.target_type === 'user') return push.target_email || 'One person';
  return push.target_type === 'organization' ? push.target_organization_name || 'An organization' : 'Everyone';
}

/**
 * Any status other than "sent" and "failed" ends in the warning, so a partial push with 2 failures
 * reads "2 not delivered".
 */
function outcome({ status, failed }: PushRecord) {
  if (status === 'sent') return <StatusPill tone="success">Sent</StatusPill>;
  if (status === 'failed') return <StatusPill tone="danger">Failed</StatusPill>;
  return <StatusPill tone="warning">{failed} not delivered</StatusPill>;
}

/**
 * No cell needs the state of the page, so one array serves every render.
 */
const COLUMNS: Column<PushRecord>[] = [
  timeColumn('When', (push) => push.created_at),
  {
    head: 'Title',
    className: 'min-w-40 wrap-anywhere!',
    cell: ({ title, body }) => (
      <>
        <p className="font-medium text-ink">{title}</p>
        <p className="text-xs">{body}</p>
      </>
    ),
  },
  {
    head: 'To',
    className: 'min-w-32 wrap-anywhere!',
    cell: (push) => (
      <>
        {addressee(push)}
        {push.with_bell && <p className="text-ink-3 text-xs">and the bell</p>}
      </>
    ),
  },
  { head: 'Devices', cell: ({ devices }) => describeDevices(devices), className: 'min-w-36' },
  { head: 'Result', cell: outcome },
];

/**
 * The order of the checks matters: an error is told before a missing value is taken for loading,
 * and an empty list is told apart from one that has not arrived.
 */
function SentPushes({ list: { value: pushes, error, reload } }: { list: Load<PushRecord[]> }) {
  if (error) return <LoadFailure onRetry={reload}>Could not load what was sent: {error}</LoadFailure>;
  if (!pushes) return <LoadingState label="Loading…" />;
  if (pushes.length === 0) return <p className="text-ink-2">Nothing sent yet.</p>;
  return <Table label="Sent pushes" columns={COLUMNS} rows={pushes} />;
}

export function AdminPushPage({ getToken, guarded }: ScreenProps) {
  // The load goes through the gate's wrapper, so that a 403 takes away the whole screen instead of
  // showing as a failed list.
  const list = useLoad(() => guarded(listPushes(getToken)), [getToken]);
  useUnseenWrites(list.reload);
  return (
    <AdminShell {...CONSOLE_PAGES.push.heading}>
      <PushForm getToken={getToken} onSent={list.reload} />
      <section className="grid gap-2">
        <h2 className="font-semibold text-base">Sent</h2>
        <SentPushes list={list} />
      </section>
    </AdminShell>
  );
}
