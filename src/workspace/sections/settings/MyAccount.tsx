/*
 * Puts the account page together from two facts: whether there is a server, and whether the person
 * sees the vendor's navigation. A vendor gets no profile. Others get the editable form without a
 * server, and with one the profile that takes no save handler.
 */
import { DeleteAccountSection } from '../../../settings/account/DeleteAccountSection';
import { Profile } from '../../../settings/account/Profile';
import { ProfileForm } from '../../../settings/account/ProfileForm';
import { TwoStepSettings } from '../../../settings/account/TwoStepSettings';
import { saveProfile } from '../../actions/settings';
import { navigationShell } from '../../person';
import { useHandle, useWorkspace } from '../../workspace';

export function MyAccount() {
  const w = useHandle();
  const user = useWorkspace(({ data }) => data.user);
  const isLive = useWorkspace(({ server }) => server !== null);
  const isVendor = useWorkspace((state) => navigationShell(state) === 'vendor');
  return (
    <div>
      {!isVendor &&
        (isLive ? <Profile user={user} /> : <ProfileForm user={user} onSave={(profile) => saveProfile(w, profile)} />)}
      {isLive && <TwoStepSettings />}
      {isLive && <DeleteAccountSection />}
    </div>
  );
}
