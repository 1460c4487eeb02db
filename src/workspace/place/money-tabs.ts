import { type MoneySection, visibleMoneySections } from '../../money/money-sections';
import { may, navigationShell } from '../person';
import type { State } from '../state';

const MONEY_SECTION_ORDER: MoneySection[] = ['receivables', 'bills', 'payables'];

/** The tabs that this person's workspace has, in their order. */
export function visibleMoneyTabs(state: State): MoneySection[] {
  const sections = visibleMoneySections(state.data.workspace).map(({ id }) => id);
  const isVendor = navigationShell(state) === 'vendor';
  return MONEY_SECTION_ORDER.filter((tab) => sections.includes(tab) && !(isVendor && tab === 'receivables'));
}

/** The tab that shows: the chosen one where it exists. */
export function effectiveMoneyTab(state: State): MoneySection {
  const { moneyTab } = state.place;
  const tabs = visibleMoneyTabs(state);
  const hasTasks = state.data.workspace.capabilities.approvals;
  if (tabs.includes(moneyTab) || (moneyTab === 'approvals' && hasTasks)) return moneyTab;
  return tabs[0] ?? 'receivables';
}

export const hasMoneyTab = (state: State, ...tabs: MoneySection[]) =>
  visibleMoneyTabs(state).some((tab) => tabs.includes(tab));

/** Bills and expenses share one entry of the navigation; it leads to the bills where there are any. */
export const payablesTab = (state: State): MoneySection => (hasMoneyTab(state, 'bills') ? 'bills' : 'payables');
export const atPayables = (state: State) =>
  state.place.nav === 'money' && ['bills', 'payables'].includes(effectiveMoneyTab(state));
export const payablesLabel = (state: State) => (may(state, 'view_bills') ? 'Payables' : 'Money');
