import { type ComponentProps, useState } from 'react';
import { buttonClass } from '../../kit/Button';
import { fieldClass } from '../../kit/fields/Field';

type LineFormProps = Pick<ComponentProps<'input'>, 'type' | 'required'> & {
  label: string;
  action: string;
  busy: boolean;
  /** Gets the trimmed text, and resolves to whether it was taken. Only then is the field emptied. */
  onSend: (text: string) => Promise<boolean>;
};

/** One field and its button, on one line. */
export function LineForm({ label, action, busy, onSend, ...input }: LineFormProps) {
  const [text, setText] = useState('');
  return (
    <form
      className="flex min-w-0 flex-1 basis-64 gap-2 sm:max-w-80"
      onSubmit={async (event) => {
        event.preventDefault();
        if (await onSend(text.trim())) setText((now) => (now === text ? '' : now));
      }}
    >
      <input
        {...input}
        aria-label={label}
        placeholder={label}
        value={text}
        onChange={(event) => setText(event.target.value)}
        className={`${fieldClass} min-w-0`}
      />
      <button type="submit" disabled={busy} className={buttonClass('secondary', 'md', 'h-9!')}>
        {action}
      </button>
    </form>
  );
}
