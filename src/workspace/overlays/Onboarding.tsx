import { useEffect } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { focusLandmark, isFocusLost } from '../../kit/focus';
import { OrganizationOnboardingDialog } from '../../settings/organization/OrganizationOnboardingDialog';
import { completeOnboarding, skipOnboarding } from '../actions/organization';
import { useHandle, useWorkspace } from '../workspace';

/** The first onboarding opens by itself, so there is no control for the focus to return to. */
function focusScreen() {
  const heading = document.querySelector<HTMLElement>('main h1');
  if (heading && isFocusLost()) focusLandmark(heading);
}

export function Onboarding() {
  const w = useHandle();
  const { showOrganizationName } = useAuth();
  const organization = useWorkspace(({ data }) => data.organization);
  const getToken = useWorkspace(({ server }) => server?.getToken);
  useEffect(() => () => void requestAnimationFrame(focusScreen), []);
  return (
    <OrganizationOnboardingDialog
      organization={organization}
      getToken={getToken}
      onComplete={(edit) => completeOnboarding(w, edit).then(showOrganizationName)}
      onSkip={() => skipOnboarding(w)}
    />
  );
}
