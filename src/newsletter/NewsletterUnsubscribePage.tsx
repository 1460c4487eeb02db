import { useState } from 'react';
import { SubmitButton } from '../kit/Button';
import { FormError, TextArea } from '../kit/fields/Field';
import { RadioGroup } from '../kit/fields/RadioGroup';
import { useLoad } from '../kit/use-load';
import { useSaving } from '../kit/use-saving';
import { useUnsaved } from '../kit/use-unsaved';
import { Link } from '../site-frame/Link';
import { Headline, NewsletterFrame, TEXT_LINK, TryAgain, useQueryValue } from './NewsletterFrame';
import {
  failureText,
  fetchNewsletterUnsubscribeStatus,
  unsubscribeNewsletterWithReason,
} from './public-newsletter-api';

const UNSUBSCRIBE_REASONS = [
  { value: 'too_frequent', label: 'Too many emails' },
  { value: 'not_relevant', label: 'Content isn’t relevant to me' },
  { value: 'signed_up_by_mistake', label: 'I never meant to subscribe' },
  { value: 'other', label: 'Other' },
];

export function NewsletterUnsubscribePage() {
  const token = useQueryValue('token');
  return (
    <NewsletterFrame>
      <Leaving key={token} token={token} />
      <p className="text-base text-ink-2">
        Changed your mind?{' '}
        <Link to="/newsletter" className={TEXT_LINK}>
          Subscribe again
        </Link>{' '}
        (you will need to confirm by email).
      </p>
    </NewsletterFrame>
  );
}

function Leaving({ token }: { token: string | null }) {
  const read = token ? () => fetchNewsletterUnsubscribeStatus(token) : null;
  const { value, error, loading, reload } = useLoad(read, [token], { describe: failureText });
  const [answered, setAnswered] = useState<{ status?: string }>();
  const status = (answered ?? value)?.status;

  if (token === null || loading) return <Headline title="Unsubscribing…">One moment.</Headline>;
  if (error) {
    return (
      <>
        <Headline title="Could not load unsubscribe">{error}</Headline>
        <TryAgain onRetry={reload} />
      </>
    );
  }
  if (!token || status === 'invalid') {
    return <Headline title="Link not valid">This unsubscribe link is missing or not recognized.</Headline>;
  }
  if (answered || status === 'already_unsubscribed') {
    return (
      <Headline title="You are unsubscribed">
        {status === 'already_unsubscribed'
          ? 'This address was already removed from the Plovrin newsletter.'
          : 'You will not get further Plovrin newsletter emails at this address.'}
      </Headline>
    );
  }
  return (
    <>
      <Headline title="Before you go">Tell us why you’re leaving — it helps us send better updates.</Headline>
      <ReasonForm
        onSend={async (reason, details) => {
          const answer = await unsubscribeNewsletterWithReason({ token, reason, details });
          // The form gives way also to an answer without a body.
          setAnswered(answer ?? {});
        }}
      />
    </>
  );
}

function ReasonForm({ onSend }: { onSend: (reason: string, details: string) => Promise<void> }) {
  const [reason, setReason] = useState('');
  const [details, setDetails] = useState('');
  const { busy, error, setError, save } = useSaving({ describe: failureText });
  useUnsaved(!busy && details.trim() !== '');
  const isOther = reason === 'other';

  function submit() {
    if (!reason) setError('Pick a reason so we can improve.');
    else if (isOther && !details.trim()) setError('Tell us a bit more when you choose Other.');
    else void save(() => onSend(reason, details.trim()));
  }

  return (
    <form
      className="grid gap-4"
      onSubmit={(event) => {
        event.preventDefault();
        submit();
      }}
    >
      <RadioGroup label="Reason" options={UNSUBSCRIBE_REASONS} value={reason} onChange={setReason} />
      {(isOther || details) && (
        <TextArea
          label={isOther ? 'Anything else? (required)' : 'Anything else? (optional)'}
          rows={3}
          placeholder="A sentence is enough"
          value={details}
          onChange={(event) => setDetails(event.target.value)}
        />
      )}
      <FormError>{error}</FormError>
      <SubmitButton size="lg" busy={busy}>
        {busy ? 'Unsubscribing…' : 'Unsubscribe'}
      </SubmitButton>
    </form>
  );
}
