import type { ReactNode } from 'react';
import { FileTextIcon, HashIcon, LockIcon, UsersIcon } from '../../kit/icons';
import { isCompanyChannel, otherMembers, othersActive } from '../chat-rules';
import type { ChatConversation } from '../chat-types';
import { ChatAvatar } from './ChatAvatar';

const Tile = ({ children }: { children: ReactNode }) => (
  <span className="inline-flex size-7 shrink-0 items-center justify-center rounded-md bg-press text-ink-2">
    {children}
  </span>
);

/** The picture beside the title of a conversation. */
export function ConversationAvatar({ conversation, selfId }: { conversation: ChatConversation; selfId: number }) {
  const { id, kind, name, subject_id, is_private } = conversation;
  if (isCompanyChannel(conversation)) return <ChatAvatar id={subject_id ?? id} name={name ?? '?'} size={28} />;
  if (kind === 'channel') {
    return <Tile>{is_private ? <LockIcon size={15} aria-label="Private" /> : <HashIcon size={15} />}</Tile>;
  }
  if (kind === 'record') {
    return (
      <Tile>
        <FileTextIcon size={15} />
      </Tile>
    );
  }
  const active = othersActive(conversation, selfId);
  const [other, third] = otherMembers(conversation, selfId);
  return (
    <span role="img" aria-label={active ? 'Active' : 'Away'} className="inline-flex shrink-0">
      {other && !third ? (
        <ChatAvatar id={other.user_id} name={other.display_name} size={28} active={active} />
      ) : (
        <Tile>
          <UsersIcon size={15} />
        </Tile>
      )}
    </span>
  );
}
