import { personMay } from '../person';
import type { ExpenseWizard } from '../place/place';
import { openMoneyTab, type Step } from '../place/steps';
import type { State } from '../state';

export const maySeeExpenses = (state: State) => personMay(state, 'view_bills') || personMay(state, 'view_own_bills');
export const mayCreateExpenses = (state: State) =>
  state.server !== null && maySeeExpenses(state) && personMay(state, 'manage_bills');

let openings = 0;

/** The step to a fresh wizard: by default for a new expense report. */
export const openExpenseWizard = (start: Omit<ExpenseWizard, 'opening'> = {}): Step => ({
  ...openMoneyTab('payables'),
  selectedExpenseId: null,
  expenseWizard: { ...start, opening: ++openings },
});
