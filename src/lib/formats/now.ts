import { useSyncExternalStore } from 'react';
import { localIsoDate } from './dates';
import { timeAgo } from './time-ago';

/** Every time zone starts its hours and days on a quarter of an hour. */
const QUARTER_MS = 15 * 60_000;
const quarter = () => Math.floor(Date.now() / QUARTER_MS);

function subscribe(changed: () => void) {
  const timer = setInterval(changed, 20_000);
  return () => clearInterval(timer);
}

/** The current time, updated every quarter of an hour, so that a screen left open overnight does not show yesterday. */
export const useNow = () => new Date(useSyncExternalStore(subscribe, quarter) * QUARTER_MS);

const MINUTE_MS = 60_000;
const minute = () => Math.floor(Date.now() / MINUTE_MS);

/**
 * Gives a time as "3h ago", which goes on with the clock while the page is open. A text that is no time stays. The
 * sample portal, which uses it too, is drawn when the site is built.
 */
export function useTimeAgo() {
  const now = new Date(useSyncExternalStore(subscribe, minute, minute) * MINUTE_MS);
  return (at: string) => (/^\d{4}-\d\d-\d\dT/.test(at) ? timeAgo(at, now) : at);
}

export const localToday = () => localIsoDate(new Date());

/** The day on this device, as YYYY-MM-DD. The screen is drawn again when it changes. */
export const useToday = () => useSyncExternalStore(subscribe, localToday);
