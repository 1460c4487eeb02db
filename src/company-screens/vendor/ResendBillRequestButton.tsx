/*
 * Asks the server to send a bill request again and shows how that went. A sent e-mail changes the
 * button's label to "Sent"; an unsent one brings up a warning and, if there is a link, the link to
 * pass on by hand. A failed request shows its error instead.
 */
import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { resendBillRequest } from '../../bills/bill-request-api';
import { SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { Note } from '../../kit/Note';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { useSaving } from '../../kit/use-saving';
import { copyText } from '../../lib/device/copy-text';
import { billLinkOnThisOrigin } from '../../lib/untrusted/token-link';
import { LinkToPassOn } from './widget-parts';

/** Sends a waiting bill request again and copies its link. In a wrapping row, its messages take a line of their own. */
export function ResendBillRequestButton({ requestId, expired }: { requestId: number; expired?: boolean }) {
  const { getToken } = useAuth();
  const { busy, error, save } = useSaving();
  const button = useKeptFocus<HTMLButtonElement>(busy);
  const [outcome, setOutcome] = useState<{ isSent: boolean; link: string }>();
  const resend = () =>
    save(async () => {
      if (!getToken) return;
      // Drops the earlier result first, so "Sent" or an old warning doesn't stand beside a new
      // attempt or its error.
      setOutcome(undefined);
      const answer = await resendBillRequest(requestId, getToken);
      const link = billLinkOnThisOrigin(answer.link ?? '');
      // The link is copied whether or not the e-mail went out. Nothing waits for the copying, so
      // it can't delay the outcome.
      if (link) void copyText(link);
      setOutcome({ isSent: answer.email_sent, link });
    });
  const label = expired ? 'Resend link' : 'Resend';
  return (
    <>
      <SecondaryButton
        ref={button}
        size="sm"
        className="mr-4 max-md:tap"
        aria-live="polite"
        busy={busy}
        onClick={resend}
      >
        {outcome?.isSent ? 'Sent' : label}
      </SecondaryButton>
      <div className="grid basis-full gap-2 px-4 pt-1 pb-3 empty:hidden">
        {outcome && !outcome.isSent && (
          <>
            <Note tone="warning" role="alert">
              The email did not send.{outcome.link && ' Send the vendor this link instead.'}
            </Note>
            {outcome.link && <LinkToPassOn link={outcome.link} />}
          </>
        )}
        <FormError>{error}</FormError>
      </div>
    </>
  );
}
