/*
 * Loads the inbox as groups and keeps it current while the page is open. A load delivers groups,
 * the scan state and its own time together, and reports a brief made of the three. While the scan
 * runs, polls replace only the scan state; the first poll that finds it ended triggers a full
 * load, which brings the new suggestions.
 */
import { useEffect, useEffectEvent } from 'react';
import { getInboxScan, type InboxScanStatus } from '../../connections/inbox-scan-api';
import { useLoad } from '../../kit/use-load';
import type { TokenGetter } from '../../lib/requests/api';
import { listInboxSuggestions } from './inbox-api';
import { briefOf, groupSuggestions, type InboxBrief } from './suggestions';

const POLL_MS = 2000;

async function loadInbox(getToken: TokenGetter) {
  const { suggestions, scan } = await listInboxSuggestions(getToken);
  // The time is taken with the answer, so the brief words the age of the check as of the load.
  return { groups: groupSuggestions(suggestions), scan, loadedAt: Date.now() };
}

/** Loads the suggestions, again when the window gets the focus, and again when a running check has ended. */
export function useInbox(getToken: TokenGetter, onBrief?: (brief: InboxBrief) => void) {
  const { value, loading, error, reload, put } = useLoad(() => loadInbox(getToken), [getToken], {
    onLoaded: ({ groups, scan, loadedAt }) => onBrief?.(briefOf(groups, scan, loadedAt)),
  });
  // Does nothing before the first load, as there is no inbox yet to put the scan into.
  const takeScan = (scan: InboxScanStatus) => value && put((now = value) => ({ ...now, scan }));
  // Takes a finding out locally, without a load. Its members share one group_key, so looking at
  // the first is enough.
  const removeGroup = (key: string) =>
    value && put((now = value) => ({ ...now, groups: now.groups.filter(([one]) => one.group_key !== key) }));

  // An effect event calls the latest reload, so the listener can be registered once for the life
  // of the component.
  const onFocus = useEffectEvent(reload);
  useEffect(() => {
    const listener = () => onFocus();
    window.addEventListener('focus', listener);
    return () => window.removeEventListener('focus', listener);
  }, []);

  // Polls pause during a load. Each would start the load again, so that a slow one would never arrive.
  const isPolling = value?.scan.running && !loading;
  const onPolled = useEffectEvent((scan: InboxScanStatus) => (scan.running ? takeScan(scan) : reload()));
  useEffect(() => {
    if (!isPolling) return;
    // Clearing the timer does not stop a request under way. This flag drops its late answer, which
    // could otherwise overwrite the scan of a newer load.
    let isWanted = true;
    const timer = setInterval(async () => {
      // A failed poll is skipped silently, and the next tick asks again.
      const scan = await getInboxScan(getToken).catch(() => null);
      if (scan && isWanted) onPolled(scan);
    }, POLL_MS);
    return () => {
      isWanted = false;
      clearInterval(timer);
    };
  }, [isPolling, getToken]);

  return { inbox: value, error, reload, takeScan, removeGroup };
}
