import {
  type ComponentProps,
  type KeyboardEvent,
  type RefObject,
  type SyntheticEvent,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import { addLayer, focusTrail, innermost, leavesByTab, nextOrder, returnFocus, wrapFocus } from './layers';

type LayerProps = Omit<ComponentProps<'div'>, 'ref'> & {
  ref?: RefObject<HTMLDivElement | null>;
  /** Escape, and for what is not modal a press outside. */
  onClose: () => void;
  modal?: boolean;
  trigger?: HTMLElement | null;
  /** What takes the focus on opening, unless something inside has it already. */
  firstFocus?: (root: HTMLElement) => HTMLElement | null | undefined;
};

/**
 * Draws its content over the page, outside of whatever clips or scrolls there. Every menu, dialog and drawer stands on
 * it: that is what lets Escape and a press outside close only the innermost, and the focus find its way back.
 */
export function Layer({
  onClose,
  modal = false,
  trigger = null,
  firstFocus,
  onKeyDown,
  ref: givenRef,
  ...rest
}: LayerProps) {
  const ownRef = useRef<HTMLDivElement>(null);
  const ref = givenRef ?? ownRef;
  const [order] = useState(nextOrder);
  const [from] = useState(() => (trigger ? [...focusTrail(), trigger] : focusTrail()));
  const close = useEffectEvent(onClose);
  const findFirst = useEffectEvent((root: HTMLElement) => firstFocus?.(root));

  useLayoutEffect(() => {
    const root = ref.current;
    if (!root) return;
    const remove = addLayer({ order, root, trigger, modal, from, close: () => close() });
    if (innermost()?.root === root && !root.contains(document.activeElement)) {
      findFirst(root)?.focus();
    }
    return () => {
      remove();
      // This also runs when the page around it is only hidden: whoever hides it minds the focus then.
      queueMicrotask(() => {
        if (!root.isConnected) returnFocus(from);
      });
    };
  }, [ref, order, trigger, modal, from]);

  const handleKey = (event: KeyboardEvent<HTMLDivElement>) => {
    onKeyDown?.(event);
    if (modal && !event.isDefaultPrevented() && !event.nativeEvent.isComposing) {
      if (event.key === 'Escape') {
        event.preventDefault();
        onClose();
      } else if (leavesByTab(event, event.currentTarget)) {
        event.preventDefault();
        wrapFocus(event, event.currentTarget);
      }
    }
    if (!event.ctrlKey && !event.metaKey) event.stopPropagation();
  };

  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions: it passes nothing on and is itself no control.
    <div ref={ref} onClick={stop} onChange={stop} onSubmit={stop} onKeyDown={handleKey} {...rest} />,
    document.body,
  );
}

/** React hands events of a portal on to the page around its opener: a row would take a press in its menu as its own. */
const stop = (event: SyntheticEvent) => event.stopPropagation();
