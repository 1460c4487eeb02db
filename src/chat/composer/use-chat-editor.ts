import '../markup/chat-text.css';
import type { Editor } from '@tiptap/core';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useLoad } from '../../kit/use-load';
import { readDrop } from '../../lib/device/dropped-files';
import { holdsText, withoutTables } from '../../lib/untrusted/pasted-html';
import type { EditorNode } from '../markup/editor-doc';

type ChatEditorOptions = {
  label: string;
  /** The starting document. Later values are ignored. */
  content?: EditorNode;
  className: string;
  autofocus?: boolean;
  /** `onKeyDown` and `onFiles` return whether they have handled the event. */
  onKeyDown: (event: KeyboardEvent, editor: Editor) => boolean;
  onFiles?: (files: File[]) => boolean;
  onChange?: (editor: Editor) => void;
  /** Called after every change of the document, of the selection or of the marks for what is typed next. */
  onTransaction?: (editor: Editor, hasMoved: boolean) => void;
};

const loadEditorCode = () => import('./create-editor');

/** Safari ends a composition before it reports the Enter that ended it. Only the key code 229 tells that Enter apart. */
const isComposing = (event: KeyboardEvent) => event.isComposing || event.keyCode === 229;

/**
 * Fetches the editor's code once its host shows, and creates the editor inside the element given to `attach`. That
 * element hands the focus on to the editor, also if it got the focus before the editor was there.
 */
export function useChatEditor(options: ChatEditorOptions) {
  const { value: code, error, reload } = useLoad(loadEditorCode, []);
  const [host, attach] = useState<HTMLElement | null>(null);
  const [editor, setEditor] = useState<Editor | null>(null);
  // The effect below also ends while a screen is only hidden, which must not cost what was typed.
  const keptDoc = useRef<EditorNode>(undefined);
  const latest = useEffectEvent(() => options);

  useEffect(() => {
    if (!code || !host) return;
    const { label, content, className, autofocus } = latest();
    const takeFiles = (files: File[]) => files.length > 0 && Boolean(latest().onFiles?.(files));
    const made: Editor = code.createEditor({
      element: host,
      content: (keptDoc.current ?? content) as Editor['options']['content'],
      autofocus: autofocus ? 'end' : false,
      editorProps: {
        attributes: {
          role: 'textbox',
          'aria-multiline': 'true',
          'aria-label': label,
          class: `chat-text outline-none ${className}`,
        },
        handleKeyDown: (_, event) => !isComposing(event) && latest().onKeyDown(event, made),
        transformPastedHTML: withoutTables,
        // Excel, and Word on a Mac, put a picture of the copied text beside it.
        handlePaste: (_, { clipboardData }) =>
          !holdsText(clipboardData?.getData('text/html') ?? '') && takeFiles([...(clipboardData?.files ?? [])]),
        handleDrop: (_, event) => takeFiles(readDrop(event).files),
      },
      onUpdate: () => latest().onChange?.(made),
      onTransaction: ({ editor, transaction }) =>
        latest().onTransaction?.(editor, transaction.docChanged || transaction.selectionSet),
    });
    setEditor(made);
    const focus = () => void made.commands.focus('end');
    if (document.activeElement === host) focus();
    host.addEventListener('focus', focus);
    return () => {
      host.removeEventListener('focus', focus);
      setEditor(null);
      keptDoc.current = made.getJSON();
      made.destroy();
    };
  }, [code, host]);

  return { editor, attach, failed: error !== null, retry: reload };
}

/** The text of the caret's block up to the caret. A line break counts as one space, as it counts as one position. */
export function textBeforeCaret(editor: Editor) {
  const { parent, parentOffset } = editor.state.selection.$from;
  return parent.textBetween(0, parentOffset, undefined, ' ');
}
