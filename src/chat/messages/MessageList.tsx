import { memo, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { LinkButton, SecondaryButton } from '../../kit/Button';
import { MessageSquareIcon } from '../../kit/icons';
import { useNow } from '../../lib/formats/now';
import type { ChatMessage, MessageActions, PendingSend } from '../chat-types';
import { ChatAvatar } from './ChatAvatar';
import { type ListItem, listItems } from './list-items';
import { MessageRow, ROW_GRID } from './MessageRow';
import { keepScroll } from './scroll-keeper';

// The compiler remembers a list of rows only as a whole: without `memo`, one new message draws every row again.
const Row = memo(MessageRow);

const Line = memo(function Line({ kind, label }: Omit<Exclude<ListItem, { kind: 'message' }>, 'key'>) {
  const rule = <span className={`h-px flex-1 ${kind === 'new' ? 'bg-danger/50' : 'bg-line'}`} />;
  return (
    // biome-ignore lint/a11y/useSemanticElements: an <hr> can't show a label.
    <div
      role="separator"
      aria-label={label}
      className="flex items-center gap-2 px-4 py-1.5 font-medium text-xs md:px-5"
    >
      {kind !== 'replies' && rule}
      {kind === 'day' && <span className="rounded-full border border-line px-3 py-0.5 text-ink-2">{label}</span>}
      {kind === 'replies' && <span className="text-ink-2">{label}</span>}
      {kind === 'new' ? <span className="text-danger">New</span> : rule}
    </div>
  );
});

type PendingRowProps = {
  send: PendingSend;
  /** Whether it belongs into a thread that is not the one on the screen. */
  isReply: boolean;
  actions: MessageActions;
  onRetry: (send: PendingSend) => void;
};

function PendingRow({ send, isReply, actions: { selfId, nameOf }, onRetry }: PendingRowProps) {
  const files = send.attachments.map(({ filename }) => filename).join(', ');
  return (
    <div className={`${ROW_GRID} pt-2 pb-1`}>
      <ChatAvatar id={selfId} name={nameOf(selfId)} size={36} />
      <div>
        <p className="font-semibold">You</p>
        <p className="whitespace-pre-wrap text-ink-2">{[send.body, files].filter(Boolean).join(' · ')}</p>
        {send.failed ? (
          <p className="text-danger text-xs">
            {isReply ? 'Reply not sent' : 'Not sent'} ·{' '}
            <LinkButton className="tap" onClick={() => onRetry(send)}>
              Retry
            </LinkButton>
          </p>
        ) : (
          <p className="text-ink-3 text-xs">Sending…</p>
        )}
      </div>
    </div>
  );
}

type MessageListProps = {
  /** In ascending order of id. In a thread, the first is its parent. */
  messages: ChatMessage[];
  pending: PendingSend[];
  /** The last message that had been read when the conversation was opened. */
  readAtOpen?: number | null;
  hasOlder?: boolean;
  loadingOlder?: boolean;
  onLoadOlder?: () => void;
  onRetry: (send: PendingSend) => void;
  /** Every row is drawn again when this object changes. */
  actions: MessageActions;
  markNew?: boolean;
  emptyText?: string;
  header?: ReactNode;
  /** The message to bring into view and outline. */
  focusId?: number | null;
  thread?: boolean;
};

/** The scrolling column of a conversation or a thread. It fills the free height of a flex column. */
export function MessageList(props: MessageListProps) {
  const { messages, pending, readAtOpen, hasOlder, loadingOlder, onLoadOlder, onRetry, actions, header } = props;
  const { markNew = true, emptyText = 'No messages yet. Say hello.', focusId, thread = false } = props;
  const now = useNow();
  const items = listItems(messages, { now, selfId: actions.selfId, readAtOpen, markNew, thread });
  const [lastAtFirst] = useState(messages.at(-1)?.id ?? 0);
  const arrivedFrom = items.findLastIndex((item) => item.kind === 'message' && item.message.id <= lastAtFirst) + 1;
  const heldId = messages.find(({ id }) => id === focusId)?.id ?? null;

  const scroller = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const keeper = useRef<ReturnType<typeof keepScroll>>(null);
  const pendingBefore = useRef(0);
  useLayoutEffect(() => {
    if (!scroller.current || !content.current) return;
    keeper.current = keepScroll(scroller.current, content.current);
    return keeper.current.stop;
  }, []);
  useLayoutEffect(() => keeper.current?.hold(heldId), [heldId]);
  useLayoutEffect(() => {
    // Only a new send goes to the bottom: a failed one that stays in the list must not keep pulling the reader down.
    if (pending.length > pendingBefore.current) keeper.current?.toBottom();
    else keeper.current?.restore();
    pendingBefore.current = pending.length;
  });

  const draw = (item: ListItem) =>
    item.kind === 'message' ? (
      <Row
        key={item.key}
        message={item.message}
        showName={item.showName}
        focused={item.message.id === focusId}
        actions={actions}
      />
    ) : (
      <Line key={item.key} kind={item.kind} label={item.label} />
    );

  return (
    <div
      ref={scroller}
      className="relative flex min-h-0 flex-1 flex-col overflow-y-auto overflow-x-hidden overscroll-contain [overflow-anchor:none] low:shrink-0 low:basis-22 low:overscroll-auto"
    >
      {header}
      {messages.length + pending.length === 0 && (
        <div className="flex flex-1 flex-col items-center justify-center gap-2 p-6 text-center text-ink-2 text-sm">
          <MessageSquareIcon size={24} className="text-ink-3" />
          {emptyText}
        </div>
      )}
      <div ref={content} className={`shrink-0 pt-3 pb-1 ${thread ? '' : 'mt-auto'}`}>
        {hasOlder && (
          <div className="flex justify-center pb-2">
            <SecondaryButton busy={loadingOlder} onClick={() => onLoadOlder?.()}>
              {loadingOlder ? 'Loading…' : 'Load older messages'}
            </SecondaryButton>
          </div>
        )}
        {items.slice(0, arrivedFrom).map(draw)}
        {/* A screen reader reads out what is added to a log, and so no older messages. */}
        <div role="log">{items.slice(arrivedFrom).map(draw)}</div>
        {pending.map((send) => (
          <PendingRow
            key={send.clientId}
            isReply={!thread && send.parentId !== null}
            send={send}
            actions={actions}
            onRetry={onRetry}
          />
        ))}
      </div>
    </div>
  );
}
