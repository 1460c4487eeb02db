import { StrictMode, startTransition } from 'react';
import { hydrateRoot } from 'react-dom/client';
import { HydratedRouter } from 'react-router/dom';
import { startErrorReports } from './lib/error-reports';
import { watchAppLifecycle } from './lib/usage';

startErrorReports();
void watchAppLifecycle();
startTransition(() => {
  hydrateRoot(
    document,
    <StrictMode>
      <HydratedRouter />
    </StrictMode>,
  );
});
