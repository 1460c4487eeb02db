import { ReconnectGoogleButton, ReconnectStripeButton } from '../../auth/banners/reconnect';
import { needsGoogle, needsStripe } from '../../lib/requests/reconnect';

/** Why an e-mail did not go out, followed by the way to mend the connection that `code` names. */
export const MailFailure = ({ text, code }: { text: string; code?: string | null }) => (
  <>
    {text} {needsStripe(code) && <ReconnectStripeButton />}
    {needsGoogle(code) && <ReconnectGoogleButton />}
  </>
);
