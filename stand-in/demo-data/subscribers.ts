/*
 * Supplies the newsletter's readers and the result of a campaign sent to them, both worked out
 * from one table. The first function makes a subscriber of each row; the second counts just the
 * rows with the status 'subscribed'. Both build new objects on each call, and the tokens are
 * random, so a caller that needs stable tokens must keep the first result.
 */
import type { NewsletterRecipient, NewsletterSubscriber } from '../../src/newsletter/newsletter-api.ts';

const READERS = [
  ['mira@orvelle.example', 'Mira Holt', 'Orvelle Design', 'subscribed'],
  ['jonas@brenwick.example', 'Jonas Pike', 'Brenwick Surveying', 'subscribed'],
  ['lena@calloway.example', 'Lena Roth', null, 'subscribed'],
  ['bounce@dunmere.example', null, 'Dunmere Films', 'subscribed'],
  ['omar@eskdale.example', 'Omar Said', 'Eskdale Advisory', 'pending'],
  ['tess@farrowby.example', 'Tess Lund', 'Farrowby Events', 'unsubscribed'],
] as const;

/** The audience that the newsletter starts with, newest first. */
export const demoSubscribers = () =>
  READERS.map(
    ([email, name, company, status], at): NewsletterSubscriber & { confirmToken: string; leaveToken: string } => {
      // Each row is three days older than the one before: the 28th, the 25th, down to the 13th for
      // the sixth. An eighth row would give day 7, without the leading zero that the date format
      // needs.
      const created_at = `2026-09-${28 - at * 3}T14:00:00Z`;
      return {
        id: 10 + at,
        email,
        name,
        company,
        status,
        source: 'public',
        created_at,
        confirmed_at: status === 'pending' ? null : created_at,
        confirmToken: crypto.randomUUID(),
        leaveToken: crypto.randomUUID(),
      };
    },
  );

/** The deliveries of a campaign that reached every subscribed reader at this time. */
export function demoDeliveries(sent_at: string) {
  // Filtering comes before numbering, so the ids run from 1 without gaps.
  const recipients = READERS.filter(([, , , status]) => status === 'subscribed').map(
    ([email], at): NewsletterRecipient => ({ id: at + 1, email, status: 'sent', created_at: sent_at, sent_at }),
  );
  // Every delivery counts as sent, so both counts equal the number of recipients.
  return { recipients, subscriber_count: recipients.length, sent_count: recipients.length, failed_count: 0 };
}
