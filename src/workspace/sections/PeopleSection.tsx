import { EmployeesPage } from '../../people/EmployeesPage';
import { mayCreateExpenses, openExpenseWizard } from '../actions/expenses';
import { go } from '../place/go';
import { openExpense } from '../place/steps';
import { useHandle, useWorkspace } from '../workspace';

export function PeopleSection() {
  const w = useHandle();
  const canSubmit = useWorkspace(mayCreateExpenses);
  return (
    <EmployeesPage
      selectedEmployeeId={useWorkspace(({ place }) => place.selectedEmployeeId)}
      // Coming back to this screen after a while has the members read again, and the employees with them.
      reloadKey={useWorkspace(({ lists }) => lists.members.asked)}
      onSelectEmployee={(selectedEmployeeId) => go(w, { selectedEmployeeId })}
      onOpenExpense={(id) => go(w, openExpense(id))}
      onSubmitExpense={canSubmit ? () => go(w, openExpenseWizard()) : undefined}
    />
  );
}
