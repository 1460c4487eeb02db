/** A realtime chat event. The client itself sends "resync" when events may have been missed. */
export type ChatEvent = { type: string; organization_id: number };

export const isChatEvent = (data: unknown): data is ChatEvent =>
  typeof data === 'object' &&
  data !== null &&
  'type' in data &&
  typeof data.type === 'string' &&
  'organization_id' in data &&
  typeof data.organization_id === 'number';

type Listener = (event: ChatEvent) => void;
const listeners = new Set<Listener>();

/** Subscribes to all chat events. Returns a function that unsubscribes. */
export function subscribeChatEvents(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function dispatchChatEvent(event: ChatEvent) {
  for (const listener of listeners) listener(event);
}
