import { lazy, Suspense } from 'react';
import { PersonFrame, Waiting } from '../auth/gate/PersonFrame';
// Who opens the workspace is signed in: the service's library is then wanted at once, not one step later.
import '../auth/hosted-sign-in';
import { useChosenTheme } from '../lib/theme';

export { ErrorBoundary } from './page-error';

export const meta = () => [{ title: 'Plovrin' }];

// The workspace is fetched while the sign-in is still finding out who is there.
const workspace = typeof window === 'undefined' ? undefined : import('../workspace/workspace.client');
const Workspace = lazy(() => workspace ?? import('../workspace/workspace.client'));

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
