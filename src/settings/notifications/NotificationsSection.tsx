/*
 * Puts together the push banner, the preferences and the notice on security alerts. With
 * `getToken` the switches live on the server and are saved one by one; without it they are a draft
 * that the save button hands over as a whole. The notice appears in both cases, below the server's
 * table but above the local one.
 */
import { PrimaryButton } from '../../kit/Button';
import { StatusPill } from '../../kit/StatusPill';
import { useTyped } from '../../kit/use-typed';
import type { TokenGetter } from '../../lib/requests/api';
import type { NotificationPref } from '../../state/data';
import { BackgroundPushBanner } from '../BackgroundPush';
import { SettingsCard } from '../SettingsCard';
import { useMarkSaved } from '../SettingsSectionBody';
import { NotificationPrefsSettings } from './NotificationPrefsSettings';
import { NotificationPrefsTable } from './NotificationPrefsTable';
import { withChoice } from './notification-prefs';

/**
 * These lines are only shown, so changing them does not change which alerts are sent. Each one is
 * also its own React key and must differ from the others.
 */
const SECURITY_ALERT_EVENTS = [
  'A sign-in from a new device or country',
  'Your password is changed',
  'Two-step verification is turned on, changed, turned off or reset, or a recovery code is used',
];

/** The workspace's own preferences, which count only without a server. */
type LocalPrefsProps = { notificationPrefs: NotificationPref[]; onSavePrefs: (prefs: NotificationPref[]) => void };

export const NotificationsSection = ({ getToken, ...local }: { getToken?: TokenGetter } & LocalPrefsProps) => (
  <>
    <BackgroundPushBanner />
    <div>
      {getToken && <NotificationPrefsSettings getToken={getToken} />}
      <SecurityAlertsNotice />
      {!getToken && <LocalPrefs {...local} />}
    </div>
  </>
);

const SecurityAlertsNotice = () => (
  <SettingsCard
    title="Security alerts"
    detail="We always email you when something happens to your account's security, so you can act if it wasn't you. These can't be turned off."
    action={<StatusPill>Always on · Email</StatusPill>}
  >
    <ul className="list-disc space-y-1 pl-5 text-ink marker:text-ink-3">
      {SECURITY_ALERT_EVENTS.map((event) => (
        <li key={event}>{event}</li>
      ))}
    </ul>
  </SettingsCard>
);

function LocalPrefs({ notificationPrefs, onSavePrefs }: LocalPrefsProps) {
  const markSaved = useMarkSaved();
  // A flip changes only this draft. `onSavePrefs` receives the complete list, untouched rows
  // included, when the button is pressed.
  const [prefs, setPrefs] = useTyped('notification preferences', notificationPrefs);
  const save = () => {
    onSavePrefs(prefs);
    markSaved();
  };
  return (
    <>
      <NotificationPrefsTable prefs={prefs} onToggle={(choice) => setPrefs(withChoice(prefs, choice))} />
      <PrimaryButton className="mt-4" onClick={save}>
        Save changes
      </PrimaryButton>
    </>
  );
}
