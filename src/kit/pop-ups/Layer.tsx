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
import { askToLeave, useUnsaved } from '../use-unsaved';
import { watchBack } from './back';
import { addLayer, focusTrail, handleModalKey, innermost, nextOrder, returnFocus } from './layers';

type LayerProps = Omit<ComponentProps<'div'>, 'ref'> & {
  ref?: RefObject<HTMLDivElement | null>;
  /** Called on Back, on Escape and, unless the layer is modal, on a press outside. */
  onClose: () => void;
  /** What Escape does, where it does not close the layer. */
  onEscape?: () => void;
  /** The person is asked before `onClose` is called, and before the page is left. */
  isUnsaved?: boolean;
  /** While `busy`, neither Back nor Escape does anything. */
  busy?: boolean;
  modal?: boolean;
  trigger?: HTMLElement | null;
  /** Picks the element to focus on opening, unless the focus is already inside the layer. */
  firstFocus?: (root: HTMLElement) => HTMLElement | null | undefined;
};

/**
 * Renders its content in a portal, outside any clipping or scrolling ancestor. Every menu, dialog and drawer uses it,
 * so that Escape and a press outside close only the innermost one, and the focus returns to its opener.
 */
export function Layer({
  onClose,
  onEscape,
  isUnsaved = false,
  busy = false,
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
  /** Resolves to whether the layer was closed. */
  const leave = async () => {
    if (busy || (isUnsaved && !(await askToLeave()))) return false;
    onClose();
    return true;
  };
  const escapeLayer = onEscape ?? (() => void leave());
  const onKey = useEffectEvent(() => escapeLayer());
  const onBack = useEffectEvent(() => void leave());
  const findFirst = useEffectEvent((root: HTMLElement) => firstFocus?.(root));

  useLayoutEffect(() => {
    const root = ref.current;
    if (!root) return;
    const remove = addLayer({ order, root, trigger, modal, from, close: () => onKey(), leave: () => onBack() });
    watchBack();
    if (innermost()?.root === root && !root.contains(document.activeElement)) {
      findFirst(root)?.focus();
    }
    return () => {
      remove();
      // This cleanup also runs when the page is merely hidden. The focus is restored only after a real unmount.
      queueMicrotask(() => {
        if (!root.isConnected) returnFocus(from);
      });
    };
  }, [ref, order, trigger, modal, from]);
  useUnsaved(isUnsaved && !busy, leave, true);

  const handleKey = (event: KeyboardEvent<HTMLDivElement>) => {
    onKeyDown?.(event);
    if (modal && !event.isDefaultPrevented() && !event.nativeEvent.isComposing) {
      handleModalKey(event, event.currentTarget, escapeLayer);
    }
    if (!event.ctrlKey && !event.metaKey) event.stopPropagation();
  };

  const layer = (
    // biome-ignore lint/a11y/noStaticElementInteractions: the handlers only manage bubbled events.
    <div ref={ref} onClick={stop} onChange={stop} onSubmit={stop} onKeyDown={handleKey} {...rest} />
  );
  // The portal lies outside the page's landmarks. A dialog needs none, but a menu gets one of its own.
  const isMenu = trigger !== null && rest.role !== 'dialog';
  return createPortal(isMenu ? <section aria-label="Pop-up">{layer}</section> : layer, document.body);
}

/** React bubbles events out of a portal, so without this a click in a row's menu would also click the row. */
const stop = (event: SyntheticEvent) => event.stopPropagation();
