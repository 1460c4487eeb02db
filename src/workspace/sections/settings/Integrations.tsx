import { IntegrationsSettings } from '../../../settings/integrations/IntegrationsSettings';
import { reload } from '../../lists/loader';
import { useHandle } from '../../workspace';

export function Integrations() {
  const w = useHandle();
  return <IntegrationsSettings onImported={() => reload(w, 'directory', 'invoices', 'bills')} />;
}
