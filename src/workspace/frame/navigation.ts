import type { ComponentType } from 'react';
import { chatBadgeLabel, chatBadgeText, countBadge } from '../../chat/chat-badge';
import {
  BriefcaseIcon,
  BuildingIcon,
  CreditCardIcon,
  DollarSignIcon,
  FileCheckIcon,
  FileTextIcon,
  HomeIcon,
  type IconProps,
  MessageSquareIcon,
  SettingsIcon,
  UsersIcon,
} from '../../kit/icons';
import { BRAND_NAME } from '../../lib/build-settings';
import { MONEY_SECTIONS } from '../../money/money-sections';
import { needsYouItems } from '../../today/tasks';
import { chatOn, peopleOpen, personMay } from '../person';
import { atPayables, effectiveMoneyTab, hasMoneyTab, payablesLabel, payablesTab } from '../place/money-tabs';
import type { Nav } from '../place/place';
import {
  openClients,
  openMoneyDirectory,
  openProjects,
  openSection,
  openSettingsSection,
  type Step,
} from '../place/steps';
import type { State } from '../state';
import { areTasksArriving, tasks } from '../tasks';

/** A navigation entry of the sidebar, the bottom bar or a sheet. */
export type Entry = {
  label: string | ((state: State) => string);
  Icon: ComponentType<IconProps>;
  when?: (state: State) => boolean;
  to: Step | ((state: State) => Step);
  lit: (state: State) => boolean;
  badge?: (state: State) => string;
  badgeTone?: 'accent' | 'dark';
  /** The badge's meaning in words, for screen readers. */
  badgeLabel?: (state: State) => string;
};

const at =
  (...sections: Nav[]) =>
  ({ place }: State) =>
    sections.includes(place.nav);

const chat: Entry = {
  label: 'Chat',
  Icon: MessageSquareIcon,
  when: chatOn,
  to: openSection('chat'),
  lit: at('chat'),
  badge: (state) => chatBadgeText(state.chat),
  badgeLabel: (state) => chatBadgeLabel(state.chat),
};
const today: Entry = { label: 'Today', Icon: HomeIcon, to: openSection('home'), lit: at('home') };
/** The badge shows the same count as the home screen's first tab. */
const phoneToday: Entry = {
  ...today,
  badge: (state) => (areTasksArriving(state) ? '' : countBadge(needsYouItems(tasks(state)).length)),
  badgeTone: 'dark',
};
const documents: Entry = {
  label: 'Documents',
  Icon: FileCheckIcon,
  to: openSection('documents'),
  lit: at('documents'),
};
const receivables: Entry = {
  label: 'Receivables',
  Icon: FileTextIcon,
  when: (state) => hasMoneyTab(state, 'receivables'),
  to: openMoneyDirectory('receivables'),
  lit: (state) => state.place.nav === 'money' && effectiveMoneyTab(state) === 'receivables',
};
const payables: Entry = {
  label: payablesLabel,
  Icon: DollarSignIcon,
  when: (state) => hasMoneyTab(state, 'bills', 'payables'),
  to: (state) => openMoneyDirectory(payablesTab(state)),
  lit: atPayables,
};
const clients: Entry = {
  label: 'Clients',
  Icon: BuildingIcon,
  when: (state) => personMay(state, 'view_companies'),
  to: openClients,
  lit: at('companies'),
};
const projects: Entry = {
  label: 'Projects',
  Icon: BriefcaseIcon,
  when: (state) => personMay(state, 'view_works'),
  to: openProjects,
  lit: at('orders'),
};
const people: Entry = {
  label: 'People',
  Icon: UsersIcon,
  when: peopleOpen,
  to: openSection('people'),
  lit: at('people'),
};
export const settings: Entry = {
  label: 'Settings',
  Icon: SettingsIcon,
  to: openSection('settings'),
  lit: at('settings'),
};
const paymentMethods: Entry = {
  label: 'Payment methods',
  Icon: CreditCardIcon,
  to: openSettingsSection('Payment methods'),
  lit: ({ place }) => place.nav === 'settings' && place.settingsSection === 'Payment methods',
};

type Group = { title?: string; entries: Entry[] };
export const SIDEBAR: Record<'workspace' | 'vendor', Group[]> = {
  workspace: [
    { entries: [today, chat, documents] },
    { title: 'Finance', entries: [receivables, payables] },
    { title: 'Business', entries: [clients, projects] },
  ],
  vendor: [{ entries: [chat, { ...payables, label: 'Money' }, paymentMethods] }],
};

/** On phones several entries share a sheet. */
export type SheetEntry = Pick<Entry, 'label' | 'Icon' | 'lit'> & { tiles: Entry[] };
const finance: SheetEntry = {
  label: 'Finance',
  Icon: DollarSignIcon,
  lit: at('money'),
  tiles: [receivables, payables],
};
const business: SheetEntry = {
  label: 'Business',
  Icon: BriefcaseIcon,
  lit: at('documents', 'companies', 'orders', 'people'),
  tiles: [documents, clients, projects, people],
};

const phoneChat: Entry = { ...chat, badge: ({ chat: { unread, mentions } }) => countBadge(unread + mentions) };
export const BOTTOM_BAR: Record<'workspace' | 'vendor', (Entry | SheetEntry)[]> = {
  workspace: [phoneToday, phoneChat, finance, business, settings],
  // A vendor always gets Payables, even without any Money tab, so that the bar is never empty.
  vendor: [phoneChat, { ...payables, label: 'Payables', when: undefined }, { ...paymentMethods, label: 'Payment' }],
};

const TITLES: Partial<Record<Nav, string>> = {
  home: 'Today',
  documents: 'Documents',
  chat: 'Chat',
  notifications: 'Notifications',
  orders: 'Projects',
  people: 'People',
};

/** The title of the current screen, as shown in the header. */
export function screenTitle(state: State): string {
  const { nav, companyType, settingsSection } = state.place;
  if (nav === 'settings') return settingsSection;
  if (nav === 'companies') return companyType === 'vendors' ? 'Vendors' : 'Clients';
  if (nav !== 'money') return TITLES[nav] ?? BRAND_NAME;
  if (atPayables(state)) return payablesLabel(state);
  const tab = effectiveMoneyTab(state);
  if (tab === 'receivables') return 'Receivables';
  return MONEY_SECTIONS.find(({ id }) => id === tab)?.label ?? 'Money';
}
