import { DIRECTORY_OF, type MoneySection, visibleMoneySections } from '../../money/money-sections';
import { navigationShell, personMay } from '../person';
import type { State } from '../state';

const MONEY_SECTION_ORDER: MoneySection[] = ['receivables', 'bills', 'payables'];

/** The Money tabs that this person sees, in display order. */
export function visibleMoneyTabs(state: State): MoneySection[] {
  const sections = visibleMoneySections(state.data.workspace).map(({ id }) => id);
  const isVendor = navigationShell(state) === 'vendor';
  return MONEY_SECTION_ORDER.filter((tab) => sections.includes(tab) && !(isVendor && tab === 'receivables'));
}

/** The Money tab to show: the chosen one, if the person has it. */
export function effectiveMoneyTab(state: State): MoneySection {
  const { moneyTab } = state.place;
  const tabs = visibleMoneyTabs(state);
  const hasTasks = state.data.workspace.capabilities.approvals;
  if (tabs.includes(moneyTab) || (moneyTab === 'approvals' && hasTasks)) return moneyTab;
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
