/*
 * Loads the person's notification preferences, shows them in the table and sends each flipped
 * switch to the server on its own. A flip first goes into `pending`, which is laid over the stored
 * list during rendering, so the switch moves at once. When the request settles, the choice leaves
 * `pending` and the stored value shows through again: the server's answer after a success, the old
 * value after a refusal.
 */
import { useState } from 'react';
import { tellRefusal } from '../../kit/pop-ups/tell';
import { FailedState, LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { useIsMounted } from '../../kit/use-saving';
import { withStop } from '../../lib/formats/full-stop';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import type { NotificationPref } from '../../state/data';
import { NotificationPrefsTable } from './NotificationPrefsTable';
import { type Choice, listNotificationPrefs, saveNotificationPref, withChoice } from './notification-prefs';

/** The person's preferences on the server. Each switch is saved by itself, at once. */
export function NotificationPrefsSettings({ getToken }: { getToken: TokenGetter }) {
  const stored = useLoad(() => listNotificationPrefs(getToken), [getToken]);
  const [pending, setPending] = useState<Choice[]>([]);
  const [error, setError] = useState<string | null>(null);
  const isMounted = useIsMounted();
  function refuse(failure: unknown) {
    const why = describeApiError(failure);
    // Once the settings are left there is no table to show the reason in, so it goes to
    // `tellRefusal` instead.
    if (isMounted.current) setError(why);
    else tellRefusal('Notifications', why);
  }

  async function toggle(choice: Choice) {
    setError(null);
    setPending((now) => [...now, choice]);
    // Only this switch is taken from the answer: for the others it may be older than an answer that came before it.
    const take = (saved: NotificationPref[]) => {
      const enabled = Boolean(saved.find(({ key }) => key === choice.key)?.[choice.channel]);
      // The default covers a list that is undefined at this point: the whole answer then serves as
      // the base.
      stored.put((now = saved) => withChoice(now, { ...choice, enabled }));
    };
    await saveNotificationPref(choice, getToken).then(take, refuse);
    // Removes this very object, not others with the same key. It also runs after a refusal,
    // because `refuse` has handled the rejection by then.
    setPending((now) => now.filter((one) => one !== choice));
  }

  if (stored.error) {
    return (
      <div role="alert">
        <FailedState
          title={`Couldn't load your notification settings — ${withStop(stored.error)}`}
          why=""
          onRetry={stored.reload}
        />
      </div>
    );
  }
  if (!stored.value) return <LoadingState label="Loading your notification settings…" />;
  return (
    <NotificationPrefsTable
      prefs={pending.reduce(withChoice, stored.value)}
      onToggle={toggle}
      pending={pending}
      error={error}
    />
  );
}
