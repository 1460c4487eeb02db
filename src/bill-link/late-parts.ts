// The code that the form's first view can do without.
import { late } from '../kit/late';
import { answerLost } from '../lib/requests/link-call';

export const AddressDialog = late(async () => (await import('./bill-dialogs')).AddressDialog);
export const ConnectStripePrompt = late(async () => (await import('./bill-dialogs')).ConnectStripePrompt);
export const SentBill = late(async () => (await import('./SentBill')).SentBill);
export const loadBillLinkApi = () => import('./bill-link-api').catch(answerLost);
export const askToLeave = () =>
  import('../kit/use-unsaved').then(
    (loaded) => loaded.askToLeave(),
    () => true,
  );
/** Starts `catchLostFocus` and resolves to its stop function. The form works without it, so a failed fetch is ignored. */
export const startCatchingFocus = () =>
  import('../kit/lost-focus').then(
    ({ catchLostFocus }) => catchLostFocus(),
    () => () => {},
  );

export function fetchLateParts() {
  for (const Part of [AddressDialog, ConnectStripePrompt, SentBill]) void Part.fetch();
}
