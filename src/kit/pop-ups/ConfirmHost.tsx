import { useInsertionEffect, useRef, useState } from 'react';
import { type PromptOptions, registerConfirmAsk, registerPromptAsk } from './ask';
import { ConfirmModal } from './ConfirmModal';

type Ask = {
  id: number;
  kind: 'confirm' | 'prompt';
  options: PromptOptions;
  /** The text, empty for a plain yes; null when cancelled. The first answer counts. */
  answer: (text: string | null) => void;
};

let lastId = 0;

/** Shows the questions of `askConfirm` and `askPrompt`: one for each page. */
export function ConfirmHost() {
  const [ask, setAsk] = useState<Ask | null>(null);
  const [text, setText] = useState('');
  const pending = useRef<Ask>(null);

  // Of all effects only this kind stays up while the page is hidden and comes down when it is really taken away:
  // a question then keeps its caller waiting through the one, and nobody waits forever after the other.
  useInsertionEffect(() => {
    const show = (kind: Ask['kind'], options: PromptOptions) =>
      new Promise<string | null>((answer) => {
        pending.current?.answer(null);
        pending.current = { id: ++lastId, kind, options, answer };
        setAsk(pending.current);
        setText(options.defaultValue ?? '');
      });
    registerConfirmAsk(async (options) => (await show('confirm', options)) !== null);
    registerPromptAsk((options) => show('prompt', options));
    return () => {
      registerConfirmAsk(null);
      registerPromptAsk(null);
      pending.current?.answer(null);
    };
  }, []);

  if (!ask) return null;
  const { kind, options } = ask;
  const settle = (answer: string | null) => {
    ask.answer(answer);
    pending.current = null;
    setAsk(null);
  };
  const isPrompt = kind === 'prompt';
  return (
    <ConfirmModal
      // A new question starts anew, with the focus on Cancel: an Enter meant for the last one must not confirm it.
      key={ask.id}
      title={options.title}
      message={options.message ?? ''}
      confirmLabel={options.confirmLabel || (isPrompt ? 'OK' : 'Confirm')}
      cancelLabel={options.cancelLabel || 'Cancel'}
      tone={options.tone || (isPrompt ? 'accent' : 'danger')}
      {...(isPrompt && {
        oneLine: true,
        note: text,
        onNote: setText,
        noteLabel: options.fieldLabel || 'Value',
        notePlaceholder: options.placeholder,
        noteRequired: options.required !== false,
      })}
      onConfirm={() => settle(text.trim())}
      onCancel={() => settle(null)}
    />
  );
}
