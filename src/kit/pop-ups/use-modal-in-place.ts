import { type KeyboardEvent, type RefObject, useEffectEvent, useLayoutEffect, useState } from 'react';
import { watchBack } from './back';
import { addLayer, canTakeFocus, focusTrail, handleModalKey, nextOrder, returnFocus } from './layers';

type ModalOptions = { isOpen: boolean; label: string; onClose: () => void };

/**
 * Makes an element that is already in the page a modal dialog while `isOpen`. `Layer` draws its content in another
 * place, and an embedded editor that changes its place starts anew, without what was typed. Spread the result on the
 * element.
 */
export function useModalInPlace(element: RefObject<HTMLElement | null>, { isOpen, label, onClose }: ModalOptions) {
  const [order] = useState(nextOrder);
  const close = useEffectEvent(onClose);
  useLayoutEffect(() => {
    const root = element.current;
    if (!root || !isOpen) return;
    const from = focusTrail();
    const remove = addLayer({
      order,
      root,
      trigger: null,
      modal: true,
      from,
      close: () => close(),
      leave: () => close(),
    });
    watchBack();
    root.focus();
    return () => {
      remove();
      // After this cleanup, React focuses the last control again, even one that it has just hidden.
      queueMicrotask(() => {
        const focused = document.activeElement;
        if (focused instanceof HTMLElement && !canTakeFocus(focused)) focused.blur();
        returnFocus(from);
      });
    };
  }, [element, isOpen, order]);

  if (!isOpen) return {};
  return {
    role: 'dialog',
    'aria-modal': true,
    'aria-label': label,
    tabIndex: -1,
    onKeyDown(event: KeyboardEvent) {
      if (!event.isDefaultPrevented()) handleModalKey(event, event.currentTarget, onClose);
    },
  } as const;
}
