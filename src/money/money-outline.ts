import { type Directory, MONEY_SECTIONS, type MoneySection } from './money-sections';

export type MoneyView = {
  tab: MoneySection;
  /** The tabs that the person has. */
  tabs: readonly MoneySection[];
  /** The directory that is shown in place of the tab's own screen. */
  directory: Directory | null;
  /** The tab's directory, if the person may see it. */
  offeredDirectory: Directory | null;
  mayViewBills: boolean;
};

type MoneyLink = { label: string; tab: MoneySection; directory: Directory | null; on: boolean };

const GROUPS: Record<MoneySection, MoneySection[]> = {
  receivables: ['receivables'],
  payables: ['payables', 'bills'],
  bills: ['payables', 'bills'],
  approvals: [],
};

const DIRECTORIES = {
  clients: { label: 'Clients', subtitle: 'Customers you invoice and work with.' },
  vendors: { label: 'Vendors', subtitle: 'Vendors you pay and request bills from.' },
};

const SUBTITLES: Partial<Record<MoneySection, string>> = {
  receivables: 'Customer invoices you send and collect.',
  bills: 'Vendor bills to review, approve and pay.',
  payables: 'Expense reports your team filed.',
};

function linksOf({ tab, tabs, directory, offeredDirectory: offered }: MoneyView): MoneyLink[] {
  const links: MoneyLink[] = MONEY_SECTIONS.filter(
    ({ id }) => GROUPS[tab].includes(id) && (id === tab || tabs.includes(id)),
  ).map(({ id, label }) => ({ label, tab: id, directory: null, on: id === tab && !directory }));
  if (offered) links.push({ label: DIRECTORIES[offered].label, tab, directory: offered, on: directory === offered });
  return links.length > 1 ? links : [];
}

/** The links and headings around the current Money screen. */
export function moneyOutline(view: MoneyView) {
  const { tab, directory, mayViewBills } = view;
  const payables = mayViewBills ? 'Payables' : 'Money';
  const title = { receivables: 'Receivables', bills: payables, payables, approvals: 'Tasks' }[tab];
  const links = linksOf(view);
  const tabSubtitle = mayViewBills ? SUBTITLES[tab] : undefined;
  return {
    title,
    links,
    heading: links.find(({ on }) => on)?.label ?? title,
    subtitle: directory ? DIRECTORIES[directory].subtitle : tabSubtitle,
  };
}
