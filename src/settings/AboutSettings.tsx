/*
 * Lists the installed app's version and kind in a card. The platform picks the loader: with one,
 * readAppRows asks the native plugin and builds the rows; without one, null is passed in place of
 * a loader.
 */
import { useLoad } from '../kit/use-load';
import { BRAND_NAME } from '../lib/build-settings';
import { nativeAppPlatform } from '../lib/device/platform';
import { SettingsCard } from './SettingsCard';

const APP_KIND_LABELS = { ios: 'iPhone app', android: 'Android app' };

async function readAppRows(platform: keyof typeof APP_KIND_LABELS) {
  // A failed import and a failed call both end as null, so the kind of app still shows.
  const info = await import('@capacitor/app').then(({ App }) => App.getInfo()).catch(() => null);
  const version = info?.version.trim();
  const build = info?.build.trim();
  const app = { label: 'App', value: APP_KIND_LABELS[platform] };
  if (!version) return [app];
  // Version 2.3.0 with build 41 reads "2.3.0 (41)"; a blank build leaves "2.3.0".
  return [{ label: 'Version', value: build ? `${version} (${build})` : version }, app];
}

export function AboutSettings() {
  const platform = nativeAppPlatform();
  const { value: rows } = useLoad(platform ? () => readAppRows(platform) : null, [platform]);
  return (
    <SettingsCard title={BRAND_NAME}>
      <dl aria-busy={!rows} className="divide-y divide-line">
        {rows?.map(({ label, value }) => (
          <div key={label} className="flex justify-between gap-4 py-2.5 last:pb-0">
            <dt className="text-ink-2">{label}</dt>
            <dd className="figures font-medium text-ink">{value}</dd>
          </div>
        ))}
      </dl>
    </SettingsCard>
  );
}
