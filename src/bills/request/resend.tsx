import { SecondaryButton } from '../../kit/Button';
import type { ShowNotice } from '../../kit/pop-ups/Notice';
import { RowMenuItem } from '../../kit/pop-ups/RowMenu';
import { useSaving } from '../../kit/use-saving';
import { isMobileBuild } from '../../lib/build-settings';
import { copyText } from '../../lib/device/copy-text';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { billLinkOnThisOrigin } from '../../lib/untrusted/token-link';
import type { PlatformBill } from '../../state/bill';
import { pendingNumber } from '../../state/ids';
import { resendBillRequest } from '../bill-request-api';

type ResendTexts = Record<'sent' | 'sentLocally' | 'unsent', string>;

const LIST_TEXTS: ResendTexts = {
  sent: 'Bill request resent',
  sentLocally: 'Bill request resent — localhost link copied (email still uses the production URL).',
  unsent: 'Link renewed — email could not be sent.',
};

/** Sends a request's link again, copies it, and gives the notice. A link that the clipboard refused is in the notice. */
export async function resendAndCopy({ id }: PlatformBill, getToken: TokenGetter, texts: ResendTexts) {
  const answer = await resendBillRequest(pendingNumber(id), getToken);
  const link = billLinkOnThisOrigin(answer.link ?? '');
  const isCopied = link !== '' && (await copyText(link));
  if (!answer.email_sent) {
    if (isCopied) return 'Link renewed and copied. Email could not be sent.';
    return link ? `${texts.unsent} ${link}` : texts.unsent;
  }
  const isOnDeveloperMachine = !isMobileBuild && ['localhost', '127.0.0.1'].includes(window.location.hostname);
  if (!link || !isOnDeveloperMachine) return texts.sent;
  return isCopied ? texts.sentLocally : `${texts.sent} — ${link}`;
}

type ResendProps = { bill: PlatformBill; getToken: TokenGetter; onToast: ShowNotice };

function useResendBillRequest({ bill, getToken, onToast }: ResendProps) {
  const { busy, save } = useSaving();
  const send = () =>
    resendAndCopy(bill, getToken, LIST_TEXTS).then(onToast, (failure) => onToast(describeApiError(failure), 'error'));
  return { busy, resend: () => save(send), label: bill.requestExpired ? 'Resend link' : 'Resend' };
}

export function BillCardResendButton(props: ResendProps) {
  const { busy, resend, label } = useResendBillRequest(props);
  return (
    <SecondaryButton size="sm" className="tap" busy={busy} onClick={resend}>
      {label}
    </SecondaryButton>
  );
}

export function ResendBillRequestMenuItem({ close, ...props }: ResendProps & { close: () => void }) {
  const { busy, resend, label } = useResendBillRequest(props);
  return (
    <RowMenuItem disabled={busy} onClick={() => resend().then(close)}>
      {busy ? 'Resending…' : label}
    </RowMenuItem>
  );
}
