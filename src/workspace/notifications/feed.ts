import { listReplies } from '../../chat/badge-api';
import { describeApiError } from '../../lib/requests/api-error';
import type { Notification } from '../../state/data';
import { reload } from '../lists/loader';
import { showNotice } from '../notice';
import { go, goFromRow } from '../place/go';
import { watchMovingOn } from '../place/moved-on';
import {
  openBill,
  openCompany,
  openConversation,
  openDocument,
  openExpense,
  openInvoice,
  openSection,
  openWork,
  type Step,
} from '../place/steps';
import type { Lists, State, Workspace } from '../state';
import { markAllNotificationsRead as saveAllRead, markNotificationRead as saveRead } from './notification-api';

/** The server's notices, or those of the sample. */
export const shownNotifications = ({ server, lists, data }: State) =>
  server ? lists.notifications.value.items : data.notifications;

/** Whether the feed has loaded. Until then, an empty feed does not mean that there are no notices. */
export const isFeedKnown = ({ server, lists }: State) => !server || lists.notifications.state === 'ready';

export const unreadCount = ({ server, lists, data }: State) =>
  server ? lists.notifications.value.unread : data.notifications.filter(({ read }) => !read).length;

/** Adds a new notice at the top of the feed, unless the feed already has it. */
export function addNotification(w: Workspace, notice: Notification) {
  const { lists } = w.getState();
  const { items, unread } = lists.notifications.value;
  if (items.some(({ id }) => id === notice.id)) return;
  setFeed(w, { items: [notice, ...items], unread: unread + 1 });
}

function setFeed(w: Workspace, value: Lists['notifications']['value']) {
  w.setState(({ lists }) => ({ lists: { ...lists, notifications: { ...lists.notifications, value } } }));
}

let saving: Promise<unknown> | undefined;
/** Settles once the marks that are on their way are stored. Until then, the server tells of unread notices. */
export const marksBeingSaved = () => saving;

/** Marks one notice as read at once, or all without an `id`. If saving fails, the notices are unread again. */
async function markRead(w: Workspace, id?: string) {
  const { server, data, lists } = w.getState();
  const isMeant = (notice: Notification) => !notice.read && (id === undefined || notice.id === id);
  const asRead = (notices: Notification[]) =>
    notices.map((notice) => (isMeant(notice) ? { ...notice, read: true } : notice));
  if (!server) return w.setState({ data: { ...data, notifications: asRead(data.notifications) } });
  const { items, unread } = lists.notifications.value;
  const marked = new Set(items.filter(isMeant).map((notice) => notice.id));
  // The count includes unread notices beyond those that are loaded.
  const markedCount = id === undefined ? unread : Math.min(unread, marked.size);
  const shown = { items: asRead(items), unread: unread - markedCount };
  setFeed(w, shown);
  const save = id === undefined ? saveAllRead(server.getToken) : saveRead(id, server.getToken);
  const all = Promise.allSettled([saving, save]).then(() => {
    if (saving === all) saving = undefined;
  });
  saving = all;
  try {
    await save;
  } catch {
    // The reload may fail too, so the mark is taken back here, from the notices that still carry it.
    const now = w.getState().lists.notifications.value;
    const stillRead = now.items.filter((notice) => notice.read && marked.has(notice.id));
    const isFeedSame = now === shown;
    if (isFeedSame || stillRead.length > 0) {
      const restored = now.items.map((notice) => (stillRead.includes(notice) ? { ...notice, read: false } : notice));
      setFeed(w, { items: restored, unread: now.unread + markedCount });
    }
    reload(w, 'notifications');
  }
}

export const markAllNotificationsRead = (w: Workspace) => void markRead(w);

/** The step that opens the first record that a notice refers to. */
function subjectOf(notice: Notification): Step | undefined {
  const { workId, invoiceId, billId, expenseReportId, chatConversationId, companyId, documentId, approvalId } = notice;
  if (workId) return openWork(workId);
  if (invoiceId) return openInvoice(invoiceId);
  if (billId) return openBill(billId);
  if (expenseReportId) return openExpense(expenseReportId);
  if (chatConversationId) return openConversation(chatConversationId);
  if (companyId) return openCompany(companyId);
  if (documentId) return openDocument(documentId);
  if (approvalId) return openSection('home');
}

export function openNotification(w: Workspace, notice: Notification) {
  void markRead(w, notice.id);
  const subject = subjectOf(notice);
  if (subject) goFromRow(w, notice.id, subject);
  else if (notice.chatThreadId) void openThread(w, notice.chatThreadId);
  // The request names its invoice, so that an invoice that is still shown does not answer it.
  if (notice.kind === 'payment_action_required' && !notice.workId) {
    w.setState(({ entry }) => ({ entry: { ...entry, finishPayingInvoiceId: notice.invoiceId } }));
  }
}

/** Opens a thread by the id of its first message. The server is asked which conversation holds it. */
async function openThread(w: Workspace, id: number) {
  const { server } = w.getState();
  if (!server) return;
  const hasMovedOn = watchMovingOn(w);
  try {
    const { parent } = await listReplies(id, server.getToken);
    if (!hasMovedOn()) go(w, openConversation(parent.conversation_id, id));
  } catch (failure) {
    showNotice(w, describeApiError(failure), 'error');
  }
}
