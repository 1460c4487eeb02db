import { DIRECTORY_OF, type MoneySection, visibleMoneySections } from '../../money/money-sections';
import { isMember, personMay } from '../person';
import type { State } from '../state';

const MONEY_SECTION_ORDER: MoneySection[] = ['receivables', 'bills', 'payables'];

/** Whoever has no right to see invoices would read there that nothing is outstanding. */
const hasReceivables = (state: State) =>
  isMember(state) && (personMay(state, 'view_invoices') || personMay(state, 'manage_invoices'));

/** The Money tabs that this person sees, in display order. */
export function visibleMoneyTabs(state: State): MoneySection[] {
  const sections = visibleMoneySections(state.data.workspace).map(({ id }) => id);
  return MONEY_SECTION_ORDER.filter(
    (tab) => sections.includes(tab) && (tab !== 'receivables' || hasReceivables(state)),
  );
}

/** The Money tab to show: the chosen one, if the person has it. */
export function effectiveMoneyTab(state: State): MoneySection {
  const { moneyTab, selectedInvoiceId } = state.place;
  const { approvals, customer_invoices } = state.data.workspace.capabilities;
  const tabs = visibleMoneyTabs(state);
  if (tabs.includes(moneyTab) || (moneyTab === 'approvals' && approvals)) return moneyTab;
  // A link to one invoice opens it, or says that the person has no access to it.
  if (moneyTab === 'receivables' && selectedInvoiceId && customer_invoices) return moneyTab;
  return tabs[0] ?? 'receivables';
}

export const hasMoneyTab = (state: State, ...tabs: MoneySection[]) =>
  visibleMoneyTabs(state).some((tab) => tabs.includes(tab));

/** The tab that the shared Payables entry opens: bills if the person has that tab, otherwise expenses. */
export const payablesTab = (state: State): MoneySection => (hasMoneyTab(state, 'bills') ? 'bills' : 'payables');
export const atPayables = (state: State) =>
  state.place.nav === 'money' && ['bills', 'payables'].includes(effectiveMoneyTab(state));
export const payablesLabel = (state: State) => (personMay(state, 'view_bills') ? 'Payables' : 'Money');

/** The directory beside the current Money tab, if the person may see it. */
export function offeredDirectory(state: State) {
  const directory = DIRECTORY_OF[effectiveMoneyTab(state)];
  return directory && personMay(state, directory === 'clients' ? 'view_companies' : 'view_bills') ? directory : null;
}

/** The directory that Money shows now. */
export function shownDirectory(state: State) {
  const { nav, moneyDirectory } = state.place;
  return nav === 'money' && moneyDirectory === offeredDirectory(state) ? moneyDirectory : null;
}
