import { useState } from 'react';
import { buttonClass, PrimaryButton } from '../../kit/Button';
import { DateField } from '../../kit/fields/DateField';
import { FormError, TextArea } from '../../kit/fields/Field';
import { askConfirm } from '../../kit/pop-ups/ask';
import { useSaving } from '../../kit/use-saving';
import { localIsoDate } from '../../lib/formats/dates';
import type { TokenGetter } from '../../lib/requests/api';
import { type ChangelogDay, removeChangelogDay, saveChangelogDay } from './changelog-api';
import { cleanLines, formatChangelogDay } from './changelog-text';

type ChangelogDayEditorProps = {
  /** Undefined until the list has been read. Saving before that would replace a day's stored lines unseen. */
  days: ChangelogDay[] | undefined;
  getToken: TokenGetter;
  onChanged: () => void;
};

export function ChangelogDayEditor({ days, getToken, onChanged }: ChangelogDayEditorProps) {
  const [day, setDay] = useState(() => localIsoDate(new Date()));
  const [typed, setTyped] = useState({ version: '', text: '' });
  const { busy, error, setError, save } = useSaving({ onDone: onChanged });

  const entry = days?.find((one) => one.day === day);
  const version = entry ? `${day} at ${entry.updated_at ?? ''}` : day;
  if (typed.version !== version) {
    setTyped({ version, text: entry?.items.join('\n') ?? '' });
    setError(null);
  }
  const lines = cleanLines(typed.text);

  async function remove() {
    const title = `Remove ${formatChangelogDay(day)}?`;
    if (await askConfirm({ title, message: 'This day will be removed from the changelog.', confirmLabel: 'Remove' }))
      await save(() => removeChangelogDay(day, getToken));
  }

  return (
    <section className="grid gap-4 rounded-lg bg-sunken p-4">
      <div>
        <h2 className="font-semibold text-base">{entry ? 'Edit a day' : 'Add a day'}</h2>
        <p className="text-ink-2">Only platform administrators see this. One change per line.</p>
      </div>
      <div className="w-44">
        <DateField label="Date" value={day} onChange={(typed) => setDay(typed || day)} />
      </div>
      <TextArea
        label="What shipped"
        rows={4}
        placeholder={'Invoice approval chain in Settings\nDelete an organization'}
        value={typed.text}
        onChange={(event) => setTyped({ version, text: event.target.value })}
      />
      <div className="flex flex-wrap items-center gap-2">
        <PrimaryButton
          busy={busy}
          disabled={!days || lines.length === 0}
          onClick={() => save(() => saveChangelogDay(day, lines, getToken))}
        >
          {busy ? 'Saving…' : 'Save'}
        </PrimaryButton>
        {entry && (
          <button type="button" disabled={busy} onClick={remove} className={buttonClass('delete')}>
            Delete this day
          </button>
        )}
        <FormError>{error}</FormError>
      </div>
    </section>
  );
}
