import type { TokenGetter } from '../../lib/requests/api';
import { type Check, writeOnce } from '../../lib/requests/write-once';
import {
  fetchNewsletterIssue,
  fetchNewsletterIssueRecipients,
  type NewsletterIssue,
  releaseNewsletterIssue,
} from '../../newsletter/newsletter-api';

/**
 * Releases a campaign so that a lost answer never mails anybody twice. The status alone can't show that a release
 * arrived, because a small campaign is "sent" again at once; its deliveries can.
 */
export function releaseOnce(id: number, getToken: TokenGetter, body: { subscriber_ids?: number[] } = {}) {
  const deliveries = async () => JSON.stringify(await fetchNewsletterIssueRecipients(id, getToken));
  async function prepare(): Promise<Check<NewsletterIssue>> {
    const before = await deliveries().catch(() => null);
    return async () => {
      const answer = await fetchNewsletterIssue(id, getToken);
      if (answer.status === 'draft' || answer.status === 'scheduled') return 'missing';
      if (answer.status !== 'sending') {
        if (before === null) return 'similar';
        if (before === (await deliveries())) return 'missing';
      }
      // Another operator can have released it.
      return { answer, by: 'content' };
    };
  }
  const send = () => releaseNewsletterIssue(id, getToken, body);
  return writeOnce({ place: `release campaign ${id}`, body, adds: true, prepare, send }, getToken);
}
