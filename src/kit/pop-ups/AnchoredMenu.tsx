import { type ComponentProps, type KeyboardEvent, useRef } from 'react';
import { Layer } from './Layer';
import { dialogAround, leavesByTab, wrapFocus } from './layers';
import { menuEntries, moveInMenu } from './menu-keys';
import type { MenuPlacementOptions } from './place-anchored-menu';
import { usePlacement } from './use-placement';

type AnchoredMenuProps = Omit<ComponentProps<'div'>, 'ref'> &
  Pick<MenuPlacementOptions, 'minWidth' | 'maxWidth' | 'estimatedHeight' | 'enoughRoom' | 'align'> & {
    /** The button that opened the menu. */
    trigger: HTMLElement;
    onClose: () => void;
    firstFocus?: (menu: HTMLElement) => HTMLElement | null | undefined;
    /** Moves the focus among the entries on a key press. */
    move?: (event: KeyboardEvent<HTMLElement>) => void;
  };

/** A panel next to its trigger button. Mount it only while open, and pass the `role` that fits its content. */
export function AnchoredMenu({
  trigger,
  onClose,
  minWidth,
  maxWidth,
  estimatedHeight,
  enoughRoom,
  align,
  firstFocus,
  move = moveInMenu,
  className = '',
  onKeyDown,
  ...rest
}: AnchoredMenuProps) {
  const menu = useRef<HTMLDivElement>(null);
  const style = usePlacement(trigger, { minWidth, maxWidth, estimatedHeight, enoughRoom, align }, menu);

  const handleKey = (event: KeyboardEvent<HTMLDivElement>) => {
    onKeyDown?.(event);
    if (event.isDefaultPrevented()) return;
    if (leavesByTab(event, event.currentTarget)) {
      leave(event, trigger);
      onClose();
    } else move(event);
  };

  return (
    <Layer
      ref={menu}
      trigger={trigger}
      onClose={onClose}
      firstFocus={(root) => firstFocus?.(root) ?? firstEntry(root)}
      onKeyDown={handleKey}
      tabIndex={-1}
      style={style}
      className={`fixed z-menu flex flex-col overflow-y-auto overflow-x-hidden overscroll-contain rounded-lg border border-line bg-raised text-ink text-sm shadow-menu outline-none ${className}`}
      {...rest}
    />
  );
}

/** Only a menu opened by keyboard focuses its first entry. After a click, a highlighted entry would look chosen. */
function firstEntry(menu: HTMLElement) {
  const byKeyboard = document.activeElement?.matches(':focus-visible');
  return (byKeyboard && menuEntries(menu)[0]) || menu;
}

/** Moves the focus on Tab as if the menu came directly after its trigger in the document. */
function leave(event: KeyboardEvent, trigger: HTMLElement) {
  trigger.focus();
  const dialog = dialogAround(trigger);
  if (event.shiftKey) event.preventDefault();
  else if (dialog && leavesByTab(event, dialog.root)) {
    event.preventDefault();
    wrapFocus(event, dialog.root);
  }
}
