/*
 * Lays out the page of one employee: a header with name, status, role and state, and below it five
 * tabs. The chosen tab is the only state held here; the employee, the rights and the callbacks
 * come from the parent. Only the active tab is mounted, so switching away discards what a tab
 * holds itself, such as ticked documents or an error message.
 */
import { useState } from 'react';
import { SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { RowActions } from '../../kit/pop-ups/RowActions';
import { Tabs } from '../../kit/Tabs';
import { joinParts } from '../../lib/formats/names';
import type { TokenGetter } from '../../lib/requests/api';
import { DetailHeader } from '../../records/page/DetailHeader';
import { EmployeeComplianceTab } from '../compliance/EmployeeComplianceTab';
import { usStateName } from '../compliance/states';
import { EmployeeInitials, EmployeeStatusPill } from '../EmployeeMarks';
import { type Employee, employeeFullName } from '../employee';
import { EmployeeTimeOffTab } from '../time-off/EmployeeTimeOffTab';
import { EmployeeActivityTab } from './EmployeeActivityTab';
import { EmployeeDocumentsTab } from './EmployeeDocumentsTab';
import { EmployeeExpensesTab } from './EmployeeExpensesTab';

/**
 * A new tab needs an entry here and a matching line at the end of the component, or choosing it
 * shows an empty section. The const assertion keeps the ids as literals, from which the type of
 * the tab state is derived.
 */
const EMPLOYEE_TABS = [
  { id: 'documents', label: 'Documents' },
  { id: 'time-off', label: 'Time off' },
  { id: 'expenses', label: 'Expenses' },
  { id: 'compliance', label: 'Compliance' },
  { id: 'activity', label: 'Activity' },
] as const;

type EmployeeDetailProps = {
  employee: Employee;
  /**
   * Shows the edit and delete actions in the header and is passed on to the documents, time off
   * and compliance tabs. The expenses and activity tabs do not receive it.
   */
  canManage: boolean;
  getToken: TokenGetter;
  /** Why the employee could not be deleted. */
  error: string | null;
  onBack: () => void;
  onEdit: () => void;
  onDelete: () => void;
  /**
   * Handed to the compliance tab alone, to pass a changed employee up to the parent that owns the
   * record.
   */
  onChanged: (employee: Employee) => void;
  onOpenExpense?: (reportId: number) => void;
  onSubmitExpense?: () => void;
};

export function EmployeeDetail(props: EmployeeDetailProps) {
  // What is left over is passed whole to the expenses tab, at present onOpenExpense and
  // onSubmitExpense. A prop added to the type has to be named here unless it is meant for that
  // tab.
  const { employee, canManage, getToken, error, onBack, onEdit, onDelete, onChanged, ...expenseActions } = props;
  const [tab, setTab] = useState<(typeof EMPLOYEE_TABS)[number]['id']>('documents');
  const name = employeeFullName(employee);
  // Trimming first makes a title of spaces count as missing, so the fallback text can take its
  // place when both parts are blank.
  const role = joinParts([employee.job_title.trim(), employee.department.trim()]) || 'No title or department';
  const shared = { employee, getToken };
  return (
    <div>
      <DetailHeader
        backLabel="All people"
        onBack={onBack}
        mark={<EmployeeInitials employee={employee} />}
        title={name}
        badge={<EmployeeStatusPill status={employee.status} />}
        subtitle={joinParts([role, usStateName(employee.work_state.trim())])}
      >
        {canManage && (
          <>
            <SecondaryButton onClick={onEdit}>Edit employee</SecondaryButton>
            <RowActions name={name} actions={[{ label: 'Delete employee', danger: true, onClick: onDelete }]} />
          </>
        )}
      </DetailHeader>
      <div className="mt-2 grid grid-cols-1 gap-4 max-md:px-4 max-md:pb-4">
        <FormError>{error}</FormError>
        <div className="max-md:-mx-4">
          <Tabs label="Employee sections" tabs={EMPLOYEE_TABS} active={tab} onTab={setTab} />
        </div>
        {tab === 'documents' && <EmployeeDocumentsTab {...shared} canManage={canManage} />}
        {tab === 'time-off' && <EmployeeTimeOffTab {...shared} canManage={canManage} />}
        {tab === 'expenses' && <EmployeeExpensesTab {...shared} {...expenseActions} />}
        {tab === 'compliance' && <EmployeeComplianceTab {...shared} canManage={canManage} onChanged={onChanged} />}
        {tab === 'activity' && <EmployeeActivityTab {...shared} />}
      </div>
    </div>
  );
}
