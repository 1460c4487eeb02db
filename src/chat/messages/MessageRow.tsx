/*
 * Draws one message of a conversation or thread and decides when its toolbar, reaction picker and
 * menu exist. The message and its callbacks come in as props; the row itself remembers only
 * whether it was reached or tapped, whether it is being edited and which pop-up is open. The
 * toolbar and the reactions under the text report to the same `toggle`, so a row shows one pop-up
 * at a time, placed at the button that asked for it. Choosing to edit in the menu sets
 * `isEditing`, which removes toolbar and menu and is passed to the content until that calls
 * `onEdited`.
 */
import { type MouseEvent, useEffect, useRef, useState } from 'react';
import { LinkButton } from '../../kit/Button';
import { PinIcon } from '../../kit/icons';
import { PlovrinLogo } from '../../kit/PlovrinLogo';
import { useIsWaiting } from '../../kit/use-typed';
import { repliesLabel } from '../chat-rules';
import { mentionsYou } from '../mentions';
import { ChatAvatar } from './ChatAvatar';
import { formatMessageTime } from './list-items';
import { MessageActionsMenu, menuGroups } from './MessageActionsMenu';
import { editOf, MessageContent } from './MessageContent';
import { MessageToolbar, type RowPopUp } from './MessageToolbar';
import { type AboutMessage, ReactionPicker, Reactions } from './Reactions';

/**
 * The first column is 2.25rem, which is 36 px at a 16 px root and so exactly the avatar's size.
 * `minmax(0,1fr)` lets the second column get narrower than a long word or wide content in it.
 */
export const ROW_GRID =
  'grid grid-cols-[2.25rem_minmax(0,1fr)] gap-x-2.5 px-4 text-base [overflow-wrap:anywhere] md:px-5';

/**
 * A tap that lands inside one of these belongs to that control, so `onTap` does not show or hide
 * the toolbar for it.
 */
const CONTROLS = 'a, button, input, textarea, [role=toolbar], [role=menu], [contenteditable]';

type MessageRowProps = AboutMessage & { showName: boolean; focused: boolean };

export function MessageRow({ message, showName, actions, focused }: MessageRowProps) {
  const { id, author_user_id: authorId, author_name, created_at, system_kind, reply_count, last_reply_at } = message;
  const { selfId, externalOf, readOnly, onOpenThread } = actions;
  const row = useRef<HTMLElement>(null);
  // A toolbar for each of some thousand rows would be most of the page, so a row gets one when it is first reached.
  const [wasReached, setWasReached] = useState(false);
  // Touch has no hover, so a tap holds the toolbar open until a second tap or a press outside the
  // row.
  const [isTapped, setIsTapped] = useState(false);
  // The first message of a thread also stands in the conversation, where its edit waits.
  const isThreadHead = !onOpenThread && !message.parent_id;
  // The hook stands left of `&&` so that it runs in every render; the other way round, a thread
  // head would skip it. The result counts only when the row mounts, and after that the menu and
  // `onEdited` change the state.
  const [isEditing, setIsEditing] = useState(useIsWaiting(editOf(message)) && !isThreadHead);
  const [popUp, setPopUp] = useState<{ kind: RowPopUp; trigger: HTMLElement } | null>(null);

  const isDeleted = Boolean(message.deleted_at);
  const isOwn = authorId === selfId;
  const isPinned = message.pinned && !isDeleted;
  // This also decides the tab stop: without a toolbar the row gets `tabIndex` -1, which scripts
  // can focus but the Tab key passes over.
  const hasToolbar = !isDeleted && !isEditing && !readOnly;
  const person = isOwn ? 'You' : author_name;
  const name = system_kind ? 'Plovrin' : person;
  // An authored row asks this once per drawing, and a test counts the calls to see which rows were
  // drawn again.
  const external = authorId == null ? null : externalOf(authorId);
  const time = formatMessageTime(created_at);
  const closePopUp = () => setPopUp(null);
  // Only the kind is compared, not the trigger: with the picker open from the toolbar, the add
  // button under the message closes it and does not move it.
  const toggle = (kind: RowPopUp, trigger: HTMLElement) => setPopUp(popUp?.kind === kind ? null : { kind, trigger });

  useEffect(() => {
    // The document listens only while this row is tapped, so a long list does not add a listener
    // for each row.
    if (!isTapped) return;
    const leave = ({ target }: PointerEvent) => {
      if (!row.current?.contains(target as Node)) setIsTapped(false);
    };
    document.addEventListener('pointerdown', leave);
    return () => document.removeEventListener('pointerdown', leave);
  }, [isTapped]);

  function onTap({ target }: MouseEvent) {
    // Asked at each click, because the answer can change while the page is open, for example when
    // a mouse is plugged in.
    const hasMouse = window.matchMedia('(hover: hover) and (pointer: fine)').matches;
    if (hasMouse || !hasToolbar || (target as Element).closest(CONTROLS)) return;
    setIsTapped(!isTapped);
    // An open pop-up also holds the toolbar visible, so the tap that lets go of the row has to
    // close it too.
    closePopUp();
  }

  let tint = isPinned ? 'bg-accent-soft/35' : 'hover:bg-hover';
  // A mention comes after the pin and replaces its tint; a pinned message that mentions the reader
  // still has its "Pinned" line.
  if (!isDeleted && !isOwn && mentionsYou(message, selfId)) {
    tint = 'bg-warning-soft/60 shadow-[inset_3px_0_var(--color-warning)]';
  }

  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard gets the toolbar by focusing the row.
    <article
      ref={row}
      data-message-id={id}
      aria-label={`${name}, ${time}`}
      aria-live={isOwn ? 'off' : undefined}
      tabIndex={hasToolbar ? 0 : -1}
      onPointerEnter={() => setWasReached(true)}
      onFocus={() => setWasReached(true)}
      onClick={onTap}
      className={`group/row -outline-offset-2 relative ${ROW_GRID} ${tint} ${showName ? 'mt-1 py-1' : 'py-0.5'} ${
        focused ? 'outline-2 outline-accent' : ''
      }`}
    >
      <div className="flex justify-end pt-0.5">
        {showName && system_kind && <PlovrinLogo size="lg" rounded="lg" alt="" className="size-9" />}
        {showName && !system_kind && <ChatAvatar id={authorId} name={author_name} size={36} />}
        {!showName && (
          <span className="figures invisible whitespace-nowrap text-2xs text-ink-3 group-hover/row:visible">
            {time.replace(/\s[AP]M$/, '')}
          </span>
        )}
      </div>
      <div>
        {isPinned && (
          <p className="flex items-center gap-1 font-medium text-2xs text-ink-2">
            <PinIcon size={11} />
            Pinned
          </p>
        )}
        {showName && (
          <p className="flex flex-wrap items-baseline gap-x-2">
            <bdi className="font-semibold">{name}</bdi>
            {external && <span className="rounded-sm bg-press px-1.5 font-medium text-2xs text-ink-2">{external}</span>}
            <time dateTime={created_at} className="text-ink-3 text-xs">
              {time}
            </time>
          </p>
        )}
        <MessageContent
          message={message}
          actions={actions}
          isEditing={isEditing}
          onEdited={() => {
            // Focus moves before the editor goes, since removing the focused element would drop
            // focus to the page. If the person is already elsewhere, focus stays there.
            if (row.current?.contains(document.activeElement)) row.current.focus({ preventScroll: true });
            setIsEditing(false);
          }}
        />
        {!isDeleted && Boolean(message.reactions?.length) && (
          <Reactions message={message} actions={actions} onPicker={(trigger) => toggle('picker', trigger)} />
        )}
        {onOpenThread && Boolean(reply_count) && (
          <LinkButton onClick={() => onOpenThread(message)} className="mt-0.5 min-h-6 text-xs">
            {repliesLabel(reply_count ?? 0)}
            {last_reply_at && (
              <span className="font-normal text-ink-3"> · last {formatMessageTime(last_reply_at)}</span>
            )}
          </LinkButton>
        )}
      </div>
      {hasToolbar && (wasReached || isTapped) && (
        <MessageToolbar
          message={message}
          actions={actions}
          isHeld={isTapped || popUp !== null}
          open={popUp?.kind}
          onToggle={toggle}
        />
      )}
      {!isDeleted && !readOnly && popUp?.kind === 'picker' && (
        <ReactionPicker message={message} actions={actions} trigger={popUp.trigger} onClose={closePopUp} />
      )}
      {hasToolbar && popUp?.kind === 'menu' && (
        <MessageActionsMenu
          groups={menuGroups(message, actions, () => setIsEditing(true))}
          trigger={popUp.trigger}
          onClose={closePopUp}
        />
      )}
    </article>
  );
}
