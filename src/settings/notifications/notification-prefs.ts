/*
 * Reads and changes the preferences through one endpoint and translates between the server's names
 * and the app's, such as `in_app` and `inApp`. The rest of the app sees `NotificationPref` and
 * `Choice`; both requests turn their answer into that form before returning it.
 */
import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { apiChange } from '../../lib/requests/writes';
import type { NotificationChannel, NotificationPref } from '../../state/data';

export const NOTIFICATION_CHANNELS: { channel: NotificationChannel; label: string }[] = [
  { channel: 'inApp', label: 'In-app' },
  { channel: 'email', label: 'Email' },
  { channel: 'slack', label: 'Slack' },
];
const NOTIFICATION_CHANNEL_API_NAMES = { inApp: 'in_app', email: 'email', slack: 'slack' } as const;

export type ApiNotificationPref = {
  key: string;
  label: string | null;
  in_app: boolean;
  email: boolean;
  slack?: boolean;
  channels?: ('in_app' | 'email' | 'slack')[] | null;
};
type Answer = { items?: ApiNotificationPref[] | null };

/** The position of one switch. */
export type Choice = { key: string; channel: NotificationChannel; enabled: boolean };

/**
 * A preference that does not list its channels offers in-app and email, but not Slack.
 */
export const prefChannels = (pref: NotificationPref): NotificationChannel[] => pref.channels ?? ['inApp', 'email'];

/**
 * Returns a new list and leaves the given one alone. A key that is not in the list changes
 * nothing.
 */
export const withChoice = (prefs: NotificationPref[], { key, channel, enabled }: Choice) =>
  prefs.map((pref) => (pref.key === key ? { ...pref, [channel]: enabled } : pref));

/**
 * A missing label falls back to the key. `channels: null` becomes undefined, which lets
 * `prefChannels` apply its default.
 */
const notificationPrefsFromApi = ({ items }: Answer): NotificationPref[] =>
  (items ?? []).map(({ in_app, channels, ...rest }) => ({
    ...rest,
    label: rest.label ?? rest.key,
    inApp: in_app,
    channels: channels?.map((name) => (name === 'in_app' ? 'inApp' : name)),
  }));

const PATH = '/notification-prefs';

export const listNotificationPrefs = async (getToken: TokenGetter) =>
  notificationPrefsFromApi(await apiGet<Answer>(PATH, getToken));

/** Saves one switch. Resolves to the whole list. */
export async function saveNotificationPref({ key, channel, enabled }: Choice, getToken: TokenGetter) {
  const name = NOTIFICATION_CHANNEL_API_NAMES[channel];
  const saved = await apiChange('PATCH', PATH, { key, channel: name, enabled }, getToken, {
    read: () => apiGet<Answer>(PATH, getToken),
    // Counts the change as done when the list shows the wanted value under the server's name for
    // the channel.
    isDone: ({ items }) => Boolean(items?.some((item) => item.key === key && item[name] === enabled)),
  });
  return notificationPrefsFromApi(saved);
}
