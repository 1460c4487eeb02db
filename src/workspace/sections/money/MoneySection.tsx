/*
 * Lays out the money area: a frame with tabs, an action beside the heading and one screen inside.
 * The tab and the optional directory are derived from workspace state by selectors, and a pick
 * writes a new place through go, which brings the next screen. A shown directory of clients or
 * vendors takes precedence over both the screen and the button that TABS gives for the tab.
 */
import { type ComponentType, Suspense } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { type ExpenseFilters, useExpenseFilters } from '../../../expenses/use-expense-filters';
import { PrimaryButton } from '../../../kit/Button';
import { PlusIcon } from '../../../kit/icons';
import { late } from '../../../kit/late';
import { LoadingState } from '../../../kit/states';
import { MoneyWorkspace } from '../../../money/MoneyWorkspace';
import type { MoneySection as Tab } from '../../../money/money-sections';
import { isRecordShown } from '../../lists/shown';
import { openNewCompany } from '../../overlays/open-new-company';
import { personMay } from '../../person';
import { go } from '../../place/go';
import { effectiveMoneyTab, offeredDirectory, shownDirectory, visibleMoneyTabs } from '../../place/money-tabs';
import { openMoneyDirectory } from '../../place/steps';
import { useHandle, useWorkspace } from '../../workspace';
import { BillButtons } from './BillButtons';
import { InvoicesTab, NewInvoiceButton } from './InvoicesTab';
import { NewExpenseButton } from './NewExpenseButton';
import { TasksTab } from './TasksTab';

/**
 * These three load on demand, and the Suspense in MoneySection covers the wait.
 */
const ExpensesTab = late(async () => (await import('./ExpensesTab')).ExpensesTab);
const BillsTab = late(async () => (await import('./BillsTab')).BillsTab);
const Directory = late(async () => (await import('../CompaniesSection')).CompaniesSection);

/** The screen of each tab, and the buttons beside its heading. */
const TABS: Record<Tab, { Screen: ComponentType<{ expenseFilters: ExpenseFilters }>; Action?: ComponentType }> = {
  receivables: { Screen: InvoicesTab, Action: NewInvoiceButton },
  payables: { Screen: ExpensesTab, Action: NewExpenseButton },
  bills: { Screen: BillsTab, Action: BillButtons },
  approvals: { Screen: TasksTab },
};

export function MoneySection() {
  const w = useHandle();
  const tab = useWorkspace(effectiveMoneyTab);
  const directory = useWorkspace(shownDirectory);
  // Called at this level so that the filters outlast the expenses screen, which unmounts on a
  // change of tab.
  const expenseFilters = useExpenseFilters();
  const { Screen, Action } = TABS[tab];
  // useShallow compares the tabs entry by entry, so a new array with the same tabs causes no new
  // render. The Suspense key changes with the directory or tab, which gives the next screen a
  // fresh boundary and fallback. A pick also clears selectedExpenseId, so that an open expense
  // does not carry over.
  return (
    <MoneyWorkspace
      tab={tab}
      tabs={useWorkspace(useShallow(visibleMoneyTabs))}
      directory={directory}
      offeredDirectory={useWorkspace(offeredDirectory)}
      mayViewBills={useWorkspace((state) => personMay(state, 'view_bills'))}
      onPick={(...picked) => go(w, openMoneyDirectory(...picked), { selectedExpenseId: null })}
      isRecordOpen={useWorkspace(isRecordShown)}
      action={directory ? <NewCompanyButton audience={directory} /> : Action && <Action />}
    >
      <Suspense key={directory ?? tab} fallback={<LoadingState label="Loading…" />}>
        {directory ? <Directory directory={directory} /> : <Screen expenseFilters={expenseFilters} />}
      </Suspense>
    </MoneyWorkspace>
  );
}

function NewCompanyButton({ audience }: { audience: 'clients' | 'vendors' }) {
  const w = useHandle();
  // The hook is the left operand of &&, so it runs on every render. A condition placed before it
  // would break React's order of hooks.
  return (
    useWorkspace((state) => personMay(state, 'manage_companies')) && (
      <PrimaryButton onClick={() => openNewCompany(w, { audience })}>
        <PlusIcon size={14} />
        {audience === 'vendors' ? 'New vendor' : 'New client'}
      </PrimaryButton>
    )
  );
}
