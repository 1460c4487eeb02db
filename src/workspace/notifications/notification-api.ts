import { timeAgo } from '../../lib/formats/time-ago';
import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { apiChange } from '../../lib/requests/writes';
import type { Notification } from '../../state/data';
import { liveId } from '../../state/ids';

export type ApiNotification = {
  id: number;
  kind: string;
  title: string;
  body: string;
  subject_type?: string | null;
  subject_id: number | null;
  read: boolean;
  created_at: string;
};

/** Maps a notice's subject type to the field that links the notice to its record. */
const SUBJECTS: Record<string, ((id: number) => Partial<Notification>) | undefined> = {
  work: (id) => ({ workId: liveId(id) }),
  bill: (id) => ({ billId: liveId(id) }),
  invoice: (id) => ({ invoiceId: liveId(id) }),
  company: (id) => ({ companyId: liveId(id) }),
  expense_report: (id) => ({ expenseReportId: id }),
  chat_conversation: (id) => ({ chatConversationId: id }),
  chat_thread: (id) => ({ chatThreadId: id }),
};

export const notificationFromApi = (row: ApiNotification, now?: Date): Notification => ({
  id: String(row.id),
  kind: row.kind,
  title: row.title,
  body: row.body,
  at: timeAgo(row.created_at, now),
  createdAt: row.created_at,
  read: row.read,
  ...(row.subject_id !== null && SUBJECTS[row.subject_type ?? '']?.(row.subject_id)),
});

export const listNotifications = (getToken: TokenGetter, limit = 50) =>
  apiGet<{ items: ApiNotification[]; unread: number }>(`/notifications?limit=${limit}`, getToken);
export const markNotificationRead = (id: string, getToken: TokenGetter): Promise<unknown> =>
  apiChange('POST', `/notifications/${id}/read`, {}, getToken, {
    read: () => listNotifications(getToken, 100),
    isDone: ({ items }) => items.some((row) => String(row.id) === id && row.read),
  });
export const markAllNotificationsRead = (getToken: TokenGetter): Promise<unknown> =>
  apiChange('POST', '/notifications/read-all', {}, getToken, {
    read: () => listNotifications(getToken, 1),
    isDone: ({ unread }) => unread === 0,
  });
