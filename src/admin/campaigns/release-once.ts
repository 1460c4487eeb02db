import type { TokenGetter } from '../../lib/requests/api';
import { writeOnce } from '../../lib/requests/writes';
import {
  fetchNewsletterIssue,
  fetchNewsletterIssueRecipients,
  releaseNewsletterIssue,
} from '../../newsletter/newsletter-api';

/**
 * Releases a campaign so that a lost answer never mails anybody twice. The status alone can't show that a release
 * arrived, because a small campaign is "sent" again at once; its deliveries can.
 */
export function releaseOnce(id: number, getToken: TokenGetter, body: { subscriber_ids?: number[] } = {}) {
  const deliveries = async () => JSON.stringify(await fetchNewsletterIssueRecipients(id, getToken));
  async function prepare() {
    const before = await deliveries().catch(() => null);
    return async () => {
      const answer = await fetchNewsletterIssue(id, getToken);
      if (answer.status === 'sending') return { answer };
      if (answer.status === 'draft' || answer.status === 'scheduled') return 'missing' as const;
      if (before === null) return 'unclear' as const;
      return before === (await deliveries()) ? ('missing' as const) : { answer };
    };
  }
  const send = () => releaseNewsletterIssue(id, getToken, body);
  return writeOnce({ place: `release campaign ${id}`, body, adds: true, prepare, send }, getToken);
}
