/*
 * Offers the actions on one message as a strip of icon buttons over the top right of its row. It
 * keeps no state: what looks pressed is worked out from the message and `actions`, and each press
 * goes to a callback there or to `onToggle`. The row that renders it also draws the picker and the
 * menu, so those two buttons hand over their own element as the place to open at.
 */
import { BookmarkIcon, ForwardIcon, MessageSquareIcon, MoreVerticalIcon, SmilePlusIcon } from '../../kit/icons';
import { Toolbar } from '../../kit/Toolbar';
import { hasReacted } from '../chat-rules';
import type { AboutMessage } from './Reactions';
import { ToolbarIconButton } from './ToolbarIconButton';

/**
 * Each emoji is both the React key and the value given to `onReact`, so the list must not repeat
 * one.
 */
const QUICK_TOOLBAR_REACTIONS = ['✅', '👀', '🙌'];

export type RowPopUp = 'picker' | 'menu';

type MessageToolbarProps = AboutMessage & {
  /** With `isHeld`, the toolbar shows although neither the pointer nor the keyboard is on its row. */
  isHeld: boolean;
  /**
   * Tells only which of the two buttons reads as expanded; undefined means that neither pop-up is
   * open.
   */
  open?: RowPopUp;
  onToggle: (kind: RowPopUp, trigger: HTMLElement) => void;
};

/**
 * When not held, the toolbar is transparent but still rendered, so the keyboard can enter it and a
 * focused button makes it visible. It lets the pointer through until the row is hovered, as it
 * overlaps the content above.
 */
export function MessageToolbar({ message, actions, isHeld, open, onToggle }: MessageToolbarProps) {
  const { selfId, onReact, onOpenThread, onForward, onToggleSave } = actions;
  // Saving is known to `actions` and not read from the message, unlike the reactions.
  const isSaved = actions.isSaved(message.id);
  return (
    <Toolbar
      aria-label="Message actions"
      // It appears when its row is reached, which is no news to read out.
      aria-live="off"
      className={`-top-4 pointer-coarse:-top-8 absolute right-3 z-sticky flex items-center rounded-lg border border-line bg-raised p-0.5 shadow-raise md:right-5 ${
        isHeld
          ? ''
          : 'pointer-events-none opacity-0 group-hover/row:pointer-events-auto group-hover/row:opacity-100 group-focus-visible/row:opacity-100 group-has-focus-visible/row:opacity-100'
      }`}
    >
      {QUICK_TOOLBAR_REACTIONS.map((emoji) => (
        <ToolbarIconButton
          key={emoji}
          label={`React with ${emoji}`}
          icon={emoji}
          pressed={hasReacted(message, emoji, selfId)}
          onClick={() => onReact(message, emoji)}
        />
      ))}
      <span aria-hidden="true" className="mx-1 h-4 w-px bg-line" />
      <ToolbarIconButton
        label="Add reaction"
        icon={<SmilePlusIcon size={16} />}
        expanded={open === 'picker'}
        onClick={({ currentTarget }) => onToggle('picker', currentTarget)}
      />
      {onOpenThread && (
        <ToolbarIconButton
          label="Reply in thread"
          icon={<MessageSquareIcon size={16} />}
          onClick={() => onOpenThread(message)}
        />
      )}
      <ToolbarIconButton label="Forward" icon={<ForwardIcon size={16} />} onClick={() => onForward(message)} />
      <ToolbarIconButton
        label={isSaved ? 'Saved' : 'Save'}
        icon={<BookmarkIcon size={16} fill={isSaved ? 'currentColor' : 'none'} />}
        pressed={isSaved}
        onClick={() => onToggleSave(message)}
      />
      <ToolbarIconButton
        label="More actions"
        aria-haspopup="menu"
        icon={<MoreVerticalIcon size={16} />}
        expanded={open === 'menu'}
        onClick={({ currentTarget }) => onToggle('menu', currentTarget)}
      />
    </Toolbar>
  );
}
