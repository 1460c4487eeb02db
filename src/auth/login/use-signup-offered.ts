import { useLoad } from '../../kit/use-load';
import { isMobileBuild } from '../../lib/build-settings';
import { offersSignup, signupOpen } from '../signup';

/** Asks the server once whether sign-up is open. The phone app never offers sign-up. */
export function useSignupOffered() {
  const { value: open = false } = useLoad(isMobileBuild ? null : signupOpen, []);
  return offersSignup(isMobileBuild, open);
}
