import { readStored, writeStored } from '../../lib/device/stored';

const INBOX_OFFER_KEY = 'plovrin.inboxOffer';
const INBOX_OFFER_EVENT = 'plovrin:inbox-offer';

/** Whether somebody on this device has refused the offer to watch their e-mail. */
export const inboxOfferDeclined = () => readStored(INBOX_OFFER_KEY) === 'declined';

export function declineInboxOffer() {
  writeStored(INBOX_OFFER_KEY, 'declined');
  window.dispatchEvent(new Event(INBOX_OFFER_EVENT));
}

/** Tells of a refusal in this tab or in another one. */
export function subscribeInboxOffer(onChange: () => void): () => void {
  const events = [INBOX_OFFER_EVENT, 'storage'];
  for (const event of events) window.addEventListener(event, onChange);
  return () => {
    for (const event of events) window.removeEventListener(event, onChange);
  };
}
