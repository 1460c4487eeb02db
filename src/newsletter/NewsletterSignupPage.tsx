import { useState } from 'react';
import { buttonClass, SubmitButton } from '../kit/Button';
import { FormError, TextField } from '../kit/fields/Field';
import { Note } from '../kit/Note';
import { useSaving } from '../kit/use-saving';
import { Link } from '../site-frame/Link';
import { Headline, NewsletterFrame, useQueryValue } from './NewsletterFrame';
import { failureText, subscribeNewsletter } from './public-newsletter-api';

export function NewsletterSignupPage() {
  const inviteCode = useQueryValue('invite') ?? '';
  const [isSent, setSent] = useState(false);
  const { busy, error, save } = useSaving({ describe: failureText, onDone: () => setSent(true) });
  const send = (form: FormData) => {
    const typed = (name: string) => String(form.get(name));
    return subscribeNewsletter({ name: typed('name'), company: typed('company'), email: typed('email'), inviteCode });
  };

  return (
    <NewsletterFrame
      action={
        <Link to="/app" className={buttonClass('secondary', 'md', 'tap')}>
          Open app
        </Link>
      }
    >
      <Headline title="Plovrin newsletter">
        Product updates and what we ship. Confirm your email after you subscribe — we will not add you without that
        step.
      </Headline>
      {inviteCode && <Note>You are using an invite link.</Note>}
      {isSent ? (
        <div role="alert" className="rounded-lg bg-success-soft p-5">
          <h2 className="font-semibold text-ink text-lg">Check your email</h2>
          <p className="mt-1 text-base text-ink-2">
            If that address can receive mail, we sent a confirmation link. Click it to finish subscribing.
          </p>
        </div>
      ) : (
        <form
          // A "dialog" form goes nowhere by itself: a press before the script has arrived keeps what was typed.
          method="dialog"
          className="grid gap-4"
          onSubmit={(event) => {
            event.preventDefault();
            const form = new FormData(event.currentTarget);
            void save(() => send(form));
          }}
        >
          <TextField label="Name" name="name" required autoComplete="name" placeholder="Your name" />
          <TextField label="Company" name="company" required autoComplete="organization" placeholder="Company name" />
          <TextField
            label="Email"
            name="email"
            type="email"
            required
            autoComplete="email"
            placeholder="you@company.example"
          />
          <FormError>{error}</FormError>
          <SubmitButton size="lg" busy={busy}>
            {busy ? 'Sending…' : 'Subscribe'}
          </SubmitButton>
        </form>
      )}
    </NewsletterFrame>
  );
}
