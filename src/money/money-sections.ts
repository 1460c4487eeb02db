import type { WorkspaceCapabilities } from '../state/data';

/** The Money tabs in display order, each with the capability that it requires. */
export const MONEY_SECTIONS = [
  { id: 'receivables', capability: 'customer_invoices', label: 'Invoices' },
  { id: 'payables', capability: 'supplier_bills', label: 'Expenses' },
  { id: 'bills', capability: 'supplier_bills', label: 'Bills' },
  { id: 'approvals', capability: 'approvals', label: 'Tasks' },
] as const;
export type MoneySection = (typeof MONEY_SECTIONS)[number]['id'];

export const visibleMoneySections = ({ capabilities }: { capabilities: WorkspaceCapabilities }) =>
  MONEY_SECTIONS.filter(({ capability }) => capabilities[capability]);

export type Directory = 'clients' | 'vendors';

/** The companies that can be opened beside each tab. */
export const DIRECTORY_OF: Partial<Record<MoneySection, Directory>> = {
  receivables: 'clients',
  payables: 'vendors',
  bills: 'vendors',
};
