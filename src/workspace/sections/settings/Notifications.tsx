/*
 * Passes the stored notification preferences and the token to their section, and writes what it
 * hands back through the workspace action.
 */
import { NotificationsSection } from '../../../settings/notifications/NotificationsSection';
import { savePrefs } from '../../actions/settings';
import { useHandle, useWorkspace } from '../../workspace';

export function Notifications() {
  const w = useHandle();
  const getToken = useWorkspace(({ server }) => server?.getToken);
  const prefs = useWorkspace(({ data }) => data.notificationPrefs);
  return (
    <NotificationsSection getToken={getToken} notificationPrefs={prefs} onSavePrefs={(next) => savePrefs(w, next)} />
  );
}
