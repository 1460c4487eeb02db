import { useLocation } from 'react-router';
import { NewsletterConfirmPage } from '../newsletter/NewsletterConfirmPage';
import { NewsletterSignupPage } from '../newsletter/NewsletterSignupPage';
import { NewsletterUnsubscribePage } from '../newsletter/NewsletterUnsubscribePage';
import type { Route } from './+types/newsletter';

export { ErrorBoundary } from './page-error';

const UNLISTED = { name: 'robots', content: 'noindex, nofollow' };

function pageAt(path: string) {
  if (/confirm/i.test(path)) {
    return { Page: NewsletterConfirmPage, meta: [{ title: 'Confirm newsletter — Plovrin' }, UNLISTED] };
  }
  if (/unsubscribe/i.test(path)) {
    return { Page: NewsletterUnsubscribePage, meta: [{ title: 'Unsubscribe — Plovrin' }, UNLISTED] };
  }
  const description = { name: 'description', content: 'Subscribe to Plovrin product updates.' };
  return { Page: NewsletterSignupPage, meta: [{ title: 'Newsletter — Plovrin' }, description] };
}

export const meta = ({ location }: Route.MetaArgs) => pageAt(location.pathname).meta;

export default function Newsletter() {
  const { Page } = pageAt(useLocation().pathname);
  return <Page />;
}
