/*
 * Shows the leave requests of one employee and opens the dialogs that add, decide or cancel one.
 * Loaded requests are turned at once into rows with their display texts, and the list and the view
 * dialog both read those rows. The dialogs report back through callbacks: a finished write closes
 * the dialog and reloads the list. The tab itself keeps the typed form and the id of the row on
 * view.
 */
import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import type { Column } from '../../kit/list/columns';
import { List } from '../../kit/list/List';
import { type PillTone, StatusPill } from '../../kit/StatusPill';
import { EmptyState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { useUnseenWrites } from '../../kit/use-unseen-writes';
import { capitalised } from '../../lib/formats/names';
import { type TabProps, TabRows } from '../detail/tab-parts';
import { type Employee, employeeFullName, formatDayLabel } from '../employee';
import { type LeaveForm, LeaveRequestDialog, type LeaveRow, RequestTimeOffDialog } from './LeaveDialogs';
import { type LeaveRequest, listLeaveRequests, listLeaveTypes } from './leave-api';
import { workingDaysLabel } from './working-days';

/**
 * A status missing from this map gets no tone, but its text is still shown.
 */
const TONES = new Map<string, PillTone>([
  ['pending', 'warning'],
  ['approved', 'success'],
  ['rejected', 'danger'],
]);
const pill = ({ request: { status } }: LeaveRow) => (
  <StatusPill tone={TONES.get(status)}>{capitalised(status)}</StatusPill>
);

const dateRangeLabel = (start: string, end: string) => `${formatDayLabel(start)} – ${formatDayLabel(end)}`;

/**
 * An empty name in the request falls back to the employee's own, and an empty type to 'Leave'. The
 * id becomes text because the tab looks rows up by string, and the request stays on the row for
 * the dialog to act on.
 */
const toRow = (request: LeaveRequest, employee: Employee): LeaveRow => ({
  id: String(request.id),
  name: request.employee_name || employeeFullName(employee),
  type: request.leave_type_name || 'Leave',
  dates: dateRangeLabel(request.start_date, request.end_date),
  duration: workingDaysLabel(request.start_date, request.end_date),
  request,
});

/**
 * These columns need no state and so stay outside the component. The view column is built inside,
 * because its button sets the shown id.
 */
const COLUMNS: Column<LeaveRow>[] = [
  { key: 'employee', label: 'Employee', width: 160, value: ({ name }) => name },
  {
    key: 'type',
    label: 'Type / dates',
    width: 200,
    cell: ({ type, dates }) => (
      <>
        {type}
        <span className="block text-ink-3 text-xs">{dates}</span>
      </>
    ),
  },
  { key: 'duration', label: 'Duration', value: ({ duration }) => duration },
  { key: 'status', label: 'Status', cell: pill },
];

/**
 * Spread over the form after a submit, this clears the dates and notes but leaves the chosen type.
 */
const NO_DATES = { start: '', end: '', notes: '' };

export function EmployeeTimeOffTab({ employee, getToken, canManage }: TabProps & { canManage: boolean }) {
  // The dependencies name the id and not the employee object, so a new object for the same person
  // does not count as a change.
  const requests = useLoad(
    async () => (await listLeaveRequests(employee.id, getToken)).map((request) => toRow(request, employee)),
    [employee.id, getToken],
  );
  useUnseenWrites(requests.reload);
  // Loaded by the tab and not by the dialog, so opening the dialog again can use the list already
  // held.
  const types = useLoad(() => listLeaveTypes(getToken), [getToken]);
  const [isRequesting, setIsRequesting] = useState(false);
  const [shownId, setShownId] = useState<string | null>(null);
  // The form outlives its dialog, so that cancelling loses nothing that was typed.
  const [form, setForm] = useState<LeaveForm>({ typeId: '', ...NO_DATES });
  // Looking the row up by id keeps the dialog on the latest loaded version of the request. If a
  // reload no longer brings that id, the dialog disappears even though the id is still set.
  const shown = requests.value?.find(({ id }) => id === shownId);
  const viewColumn: Column<LeaveRow> = {
    key: 'view',
    label: 'Actions',
    align: 'right',
    cell: (row) => (
      <SecondaryButton size="sm" onClick={() => setShownId(row.id)}>
        View request
      </SecondaryButton>
    ),
  };
  return (
    <>
      <div className="flex flex-wrap items-center justify-between gap-2 rounded-lg bg-sunken px-4 py-2.5 text-ink-2 text-sm">
        <p>Leave balance is not configured. Workweek: Monday–Friday · America/New_York</p>
        <PrimaryButton onClick={() => setIsRequesting(true)}>Request time off</PrimaryButton>
      </div>
      <TabRows
        load={requests}
        loadingLabel="Loading time off…"
        empty={<EmptyState title="No time off requests" detail="Request time off to start a leave approval." />}
      >
        {(rows) => (
          <List
            label="Time off"
            rows={rows}
            columns={[...COLUMNS, viewColumn]}
            nameOf={({ type }) => type}
            onOpen={({ id }) => setShownId(id)}
            card={(row) => ({ title: row.type, status: pill(row), meta: [row.dates, row.duration] })}
          />
        )}
      </TabRows>
      {isRequesting && (
        <RequestTimeOffDialog
          employee={employee}
          getToken={getToken}
          canManage={canManage}
          form={form}
          types={types}
          onForm={setForm}
          onClose={() => setIsRequesting(false)}
          onDone={() => {
            // With type '2' chosen, the form becomes type '2' with empty dates and notes, so
            // another request of the same type needs only new dates.
            setForm({ ...form, ...NO_DATES });
            setIsRequesting(false);
            requests.reload();
          }}
        />
      )}
      {shown && (
        <LeaveRequestDialog
          employee={employee}
          getToken={getToken}
          row={shown}
          onClose={() => setShownId(null)}
          onDone={() => {
            // Approving, rejecting and cancelling all end here when they succeed. A refusal
            // reloads the list too but leaves the id set, so the dialog stays open with its error.
            setShownId(null);
            requests.reload();
          }}
          onRefused={requests.reload}
        />
      )}
    </>
  );
}
