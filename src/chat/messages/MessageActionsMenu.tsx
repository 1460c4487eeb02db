import { Fragment, type KeyboardEvent, type ReactNode } from 'react';
import { BookmarkIcon, CopyIcon, Edit3Icon, LinkIcon, MailIcon, PinIcon, Trash2Icon } from '../../kit/icons';
import { AnchoredMenu } from '../../kit/pop-ups/AnchoredMenu';
import { menuEntries } from '../../kit/pop-ups/menu-keys';
import type { ChatMessage, MessageActions } from '../chat-types';

type MenuItem = { label: string; key: string; icon: ReactNode; danger?: boolean; run: () => void };

/** What the viewer may do with a message, in the groups of its menu. */
export function menuGroups(message: ChatMessage, actions: MessageActions, onEdit: () => void): MenuItem[][] {
  const isOwn = message.author_user_id === actions.selfId;
  const item = (label: string, key: string, Icon: typeof PinIcon, act?: (message: ChatMessage) => void): MenuItem[] =>
    act ? [{ label, key, icon: <Icon size={15} />, danger: key === 'Delete', run: () => act(message) }] : [];
  const saveLabel = actions.isSaved(message.id) ? 'Remove from saved' : 'Add to saved';
  return [
    [
      ...item('Mark unread', 'u', MailIcon, actions.onMarkUnread),
      ...item(saveLabel, 's', BookmarkIcon, actions.onToggleSave),
    ],
    [
      ...item('Copy link', 'l', LinkIcon, actions.onCopyLink),
      ...item('Copy message', 'c', CopyIcon, actions.onCopyText),
    ],
    item(message.pinned ? 'Unpin from conversation' : 'Pin to conversation', 'p', PinIcon, actions.onTogglePin),
    [
      ...item('Edit message', 'e', Edit3Icon, isOwn ? onEdit : undefined),
      ...item('Delete message', 'Delete', Trash2Icon, isOwn || actions.canModerate ? actions.onDelete : undefined),
    ],
  ].filter((group) => group.length > 0);
}

type MessageActionsMenuProps = { groups: MenuItem[][]; trigger: HTMLElement; onClose: () => void };

/** The menu of a message. Each item also runs on its own key. */
export function MessageActionsMenu({ groups, trigger, onClose }: MessageActionsMenuProps) {
  function choose({ run }: MenuItem) {
    trigger.focus();
    onClose();
    run();
  }

  function runByKey(event: KeyboardEvent) {
    if (event.metaKey || event.ctrlKey) return;
    const pressed = event.key === 'Backspace' ? 'delete' : event.key.toLowerCase();
    const item = groups.flat().find(({ key }) => key.toLowerCase() === pressed);
    if (!item) return;
    event.preventDefault();
    choose(item);
  }

  return (
    <AnchoredMenu
      role="menu"
      aria-label="More actions"
      trigger={trigger}
      onClose={onClose}
      firstFocus={(menu) => menuEntries(menu)[0]}
      onKeyDown={runByKey}
      minWidth={240}
      estimatedHeight={270}
      // The newest message is near the window's foot, where a scrolling menu would hide its last items.
      enoughRoom={Number.POSITIVE_INFINITY}
      align="end"
      className="p-1"
    >
      {groups.map((group, at) => (
        <Fragment key={group[0]?.key}>
          {at > 0 && <hr className="-mx-1 my-1 border-line" />}
          {group.map((item) => (
            <button
              key={item.key}
              type="button"
              role="menuitem"
              aria-keyshortcuts={item.key}
              onClick={() => choose(item)}
              className={`-outline-offset-2 flex h-8 shrink-0 items-center gap-2 rounded-md px-2 text-left transition-colors max-md:h-10 ${
                item.danger ? 'text-danger hover:bg-danger-soft' : 'hover:bg-hover'
              }`}
            >
              {item.icon}
              <span className="flex-1">{item.label}</span>
              <span aria-hidden="true" className="text-2xs text-ink-3">
                {item.key === 'Delete' ? 'Del' : item.key.toUpperCase()}
              </span>
            </button>
          ))}
        </Fragment>
      ))}
    </AnchoredMenu>
  );
}
