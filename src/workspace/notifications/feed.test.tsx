import { expect, it, vi } from 'vitest';
import { deferred } from '../../../tests/deferred';
import { address, holdAnswer, openWorkspace, settled, standIn } from '../../../tests/open-workspace';
import { testSession } from '../../../tests/session';
import { listConversations } from '../../chat/badge-api';
import { sendMessage } from '../../chat/message-api';
import { listDocuments } from '../../files/file-api';
import { addComment } from '../../records/comments/comment-api';
import { reload } from '../lists/loader';
import { takeEntry } from '../place/entry';
import { go } from '../place/go';
import { openSection } from '../place/steps';
import type { Server, Workspace } from '../state';
import { markAllNotificationsRead, openNotification, shownNotifications, unreadCount } from './feed';

it('opens the company of a notice with its overview, also from another one’s comments', async () => {
  // The comments tab of another company is open at the start, so a step that changed only the
  // company would leave `companyTab` on the comments.
  const { w } = await openWorkspace('ana@x.co', '/app/companies?company=live-1&ctab=comments');
  const notice = { id: '1', kind: '', title: '', body: '', at: '', read: true, companyId: 'live-2' };
  openNotification(w, notice);
  expect(w.getState().place).toMatchObject({ openCompanyId: 'live-2', companyTab: 'overview' });
});

it('opens the document in whose comments a colleague has mentioned the person', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/notifications');
  const { me, getToken } = w.getState().server as Server;
  // The comment is written through a second session, so the mention comes from someone else. The
  // reload below then fetches the notice of it.
  const colleague = await testSession(standIn, 'finance+ana@x.co');
  const documentId = (await listDocuments(getToken))[0]?.id ?? 0;
  await addComment('file', documentId, 'Please look.', colleague.getToken, [me.user.display_name ?? '']);
  reload(w, 'notifications');
  await settled();
  const notice = shownNotifications(w.getState()).find(({ title }) => title.endsWith('mentioned you'));
  if (!notice) throw new Error('There is no notice of the mention');
  openNotification(w, notice);
  expect(address()).toBe(`/app/documents?doc=${documentId}`);
});

it.each([
  ['payment_action_required', 'live-2'],
  ['invoice_paid', undefined],
])('a notice of the kind %s asks for the finish-paying reminder of: %s', async (kind, invoice) => {
  // The invoice on show is live-1 while the notice names live-2, so the expected value can come
  // only from the notice. Both cases carry the invoice id; the kind alone decides whether it is
  // left in the entry.
  const { w } = await openWorkspace('ana@x.co', '/app/money?invoice=live-1');
  openNotification(w, { id: '1', kind, title: '', body: '', at: '', read: true, invoiceId: 'live-2' });
  expect(takeEntry(w, 'finishPayingInvoiceId')).toBe(invoice);
});

it.each([
  ['opens', () => {}, 'chat'],
  ['stays closed once the person has gone elsewhere', (w: Workspace) => go(w, openSection('orders')), 'orders'],
])('the thread of a notice %s when it is found late', async (_, act, nav) => {
  const { w } = await openWorkspace('ana@x.co', '/app/notifications');
  const { getToken } = w.getState().server as Server;
  const [conversation] = await listConversations(getToken);
  // A thread goes by the id of its first message, so the message sent here can serve as
  // `chatThreadId`.
  const { id } = await sendMessage({ conversationId: conversation?.id ?? 0, clientId: 'one', body: 'Hello' }, getToken);
  const answer = holdAnswer(`/api/chat/messages/${id}/replies`);
  openNotification(w, { id: '1', kind: '', title: '', body: '', at: '', read: true, chatThreadId: id });
  // This runs while the lookup of the thread is still held back. Going to the orders counts as
  // moving on, so the late answer no longer opens the chat.
  act(w);
  answer();
  await settled();
  expect(w.getState().place.nav).toBe(nav);
});

it('marks notices as read at once, and goes back to what the server says when it refuses', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/notifications');
  const unread = () => unreadCount(w.getState());
  const before = unread();
  const notice = shownNotifications(w.getState()).find(({ read, invoiceId }) => !read && invoiceId);
  if (!notice) throw new Error('There is no unread notice of an invoice');
  openNotification(w, notice);
  expect(unread()).toBe(before - 1);
  expect(address()).toBe(`/app/money?invoice=${notice.invoiceId}`);
  // The notice passed here still says unread, but the copy in the state is already read. Nothing
  // is left to mark, so the count must not drop a second time.
  openNotification(w, notice);
  await settled();
  expect(unread()).toBe(before - 1);

  standIn.next('/api/notifications/read-all', { status: 500 });
  markAllNotificationsRead(w);
  expect(unread()).toBe(0);
  await settled();
  // The refused mark is taken back, and the reload brings the server's list. The notice opened
  // above was saved as read, hence `before - 1` and not `before`.
  expect(unread()).toBe(before - 1);
});

it('counts none as unread after "Mark all read", and all again when neither that nor the reload gets through', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/notifications');
  const { lists } = w.getState();
  // The count is set apart from the loaded items. Marking all takes away the full 250, and the
  // failure has to add back 250, not just the number of loaded notices that were marked.
  const value = { ...lists.notifications.value, unread: 250 };
  w.setState({ lists: { ...lists, notifications: { ...lists.notifications, value } } });
  // Every request fails from here on, the reload included, so only the state's own undoing can
  // bring the old value back.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
  markAllNotificationsRead(w);
  expect(unreadCount(w.getState())).toBe(0);
  await vi.waitFor(() => expect(w.getState().lists.notifications.value).toEqual(value));
});

it('does not bring back as unread what a slow server has yet to mark as read', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/notifications');
  // The real function is kept before it is replaced, because the stub passes requests on to it.
  // Calling `fetch` by name in there would call the stub again.
  const ask = fetch;
  const { promise, resolve } = deferred();
  vi.stubGlobal('fetch', async (path: string, options?: RequestInit) => {
    if (path === '/notifications/read-all') await promise;
    return ask(path, options);
  });
  // Neither call is awaited, so the reload starts right after the marks are set in the state,
  // without waiting for them to be saved.
  markAllNotificationsRead(w);
  reload(w, 'notifications');
  await settled();
  expect(unreadCount(w.getState())).toBe(0);
  resolve();
  await settled();
  expect(unreadCount(w.getState())).toBe(0);
});

it('does not bring back as unread what was read while the feed was loading', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/notifications');
  const ask = fetch;
  let answer = () => {};
  const late = new Promise<void>((resolve) => (answer = resolve));
  vi.stubGlobal('fetch', async (path: string, options?: RequestInit) => {
    const response = await ask(path, options);
    if (path.startsWith('/notifications?')) await late;
    return response;
  });
  // The order is the reverse of the previous test: the reload starts first, and the marks are set
  // afterwards.
  reload(w, 'notifications');
  await settled();
  markAllNotificationsRead(w);
  answer();
  await settled();
  expect(unreadCount(w.getState())).toBe(0);
});
