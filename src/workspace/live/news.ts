import { dispatchChatEvent, isChatEvent } from '../../chat/chat-events';
import { getCurrentOrganizationId } from '../../lib/requests/current-organization';
import { reload } from '../lists/loader';
import { addNotification } from '../notifications/feed';
import { type ApiNotification, notificationFromApi } from '../notifications/notification-api';
import type { ListName, Workspace } from '../state';
import { afterBurst } from './after-burst';
import type { BrowserNotice } from './browser-notice';

/** The lists to reload after an event, by the type of its record. */
const LISTS = new Map<string, ListName[]>([
  ['work', ['works', 'purchaseRequests', 'purchaseOrders']],
  ['bill', ['bills']],
  ['invoice', ['invoices']],
  ['company', ['directory', 'companyComments']],
  ['expense_report', ['approvals']],
]);
const ALL: ListName[] = ['notifications', ...[...LISTS.values()].flat()];

const text = (value: unknown) => (typeof value === 'string' ? value : undefined);
const number = (value: unknown) => (typeof value === 'number' ? value : undefined);

type NoticeMessage = BrowserNotice & {
  popup: boolean;
  /** The notification to add to the feed. Absent if there is none, or if it belongs to another organization. */
  row?: ApiNotification;
};

/** Parses a realtime message as a notice. Returns undefined if it is not one. */
export function readNotice(data: unknown): NoticeMessage | undefined {
  if (typeof data !== 'object' || data === null) return;
  const fields: Record<string, unknown> = { ...data };
  const [title, body, kind, url] = [fields.title, fields.body, fields.kind, fields.url].map(text);
  if (title === undefined || body === undefined) return;
  const message = { title, body, kind, url, popup: fields.popup !== false };
  const [id, created_at] = [number(fields.id), text(fields.created_at)];
  const organization = getCurrentOrganizationId();
  if (id === undefined || !created_at || !organization || fields.organization_id !== organization) return message;
  const subject = { subject_type: text(fields.subject_type), subject_id: number(fields.subject_id) ?? null };
  return { ...message, row: { id, kind: kind ?? '', title, body, ...subject, read: false, created_at } };
}

/** Handlers that apply realtime events to the workspace. */
export function newsOf(w: Workspace) {
  const outdated = new Set<ListName>();
  const { soon, cancel } = afterBurst(() => {
    reload(w, ...outdated);
    outdated.clear();
  });
  const refresh = (names: ListName[] = []) => {
    for (const name of names) outdated.add(name);
    if (outdated.size > 0) soon();
  };
  return {
    addNotificationRow(row: ApiNotification) {
      addNotification(w, notificationFromApi(row));
      refresh(LISTS.get(row.subject_type ?? ''));
    },
    takeChatEvent(event: unknown) {
      if (!isChatEvent(event)) return;
      const organization = getCurrentOrganizationId();
      if (!organization || event.organization_id === organization) dispatchChatEvent(event);
    },
    /** Called after a reconnect, when events may have been missed. */
    resync() {
      const organization_id = getCurrentOrganizationId();
      if (organization_id) dispatchChatEvent({ type: 'resync', organization_id });
      refresh(ALL);
    },
    stop: cancel,
  };
}
