import { IntegrationsSettings } from '../../../settings/integrations/IntegrationsSettings';
import { reload } from '../../lists/loader';
import { showNotice } from '../../notice';
import { useHandle } from '../../workspace';

export function Integrations() {
  const w = useHandle();
  return (
    <IntegrationsSettings
      onImported={() => reload(w, 'directory', 'invoices', 'bills')}
      showNotice={(message, tone) => showNotice(w, message, tone)}
    />
  );
}
