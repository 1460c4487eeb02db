import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { EditorFailure } from '../composer/EditorFailure';
import { useChatEditor } from '../composer/use-chat-editor';
import { markupToEditorDoc } from '../markup/editor-doc';
import { docToChatMarkup } from '../markup/serialize';

type MessageEditorProps = {
  /** The text to begin with. Later values are ignored. */
  text: string;
  saving: boolean;
  onText: (markup: string) => void;
  onSave: (markup: string) => void;
  onCancel: () => void;
};

/** Edits a message in the place where it stands. */
export function MessageEditor({ text, saving, onText, onSave, onCancel }: MessageEditorProps) {
  const [content] = useState(() => markupToEditorDoc(text));
  const { editor, attach, failed, retry } = useChatEditor({
    label: 'Edit message',
    content,
    className: 'min-h-10 px-3 py-2',
    autofocus: true,
    onChange: (from) => onText(docToChatMarkup(from.getJSON())),
    onKeyDown({ key, shiftKey }, from) {
      if (key === 'Escape') onCancel();
      else if (key === 'Enter' && !shiftKey) onSave(docToChatMarkup(from.getJSON()));
      else return false;
      return true;
    },
  });
  return (
    <div className="my-1">
      {failed && <EditorFailure onRetry={retry} />}
      <div
        ref={attach}
        hidden={failed}
        className="max-h-72 min-h-10 overflow-y-auto rounded-lg border border-field bg-panel focus-within:border-accent touch:text-lg"
      />
      <div className="mt-1.5 flex flex-wrap items-center gap-2">
        <PrimaryButton
          size="sm"
          busy={saving}
          disabled={!editor}
          onClick={() => editor && onSave(docToChatMarkup(editor.getJSON()))}
        >
          {saving ? 'Saving…' : 'Save'}
        </PrimaryButton>
        <SecondaryButton size="sm" onClick={onCancel}>
          Cancel
        </SecondaryButton>
        <span className="text-2xs text-ink-3">Enter saves · Esc cancels</span>
      </div>
    </div>
  );
}
