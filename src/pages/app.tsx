import { Suspense } from 'react';
import { PersonFrame, Waiting } from '../auth/gate/PersonFrame';
// Visitors of the workspace are usually signed in, so the sign-in library is imported up front to save a round trip.
import '../auth/hosted-sign-in';
import { late } from '../kit/late';
import { useChosenTheme } from '../lib/device/theme';

export { ErrorBoundary } from './page-error';

export const meta = () => [{ title: 'Plovrin' }];

const Workspace = late(async () => (await import('../workspace/workspace.client')).default);
// The workspace's code is prefetched while the sign-in service is still identifying the user.
if (typeof window !== 'undefined') void Workspace.fetch();

export default function App() {
  useChosenTheme();
  return (
    <PersonFrame>
      <Suspense fallback={<Waiting />}>
        <Workspace />
      </Suspense>
    </PersonFrame>
  );
}
