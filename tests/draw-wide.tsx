import { render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { vi } from 'vitest';
import { AuthContext, type AuthContextValue } from '../src/auth/AuthProvider';
import { ConfirmHost } from '../src/kit/pop-ups/ConfirmHost';
import type { Workspace } from '../src/workspace/state';
import { WorkspaceProvider } from '../src/workspace/workspace';

/** Draws a part of a running workspace on a wide screen, beside the questions that it asks. */
export function drawWide(w: Workspace, part: ReactNode) {
  vi.stubGlobal('matchMedia', (query: string) =>
    Object.assign(new EventTarget(), { matches: query.includes('min-width') }),
  );
  render(
    <AuthContext value={w.getState().server as unknown as AuthContextValue}>
      <WorkspaceProvider value={w}>
        {part}
        <ConfirmHost />
      </WorkspaceProvider>
    </AuthContext>,
  );
}
