/*
 * Lists the shortcuts the assistant offers and decides which of them a person gets.
 * `assistantLinks` filters one fixed list by each entry's `when`, `labelOf` turns an entry's label
 * into text, and the entry's `open` carries it out. Conditions and labels are worked out from the
 * state passed in, so both functions have to be called again when it changes.
 */
import { chatBadgeText } from '../../chat/chat-badge';
import { openHelp } from '../frame/support';
import { chatOn, isMember, personMay } from '../person';
import { go } from '../place/go';
import { hasMoneyTab, payablesTab } from '../place/money-tabs';
import { openClients, openMoneyDirectory, openSection, type Step } from '../place/steps';
import type { State, Workspace } from '../state';

type Link = {
  label: string | ((chat: State['chat']) => string);
  detail: string;
  /**
   * Left out when everybody gets the link: the filter's `?? true` replaces only a missing answer,
   * so a `false` stays `false`.
   */
  when?: (state: State) => boolean;
  open: (w: Workspace) => void;
};

const to = (step: Step) => (w: Workspace) => go(w, step);

const LINKS: Link[] = [
  {
    label: 'Invoices',
    detail: 'Receivables and drafts',
    when: (state) => hasMoneyTab(state, 'receivables'),
    open: to(openMoneyDirectory('receivables')),
  },
  {
    label: 'Bills',
    detail: 'Vendor invoices to pay',
    when: (state) => isMember(state) && hasMoneyTab(state, 'bills') && personMay(state, 'view_bills'),
    open: to(openMoneyDirectory('bills')),
  },
  {
    label: 'Expenses',
    detail: 'Payables and expense reports',
    when: (state) => isMember(state) && hasMoneyTab(state, 'payables'),
    open: to(openMoneyDirectory('payables')),
  },
  {
    label: 'My expenses',
    detail: 'Expense reports you filed',
    // Goes to the same tab as Expenses; the opposite `isMember` tests let at most one of the two
    // through.
    when: (state) => !isMember(state) && hasMoneyTab(state, 'payables'),
    open: to(openMoneyDirectory('payables')),
  },
  {
    label: 'My bills',
    detail: 'Bills you sent or were asked for',
    when: (state) => !isMember(state) && hasMoneyTab(state, 'bills'),
    open: to(openMoneyDirectory('bills')),
  },
  {
    label: 'Clients',
    detail: 'Customer companies',
    when: (state) => isMember(state) && personMay(state, 'view_companies'),
    // The step is chosen at the click, because it depends on a permission: somebody who may see
    // companies but not invoices gets `openClients` instead of the receivables directory.
    open: (w) =>
      go(w, personMay(w.getState(), 'view_invoices') ? openMoneyDirectory('receivables', 'clients') : openClients),
  },
  {
    label: 'Vendors',
    detail: 'Vendor companies',
    when: (state) => isMember(state) && personMay(state, 'view_bills'),
    open: (w) => go(w, openMoneyDirectory(payablesTab(w.getState()), 'vendors')),
  },
  { label: 'Documents', detail: 'Contracts and files', when: isMember, open: to(openSection('documents')) },
  {
    // A badge of 3 gives "Chat (3)", an empty one plain "Chat".
    label: (chat) => (chatBadgeText(chat) ? `Chat (${chatBadgeText(chat)})` : 'Chat'),
    detail: 'Channels and direct messages',
    when: chatOn,
    open: to(openSection('chat')),
  },
  { label: 'Help chat', detail: 'Talk with Plovrin support', open: () => void openHelp() },
];

/** The assistant's shortcut links that this person may use. */
export const assistantLinks = (state: State) => LINKS.filter(({ when }) => when?.(state) ?? true);

export const labelOf = ({ label }: Link, chat: State['chat']) => (typeof label === 'function' ? label(chat) : label);
