/*
 * Shows the loaded feed as a page, with the unread count in its subtitle. Rows and count are both
 * read from the workspace, so opening a row or marking all as read shows here without any state of
 * its own. An empty list is left to NoNotices, which tells loading and failure apart from a feed
 * that is really empty.
 */
import { PrimaryButton } from '../../kit/Button';
import { SectionTitle } from '../../kit/SectionTitle';
import { EmptyState } from '../../kit/states';
import { useTimeAgo } from '../../lib/formats/now';
import { useReturnTo } from '../../records/page/use-return-to';
import type { Notification } from '../../state/data';
import { useHandle, useWorkspace } from '../workspace';
import { isFeedKnown, markAllNotificationsRead, openNotification, shownNotifications, unreadCount } from './feed';
import { NoNotices } from './NoNotices';

/** All notices, newest first. */
export function NotificationsInbox() {
  const w = useHandle();
  const notices = useWorkspace(shownNotifications);
  const unread = useWorkspace(unreadCount);
  // A count of 0 proves nothing until the feed has loaded, so "All caught up" waits for that.
  // Before then, the subtitle gives just the order.
  const caughtUp = useWorkspace(isFeedKnown) ? 'All caught up · newest first' : 'Newest first';
  // The items below carry the notice id in `data-row`, and openNotification hands the same id to
  // goFromRow, so the two must stay alike.
  const holder = useReturnTo(useWorkspace((state) => state.fromRow));
  return (
    <div ref={holder} className="mx-auto w-full max-w-3xl">
      <SectionTitle
        title="Notifications"
        subtitle={unread > 0 ? `${unread} unread · newest first` : caughtUp}
        hideSubtitleOnMobile={false}
        action={unread > 0 && <PrimaryButton onClick={() => markAllNotificationsRead(w)}>Mark all read</PrimaryButton>}
      />
      <div className="mt-4">
        {notices.length === 0 ? (
          <NoNotices>
            <EmptyState
              title="No notifications yet"
              detail="Updates about invoices, expenses, and approvals show up here."
            />
          </NoNotices>
        ) : (
          <ul className="divide-y divide-line overflow-hidden rounded-lg border border-line bg-panel shadow-card">
            {notices.map((notice) => (
              <li key={notice.id} data-row={notice.id}>
                <Row notice={notice} onOpen={() => openNotification(w, notice)} />
              </li>
            ))}
          </ul>
        )}
      </div>
    </div>
  );
}

function Row({ notice, onOpen }: { notice: Notification; onOpen: () => void }) {
  // The age is worked out from `createdAt` on rendering, because `at` may hold a text such as "5m
  // ago" that was made when the notice was mapped. `at` serves only when `createdAt` is missing.
  const timeAgo = useTimeAgo();
  return (
    <button
      type="button"
      onClick={onOpen}
      className={`-outline-offset-2 flex w-full gap-3 px-4 py-3 text-left hover:bg-hover ${notice.read ? 'text-ink-3' : 'text-ink'}`}
    >
      <span className={`mt-1.5 size-2 shrink-0 rounded-full ${notice.read ? '' : 'bg-accent'}`}>
        {!notice.read && <span className="sr-only">Unread</span>}
      </span>
      <span className="min-w-0 flex-1">
        <span className="flex items-baseline justify-between gap-3">
          <span className="font-medium text-sm [overflow-wrap:anywhere]">{notice.title}</span>
          <span className="figures shrink-0 text-ink-3 text-xs">{timeAgo(notice.createdAt ?? notice.at)}</span>
        </span>
        <span className={`mt-0.5 block text-sm [overflow-wrap:anywhere] ${notice.read ? '' : 'text-ink-2'}`}>
          {notice.body}
        </span>
      </span>
    </button>
  );
}
