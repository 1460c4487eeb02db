/*
 * Draws the reactions a message already has, each with its count, and the picker that offers more.
 * Adding and taking back go through the same `onReact` with the emoji, and the reader's own id
 * among the user ids tells which of the two a chip announces. Nothing is stored here, so a count
 * changes only when a new message comes in through the props.
 */
import { SmilePlusIcon } from '../../kit/icons';
import { AnchoredMenu } from '../../kit/pop-ups/AnchoredMenu';
import { hasReacted, QUICK_REACTIONS } from '../chat-rules';
import type { ChatMessage, MessageActions } from '../chat-types';
import { ToolbarIconButton } from './ToolbarIconButton';

/**
 * The pair that the row, its toolbar and both components here take, so it can be handed on
 * unchanged.
 */
export type AboutMessage = { message: ChatMessage; actions: MessageActions };

/**
 * Shared by the chips and the add button, so that both keep the same height in one line.
 */
const CHIP = 'inline-flex h-6 pointer-coarse:h-8 items-center gap-1 rounded-full border px-2 text-xs transition-colors';

/** The reactions under a message. `onPicker` gets the button at which the picker opens. */
export function Reactions({ message, actions, onPicker }: AboutMessage & { onPicker: (trigger: HTMLElement) => void }) {
  const { selfId, nameOf, readOnly, onReact } = actions;
  return (
    <div className="mt-1 flex flex-wrap gap-1">
      {message.reactions?.map(({ emoji, user_ids }) => {
        // With `user_ids` [1, 2] and `selfId` 1, the chip is pressed and reads "👍 2, remove your
        // reaction". An empty list still draws a chip, with the count 0.
        const isOwn = user_ids.includes(selfId);
        return (
          <button
            key={emoji}
            type="button"
            aria-pressed={isOwn}
            aria-label={`${emoji} ${user_ids.length}, ${isOwn ? 'remove your reaction' : 'react'}`}
            title={user_ids.map((id) => (id === selfId ? 'You' : nameOf(id))).join(', ')}
            disabled={readOnly}
            onClick={() => onReact(message, emoji)}
            className={`${CHIP} figures font-medium enabled:hover:border-field ${
              isOwn ? 'border-accent-line bg-accent-soft text-accent-ink' : 'border-line bg-panel text-ink-2'
            }`}
          >
            <span className="text-sm">{emoji}</span>
            {user_ids.length}
          </button>
        );
      })}
      {!readOnly && (
        <button
          type="button"
          data-once
          aria-label="Add another reaction"
          title="Add reaction"
          onClick={({ currentTarget }) => onPicker(currentTarget)}
          className={`${CHIP} border-line bg-panel text-ink-2 pointer-fine:opacity-0 hover:border-field focus-visible:opacity-100 group-hover/row:opacity-100`}
        >
          <SmilePlusIcon size={14} />
        </button>
      )}
    </div>
  );
}

/**
 * There is no open flag: the picker shows as long as it is rendered, so `onClose` has to make the
 * parent stop rendering it.
 */
type ReactionPickerProps = AboutMessage & { trigger: HTMLElement; onClose: () => void };

/**
 * Focus goes to the first emoji button, so the keyboard can choose at once.
 */
export const ReactionPicker = ({ message, actions, trigger, onClose }: ReactionPickerProps) => (
  <AnchoredMenu
    role="group"
    aria-label="Pick a reaction"
    trigger={trigger}
    onClose={onClose}
    firstFocus={(picker) => picker.querySelector('button')}
    minWidth={300}
    estimatedHeight={48}
    align="end"
  >
    <div className="flex justify-between p-1 text-lg">
      {QUICK_REACTIONS.map((emoji) => (
        <ToolbarIconButton
          key={emoji}
          label={`React ${emoji}`}
          icon={emoji}
          pressed={hasReacted(message, emoji, actions.selfId)}
          onClick={() => {
            // Any choice closes the picker, also one that takes back a reaction given before.
            onClose();
            actions.onReact(message, emoji);
          }}
        />
      ))}
    </div>
  </AnchoredMenu>
);
