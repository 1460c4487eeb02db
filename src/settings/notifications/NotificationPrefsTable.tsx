/*
 * Draws the preferences as a table with a row for each preference, a column for each channel and a
 * switch where the two meet. It keeps no preferences of its own: a flip goes out through
 * `onToggle` and shows only once the caller passes changed `prefs`. A cell stays empty where the
 * preference does not offer that channel.
 */
import { FormError } from '../../kit/fields/Field';
import { Switch } from '../../kit/fields/Switch';
import { BellIcon } from '../../kit/icons';
import { Surface } from '../../kit/Surface';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { withStop } from '../../lib/formats/full-stop';
import type { NotificationPref } from '../../state/data';
import { type Choice, NOTIFICATION_CHANNELS, prefChannels } from './notification-prefs';

type TableProps = {
  prefs: NotificationPref[];
  onToggle: (choice: Choice) => void;
  /** The switches that are being saved. */
  pending?: Choice[];
  /**
   * The text says that the change has been reverted, so pass it only when `prefs` holds the old
   * value again.
   */
  error?: string | null;
};

export function NotificationPrefsTable({ prefs, onToggle, pending = [], error }: TableProps) {
  // A switch is disabled while it is being saved, and a disabled control cannot keep the keyboard
  // focus. The hook is therefore told whether a save is under way.
  const table = useKeptFocus<HTMLTableElement>(pending.length > 0);
  const hasSlack = prefs.some((pref) => prefChannels(pref).includes('slack'));
  // Slack gets a column only when at least one preference offers it. If every row has just `inApp`
  // and `email`, two columns are drawn; a single row with `slack` adds the third, with empty cells
  // in the rows that lack it.
  const columns = NOTIFICATION_CHANNELS.filter(({ channel }) => hasSlack || channel !== 'slack');
  return (
    <Surface className="not-first:mt-4">
      {error && (
        <div className="sticky top-0 z-sticky rounded-t-lg bg-panel p-2">
          <FormError>Couldn't save that — {withStop(error)} It has been reverted.</FormError>
        </div>
      )}
      <table ref={table} className="w-full text-sm outline-none">
        <thead>
          <tr className="h-11">
            <th scope="col" className="pl-4 font-semibold text-base text-ink">
              <span className="flex items-center gap-2">
                <BellIcon size={16} className="text-ink-3" />
                Notify me when
              </span>
            </th>
            {columns.map(({ label }) => (
              <th key={label} scope="col" className="caps w-16 text-ink-3 sm:w-24">
                {label}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {prefs.map((pref) => (
            <tr key={pref.key} className="h-11 border-line border-t">
              <th scope="row" className="py-2 pl-4 text-left font-normal text-ink [overflow-wrap:anywhere]">
                {pref.label}
              </th>
              {columns.map(({ channel, label }) => (
                <td key={channel} className="text-center *:align-middle">
                  {prefChannels(pref).includes(channel) && (
                    <Switch
                      label={`${pref.label} — ${label}`}
                      checked={Boolean(pref[channel])}
                      disabled={pending.some((one) => one.key === pref.key && one.channel === channel)}
                      onChange={(enabled) => onToggle({ key: pref.key, channel, enabled })}
                    />
                  )}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </Surface>
  );
}
