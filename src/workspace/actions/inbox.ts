import { setInboxScan } from '../../connections/inbox-scan-api';
import type { ApproveResult } from '../../intake/suggestions/inbox-api';
import { reload } from '../lists/loader';
import { showNotice } from '../notice';
import { go } from '../place/go';
import { openMoneyTab, openSection, openSettingsSection } from '../place/steps';
import type { ListName, Workspace } from '../state';
import { changeSample } from './requests';

export const openGoogleSettings = (w: Workspace) => go(w, openSettingsSection('Integrations'));

/** Turns the reading of e-mail on where Google already allows it, and otherwise goes to where it is allowed. */
export async function connectInbox(w: Workspace) {
  const { server, inboxBrief } = w.getState();
  if (!server || !inboxBrief?.gmailRead || inboxBrief.enabled) return openGoogleSettings(w);
  // After a failure, the rebuilt section still offers to turn reading on.
  await setInboxScan(true, server.getToken).catch(() => {});
  w.setState(({ inboxSectionKey }) => ({ inboxSectionKey: inboxSectionKey + 1 }));
}

const LIST_OF: Record<string, ListName[]> = { bill: ['bills'], invoice: ['invoices'], work: ['works'] };

/** Any added suggestion may have brought a company or a contact with it. */
export const takeAddedSuggestion = (w: Workspace, { result_type }: ApproveResult) =>
  reload(w, ...(LIST_OF[result_type] ?? []), 'directory');

export const closeInbox = (w: Workspace) => w.setState({ inboxOpen: null });

export function processInboxItem(w: Workspace, id: string) {
  const type = w.getState().data.inbox.find((item) => item.id === id)?.detectedType;
  changeSample(w, (data) => ({
    ...data,
    inbox: data.inbox.map((item) => (item.id === id ? { ...item, status: 'processed' } : item)),
  }));
  closeInbox(w);
  if (type === 'supplier_bill') {
    go(w, openMoneyTab('payables'));
    showNotice(w, 'Expense ready for review in Expenses');
  } else if (type === 'customer_po') {
    go(w, openSection('orders'));
    showNotice(w, 'Create Sales Order from matched quote');
  } else {
    showNotice(w, 'Document processed');
  }
}
