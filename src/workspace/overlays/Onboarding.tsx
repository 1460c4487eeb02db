import { OrganizationOnboardingDialog } from '../../settings/organization/OrganizationOnboardingDialog';
import { completeOnboarding, skipOnboarding } from '../actions/organization';
import { useHandle, useWorkspace } from '../workspace';

export function Onboarding() {
  const w = useHandle();
  const organization = useWorkspace(({ data }) => data.organization);
  const getToken = useWorkspace(({ server }) => server?.getToken);
  return (
    <OrganizationOnboardingDialog
      organization={organization}
      getToken={getToken}
      onComplete={(profile) => completeOnboarding(w, profile)}
      onSkip={() => skipOnboarding(w)}
    />
  );
}
