/*
 * Shows a bell with the unread count and, on a click, a menu of the newest notices. The component
 * itself holds only whether the menu is open. The notices and the count come from the workspace,
 * so marking a notice as read in the menu also changes the badge. Opening a notice or the full
 * section closes the menu before moving on.
 */
import { useState } from 'react';
import { countBadge } from '../../chat/chat-badge';
import { IconButton, LinkButton } from '../../kit/Button';
import { BellIcon } from '../../kit/icons';
import { AnchoredMenu } from '../../kit/pop-ups/AnchoredMenu';
import { Badge } from '../frame/Badge';
import { reload } from '../lists/loader';
import { go } from '../place/go';
import { openSection } from '../place/steps';
import { useHandle, useWorkspace } from '../workspace';
import { markAllNotificationsRead, openNotification, shownNotifications, unreadCount } from './feed';
import { NoNotices } from './NoNotices';

type NotificationsBellProps = {
  /** The edge at which the list lines up with the bell. */
  align: 'start' | 'end';
  iconSize: number;
  className: string;
  badgeClass: string;
};

/** The bell button, with a drop-down of the newest notices. */
export function NotificationsBell({ align, iconSize, className, badgeClass }: NotificationsBellProps) {
  const w = useHandle();
  const unread = useWorkspace(unreadCount);
  // The clicked button is both the anchor of the menu and the sign that it is open. Null means
  // closed, so the two cannot disagree.
  const [trigger, setTrigger] = useState<HTMLElement | null>(null);
  const close = () => setTrigger(null);
  return (
    <span className="relative">
      <IconButton
        name="Notifications"
        aria-haspopup="dialog"
        aria-expanded={trigger !== null}
        aria-label={unread > 0 ? `Notifications, ${unread} unread` : 'Notifications'}
        onClick={({ currentTarget }) => {
          // Opening the menu reloads the feed; the click that closes it does not. Both lines read
          // `trigger` as it was at this render.
          if (!trigger) reload(w, 'notifications');
          setTrigger(trigger ? null : currentTarget);
        }}
        className={className}
      >
        <BellIcon size={iconSize} />
      </IconButton>
      <Badge text={countBadge(unread)} className={badgeClass} />
      {trigger && (
        <AnchoredMenu
          role="dialog"
          aria-label="Notifications"
          trigger={trigger}
          onClose={close}
          minWidth={320}
          estimatedHeight={420}
          align={align}
        >
          <Newest onDone={close} />
        </AnchoredMenu>
      )}
    </span>
  );
}

/**
 * With 50 loaded notices, the menu lists the first 8, and "View more" leads to the full list.
 */
const SHOWN = 8;

function Newest({ onDone }: { onDone: () => void }) {
  const w = useHandle();
  const notices = useWorkspace(shownNotifications);
  return (
    <>
      <div className="flex shrink-0 items-center justify-between gap-3 border-line border-b px-3 py-2">
        <h2 className="font-semibold text-sm">Notifications</h2>
        <LinkButton className="tap text-xs" onClick={() => markAllNotificationsRead(w)}>
          Mark all read
        </LinkButton>
      </div>
      <div className="min-h-0 flex-1 overflow-y-auto overscroll-contain">
        {notices.length === 0 && (
          <NoNotices failureClassName="m-3">
            <p className="px-3 py-8 text-center text-ink-2 text-sm">All caught up</p>
          </NoNotices>
        )}
        {notices.slice(0, SHOWN).map((notice) => (
          <button
            key={notice.id}
            type="button"
            onClick={() => {
              // The menu closes first, because opening a notice may lead to another screen. A
              // notice that refers to nothing is only marked as read, and the menu still closes.
              onDone();
              openNotification(w, notice);
            }}
            className={`-outline-offset-2 relative block w-full border-line border-b py-2.5 pr-7 pl-3 text-left hover:bg-hover ${notice.read ? 'text-ink-3' : 'text-ink'}`}
          >
            <span className="block truncate font-medium text-sm">{notice.title}</span>
            <span className={`line-clamp-2 text-xs ${notice.read ? '' : 'text-ink-2'}`}>{notice.body}</span>
            {!notice.read && (
              <span className="absolute top-4 right-3 size-2 rounded-full bg-accent">
                <span className="sr-only">Unread</span>
              </span>
            )}
          </button>
        ))}
      </div>
      <LinkButton
        className="shrink-0 py-2.5 text-xs"
        onClick={() => {
          onDone();
          // The section shows the same workspace list as this menu, so the reload refreshes what
          // the person is about to see.
          reload(w, 'notifications');
          go(w, openSection('notifications'));
        }}
      >
        View more
      </LinkButton>
    </>
  );
}
