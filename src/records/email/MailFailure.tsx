import { useAuth } from '../../auth/AuthProvider';
import { ReconnectGoogleButton, ReconnectStripeButton } from '../../auth/banners/reconnect';
import { needsGoogle, needsStripe } from '../../lib/requests/reconnect';
import { may } from '../../state/roles';

type MailFailureProps = {
  text: string;
  code?: string | null;
  /** A sentence that names the colleague whose Gmail sends such mails. Only its owner can reconnect it. */
  colleague?: string;
};

/** Why an e-mail did not go out, followed by the way to mend the connection that `code` names. */
export function MailFailure({ text, code, colleague }: MailFailureProps) {
  const { me } = useAuth();
  return (
    <>
      {text} {needsStripe(code) && <ReconnectStripeButton />}
      {needsGoogle(code) && (
        <>
          {colleague}{' '}
          <ReconnectGoogleButton
            isColleagues={colleague !== undefined}
            mayManageSettings={!me || may('manage_settings', me.user)}
          />
        </>
      )}
    </>
  );
}
