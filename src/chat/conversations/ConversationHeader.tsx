/*
 * Draws the bar above a conversation: who or what it is, its members, and the way into the
 * details. It holds no state of its own; the buttons call back to the parent, which passes
 * areDetailsOpen down again. The one thing kept here is a ref for handing the focus back after the
 * details close.
 */
import { useRef } from 'react';
import { IconButton, SecondaryButton } from '../../kit/Button';
import { ArrowLeftIcon } from '../../kit/icons';
import { returnFocus } from '../../kit/pop-ups/layers';
import { StatusPill } from '../../kit/StatusPill';
import { useOnChange } from '../../kit/use-on-change';
import { conversationTitle, isCompanyChannel, othersActive } from '../chat-rules';
import type { ChatConversation } from '../chat-types';
import { ChatAvatar } from '../messages/ChatAvatar';
import { ConversationAvatar } from '../messages/ConversationAvatar';

type HeaderProps = {
  /**
   * Null until the conversation is known. The bar then keeps its height and its back button, so
   * that a narrow screen still has a way out.
   */
  conversation: ChatConversation | null;
  selfId: number;
  areDetailsOpen: boolean;
  onBack: () => void;
  onDetails: () => void;
};

export function ConversationHeader({ conversation, selfId, areDetailsOpen, onBack, onDetails }: HeaderProps) {
  // The button is gone while the details are open, so they can't give the focus back to it themselves.
  const detailsButton = useRef<HTMLButtonElement>(null);
  useOnChange(areDetailsOpen, () => {
    // Opening the details unmounts the button and empties the ref, so nothing is done then. After
    // closing, the button is mounted again and can take the focus.
    if (detailsButton.current) returnFocus([detailsButton.current]);
  });
  return (
    <header className="flex h-13 shrink-0 items-center gap-2.5 pr-3 pl-2 md:pl-4">
      <IconButton name="Back to conversations" onClick={onBack} className="size-8 md:hidden">
        <ArrowLeftIcon size={16} />
      </IconButton>
      {conversation && (
        <>
          <ConversationAvatar conversation={conversation} selfId={selfId} />
          <Title conversation={conversation} selfId={selfId} />
          <MembersButton conversation={conversation} onClick={onDetails} />
          {!areDetailsOpen && (
            <SecondaryButton ref={detailsButton} onClick={onDetails}>
              Details
            </SecondaryButton>
          )}
        </>
      )}
    </header>
  );
}

function Title({ conversation, selfId }: { conversation: ChatConversation; selfId: number }) {
  // One tag at most, and Client wins: a company channel with external members is not also marked
  // External.
  const tag = isCompanyChannel(conversation) ? 'Client' : conversation.has_external && 'External';
  const presence = othersActive(conversation, selfId) ? 'Active now' : 'Away';
  // A topic goes before presence, and presence is meant for direct messages. A direct message
  // without a topic reads "Active now" or "Away", while a channel without one has no second line.
  const subtitle = conversation.topic || (conversation.kind === 'dm' && presence);
  return (
    <div className="min-w-0 flex-1">
      <div className="flex items-center gap-2">
        <h2 className="truncate font-semibold text-base">{conversationTitle(conversation, selfId)}</h2>
        {tag && <StatusPill tone={tag === 'External' ? 'warning' : 'neutral'}>{tag}</StatusPill>}
      </div>
      {subtitle && <p className="truncate text-ink-3 text-xs">{subtitle}</p>}
    </div>
  );
}

const MembersButton = ({
  conversation: { members, member_count },
  onClick,
}: {
  conversation: ChatConversation;
  onClick: () => void;
}) => (
  <button
    type="button"
    title={members.map(({ display_name }) => display_name).join(', ')}
    onClick={onClick}
    className="figures @lg:flex hidden h-8 shrink-0 items-center gap-0.5 rounded-md px-1.5 text-ink-2 text-xs transition-colors hover:bg-press"
  >
    {members.slice(0, 3).map(({ user_id, display_name }) => (
      <ChatAvatar key={user_id} id={user_id} name={display_name} size={20} />
    ))}
    <span className="ml-1">{member_count}</span>{' '}
    <span className="sr-only">{member_count === 1 ? 'member' : 'members'}</span>
  </button>
);
