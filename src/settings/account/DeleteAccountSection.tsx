/*
 * Lets the signed-in person delete their account in two clicks. The first click only opens the
 * question; the request starts from the confirming button that appears with it. While the request
 * runs, the cancel button is disabled, and an error from it shows below the buttons.
 */
import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { ACCOUNT_DELETION_NOTE } from '../../auth/texts';
import { DangerButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { useSaving } from '../../kit/use-saving';
import { SettingsCard } from '../SettingsCard';

export function DeleteAccountSection() {
  const { deleteAccount } = useAuth();
  const [isConfirming, setIsConfirming] = useState(false);
  const { busy, error, save } = useSaving({ staysBusy: true });
  // The ref sits on the wrapper, which stays in place while the question and its button come and
  // go inside it.
  const area = useKeptFocus<HTMLDivElement>(busy);
  return (
    <SettingsCard title="Delete account">
      <div ref={area} className="flex flex-wrap items-center gap-2 outline-none">
        {isConfirming && (
          <>
            <p role="alert" className="mr-2 font-medium text-ink">
              Delete your account?
            </p>
            <DangerButton busy={busy} onClick={() => save(deleteAccount)}>
              {busy ? 'Deleting…' : 'Yes, delete my account'}
            </DangerButton>
          </>
        )}
        {/* One button opens and cancels, so that the focus stays on the harmless choice. */}
        <SecondaryButton
          disabled={busy}
          className={isConfirming ? '' : 'text-danger!'}
          onClick={() => setIsConfirming(!isConfirming)}
        >
          {isConfirming ? 'Cancel' : 'Delete my account'}
        </SecondaryButton>
      </div>
      <FormError>{error}</FormError>
      <p className="max-w-2xl text-ink-3 text-xs">{ACCOUNT_DELETION_NOTE}</p>
    </SettingsCard>
  );
}
