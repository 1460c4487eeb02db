/*
 * Draws one line of the rail, with an icon for the kind of conversation, its title, marks for
 * Slack, muting and failed sending, and a count of what is unread. The row and its pin are
 * separate buttons side by side, so a press on the pin does not open the conversation. Everything
 * comes in through props, and rowBadge decides whether there is a count.
 */
import { AlertCircleIcon, BellOffIcon, HashIcon, LockIcon, PinIcon, SlackIcon } from '../../kit/icons';
import { conversationTitle, isCompanyChannel, otherMembers, othersActive } from '../chat-rules';
import type { ChatConversation } from '../chat-types';
import { ChatAvatar } from '../messages/ChatAvatar';
import { rowBadge } from './rail';

export type RowInputs = {
  selfId: number;
  /** The conversations with a message that could not be sent. */
  unsentIds: number[];
  /**
   * The second argument tells a key from a pointer, so that the workspace can move the focus to
   * the writing field after a key.
   */
  onOpen: (id: number, isByKey: boolean) => void;
  onTogglePin?: (conversation: ChatConversation) => void;
};

/**
 * As an image with a label it is read out as the label, so a bare number or a shortened text is
 * never all that is heard.
 */
export const UnreadCount = ({ text, label }: { text: string; label: string }) => (
  <span
    role="img"
    aria-label={label}
    className="figures inline-flex h-4.5 min-w-4.5 shrink-0 items-center justify-center rounded-full bg-accent px-1.5 font-semibold text-2xs text-on-accent tracking-normal"
  >
    {text}
  </span>
);

/** An open conversation stands out by its colour, and one with unread messages by its weight. */
function textClass({ muted }: ChatConversation, isOpen: boolean, hasUnread: boolean) {
  // The first match decides: an open conversation gets no bold title for unread messages, and a
  // muted one is pale only if it is neither open nor unread.
  if (isOpen) return 'font-medium text-ink';
  if (hasUnread) return 'font-semibold text-ink';
  return muted ? 'text-ink-3' : 'text-ink-2';
}

export function ConversationRow({
  item,
  open,
  selfId,
  unsentIds,
  onOpen,
  onTogglePin,
}: RowInputs & { item: ChatConversation; open: boolean }) {
  // Null means that there is nothing to count, and it also settles the weight of the title.
  const badge = rowBadge(item);
  return (
    <li
      className={`group flex items-center rounded-md transition-colors ${open ? 'bg-accent-soft' : 'hover:bg-hover'}`}
    >
      <button
        type="button"
        aria-current={open ? 'page' : undefined}
        // A press of a key counts no clicks.
        onClick={({ detail }) => onOpen(item.id, detail === 0)}
        className={`flex h-11 min-w-0 flex-1 items-center gap-2 rounded-md pr-1 pl-2 text-left -outline-offset-2 md:h-8 ${textClass(item, open, badge !== null)}`}
      >
        <ConversationIcon item={item} selfId={selfId} />
        <span className="min-w-0 flex-1 truncate">{conversationTitle(item, selfId)}</span>
        {item.slack_linked && (
          <span role="img" aria-label="Linked to Slack" title="Linked to Slack" className="text-ink-3">
            <SlackIcon size={12} />
          </span>
        )}
        {item.muted && (
          <span role="img" aria-label="Muted" className="text-ink-3">
            <BellOffIcon size={12} />
          </span>
        )}
        {unsentIds.includes(item.id) && (
          <span role="img" aria-label="Not sent" title="Not sent" className="text-danger">
            <AlertCircleIcon size={14} />
          </span>
        )}
        {badge && <UnreadCount {...badge} />}
      </button>
      {onTogglePin && (
        <button
          type="button"
          aria-label={item.pinned ? 'Unpin from top of list' : 'Pin to top of list'}
          aria-pressed={item.pinned}
          title={item.pinned ? 'Unpin' : 'Pin'}
          onClick={() => onTogglePin(item)}
          className={`flex size-7 shrink-0 items-center justify-center rounded-md text-ink-3 hover:text-ink ${item.pinned ? '' : 'pointer-events-none opacity-0 focus-visible:opacity-100 group-hover:pointer-events-auto group-hover:opacity-100'}`}
        >
          <PinIcon size={13} />
        </button>
      )}
    </li>
  );
}

const TILE = 'flex size-5 shrink-0 items-center justify-center';

/**
 * A company shows its avatar, keyed by subject_id so that the company and not the channel decides
 * it, with the channel's id as a stand-by. Other channels and records get a sign: the lock is for
 * private channels only, so a private record still shows the hash.
 */
function ConversationIcon({ item, selfId }: { item: ChatConversation; selfId: number }) {
  if (isCompanyChannel(item)) return <ChatAvatar id={item.subject_id ?? item.id} name={item.name ?? '?'} size={20} />;
  if (item.kind !== 'dm') {
    const Icon = item.kind === 'channel' && item.is_private ? LockIcon : HashIcon;
    return (
      <span className={`${TILE} text-ink-3`}>
        <Icon size={14} />
      </span>
    );
  }
  // What is left of a direct message without the viewer decides the tile. With three others it
  // shows a 3, with one it shows that person's avatar, and with none an avatar named "?".
  const others = otherMembers(item, selfId);
  // The label on the tile says Active or Away for the group as a whole. The avatar gets undefined
  // instead of false, so for someone away the prop is as good as not given.
  const isActive = othersActive(item, selfId);
  return (
    <span role="img" aria-label={isActive ? 'Active' : 'Away'} className={TILE}>
      {others.length > 1 ? (
        <span className={`${TILE} figures rounded-sm bg-press font-semibold text-2xs text-ink-2`}>{others.length}</span>
      ) : (
        <ChatAvatar
          id={others[0]?.user_id}
          name={others[0]?.display_name ?? '?'}
          size={20}
          active={isActive || undefined}
        />
      )}
    </span>
  );
}
