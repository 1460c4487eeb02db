/*
 * Renders the assistant's panel and, while it is mounted, listens on the window for Escape and for
 * focus that moves beneath it. The panel holds no open state: its buttons and both listeners
 * report through callbacks, and the parent decides whether to unmount it.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { IconButton, LinkButton, PrimaryButton } from '../kit/Button';
import { overlaps } from '../kit/focus';
import { UploadCloudIcon, XIcon } from '../kit/icons';
import { innermost } from '../kit/pop-ups/layers';
import { AssistantAvatar } from './AssistantAvatar';

export type AssistantLink = {
  /**
   * Also the list key, so labels must differ within `links`.
   */
  label: string;
  /** One line below the label. */
  detail: string;
  /**
   * The panel doesn't close itself after a press. AssistantFloatingButton wraps this callback to
   * close the panel first.
   */
  onOpen: () => void;
};

type AssistantPanelProps = {
  onUploadDocument: () => void;
  links: AssistantLink[];
  onClose: () => void;
  /** Tucks the assistant away at the window's edge. */
  onHide: () => void;
  /** Called for Escape anywhere in the page, unless a menu or dialog has taken the key. */
  onEscape: () => void;
  /** Called when the keyboard reaches a control that lies under the panel. */
  onCoverFocus: () => void;
};

/** The assistant's panel. It is not modal: the page beside it stays in use. */
export function AssistantPanel({
  onUploadDocument,
  links,
  onClose,
  onHide,
  onEscape,
  onCoverFocus,
}: AssistantPanelProps) {
  const panel = useRef<HTMLDivElement>(null);
  // An effect event sees the newest `onEscape`, although the listener is registered once per
  // mount.
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // While an input method is composing text, Escape belongs to the composition and must not
    // close the panel.
    if (event.key === 'Escape' && !event.defaultPrevented && !event.isComposing) onEscape();
  });
  const checkFocus = useEffectEvent(() => {
    // Looks up the focus afresh, because it may have moved during the two frames. `:focus-visible`
    // leaves out most mouse presses, but a text field matches after a click as well.
    const focused = document.querySelector(':focus-visible');
    // Menus and dialogs lie above the panel.
    if (!focused || !panel.current || panel.current.contains(focused) || innermost()) return;
    // The parent closes the panel here without moving the focus, so a keyboard user stays on the
    // control that was covered.
    if (overlaps(focused, panel.current)) onCoverFocus();
  });
  useEffect(() => {
    // The second frame comes after the screen has scrolled the focused control into view.
    const onFocus = () => requestAnimationFrame(() => requestAnimationFrame(checkFocus));
    // Listens in the bubbling phase, so handlers deeper in the page run first and can claim Escape
    // with `preventDefault`.
    window.addEventListener('keydown', onKeyDown);
    // `focusin` bubbles up to the window, which `focus` does not.
    window.addEventListener('focusin', onFocus);
    // Frames that are already requested are not cancelled. After unmounting they find
    // `panel.current` null and do nothing.
    return () => {
      window.removeEventListener('keydown', onKeyDown);
      window.removeEventListener('focusin', onFocus);
    };
  }, []);
  return (
    <div
      role="dialog"
      aria-label="Plov AI"
      ref={panel}
      className="absolute right-0 bottom-full mb-3 flex max-h-[calc(100dvh-10rem)] w-88 max-w-[calc(100vw-2rem)] animate-pop flex-col overflow-hidden rounded-xl border border-line bg-raised shadow-dialog"
    >
      <div className="flex shrink-0 items-center gap-3 border-line border-b py-3 pr-2.5 pl-4">
        <AssistantAvatar mood="hello" size={44} />
        <div className="min-w-0 flex-1">
          <p className="font-semibold text-base">Plov AI</p>
          <p className="text-ink-3 text-xs">Your Plovrin assistant</p>
        </div>
        <IconButton name="Dismiss" onClick={onClose} className="size-8 self-start">
          <XIcon size={16} />
        </IconButton>
      </div>
      <div className="min-h-0 overflow-y-auto overscroll-contain p-4">
        <div className="flex items-end gap-2">
          <AssistantAvatar mood="winking" size={28} />
          <p className="rounded-lg rounded-bl-xs bg-accent-soft px-3 py-2">
            Hi — I’m <strong className="font-semibold">Plov AI</strong>. Drop a document and I’ll help figure out what
            it is, or jump straight to a workspace below.
          </p>
        </div>
        <PrimaryButton onClick={onUploadDocument} className="mt-4 w-full">
          <UploadCloudIcon size={14} />
          Upload a document
        </PrimaryButton>
        {links.length > 0 && (
          <>
            <p className="caps mt-4 mb-1 text-ink-3">Or go to</p>
            <ul className="-mx-2">
              {links.map(({ label, detail, onOpen }) => (
                <li key={label}>
                  <button
                    type="button"
                    onClick={onOpen}
                    className="group -outline-offset-2 flex w-full items-center gap-3 rounded-md px-2 py-1.5 text-left hover:bg-hover"
                  >
                    <span className="min-w-0 flex-1">
                      <span className="block truncate font-medium">{label}</span>
                      <span className="block truncate text-ink-3 text-xs">{detail}</span>
                    </span>
                    <span className="text-ink-3 text-xs group-hover:text-accent-ink">Open</span>
                  </button>
                </li>
              ))}
            </ul>
          </>
        )}
        <LinkButton onClick={onHide} className="mt-3 text-xs">
          Hide this button
        </LinkButton>
      </div>
    </div>
  );
}
