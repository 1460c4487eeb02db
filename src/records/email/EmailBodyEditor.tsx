import {
  type ClipboardEvent,
  type DragEvent,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { askPrompt } from '../../kit/pop-ups/ask';
import { dropBrokenImages } from '../../lib/untrusted/clean-html';
import { typedLink } from '../../lib/untrusted/safe-link';
import { EditorToolbar, FORMATS, type Format } from './EditorToolbar';
import { endOf, insertText, rangeAt, selectedRange, selectRange } from './editable-text';
import { messageHtml } from './message-html';

type EmailBodyEditorProps = {
  /** The message, as HTML or plain text. */
  value: string;
  /** Receives the editor's HTML, unsanitised. */
  onChange: (html: string) => void;
  compact?: boolean;
};

/** Prompts for a URL until the answer is a valid link or the user cancels. */
async function askForLink() {
  const question = { title: 'Add link', fieldLabel: 'URL', placeholder: 'https://', confirmLabel: 'Add' };
  let answer = await askPrompt({ ...question, defaultValue: 'https://' });
  while (answer && !typedLink(answer)) {
    const message = 'This address leads nowhere. Enter one that starts with https://, mailto: or tel:.';
    answer = await askPrompt({ ...question, message, defaultValue: answer });
  }
  return answer && typedLink(answer);
}

/**
 * A rich text editor for an e-mail body. While it has the focus, the DOM holds the text and `value` is not written
 * back, because that would move the caret and clear the undo history. An empty editor takes a text that arrives late.
 */
export function EmailBodyEditor({ value, onChange, compact = false }: EmailBodyEditorProps) {
  const area = useRef<HTMLDivElement>(null);
  /** The value currently in the editor, whether it came from `value` or was last passed to `onChange`. */
  const shown = useRef<string>(null);
  /** The last selection in the editor, kept for when a button or prompt takes the focus. */
  const lastRange = useRef<Range>(null);
  const isDragging = useRef(false);
  const [active, setActive] = useState<readonly Format[]>([]);

  useLayoutEffect(() => {
    const text = area.current;
    if (!text || value === shown.current || (text === document.activeElement && text.textContent)) return;
    text.innerHTML = messageHtml(value);
    shown.current = value;
    dropBrokenImages(text);
  }, [value]);

  const followSelection = () => {
    const range = area.current && selectedRange(area.current);
    if (!range) return;
    lastRange.current = range.cloneRange();
    const now = FORMATS.filter((format) => document.queryCommandState(format));
    setActive((before) => (before.join() === now.join() ? before : now));
  };
  const onSelection = useEffectEvent(followSelection);
  useEffect(() => {
    const listener = () => onSelection();
    document.addEventListener('selectionchange', listener);
    return () => document.removeEventListener('selectionchange', listener);
  }, []);

  const handOut = () => {
    if (!area.current) return;
    shown.current = area.current.innerHTML;
    onChange(shown.current);
    followSelection();
  };

  const returnToText = (range: Range | null) => {
    if (!area.current) return;
    area.current.focus({ preventScroll: true });
    selectRange(range ?? endOf(area.current));
  };

  const run = (command: string, argument?: string) => {
    if (document.activeElement !== area.current) returnToText(lastRange.current);
    document.execCommand(command, false, argument);
    handOut();
  };

  const addLink = async () => {
    // The selection is saved first, because closing a prompt puts the caret at the start of the text.
    const range = lastRange.current;
    const link = await askForLink();
    returnToText(range);
    if (!link) return;
    if (range && !range.collapsed) return run('createLink', link);
    // With nothing selected, `createLink` inserts the URL as text in only some browsers, so the link is built by hand.
    const anchor = document.createElement('a');
    anchor.setAttribute('href', link);
    anchor.textContent = link;
    run('insertHTML', anchor.outerHTML);
  };

  const insert = (text: string) => {
    if (!text || !area.current) return;
    insertText(area.current, text);
    handOut();
  };

  const paste = (event: ClipboardEvent) => {
    event.preventDefault();
    insert(event.clipboardData.getData('text/plain'));
  };

  // Content dropped from outside is inserted as plain text. By default the browser would keep its images and styles,
  // and navigate to a dropped file.
  const drop = (event: DragEvent) => {
    const isOwnText = isDragging.current;
    // The flag is reset here too, because `dragend` doesn't fire once the dragged text has been moved.
    isDragging.current = false;
    if (isOwnText) return;
    event.preventDefault();
    returnToText(lastRange.current);
    const range = rangeAt(event.clientX, event.clientY);
    if (range && area.current?.contains(range.startContainer)) selectRange(range);
    insert(event.dataTransfer.getData('text/plain'));
  };

  return (
    <div className="rounded-md border border-field bg-panel transition-colors has-[[role=textbox]:focus]:border-accent has-[[role=textbox]:focus]:outline-2 has-[[role=textbox]:focus]:outline-accent/30">
      <EditorToolbar active={active} onFormat={run} onLink={addLink} />
      {/* biome-ignore lint/a11y/useSemanticElements: a textarea can't hold formatted text. */}
      <div
        ref={area}
        role="textbox"
        aria-multiline="true"
        aria-label="Note"
        tabIndex={0}
        contentEditable
        // The browser would translate the message that is about to be sent.
        translate="no"
        // This setting makes Enter always start a paragraph, even after the editor has been emptied.
        onFocus={() => document.execCommand('defaultParagraphSeparator', false, 'p')}
        onInput={handOut}
        onBlur={handOut}
        // A shortcut that toggles a format for the next letter fires neither an input nor a selection event.
        onKeyUp={followSelection}
        onPaste={paste}
        onDrop={drop}
        onDragStart={() => {
          isDragging.current = true;
        }}
        onDragEnd={() => {
          isDragging.current = false;
        }}
        className={`overflow-auto px-3 py-2 text-ink outline-none [overflow-wrap:anywhere] touch:text-lg touch:tracking-normal *:not-first:mt-2 [&_:is(ul,ol)]:pl-5 [&_a]:text-accent-ink [&_a]:underline [&_ol]:list-decimal [&_ul]:list-disc ${
          compact ? 'max-h-40 min-h-28 text-sm' : 'min-h-64 text-base'
        }`}
      />
    </div>
  );
}
