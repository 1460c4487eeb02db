import { type SubmitEvent, useState } from 'react';
import { LinkButton, SubmitButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { useSaving } from '../../kit/use-saving';
import { useAuth } from '../AuthProvider';
import { SheetTitle } from '../Sheet';
import { EmailField } from './fields';

export function ResetPasswordForm({ email: typed, onBack }: { email: string; onBack: () => void }) {
  const { sendPasswordReset } = useAuth();
  const [email, setEmail] = useState(typed);
  const [sentTo, setSentTo] = useState('');
  const { busy, error, save } = useSaving();

  function submit(event: SubmitEvent) {
    event.preventDefault();
    void save(async () => {
      await sendPasswordReset(email);
      setSentTo(email.trim());
    });
  }

  return (
    <>
      <SheetTitle title="Reset your password" />
      {sentTo ? (
        <p role="alert" className="mt-2 text-base text-ink-2 [overflow-wrap:anywhere]">
          If <b className="font-semibold text-ink">{sentTo}</b> has a Plovrin account, a link to choose a new password
          is on its way. Check your inbox (and spam).
        </p>
      ) : (
        <form onSubmit={submit} className="mt-6 space-y-4">
          <EmailField autoFocus value={email} onText={setEmail} />
          <SubmitButton size="lg" className="mt-1 w-full" busy={busy} disabled={!email.trim()}>
            {busy ? 'Sending…' : 'Email me a reset link'}
          </SubmitButton>
          <FormError>{error}</FormError>
        </form>
      )}
      <LinkButton className="tap mt-7 text-sm" onClick={onBack}>
        ← Back to sign in
      </LinkButton>
    </>
  );
}
