/*
 * Gives the roles section the server's data, reads the signed-in person again after a save, and
 * links to the users.
 */
import { useAuth } from '../../../auth/AuthProvider';
import { RolesSection } from '../../../settings/roles/RolesSection';
import { go } from '../../place/go';
import { openSettingsSection } from '../../place/steps';
import { useHandle, useWorkspace } from '../../workspace';

export function Roles() {
  const w = useHandle();
  const { reloadMe } = useAuth();
  const server = useWorkspace((state) => state.server);
  return <RolesSection live={server} onSaved={reloadMe} onOpenUsers={() => go(w, openSettingsSection('Users'))} />;
}
