import { type FormEvent, useState } from 'react';
import { buttonClass, SubmitButton } from '../../kit/Button';
import { FormError, TextField } from '../../kit/fields/Field';
import { webAddress } from './web-address';

export type LinkStart = { initialText: string; initialHref: string; askText: boolean; editing: boolean };
type LinkFormProps = LinkStart & { onSave: (text: string, href: string) => void; onRemove: () => void };

export function LinkForm({ initialText, initialHref, askText, editing, onSave, onRemove }: LinkFormProps) {
  const [text, setText] = useState(initialText);
  const [typed, setTyped] = useState(initialHref);
  const [isRefused, setIsRefused] = useState(false);

  function submit(event: FormEvent) {
    event.preventDefault();
    const href = webAddress(typed);
    if (href) onSave(text.trim() || href, href);
    else setIsRefused(true);
  }

  return (
    <form noValidate onSubmit={submit} className="grid gap-3 p-3">
      {askText && <TextField label="Text" value={text} onChange={({ target }) => setText(target.value)} />}
      <TextField
        label="Link"
        placeholder="https://"
        inputMode="url"
        autoCapitalize="none"
        value={typed}
        onChange={({ target }) => {
          setTyped(target.value);
          setIsRefused(false);
        }}
      />
      <FormError>{isRefused && 'Enter a web address, like https://example.com'}</FormError>
      <div className="flex justify-end gap-2">
        {editing && (
          <button type="button" onClick={onRemove} className={buttonClass('delete')}>
            Remove link
          </button>
        )}
        <SubmitButton>{editing ? 'Save' : 'Add link'}</SubmitButton>
      </div>
    </form>
  );
}
