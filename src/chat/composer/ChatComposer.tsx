/*
 * Lets a person write a formatted chat message and hands it to the caller as markup, with the ids
 * of the people it tells and its uploaded files. Each change in the editor goes into a draft
 * stored under `name`, and the markup derived from it decides the Send button and the counter.
 * Mentions and uploads are kept by hooks under the same name. Keys go to the open suggestions
 * first, then to sending and the link shortcut, and last to the editor. After a send, text,
 * mentions and files are cleared together.
 */
import type { Editor } from '@tiptap/core';
import { type ComponentProps, type DragEvent, useRef, useState } from 'react';
import { FileButton } from '../../files/FileButton';
import { PrimaryButton } from '../../kit/Button';
import { keepFocus } from '../../kit/focus';
import { AtSignIcon, PaperclipIcon, SendIcon } from '../../kit/icons';
import { useTyped } from '../../kit/use-typed';
import { dragsFiles, readDrop } from '../../lib/device/dropped-files';
import { MAX_FILES, MAX_MESSAGE } from '../chat-rules';
import type { ChatAttachment } from '../chat-types';
import type { EditorNode } from '../markup/editor-doc';
import { docToChatMarkup } from '../markup/serialize';
import { ToolbarIconButton } from '../messages/ToolbarIconButton';
import { EditorFailure } from './EditorFailure';
import { FilesToSend } from './FilesToSend';
import { FormatToolbar } from './FormatToolbar';
import { formatsOf, NO_FORMATS } from './formats';
import { MentionSuggestions } from './MentionSuggestions';
import { useChatEditor } from './use-chat-editor';
import { useKeyboardInset } from './use-keyboard-inset';
import { type Mentionable, useMentions } from './use-mentions';
import { type Upload, useUploads } from './use-uploads';

/**
 * The least time between two calls of `onTyping`.
 */
const TYPING_PAUSE_MS = 3000;
/**
 * The counter shows above this length, for the last 500 characters before the limit and beyond it.
 */
const COUNTER_FROM = 7500;
const NOTHING: EditorNode = { type: 'doc', content: [{ type: 'paragraph' }] };

type ChatComposerProps = {
  /** Differs between conversations and threads. Each keeps its unsent message. */
  name: string;
  placeholder: string;
  people?: Mentionable[];
  /** Also offers "@channel" and "@here". */
  allowEveryone?: boolean;
  /** Without `onUpload`, the composer takes no files. */
  onUpload?: Upload;
  /**
   * Called while there is text in the box, at most once in `TYPING_PAUSE_MS`.
   */
  onTyping?: () => void;
  /**
   * Gets the trimmed markup. The composer empties itself right after the call without waiting for
   * a result, so the caller must keep the message if delivery can fail.
   */
  onSend: (body: string, mentionIds: number[], attachments: ChatAttachment[]) => void;
};

/**
 * Stands outside the composer so that it stays the same component between renders; one defined
 * inside would be mounted anew each time.
 */
const AttachButton = ({ disabled, onClick }: Pick<ComponentProps<'button'>, 'disabled' | 'onClick'>) => (
  <ToolbarIconButton
    label="Attach files"
    title="Attach files (or paste or drop them here)"
    icon={<PaperclipIcon size={16} />}
    disabled={disabled}
    onClick={onClick}
  />
);

/** The box in which a message is written. It brings its own margins and belongs at the foot of a flex column. */
export function ChatComposer(props: ChatComposerProps) {
  const { name, placeholder, people = [], allowEveryone = false, onUpload, onTyping, onSend } = props;
  const [content, setContent] = useTyped<EditorNode>(`text of ${name}`, NOTHING);
  // Limits apply to this markup and not to the visible text, so the signs of formatting count too:
  // a bold "Sum" is "**Sum**", 7 characters.
  const draft = docToChatMarkup(content);
  // Starts from the restored draft, so the placeholder does not cover an unsent message before the
  // editor reports its first transaction.
  const [formats, setFormats] = useState({ ...NO_FORMATS, isBlank: draft === '' });
  const [isDraggedOver, setIsDraggedOver] = useState(false);
  const mentions = useMentions(name, people, allowEveryone);
  const uploads = useUploads(name, onUpload);
  // A ref, since a new time needs no new render. Zero lets the first change report at once.
  const lastPing = useRef(0);
  const linkButton = useRef<HTMLButtonElement>(null);
  const foot = useRef<HTMLDivElement>(null);
  const keyboardInset = useKeyboardInset(foot);

  // Files alone are enough, and a running upload blocks the message. The length is taken before
  // trimming, as the counter shows it: 8000 passes, 8001 does not.
  const isSendable = (markup: string) =>
    (markup.trim() !== '' || uploads.attachments.length > 0) && markup.length <= MAX_MESSAGE && !uploads.isUploading;

  function send(from: Editor) {
    // Enter can follow a letter before `draft` has caught up with it.
    const markup = docToChatMarkup(from.getJSON());
    // Enter gets here without passing the button, so its disabled state is no protection.
    if (!isSendable(markup)) return;
    const body = markup.trim();
    // The mentions and files have to be read before the clearing below.
    onSend(body, mentions.idsIn(body), uploads.attachments);
    from.chain().clearContent().unsetAllMarks().run();
    mentions.clear();
    uploads.clear();
  }

  const { editor, attach, failed, retry } = useChatEditor({
    label: 'Message',
    content,
    className: 'min-h-10 px-3 py-2',
    onFiles: uploads.add,
    // Returns true for a key that is dealt with here. Mentions come first because Enter takes a
    // suggestion while the list is open. An Enter that cannot send still counts as dealt with, so
    // it adds no line; Shift + Enter is left to the editor.
    onKeyDown(event, from) {
      if (mentions.onKeyDown(event, from)) return true;
      // The link shortcut clicks the toolbar's button, so it opens and closes the form just as the
      // mouse does.
      const { key, shiftKey, metaKey, ctrlKey } = event;
      if (key === 'Enter' && !shiftKey) send(from);
      else if ((metaKey || ctrlKey) && shiftKey && key.toLowerCase() === 'u') linkButton.current?.click();
      else return false;
      return true;
    },
    onChange(from) {
      const typed = from.getJSON();
      // Stored before the early return below, which concerns only the typing signal.
      setContent(typed);
      // After a signal at 0 ms, a change at 3000 ms is silent and one at 3001 ms signals again. A
      // blank draft does not signal.
      if (!docToChatMarkup(typed).trim() || Date.now() - lastPing.current <= TYPING_PAUSE_MS) return;
      lastPing.current = Date.now();
      onTyping?.();
    },
    // The toolbar's state follows each transaction, but the mentions look again only when
    // `hasMoved` is set.
    onTransaction(from, hasMoved) {
      setFormats(formatsOf(from));
      if (hasMoved) mentions.follow(from);
    },
  });

  function acceptDrag(event: DragEvent) {
    if (!onUpload || !dragsFiles(event)) return;
    // A browser permits a drop only where the drag-over event has been cancelled.
    event.preventDefault();
    setIsDraggedOver(true);
  }

  function takeDrop(event: DragEvent) {
    // Comes before the checks so that the highlight also goes when the editing area took the
    // files.
    setIsDraggedOver(false);
    // The editing area has already added the files of a drop that landed on it.
    if (!onUpload || !dragsFiles(event) || event.defaultPrevented) return;
    // Otherwise the browser would handle the files itself, for example by opening one in place of
    // the app.
    event.preventDefault();
    uploads.add(readDrop(event).files);
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: "Attach files" does the same without dragging.
    <div
      ref={foot}
      onDragOver={acceptDrag}
      onDragLeave={() => setIsDraggedOver(false)}
      onDrop={takeDrop}
      className="shrink-0 px-3 pb-3 md:px-5 md:pb-4"
    >
      <div
        className={`relative rounded-lg border transition-colors focus-within:border-accent ${
          isDraggedOver ? 'border-accent bg-accent-soft' : 'border-field bg-panel'
        }`}
      >
        {editor && mentions.suggestions.length > 0 && (
          <MentionSuggestions
            suggestions={mentions.suggestions}
            highlighted={mentions.highlighted}
            onHighlight={mentions.highlight}
            onPick={(suggestion) => mentions.insert(editor, suggestion)}
          />
        )}
        <FormatToolbar editor={editor} formats={formats} linkButton={linkButton} />
        <FilesToSend {...uploads} />
        {failed && <EditorFailure onRetry={retry} />}
        <div hidden={failed} className="relative text-base touch:text-lg">
          {formats.isBlank && (
            <p aria-hidden="true" className="pointer-events-none absolute inset-x-3 top-2 truncate text-ink-3">
              {placeholder}
            </p>
          )}
          <div
            ref={attach}
            data-writing
            tabIndex={-1}
            className="max-h-[min(14rem,25dvh)] min-h-10 overflow-y-auto outline-none"
          />
        </div>
        <div className="flex items-center gap-px px-1.5 pb-1.5">
          {onUpload && (
            <FileButton
              multiple
              as={AttachButton}
              label="Attach files"
              disabled={uploads.entries.length >= MAX_FILES}
              onFiles={uploads.add}
            />
          )}
          {(people.length > 0 || allowEveryone) && (
            <ToolbarIconButton
              label="Mention someone"
              icon={<AtSignIcon size={16} />}
              disabled={!editor}
              onMouseDown={keepFocus}
              onClick={() => editor && mentions.start(editor)}
            />
          )}
          <p className="@container min-w-0 flex-1 px-3 text-right text-2xs text-ink-3">
            <span className="@max-3xs:hidden max-sm:hidden">Enter to send · Shift + Enter for a new line</span>
          </p>
          <PrimaryButton
            disabled={!editor || !isSendable(draft)}
            onMouseDown={keepFocus}
            onClick={() => {
              if (!editor) return;
              send(editor);
              // Pressed from the keyboard, the button has the focus and goes disabled once the
              // draft is empty, so the editor takes the focus back for the next message.
              editor.commands.focus();
            }}
          >
            <SendIcon size={14} />
            Send
          </PrimaryButton>
        </div>
      </div>
      {draft.length > COUNTER_FROM && (
        <p className={`figures mt-1 text-right text-xs ${draft.length > MAX_MESSAGE ? 'text-danger' : 'text-ink-3'}`}>
          {draft.length.toLocaleString('en-US')} / {MAX_MESSAGE.toLocaleString('en-US')}
          {draft.length > MAX_MESSAGE && ' · too long to send'}
        </p>
      )}
      <div style={{ height: keyboardInset }} />
    </div>
  );
}
