import { type SubmitEvent, useState } from 'react';
import { LinkButton, SubmitButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { describeApiError } from '../../lib/requests/api-error';
import { useAuth } from '../AuthProvider';
import { SheetTitle } from '../Sheet';
import { EmailField } from './fields';

type Step = { at: 'asking'; error?: string } | { at: 'sending' } | { at: 'sent'; to: string };

export function ResetPasswordForm({ email: typed, onBack }: { email: string; onBack: () => void }) {
  const { sendPasswordReset } = useAuth();
  const [email, setEmail] = useState(typed);
  const [step, setStep] = useState<Step>({ at: 'asking' });

  async function submit(event: SubmitEvent) {
    event.preventDefault();
    setStep({ at: 'sending' });
    try {
      await sendPasswordReset(email);
      setStep({ at: 'sent', to: email.trim() });
    } catch (failure) {
      setStep({ at: 'asking', error: describeApiError(failure) });
    }
  }

  return (
    <>
      <SheetTitle title="Reset your password" />
      {step.at === 'sent' ? (
        <p role="status" className="mt-2 text-base text-ink-2 [overflow-wrap:anywhere]">
          If <b className="font-semibold text-ink">{step.to}</b> has a Plovrin account, a link to choose a new password
          is on its way. Check your inbox (and spam).
        </p>
      ) : (
        <form onSubmit={submit} className="mt-6 space-y-4">
          <EmailField autoFocus value={email} onText={setEmail} />
          <SubmitButton size="lg" className="mt-1 w-full" busy={step.at === 'sending'} disabled={!email.trim()}>
            {step.at === 'sending' ? 'Sending…' : 'Email me a reset link'}
          </SubmitButton>
          {step.at === 'asking' && <FormError>{step.error}</FormError>}
        </form>
      )}
      <LinkButton className="tap mt-7 text-sm" onClick={onBack}>
        ← Back to sign in
      </LinkButton>
    </>
  );
}
