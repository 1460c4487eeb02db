/*
 * Offers to delete the current organization, but only after a confirmation. The button opens the
 * modal, and confirming there runs `deleteCurrentOrganization` through `save`, whose busy state
 * and error the modal shows.
 */
import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { SecondaryButton } from '../../kit/Button';
import { ConfirmModal } from '../../kit/pop-ups/ConfirmModal';
import { useSaving } from '../../kit/use-saving';
import { SettingsCard } from '../SettingsCard';

export function DeleteOrganization({ organizationName }: { organizationName?: string }) {
  const { deleteCurrentOrganization } = useAuth();
  const [isConfirming, setIsConfirming] = useState(false);
  const { busy, error, setError, save } = useSaving({ staysBusy: true });
  // An empty name is replaced as well as a missing one, so the question then reads "Delete this
  // organization?".
  const name = organizationName || 'this organization';
  const ask = () => {
    // Clears the failure of an earlier attempt, which a reopened modal would otherwise show before
    // anything was tried.
    setError(null);
    setIsConfirming(true);
  };
  return (
    <SettingsCard
      title="Delete organization"
      detail={`Removes ${name} from everyone's organization list. Nobody can open it again, and it no longer counts toward the organizations you can create.`}
    >
      <SecondaryButton className="text-danger!" onClick={ask}>
        Delete organization
      </SecondaryButton>
      {isConfirming && (
        <ConfirmModal
          title="Delete organization?"
          message={`Delete ${name}? Every member loses access to it. This cannot be undone.`}
          confirmLabel="Delete organization"
          busy={busy}
          error={error}
          onConfirm={() => save(deleteCurrentOrganization)}
          onCancel={() => setIsConfirming(false)}
        />
      )}
    </SettingsCard>
  );
}
