/*
 * Fetches the notices, turns a server row into the app's notice, and saves that one or all have
 * been read. Rows may hold nulls, which the mapping replaces, so the rest of the app gets plain
 * text and a true or false. Both saving calls also give `apiChange` a way to read the feed and a
 * test of whether the mark is stored.
 */
import { timeAgo } from '../../lib/formats/time-ago';
import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { apiChange } from '../../lib/requests/writes';
import type { Notification } from '../../state/data';
import { liveId } from '../../state/ids';

export type ApiNotification = {
  id: number;
  kind: string | null;
  title: string | null;
  body: string | null;
  subject_type?: string | null;
  subject_id?: number | null;
  read: boolean | null;
  created_at: string;
};

/** Maps a notice's subject type to the field that links the notice to its record. */
const SUBJECTS = new Map<string, (id: number) => Partial<Notification>>(
  Object.entries({
    // Some records are linked through `liveId`, which turns 7 into "live-7"; files, expense
    // reports and chats keep the plain number.
    work: (id) => ({ workId: liveId(id) }),
    bill: (id) => ({ billId: liveId(id) }),
    invoice: (id) => ({ invoiceId: liveId(id) }),
    company: (id) => ({ companyId: liveId(id) }),
    file: (id) => ({ documentId: id }),
    expense_report: (id) => ({ expenseReportId: id }),
    chat_conversation: (id) => ({ chatConversationId: id }),
    chat_thread: (id) => ({ chatThreadId: id }),
  }),
);

/**
 * Without an id there is no link, even for a known type. An unknown type gives undefined too,
 * which adds no fields when spread into the notice.
 */
function subjectOf({ subject_type, subject_id }: ApiNotification): Partial<Notification> | undefined {
  if (subject_id == null) return undefined;
  return SUBJECTS.get(subject_type ?? '')?.(subject_id);
}

export const notificationFromApi = (row: ApiNotification, now?: Date): Notification => ({
  id: String(row.id),
  kind: row.kind ?? '',
  title: row.title ?? '',
  body: row.body ?? '',
  at: timeAgo(row.created_at, now),
  createdAt: row.created_at,
  read: Boolean(row.read),
  subjectType: row.subject_type ?? undefined,
  ...subjectOf(row),
});

export async function listNotifications(getToken: TokenGetter, limit = 50) {
  type Answer = { items: ApiNotification[] | null; unread: number | null };
  const { items, unread } = await apiGet<Answer>(`/notifications?limit=${limit}`, getToken);
  return { items: items ?? [], unread: unread ?? 0 };
}
export const markNotificationRead = (id: string, getToken: TokenGetter): Promise<unknown> =>
  apiChange('POST', `/notifications/${id}/read`, {}, getToken, {
    // The notice must be among these 100 rows and read; one that is not among them counts as not
    // done.
    read: () => listNotifications(getToken, 100),
    isDone: ({ items }) => items.some((row) => String(row.id) === id && row.read),
  });
export const markAllNotificationsRead = (getToken: TokenGetter): Promise<unknown> =>
  apiChange('POST', '/notifications/read-all', {}, getToken, {
    // One row is enough, because the test looks only at the count.
    read: () => listNotifications(getToken, 1),
    isDone: ({ unread }) => unread === 0,
  });
