import { listReplies } from '../../chat/chat-api';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import type { Notification } from '../../state/data';
import { reload } from '../lists/loader';
import { showNotice } from '../notice';
import { go, goFromRow } from '../place/go';
import {
  openBill,
  openCompany,
  openConversation,
  openExpense,
  openInvoice,
  openSection,
  openWork,
  type Step,
} from '../place/steps';
import type { State, Workspace } from '../state';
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
  const value = { items: [notice, ...items], unread: unread + 1 };
  w.setState({ lists: { ...lists, notifications: { ...lists.notifications, value } } });
}

/** Marks notices as read optimistically. If the request fails, the feed is reloaded. */
function markRead(
  w: Workspace,
  isMeant: (notice: Notification) => boolean,
  save: (getToken: TokenGetter) => Promise<unknown>,
) {
  const { server, data, lists } = w.getState();
  const asRead = (notices: Notification[]) =>
    notices.map((notice) => (notice.read || !isMeant(notice) ? notice : { ...notice, read: true }));
  if (!server) return w.setState({ data: { ...data, notifications: asRead(data.notifications) } });
  const { items, unread } = lists.notifications.value;
  const news = items.filter((notice) => !notice.read && isMeant(notice)).length;
  const value = { items: asRead(items), unread: Math.max(0, unread - news) };
  w.setState({ lists: { ...lists, notifications: { ...lists.notifications, value } } });
  save(server.getToken).catch(() => reload(w, 'notifications'));
}

export const markAllNotificationsRead = (w: Workspace) => markRead(w, () => true, saveAllRead);

/** The step that opens the first record that a notice refers to. */
function subjectOf(notice: Notification): Step | undefined {
  const { workId, invoiceId, billId, expenseReportId, chatConversationId, companyId, approvalId } = notice;
  if (workId) return openWork(workId);
  if (invoiceId) return openInvoice(invoiceId);
  if (billId) return openBill(billId);
  if (expenseReportId) return openExpense(expenseReportId);
  if (chatConversationId) return openConversation(chatConversationId);
  if (companyId) return openCompany(companyId);
  if (approvalId) return openSection('home');
}

export function openNotification(w: Workspace, notice: Notification) {
  markRead(
    w,
    ({ id }) => id === notice.id,
    (getToken) => saveRead(notice.id, getToken),
  );
  const subject = subjectOf(notice);
  if (subject) goFromRow(w, notice.id, subject);
  else if (notice.chatThreadId) void openThread(w, notice.chatThreadId);
}

/** Opens a thread by the id of its first message. The server is asked which conversation holds it. */
async function openThread(w: Workspace, id: number) {
  const { server } = w.getState();
  if (!server) return;
  try {
    const { parent } = await listReplies(id, server.getToken);
    go(w, openConversation(parent.conversation_id, id));
  } catch (failure) {
    showNotice(w, describeApiError(failure), 'error');
  }
}
