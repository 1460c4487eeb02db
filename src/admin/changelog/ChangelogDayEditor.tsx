import { useState } from 'react';
import { buttonClass, PrimaryButton } from '../../kit/Button';
import { DateField } from '../../kit/fields/DateField';
import { FormError, TextArea } from '../../kit/fields/Field';
import { askConfirm } from '../../kit/pop-ups/ask';
import { useSaving } from '../../kit/use-saving';
import { useUnsaved } from '../../kit/use-unsaved';
import { localIsoDate } from '../../lib/formats/dates';
import type { TokenGetter } from '../../lib/requests/api';
import { asShown, looksSame } from '../../lib/requests/same-record';
import { type ChangelogDay, readChangelogLines, removeChangelogDay, saveChangelogDay } from './changelog-api';
import { cleanLines, formatChangelogDay } from './changelog-text';

type ChangelogDayEditorProps = {
  /** Undefined until the list has been read. Saving before that would replace a day's stored lines unseen. */
  days: ChangelogDay[] | undefined;
  getToken: TokenGetter;
  onChanged: () => void;
};

export function ChangelogDayEditor({ days, getToken, onChanged }: ChangelogDayEditorProps) {
  const [day, setDay] = useState(() => localIsoDate(new Date()));
  const [typed, setTyped] = useState({ version: '', shown: [] as string[], text: '' });
  const { busy, error, setError, save } = useSaving({ onDone: onChanged });

  const entry = days?.find((one) => one.day === day);
  const version = entry ? `${day} at ${entry.updated_at ?? ''}` : day;
  const fill = (shown: string[]) => setTyped({ version, shown, text: shown.join('\n') });
  if (typed.version !== version) {
    fill(entry?.items ?? []);
    setError(null);
  }
  const lines = cleanLines(typed.text);
  useUnsaved(!busy && !looksSame(lines, typed.shown));

  async function remove() {
    const title = `Remove ${formatChangelogDay(day)}?`;
    const message = 'This day will be removed from the changelog.';
    if (!(await askConfirm({ title, message, confirmLabel: 'Remove' }))) return;
    await save(async () => {
      const read = () => readChangelogLines(day);
      await asShown({ shown: typed.shown, read, sees: (items) => items, show: fill, what: 'This day' });
      await removeChangelogDay(day, getToken);
    });
  }

  return (
    <section className="grid gap-4 rounded-lg bg-sunken p-4">
      <div>
        <h2 className="font-semibold text-base">{entry ? 'Edit a day' : 'Add a day'}</h2>
        <p className="text-ink-2">Only platform administrators see this. One change per line.</p>
      </div>
      <div className="w-44">
        <DateField label="Date" value={day} onChange={(typed) => typed && setDay(typed)} />
      </div>
      <TextArea
        label="What shipped"
        rows={4}
        placeholder={'Invoice approval chain in Settings\nDelete an organization'}
        value={typed.text}
        onChange={(event) => setTyped({ ...typed, text: event.target.value })}
      />
      <div className="flex flex-wrap items-center gap-2">
        <PrimaryButton
          busy={busy}
          disabled={!days || lines.length === 0}
          onClick={() => save(() => saveChangelogDay(day, typed.shown, lines, getToken))}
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
