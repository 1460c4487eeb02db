import { type ChangeEvent, useState } from 'react';
import { SubmitButton } from '../../kit/Button';
import { FormError, TextField } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { Surface } from '../../kit/Surface';
import { useSaving } from '../../kit/use-saving';
import { useUnsaved } from '../../kit/use-unsaved';
import { BRAND_NAME } from '../../lib/build-settings';
import type { TokenGetter } from '../../lib/requests/api';
import { PLATFORM_OPTIONS, versionFault } from './app-version';
import { type AppVersion, addAppVersion } from './app-version-api';

const LINK_FIELDS = {
  android: {
    label: 'Download link',
    placeholder: 'https://…/releases/android/plovrin-1.4-6.apk',
    hint: "The address of this version's APK. Update opens it in the Android app.",
  },
  ios: {
    label: 'Download link (optional)',
    placeholder: 'Leave empty for the App Store page',
    hint: `Update opens ${BRAND_NAME}'s App Store page unless you give another address.`,
  },
};
const EMPTY = { version: '', notes: '', link: '' };

export function AddVersionForm({ getToken, onAdded }: { getToken: TokenGetter; onAdded: () => void }) {
  const [platform, setPlatform] = useState<AppVersion['platform']>('ios');
  const [typed, setTyped] = useState(EMPTY);
  const { busy, error, setError, save } = useSaving({ onDone: onAdded });
  useUnsaved(!busy && typed.notes !== '');
  const field = (name: keyof typeof EMPTY) => ({
    value: typed[name],
    onChange: (event: ChangeEvent<HTMLInputElement>) => setTyped({ ...typed, [name]: event.target.value }),
  });

  async function add() {
    const body = {
      platform,
      version: typed.version.trim(),
      notes: typed.notes.trim(),
      download_url: typed.link.trim() || null,
    };
    const fault = versionFault(body);
    if (fault) setError(fault);
    else if (await save(() => addAppVersion(body, getToken))) setTyped((now) => (now === typed ? EMPTY : now));
  }

  return (
    <Surface className="p-4">
      <form
        aria-label="Add a version"
        noValidate
        className="grid gap-4"
        onSubmit={(event) => {
          event.preventDefault();
          void add();
        }}
      >
        <div>
          <h2 className="font-semibold text-base">Add a version</h2>
          <p className="text-ink-2">
            List a version when you send it for review or build its APK. Tick Published once people can download it;
            only then is it offered in the app.
          </p>
        </div>
        <div className="grid gap-4 sm:grid-cols-[8rem_8rem_1fr]">
          <SelectField label="Platform" options={PLATFORM_OPTIONS} value={platform} onChange={setPlatform} />
          <TextField label="Version" placeholder="1.4" inputMode="decimal" autoComplete="off" {...field('version')} />
          <TextField
            label="Notes (optional)"
            maxLength={500}
            placeholder="What is in it, or where it is in review"
            {...field('notes')}
          />
        </div>
        <TextField type="url" maxLength={500} autoComplete="off" {...LINK_FIELDS[platform]} {...field('link')} />
        <SubmitButton busy={busy} disabled={!typed.version.trim()} className="justify-self-start">
          {busy ? 'Adding…' : 'Add version'}
        </SubmitButton>
        <FormError>{error}</FormError>
      </form>
    </Surface>
  );
}
