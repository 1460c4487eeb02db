import { useInsertionEffect, useLayoutEffect, useRef, useState } from 'react';
import { askInBrowser, type PromptOptions, registerConfirmAsk, registerPromptAsk } from './ask';
import { ConfirmModal } from './ConfirmModal';

type Ask = {
  id: number;
  kind: 'confirm' | 'prompt';
  options: PromptOptions;
  /** Settles the question with the typed text, an empty string for a plain yes, or null when cancelled. */
  answer: (text: string | null) => void;
};

let lastId = 0;

/** Shows the dialogs of `askConfirm` and `askPrompt`. Mount it once per page. */
export function ConfirmHost() {
  const [ask, setAsk] = useState<Ask | null>(null);
  const [text, setText] = useState('');
  const pending = useRef<Ask>(null);
  const isShown = useRef(false);
  useLayoutEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  // Only an insertion effect stays active while the page is hidden and is cleaned up on a real unmount. So a question
  // survives hiding, and unmounting cancels it instead of leaving its caller waiting forever.
  useInsertionEffect(() => {
    const show = (kind: Ask['kind'], options: PromptOptions) =>
      new Promise<string | null>((answer) => {
        pending.current?.answer(null);
        lastId += 1;
        pending.current = { id: lastId, kind, options, answer };
        setAsk(pending.current);
        setText(options.defaultValue ?? '');
      });
    registerConfirmAsk(async (options) =>
      // While a two-step check hides the page, nobody would see the question on it.
      isShown.current ? (await show('confirm', options)) !== null : askInBrowser(options),
    );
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
      // Each question remounts the dialog with the focus on Cancel, so that an Enter meant for the previous question
      // can't confirm the new one.
      key={ask.id}
      title={options.title}
      message={options.message ?? ''}
      confirmLabel={options.confirmLabel || (isPrompt ? 'OK' : 'Confirm')}
      cancelLabel={options.cancelLabel || 'Cancel'}
      tone={options.tone || (isPrompt ? 'accent' : 'danger')}
      oneLine
      note={text}
      onNote={isPrompt ? setText : undefined}
      noteLabel={options.fieldLabel || 'Value'}
      notePlaceholder={options.placeholder}
      noteRequired={options.required !== false}
      onConfirm={() => settle(text.trim())}
      onCancel={() => settle(null)}
    />
  );
}
