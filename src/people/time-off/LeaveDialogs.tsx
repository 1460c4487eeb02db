/*
 * Holds two dialogs for leave: one sends a new request, the other shows an existing one and lets
 * it be approved, rejected or cancelled. Both write through useSaving, which supplies the busy
 * flag and the error they show, and both leave closing and reloading to the caller's callbacks.
 * The form of the first belongs to the caller, so every edit goes out as a complete new form. The
 * second has the request on screen checked against a fresh read before it writes.
 */
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { DateField } from '../../kit/fields/DateField';
import { FormError, TextArea } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { LoadFailure } from '../../kit/LoadFailure';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { FormDialog } from '../../kit/pop-ups/FormDialog';
import type { Load } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { asShown } from '../../lib/requests/same-record';
import type { TabProps } from '../detail/tab-parts';
import {
  cancelLeaveRequest,
  createLeaveRequest,
  decideLeaveRequest,
  getLeaveRequest,
  type LeaveRequest,
  type LeaveType,
} from './leave-api';
import { workingDaysLabel } from './working-days';

/**
 * An empty string means not filled in. For the type it means that the first offered type applies.
 */
export type LeaveForm = { typeId: string; start: string; end: string; notes: string };
/** A request with the texts that the table and the view show for it. */
export type LeaveRow = {
  id: string;
  name: string;
  type: string;
  dates: string;
  duration: string;
  /**
   * Kept beside the texts because the dialog needs the raw id, status, notes and can_decide.
   */
  request: LeaveRequest;
};

type DialogProps = TabProps & { onClose: () => void; onDone: () => void };
type RequestProps = DialogProps & {
  types: Load<LeaveType[]>;
  canManage: boolean;
  form: LeaveForm;
  onForm: (form: LeaveForm) => void;
};

export function RequestTimeOffDialog({
  employee,
  getToken,
  types,
  canManage,
  form,
  onForm,
  onClose,
  onDone,
}: RequestProps) {
  const { busy, error, save } = useSaving({ onDone });
  const { start, end, notes } = form;
  const offered = types.value ?? [];
  // The first offered type applies without being written to the form. With types 4 and 7 and
  // nothing chosen this is '4'; once 7 is chosen it is '7'. With no types it is '', which keeps
  // canSave false.
  const typeId = form.typeId || String(offered[0]?.id ?? '');
  // Stays false while the types are loading or have failed without a value, because undefined is
  // not 0. 'No leave types yet' therefore needs a list that arrived empty.
  const hasNoTypes = types.value?.length === 0;
  // Built anew on each render from the current form. Without a type Number('') gives 0, but
  // canSave is false in that case.
  const request = {
    employee_id: employee.id,
    leave_type_id: Number(typeId),
    start_date: start,
    end_date: end,
    notes: notes.trim(),
  };
  return (
    <FormDialog
      title="Request time off"
      busy={busy}
      error={error}
      onClose={onClose}
      staysOpenWhileBusy
      saveLabel="Submit request"
      busyLabel="Submitting…"
      canSave={Boolean(typeId && start && end)}
      onSave={() => save(() => createLeaveRequest(request, getToken))}
    >
      <SelectField
        label="Leave type"
        hint={
          hasNoTypes && canManage ? 'Add leave types under People settings when available, or via the API.' : undefined
        }
        placeholder={hasNoTypes ? 'No leave types yet' : 'Choose a leave type…'}
        value={typeId}
        options={offered.map(({ id, name }) => ({ value: String(id), label: name }))}
        onChange={(chosen) => onForm({ ...form, typeId: chosen })}
      />
      {types.error && <LoadFailure onRetry={types.reload}>The leave types could not be loaded.</LoadFailure>}
      <div className="grid grid-cols-2 gap-x-3 gap-y-1.5">
        <DateField label="Start" value={start} onChange={(start) => onForm({ ...form, start })} />
        <DateField label="End" value={end} onChange={(end) => onForm({ ...form, end })} />
        <p role="status" className="figures col-span-2 min-h-4 text-ink-3 text-xs">
          {start && end && workingDaysLabel(start, end)}
        </p>
      </div>
      <TextArea
        label="Notes"
        rows={3}
        value={notes}
        onChange={({ target }) => onForm({ ...form, notes: target.value })}
      />
    </FormDialog>
  );
}

/**
 * Line breaks in the value are kept, which matters for notes of several lines, and long words wrap
 * inside their cell.
 */
const LabeledValue = ({ label, value, className }: { label: string; value: string; className?: string }) => (
  <div className={className}>
    <dt className="text-ink-3 text-xs">{label}</dt>
    <dd className="whitespace-pre-line [overflow-wrap:anywhere]">{value}</dd>
  </div>
);

type LeaveRequestDialogProps = DialogProps & {
  row: LeaveRow;
  /** Called when a press was refused: a colleague may have decided meanwhile. */
  onRefused: () => void;
};

export function LeaveRequestDialog({ employee, getToken, row, onClose, onDone, onRefused }: LeaveRequestDialogProps) {
  const { busy, error, save } = useSaving({ onDone });
  const { id, status, notes, can_decide } = row.request;
  // Reading, deciding and cancelling all take the request's id together with the employee's.
  const key = { id, employeeId: employee.id };
  // Actions are offered for a pending request only. Approve and Reject also need can_decide but
  // Cancel does not, so without it a pending request shows Close and Cancel request.
  const isPending = status === 'pending';
  // The common path for approving, rejecting and cancelling; the caller passes the write as a
  // function so that it does not start before the check. Check and write run inside one save, so a
  // failure of either is handled in the same way.
  async function settle(send: () => Promise<unknown>) {
    const isSettled = await save(async () => {
      // Has to come before the write. It is given the status and the two dates to compare, so that
      // a request decided or moved by a colleague can be noticed. Notes are not among them, so a
      // change to the notes alone does not count.
      await asShown({
        shown: row.request,
        read: () => getLeaveRequest(key, getToken),
        sees: ({ status, start_date, end_date }) => [status, start_date, end_date],
        // The refusal below reads the list again.
        show: () => {},
        what: 'This request',
      });
      // Not reached when the check throws, so nothing is sent in that case.
      await send();
    });
    // Success is left to the onDone given to useSaving. After a refusal the caller only hears of
    // it; the dialog does not close itself, so the error can still be read.
    if (!isSettled) onRefused();
  }
  return (
    <Dialog
      title="Leave request"
      busy={busy}
      onClose={onClose}
      footer={
        <>
          <SecondaryButton disabled={busy} onClick={onClose}>
            Close
          </SecondaryButton>
          {isPending && can_decide && (
            <>
              <SecondaryButton
                disabled={busy}
                onClick={() => settle(() => decideLeaveRequest(key, 'rejected', getToken))}
              >
                Reject
              </SecondaryButton>
              <PrimaryButton
                disabled={busy}
                onClick={() => settle(() => decideLeaveRequest(key, 'approved', getToken))}
              >
                Approve
              </PrimaryButton>
            </>
          )}
          {isPending && (
            <SecondaryButton disabled={busy} onClick={() => settle(() => cancelLeaveRequest(key, getToken))}>
              Cancel request
            </SecondaryButton>
          )}
        </>
      }
    >
      <dl className="grid grid-cols-2 gap-3 not-last:mb-4">
        <LabeledValue label="Employee" value={row.name} />
        <LabeledValue label="Type" value={row.type} />
        <LabeledValue label="Dates" value={row.dates} />
        <LabeledValue label="Duration" value={row.duration} />
        <LabeledValue label="Status" value={status} />
        {notes && <LabeledValue label="Notes" value={notes} className="col-span-2" />}
      </dl>
      <FormError>{error}</FormError>
    </Dialog>
  );
}
