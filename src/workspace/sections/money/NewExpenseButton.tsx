/*
 * Offers a button that opens the expense wizard through a change of place, and draws no button for
 * a person whom mayCreateExpenses refuses.
 */
import { PrimaryButton } from '../../../kit/Button';
import { PlusIcon } from '../../../kit/icons';
import { mayCreateExpenses, openExpenseWizard } from '../../actions/expenses';
import { go } from '../../place/go';
import { useHandle, useWorkspace } from '../../workspace';

export function NewExpenseButton() {
  const w = useHandle();
  return (
    useWorkspace(mayCreateExpenses) && (
      <PrimaryButton onClick={() => go(w, openExpenseWizard())}>
        <PlusIcon size={14} />
        New expense
      </PrimaryButton>
    )
  );
}
