import { useLoad } from '../kit/use-load';
import { Link } from '../site-frame/Link';
import { Headline, NewsletterFrame, TEXT_LINK, TryAgain, useQueryValue } from './NewsletterFrame';
import { confirmNewsletter, failureText } from './public-newsletter-api';

export function NewsletterConfirmPage() {
  const token = useQueryValue('token');
  const { value, error, loading, reload } = useLoad(token ? () => confirmNewsletter(token) : null, [token], {
    describe: failureText,
  });
  const [title, text] = outcome(token === null || loading, error, value?.status);
  return (
    <NewsletterFrame>
      <Headline title={title}>{text}</Headline>
      {error && <TryAgain onRetry={reload} />}
      <Link to="/newsletter" className={`${TEXT_LINK} tap self-start text-base`}>
        Newsletter signup
      </Link>
    </NewsletterFrame>
  );
}

function outcome(isWaiting: boolean, error: string | null, status?: string): [title: string, text: string] {
  if (isWaiting) return ['Confirming…', 'One moment.'];
  if (error) return ['Could not confirm', error];
  if (status === 'already_subscribed') return ['Already subscribed', 'This address is already on the list.'];
  if (status !== 'subscribed')
    return ['Link not valid', 'This confirmation link is missing, expired, or already used.'];
  return [
    'You are subscribed',
    'Thanks — you will get Plovrin product updates by email. You can unsubscribe from any message.',
  ];
}
