/*
 * Shows a conversation in a drawer, with prompts to pick from while it is empty and a form for
 * typing a question. A picked prompt and a submitted question both pass through `send`, which
 * hands the text to the parent and focuses the field. The messages belong to the parent, and the
 * draft question is the state held here.
 */
import { useRef, useState } from 'react';
import { SubmitButton } from '../kit/Button';
import { fieldClass } from '../kit/fields/Field';
import { SendIcon, SparklesIcon } from '../kit/icons';
import { Drawer } from '../kit/pop-ups/Drawer';

export type AssistantMessage = { role: 'user' | 'assistant'; text: string };

type ConversationProps = {
  /** The name of the screen or record that the questions are about. */
  contextLabel: string;
  /**
   * Shown while there are no messages. Each prompt is its own list key, so duplicates would clash,
   * and a pressed prompt is sent untrimmed.
   */
  suggestedPrompts: string[];
  /**
   * Bubbles are keyed by position, so new messages belong at the end.
   */
  messages: AssistantMessage[];
  onSend: (question: string) => void;
};

/** A drawer for asking the assistant. The parent answers `onSend` by adding to `messages`. */
export const AskAssistantDrawer = ({
  open,
  onClose,
  ...conversation
}: ConversationProps & { open: boolean; onClose: () => void }) => (
  <Drawer open={open} title="Ask Plovrin" onClose={onClose}>
    <Conversation {...conversation} />
  </Drawer>
);

function Conversation({ contextLabel, suggestedPrompts, messages, onSend }: ConversationProps) {
  // The draft lives inside the drawer's content, so it is gone when the drawer has been closed and
  // opened again.
  const [question, setQuestion] = useState('');
  const field = useRef<HTMLInputElement>(null);
  const isEmpty = messages.length === 0;
  /** Sending removes or disables the pressed button, so the focus moves to the field. */
  const send = (text: string) => {
    onSend(text);
    field.current?.focus();
  };
  return (
    <div className="flex min-h-full flex-col gap-4">
      <div className="rounded-md bg-sunken px-3 py-2">
        <p className="text-ink-3 text-xs">Context</p>
        <p className="font-medium [overflow-wrap:anywhere]">{contextLabel || 'Workspace'}</p>
      </div>
      {isEmpty && suggestedPrompts.length > 0 && (
        <div>
          <p className="caps mb-2 text-ink-3">Suggested</p>
          <ul className="space-y-1.5">
            {suggestedPrompts.map((prompt) => (
              <li key={prompt}>
                <button
                  type="button"
                  onClick={() => send(prompt)}
                  className="w-full rounded-md border border-edge bg-panel px-3 py-1.5 text-left transition-colors hover:bg-hover"
                >
                  {prompt}
                </button>
              </li>
            ))}
          </ul>
        </div>
      )}
      <div role="log" aria-label="Conversation" className="flex flex-1 flex-col gap-3">
        {isEmpty && (
          <div className="rounded-lg border border-edge border-dashed px-6 py-8 text-center">
            <p className="font-medium">Ask about this context</p>
            <p className="mt-1 text-ink-2">Plovrin uses the current work, company, or money record.</p>
          </div>
        )}
        {messages.map((message, index) => (
          <Bubble key={index} {...message} />
        ))}
      </div>
      <form
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the page.
          event.preventDefault();
          // The button is disabled for blanks too, but this check also holds for a submit that
          // doesn't come from the button.
          if (!question.trim()) return;
          send(question.trim());
          // Cleared here and not in `send`, so picking a suggested prompt leaves a typed draft
          // alone.
          setQuestion('');
        }}
        className="sticky -bottom-4 -mx-4 -mb-4 flex gap-2 border-line border-t bg-raised p-4"
      >
        <input
          ref={field}
          aria-label="Question"
          placeholder="Ask a question…"
          value={question}
          onChange={(event) => setQuestion(event.target.value)}
          className={fieldClass}
        />
        <SubmitButton aria-label="Send" title="Send" disabled={!question.trim()} className="h-9!">
          <SendIcon size={15} />
        </SubmitButton>
      </form>
    </div>
  );
}

/**
 * The ref runs as each bubble mounts, in list order, so a newly added last message ends up in
 * view. The scroll margin keeps it clear of the sticky form, and the optional call covers
 * environments without `scrollIntoView`, such as jsdom.
 */
const Bubble = ({ role, text }: AssistantMessage) => (
  <div
    ref={(bubble) => bubble?.scrollIntoView?.({ block: 'nearest' })}
    className={`max-w-[85%] scroll-mb-24 rounded-lg px-3 py-2 [overflow-wrap:anywhere] ${
      role === 'user' ? 'self-end rounded-br-xs bg-invert text-on-invert' : 'self-start rounded-bl-xs bg-press'
    }`}
  >
    {role === 'assistant' && (
      <p className="mb-0.5 flex items-center gap-1 font-medium text-accent-ink text-xs">
        <SparklesIcon size={12} />
        Plovrin
      </p>
    )}
    {text}
  </div>
);
