/*
 * Loads the employees and, when one is selected, that employee too, and switches between the list
 * and the detail view. The parent owns the selection; filters, the open dialog and the error line
 * live here, so they outlast a change of view. Rights are settled first, because a missing
 * `getToken` holds back both loads. Saving and removing end in `reload`, which clears the error
 * line, so a message about the action itself has to be set afterwards.
 */
import { useState } from 'react';
import { useAuth } from '../auth/AuthProvider';
import { PrimaryButton } from '../kit/Button';
import { FormError } from '../kit/fields/Field';
import { PlusIcon } from '../kit/icons';
import { LoadFailure } from '../kit/LoadFailure';
import { askConfirm } from '../kit/pop-ups/ask';
import { SectionTitle } from '../kit/SectionTitle';
import { EmptyState, FailedState, LoadingState } from '../kit/states';
import { useLoad } from '../kit/use-load';
import { useOnChange } from '../kit/use-on-change';
import { useUnseenWrites } from '../kit/use-unseen-writes';
import { isApiConfigured } from '../lib/build-settings';
import { isolate } from '../lib/formats/names';
import { describeApiError } from '../lib/requests/api-error';
import { useListPlace } from '../records/page/use-list-place';
import { may } from '../state/roles';
import { EmployeeDetail } from './detail/EmployeeDetail';
import { EmployeeFormDialog } from './EmployeeFormDialog';
import { EmployeeList } from './EmployeeList';
import { type Employee, employeeFullName } from './employee';
import { deleteEmployee, getEmployee, listEmployees } from './employee-api';
import { NO_FILTERS } from './employee-filters';

type EmployeesPageProps = {
  /** The list is read again when this changes. */
  reloadKey?: number;
  /**
   * Null shows the list.
   */
  selectedEmployeeId: number | null;
  onSelectEmployee: (id: number | null) => void;
  onOpenExpense?: (reportId: number) => void;
  onSubmitExpense?: () => void;
};

/** The People section: the list of employees, or the selected one. */
export function EmployeesPage({
  selectedEmployeeId: id,
  onSelectEmployee,
  reloadKey,
  ...expenseActions
}: EmployeesPageProps) {
  const { me, getToken: sessionToken } = useAuth();
  // Undefined without a configured API, a token function or a signed-in user. The page then stays
  // viewable but loads nothing and offers no changes.
  const user = isApiConfigured && sessionToken ? me?.user : undefined;
  const canView = !user || may('view_employees', user);
  const canManage = user !== undefined && may('manage_employees', user);
  // Null for a user without the right to view, so no request goes out even though the hooks below
  // still run.
  const getToken = user && canView ? sessionToken : null;

  const [filters, setFilters] = useState(NO_FILTERS);
  // Null means closed, an empty object opens the form for a new employee, and `edited` fills it
  // with an existing one.
  const [dialog, setDialog] = useState<{ edited?: Employee } | null>(null);
  /** The page's error line. With `unreadId`, it offers to open that employee again. */
  const [failure, setFailure] = useState<{ why: string; unreadId?: number } | null>(null);
  const list = useLoad(getToken ? () => listEmployees(getToken) : null, [getToken]);
  useUnseenWrites(list.reload);
  useOnChange(reloadKey, list.reload);
  // If the employee cannot be read, the page falls back to the list and keeps the id in `failure`,
  // because the selection that held it is cleared.
  const detail = useLoad(getToken && id !== null ? () => getEmployee(id, getToken) : null, [id, getToken], {
    onFailed(why) {
      setFailure({ why, unreadId: id ?? undefined });
      onSelectEmployee(null);
    },
  });
  const employees = list.value ?? [];
  const holder = useListPlace(id === null ? null : String(id));

  // Clears the error first, so that a retry does not carry the old message into the detail view.
  function open(employeeId: number) {
    setFailure(null);
    onSelectEmployee(employeeId);
  }

  function reload() {
    setFailure(null);
    list.reload();
    detail.reload();
  }

  /** Shows a saved employee at once: a dialog that starts from the old values would undo the save. */
  function showSaved(saved: Employee) {
    // Replaces the row in place or appends it: saving 3 into 2, 3 keeps the order, and saving 4
    // gives 2, 3, 4. Before the first read, `rows` starts out empty.
    list.put((rows = []) => {
      const isListed = rows.some((one) => one.id === saved.id);
      return isListed ? rows.map((one) => (one.id === saved.id ? saved : one)) : [...rows, saved];
    });
    // Without this check, a different employee's record could land in the open detail view.
    if (saved.id === id) detail.put(saved);
    reload();
  }

  async function remove(employee: Employee) {
    if (!getToken) return;
    const isSure = await askConfirm({
      title: `Remove ${isolate(employeeFullName(employee))}?`,
      message: 'This cannot be undone. To keep their documents, leave this person listed as “Terminated” instead.',
      confirmLabel: 'Remove',
    });
    if (!isSure) return;
    // A failure becomes its description instead of an exception, so `why` is filled only when the
    // deletion did not go through.
    const why = await deleteEmployee(employee.id, getToken).catch(describeApiError);
    if (!why && employee.id === id) onSelectEmployee(null);
    // After a refusal too, because a colleague may have removed them.
    reload();
    // Has to follow `reload`, which would otherwise wipe the message at once.
    if (why) setFailure({ why });
  }

  if (!canView) return <EmptyState title="People" detail="Your role cannot view employees." />;

  // An error from an action goes before one from the list. A retry button appears for an unread
  // employee, which it opens again, or for a failed list that still has rows.
  function errorLine() {
    const why = failure ? failure.why : list.error;
    const unreadId = failure?.unreadId;
    if (unreadId !== undefined) return <LoadFailure onRetry={() => open(unreadId)}>{why}</LoadFailure>;
    // Without rows, the failed state below has the button.
    if (list.error && !failure && employees.length > 0) return <LoadFailure onRetry={reload}>{why}</LoadFailure>;
    return <FormError>{why}</FormError>;
  }

  // Rows come before loading and error, so a list that is already there stays on screen during a
  // reload or after a failed one.
  function body() {
    if (employees.length > 0) {
      return (
        <EmployeeList
          employees={employees}
          filters={filters}
          canManage={canManage}
          onFilters={setFilters}
          onOpen={open}
          onEdit={(edited) => setDialog({ edited })}
          onDelete={remove}
        />
      );
    }
    if (list.loading) return <LoadingState label="Loading people…" />;
    if (list.error) {
      return (
        <FailedState title="Couldn’t load people" why="Refresh the page, or try again in a moment." onRetry={reload} />
      );
    }
    const hint = canManage
      ? 'Add someone, or upload an offer letter to fill the form.'
      : 'Employees in your organization will show up here.';
    return <EmptyState title="No employees yet" detail={hint} />;
  }

  const shown = detail.value;
  function page() {
    // Without a token function the list view appears even if an id is selected, since that
    // employee could not be loaded.
    if (id === null || !getToken) {
      return (
        <div className="grid grid-cols-1 gap-4">
          <SectionTitle
            title="People"
            subtitle="Find an employee and manage their details, onboarding, and requests."
            action={
              canManage && (
                <PrimaryButton onClick={() => setDialog({})}>
                  <PlusIcon size={14} />
                  Add employee
                </PrimaryButton>
              )
            }
          />
          {errorLine()}
          {body()}
        </div>
      );
    }
    if (!shown) return <LoadingState label="Loading employee…" />;
    return (
      <EmployeeDetail
        canManage={canManage}
        getToken={getToken}
        {...expenseActions}
        error={failure?.why ?? null}
        employee={shown}
        onBack={() => onSelectEmployee(null)}
        onEdit={() => setDialog({ edited: shown })}
        onDelete={() => remove(shown)}
        onChanged={showSaved}
      />
    );
  }

  return (
    <div ref={holder}>
      {page()}
      {dialog && getToken && (
        <EmployeeFormDialog
          edited={dialog.edited}
          employees={employees}
          getToken={getToken}
          onClose={() => setDialog(null)}
          onSaved={(saved, problem) => {
            // Goes first because it clears the error line. A `problem` that came along with a
            // successful save is then set and stays visible.
            showSaved(saved);
            if (problem) setFailure({ why: problem });
          }}
        />
      )}
    </div>
  );
}
