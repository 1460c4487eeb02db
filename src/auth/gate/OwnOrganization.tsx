import { SecondaryButton } from '../../kit/Button';
import { useAuth } from '../AuthProvider';
import { useSignupOffered } from '../login/use-signup-offered';
import { markSigningUp } from '../signup';

/** Completes the sign-up of somebody who has confirmed their address on another device. */
export function OwnOrganization() {
  const { reloadMe } = useAuth();
  function create() {
    markSigningUp();
    reloadMe();
  }
  return useSignupOffered() && <SecondaryButton onClick={create}>Create your own organization</SecondaryButton>;
}
