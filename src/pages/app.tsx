import { Suspense } from 'react';
import { PersonFrame, Waiting } from '../auth/gate/PersonFrame';
// Who opens the workspace is signed in: the service's library is then wanted at once, not one step later.
import '../auth/hosted-sign-in';
import { late } from '../kit/late';
import { useChosenTheme } from '../lib/device/theme';

export { ErrorBoundary } from './page-error';

export const meta = () => [{ title: 'Plovrin' }];

const Workspace = late(async () => (await import('../workspace/workspace.client')).default);
// While the sign-in is still finding out who is there.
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
