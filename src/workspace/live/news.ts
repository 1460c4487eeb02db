import { dispatchChatEvent, isChatEvent, tellChat } from '../../chat/chat-events';
import { getCurrentOrganizationId } from '../../lib/requests/current-organization';
import type { Notification } from '../../state/data';
import { reload, reloadAll } from '../lists/loader';
import { addNotification } from '../notifications/feed';
import { type ApiNotification, notificationFromApi } from '../notifications/notification-api';
import type { ListName, Workspace } from '../state';
import { afterBurst } from './after-burst';
import type { BrowserNotice } from './browser-notice';

/** The lists that a new notice makes outdated, by the type of its record. The client or vendor can be new too. */
const LISTS = new Map<string | null | undefined, ListName[]>([
  ['work', ['works', 'purchaseRequests', 'purchaseOrders', 'directory']],
  ['bill', ['bills', 'directory']],
  ['invoice', ['invoices', 'directory']],
  ['company', ['directory', 'companyComments']],
  ['expense_report', ['approvals']],
]);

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
  const title = text(fields.title);
  const body = text(fields.body);
  const kind = text(fields.kind);
  if (title === undefined || body === undefined) return;
  const message: NoticeMessage = {
    title,
    body,
    kind,
    url: text(fields.url),
    organization_id: fields.organization_id,
    popup: fields.popup !== false,
  };
  const id = number(fields.id);
  const createdAt = text(fields.created_at);
  const organization = getCurrentOrganizationId();
  const isOfThisOrganization = Boolean(organization) && fields.organization_id === organization;
  if (id === undefined || !createdAt || !isOfThisOrganization) return message;
  message.row = {
    id,
    kind: kind ?? '',
    title,
    body,
    subject_type: text(fields.subject_type),
    subject_id: number(fields.subject_id) ?? null,
    read: false,
    created_at: createdAt,
  };
  return message;
}

/** Handlers that apply realtime events to the workspace. */
export function newsOf(w: Workspace) {
  const outdated = new Set<ListName>();
  let hasDocumentNews = false;
  const { soon, cancel } = afterBurst(() => {
    reload(w, ...outdated);
    outdated.clear();
    if (hasDocumentNews) w.setState(({ signatureRevision }) => ({ signatureRevision: signatureRevision + 1 }));
    hasDocumentNews = false;
  });
  function refreshFor({ kind, subjectType }: Notification) {
    for (const name of LISTS.get(subjectType) ?? []) outdated.add(name);
    // A notice about a signature names the record that the document belongs to, and not the document.
    if (kind.startsWith('document_') || subjectType === 'file') hasDocumentNews = true;
    if (outdated.size > 0 || hasDocumentNews) soon();
  }
  // New notices come over the live line, or with a reading of the feed if the line has missed them. The first reading
  // only shows what the lists hold.
  const unsubscribe = w.subscribe(({ lists: { notifications: now } }, { lists: { notifications: before } }) => {
    if (now.value === before.value || now.state !== before.state) return;
    const known = new Set(before.value.items.map(({ id }) => id));
    for (const notice of now.value.items) if (!known.has(notice.id)) refreshFor(notice);
  });
  return {
    addNotificationRow: (row: ApiNotification) => addNotification(w, notificationFromApi(row)),
    takeChatEvent(event: unknown) {
      if (!isChatEvent(event)) return;
      const organization = getCurrentOrganizationId();
      if (!organization || event.organization_id === organization) dispatchChatEvent(event);
    },
    /** Makes up for missed events: at the start they are few, and the new notices name the lists. */
    resync(isStart: boolean) {
      tellChat('resync');
      if (isStart) reload(w, 'notifications');
      else reloadAll(w);
    },
    stop() {
      cancel();
      unsubscribe();
    },
  };
}
