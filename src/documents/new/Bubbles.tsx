import type { ReactNode } from 'react';
import { AssistantAvatar, type Mood } from '../../assistant/AssistantAvatar';

/** A message from the assistant. */
export const AssistantBubble = ({ mood, children }: { mood: Mood; children: ReactNode }) => (
  <div className="flex max-w-[85%] items-end gap-2 self-start">
    <AssistantAvatar mood={mood} size={32} />
    <div className="min-w-0 rounded-lg rounded-bl-xs bg-press px-3 py-2 [overflow-wrap:anywhere]">{children}</div>
  </div>
);

/** An answer from the person. */
export const UserBubble = ({ children }: { children: ReactNode }) => (
  <div className="max-w-[85%] self-end rounded-lg rounded-br-xs bg-invert px-3 py-2 text-on-invert [overflow-wrap:anywhere]">
    {children}
  </div>
);

/**
 * Holds the button that confirms a question. It stays in view while a long question scrolls. The boxes that scroll have
 * `scroll-pb-14`, so that it covers no choice that the keyboard has reached.
 */
export const AssistantChoiceRow = ({ children }: { children: ReactNode }) => (
  <div className="-bottom-4 -mx-4 -mt-3 -mb-4 low:bottom-0 sticky flex flex-wrap justify-end gap-2 bg-raised px-4 py-3">
    {children}
  </div>
);
