import { type ComponentProps, type KeyboardEvent, useRef } from 'react';
import { Layer } from './Layer';
import { dialogAround, leavesByTab, wrapFocus } from './layers';
import { menuEntries, moveInMenu } from './menu-keys';
import type { MenuPlacementOptions } from './place-anchored-menu';
import { usePlacement } from './use-placement';

type AnchoredMenuProps = Omit<ComponentProps<'div'>, 'ref'> &
  Pick<MenuPlacementOptions, 'minWidth' | 'maxWidth' | 'estimatedHeight' | 'align'> & {
    /** The button that opened it. */
    trigger: HTMLElement;
    onClose: () => void;
    firstFocus?: (menu: HTMLElement) => HTMLElement | null | undefined;
  };

/** A panel beside the button that opened it: mounted while open. Its content decides what it is (`role`). */
export function AnchoredMenu({
  trigger,
  onClose,
  minWidth,
  maxWidth,
  estimatedHeight,
  align,
  firstFocus,
  className = '',
  onKeyDown,
  ...rest
}: AnchoredMenuProps) {
  const menu = useRef<HTMLDivElement>(null);
  const style = usePlacement(trigger, { minWidth, maxWidth, estimatedHeight, align }, menu);

  const handleKey = (event: KeyboardEvent<HTMLDivElement>) => {
    onKeyDown?.(event);
    if (event.isDefaultPrevented()) return;
    if (leavesByTab(event, event.currentTarget)) {
      leave(event, trigger);
      onClose();
    } else moveInMenu(event);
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
      className={`fixed z-menu flex flex-col overflow-y-auto overscroll-contain rounded-lg border border-line bg-raised text-ink text-sm shadow-menu outline-none ${className}`}
      {...rest}
    />
  );
}

/** A menu opened with the mouse waits for the mouse: a marked entry would look chosen. */
function firstEntry(menu: HTMLElement) {
  const byKeyboard = document.activeElement?.matches(':focus-visible');
  return (byKeyboard && menuEntries(menu)[0]) || menu;
}

/** The browser goes on from the trigger, as if the menu stood right behind it. */
function leave(event: KeyboardEvent, trigger: HTMLElement) {
  trigger.focus();
  const dialog = dialogAround(trigger);
  if (event.shiftKey) event.preventDefault();
  else if (dialog && leavesByTab(event, dialog.root)) {
    event.preventDefault();
    wrapFocus(event, dialog.root);
  }
}
