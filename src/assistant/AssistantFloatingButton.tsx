import './assistant.css';
import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { flushSync } from 'react-dom';
import { coverMark } from '../kit/focus';
import { ChevronLeftIcon, ChevronRightIcon } from '../kit/icons';
import type { Dropped } from '../lib/device/dropped-files';
import { useFileDrop } from '../lib/device/use-file-drop';
import { useIsWide } from '../lib/device/use-matches';
import { AssistantAvatar, type Mood } from './AssistantAvatar';
import { type AssistantLink, AssistantPanel } from './AssistantPanel';
import { introClosed, tucked } from './device';
import { floatMark, whenIdle } from './idle';

type AssistantFloatingButtonProps = {
  /** Whether the panel may open by itself when the user is idle for a moment. */
  autoOpenOnIdle: boolean;
  hidden: boolean;
  /** Identifies the current screen. The portrait jumps whenever `screenKey` changes. */
  screenKey: string;
  /** Starts an upload, with the files that were dropped on the assistant, if any. */
  onUploadDocument: (dropped?: Dropped) => void;
  links: AssistantLink[];
};

/** The assistant's button in the window's corner, with its panel. */
export function AssistantFloatingButton({
  autoOpenOnIdle,
  hidden,
  screenKey,
  onUploadDocument,
  links,
}: AssistantFloatingButtonProps) {
  const root = useRef<HTMLDivElement>(null);
  // The assistant needs a wide window, because on phones the bottom navigation takes its corner.
  const isWide = useIsWide();
  const isTucked = useSyncExternalStore(tucked.subscribe, tucked.read, () => false);
  const [isOpen, setIsOpen] = useState(false);
  const changes = useChanges(screenKey);

  /** Applies a change that may remove the pressed button, then focuses the assistant's own button. */
  const changeAndFocus = (change: () => void) => {
    flushSync(change);
    root.current?.querySelector('button')?.focus();
  };
  const dismiss = () => {
    introClosed.write(true);
    setIsOpen(false);
  };
  const close = () => changeAndFocus(dismiss);
  const setTucked = (isAtEdge: boolean) =>
    changeAndFocus(() => {
      setIsOpen(false);
      tucked.write(isAtEdge);
    });
  const upload = (dropped?: Dropped) => {
    close();
    onUploadDocument(dropped);
  };
  const openLink = (link: AssistantLink) => {
    close();
    link.onOpen();
  };

  const isDraggedOver = useFileDrop(upload, root);

  const mayOpen = isWide && autoOpenOnIdle && !isTucked;
  useEffect(() => {
    if (!mayOpen || introClosed.read()) return;
    return whenIdle(() => {
      if (!introClosed.read()) setIsOpen(true);
    });
  }, [mayOpen]);

  if (!isWide || hidden) return null;

  if (isTucked) {
    return (
      <div ref={root} {...floatMark} {...coverMark} className="fixed right-0 bottom-6 z-header">
        <button
          type="button"
          aria-label="Show Plov AI"
          title="Show Plov AI"
          onClick={() => setTucked(false)}
          className="flex h-12 w-6 animate-fade items-center justify-center rounded-l-lg border border-edge border-r-0 bg-raised text-ink-2 shadow-menu transition-colors hover:bg-press hover:text-ink"
        >
          <ChevronLeftIcon size={14} />
        </button>
      </div>
    );
  }
  return (
    <div
      ref={root}
      {...floatMark}
      {...coverMark}
      // The open panel needs a higher layer, or the bottom banners would cover its last entries.
      className={`fixed right-6 bottom-6 text-ink text-sm ${isOpen ? 'z-popover' : 'z-header'}`}
    >
      <div className="group animate-pop">
        <button
          type="button"
          aria-label={isOpen ? 'Close Plov AI' : 'Open Plov AI'}
          aria-expanded={isOpen}
          onClick={() => (isOpen ? close() : setIsOpen(true))}
          className={`relative block size-14 rounded-full bg-raised shadow-menu ${isDraggedOver ? 'ring-4 ring-accent' : ''}`}
        >
          {/* A new key replays the jump. The first change is the initial navigation, so it doesn't jump. */}
          <span
            key={Math.max(1, changes)}
            className={`block ${changes > 1 ? '[animation:assistant-jump_460ms_ease-out]' : ''}`}
          >
            <AssistantAvatar mood={moodOf(isDraggedOver, isOpen)} size={56} />
          </span>
          {!isOpen && <span className="absolute top-0.5 right-0.5 size-3 rounded-full bg-accent ring-2 ring-canvas" />}
        </button>
        <button
          type="button"
          aria-label="Hide Plov AI"
          title="Hide to the edge"
          onClick={() => setTucked(true)}
          className="pointer-events-none absolute right-full bottom-3.5 flex h-7 w-6 items-center justify-center rounded-md border border-edge bg-raised text-ink-2 opacity-0 shadow-raise transition hover:text-ink focus-visible:opacity-100 group-hover:pointer-events-auto group-hover:opacity-100"
        >
          <ChevronRightIcon size={14} />
        </button>
      </div>
      {isOpen && (
        <AssistantPanel
          onUploadDocument={() => upload()}
          links={links.map((link) => ({ ...link, onOpen: () => openLink(link) }))}
          onClose={close}
          onHide={() => setTucked(true)}
          onEscape={() => (root.current?.contains(document.activeElement) ? close() : dismiss())}
          onCoverFocus={() => setIsOpen(false)}
        />
      )}
    </div>
  );
}

function moodOf(isDraggedOver: boolean, isOpen: boolean): Mood {
  if (isDraggedOver) return 'surprised';
  return isOpen ? 'happy' : 'hello';
}

/** Counts how often `value` has changed since the first render. */
function useChanges(value: string): number {
  const [seen, setSeen] = useState({ value, changes: 0 });
  if (seen.value !== value) setSeen({ value, changes: seen.changes + 1 });
  return seen.changes;
}
