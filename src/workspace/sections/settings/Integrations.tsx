/*
 * Ties the integrations to the workspace: after an import the directory, invoices and bills are
 * read again, and messages become workspace notices.
 */
import { IntegrationsSettings } from '../../../settings/integrations/IntegrationsSettings';
import { reload } from '../../lists/loader';
import { showNotice } from '../../notice';
import { personMay } from '../../person';
import { useHandle, useWorkspace } from '../../workspace';

export function Integrations() {
  const w = useHandle();
  return (
    <IntegrationsSettings
      canManage={useWorkspace((state) => personMay(state, 'manage_settings'))}
      onImported={() => reload(w, 'directory', 'invoices', 'bills')}
      showNotice={(message, tone) => showNotice(w, message, tone)}
    />
  );
}
