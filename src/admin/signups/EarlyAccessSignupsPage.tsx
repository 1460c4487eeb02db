/*
 * Lists the early access signups in a table, with a link to each photo and a way to remove a row.
 * The list is loaded through the gate, and a removal first asks, then calls the server, then takes
 * the row out of the loaded list without a reload. One saving state covers the removals of the
 * whole table, while each photo cell has its own.
 */
import { LinkButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { LoadFailure } from '../../kit/LoadFailure';
import { askConfirm } from '../../kit/pop-ups/ask';
import { RowActions } from '../../kit/pop-ups/RowActions';
import { EmptyState, LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { openWhenReady } from '../../lib/device/open-external';
import { withStop } from '../../lib/formats/full-stop';
import { pluralize } from '../../lib/formats/plural';
import type { TokenGetter } from '../../lib/requests/api';
import { AdminShell } from '../AdminShell';
import { CONSOLE_PAGES } from '../console-pages';
import type { ScreenProps } from '../screen-props';
import { type Column, Table, timeColumn } from '../Table';
import { type EarlyAccessSignup, getSignupPhotoUrl, listSignups, removeSignup } from './signup-api';
import { featureNames, mailLink, truncateNote } from './signup-texts';

export function EarlyAccessSignupsPage({ getToken, guarded }: ScreenProps) {
  const list = useLoad(() => guarded(listSignups(getToken)), [getToken]);
  // Keeps the id of the row being removed, so that only its own action reads "Removing…".
  const removal = useSaving<number>();
  const rows = list.value;

  async function remove({ id, email }: EarlyAccessSignup) {
    const title = `Remove ${email || 'this signup'}?`;
    const message = 'They will be removed from the early access list.';
    // The busy check comes first, so no second question opens while a removal is running. The
    // other rows' actions stay enabled, but pressing them then does nothing.
    if (removal.busy || !(await askConfirm({ title, message, confirmLabel: 'Remove' }))) return;
    await removal.save(async () => {
      await removeSignup(id, getToken);
      // Runs only after the server has accepted, so a failed removal keeps its row. It filters the
      // list as it is now, not the rows from before the question, as these may have been reloaded
      // meanwhile.
      list.put((now) => (now ?? []).filter((row) => row.id !== id));
    }, id);
  }

  const columns: Column<EarlyAccessSignup>[] = [
    timeColumn('Signed up', (row) => row.created_at),
    { head: 'Name', cell: (row) => row.name, className: 'min-w-32 font-medium text-ink' },
    { head: 'Company', cell: (row) => row.company },
    {
      head: 'Email',
      // The address is an empty string when the server sent none, and the cell then stays blank.
      cell: ({ email }) =>
        email && (
          <a href={mailLink(email)} className="text-accent-ink hover:underline">
            {email}
          </a>
        ),
    },
    { head: 'Source', cell: (row) => row.source },
    {
      head: 'Decision maker',
      // Only a real true or false is shown. Without the type check, an unanswered question would
      // read "No".
      cell: ({ is_decision_maker }) => typeof is_decision_maker === 'boolean' && (is_decision_maker ? 'Yes' : 'No'),
    },
    { head: 'Features', cell: (row) => featureNames(row.interested_features ?? []), className: 'min-w-40' },
    {
      head: 'Notes',
      // The cell shows the shortened note and the tooltip the full one; a missing note gets no
      // tooltip.
      cell: ({ notes }) => <span title={notes || undefined}>{truncateNote(notes ?? '')}</span>,
      className: 'min-w-64 [overflow-wrap:anywhere]',
    },
    { head: 'Photo', cell: (row) => row.has_photo && <SignupPhotoCell row={row} getToken={getToken} /> },
    { head: 'Confirm email', cell: (row) => row.confirmation_sent_at && 'Sent' },
    {
      head: 'Actions',
      isHeadHidden: true,
      cell(row) {
        const disabled = removal.busyWith === row.id;
        const label = disabled ? 'Removing…' : 'Remove';
        return (
          <RowActions name={row.email} actions={[{ label, disabled, danger: true, onClick: () => remove(row) }]} />
        );
      },
    },
  ];

  // Loading is shown only while there are no rows, so a reload leaves the table in place, and a
  // failed one puts its message above it. Removing the last row leads to the empty state.
  return (
    <AdminShell {...CONSOLE_PAGES.signups.heading}>
      {list.loading && !rows && <LoadingState label="Loading…" />}
      {list.error && <LoadFailure onRetry={list.reload}>Could not load signups: {withStop(list.error)}</LoadFailure>}
      {rows?.length === 0 && <EmptyState title="No signups yet." />}
      {rows && rows.length > 0 && (
        <div className="grid gap-2">
          <p className="figures text-ink-3 text-xs">{pluralize(rows.length, 'signup')}</p>
          {removal.error && <FormError>Could not remove signup: {removal.error}</FormError>}
          <Table label="Signups" columns={columns} rows={rows} tableClass="min-w-288" />
        </div>
      )}
    </AdminShell>
  );
}

/**
 * Its own saving state keeps the wait and the error of one photo out of the other rows.
 */
function SignupPhotoCell({ row, getToken }: { row: EarlyAccessSignup; getToken: TokenGetter }) {
  const { busy, error, save } = useSaving();
  const name = `Photo for ${row.email}`;
  const label = busy ? 'Opening…' : 'View photo';
  // Uses the address that came with the row and asks the server for one only when it is missing or
  // empty. The address is handed over as a function, so openWhenReady decides when it is fetched.
  const open = () => save(() => openWhenReady(async () => row.photo_url || getSignupPhotoUrl(row.id, getToken), name));
  return (
    <>
      <LinkButton disabled={busy} onClick={open} className="block whitespace-nowrap">
        {row.photo_url ? (
          <img src={row.photo_url} alt={name} className="size-10 max-w-none rounded-md object-cover" />
        ) : (
          label
        )}
      </LinkButton>
      {error && (
        <p role="alert" className="text-danger text-xs">
          {error}
        </p>
      )}
    </>
  );
}
