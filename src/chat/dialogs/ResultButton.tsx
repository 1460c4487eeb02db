import type { ReactNode } from 'react';

/** A list entry that leads to a message. Each child is a line. */
export const ResultButton = ({ onClick, children }: { onClick: () => void; children: ReactNode }) => (
  <li>
    <button
      type="button"
      onClick={onClick}
      className="-outline-offset-2 grid w-full grid-cols-1 gap-0.5 rounded-md p-2 text-left [overflow-wrap:anywhere] hover:bg-hover"
    >
      {children}
    </button>
  </li>
);

type Place = { conversation_kind?: string | null; conversation_name?: string | null };

/** Names a message's conversation from what the message itself says about it. */
export const placeLabel = ({ conversation_kind, conversation_name }: Place) =>
  (conversation_kind ?? 'channel') === 'channel' ? `#${conversation_name ?? ''}` : 'Direct message';
