/*
 * Shows an employee's activity entries as a read-only list. The entries are loaded for the
 * employee's id and handed to TabRows, which calls the function below with the rows; their order
 * is kept as loaded.
 */
import { Surface } from '../../kit/Surface';
import { useLoad } from '../../kit/use-load';
import { formatDayLabel } from '../employee';
import { listEmployeeActivity } from '../employee-api';
import { type TabProps, TabRows } from './tab-parts';

export function EmployeeActivityTab({ employee: { id }, getToken }: TabProps) {
  // The request uses nothing of the employee but the id, so only the id and the token getter are
  // dependencies. A new employee object with the same id leaves both unchanged.
  const activity = useLoad(() => listEmployeeActivity(id, getToken), [id, getToken]);
  return (
    <TabRows
      load={activity}
      loadingLabel="Loading activity…"
      empty={<p className="py-10 text-center text-ink-3 text-sm">No activity yet</p>}
    >
      {(entries) => (
        <Surface>
          <ul aria-label="Activity" className="divide-y divide-line text-sm">
            {entries.map((entry) => (
              <li key={entry.id} className="flex gap-4 px-4 py-3">
                <div className="min-w-0 flex-1 [overflow-wrap:anywhere]">
                  <p className="font-medium">{entry.label}</p>
                  {entry.detail && <p className="text-ink-2">{entry.detail}</p>}
                  <p className="text-ink-3 text-xs">{entry.actor}</p>
                </div>
                <span className="figures shrink-0 text-ink-3 text-xs">{formatDayLabel(entry.created_at)}</span>
              </li>
            ))}
          </ul>
        </Surface>
      )}
    </TabRows>
  );
}
