import { StrictMode, startTransition } from 'react';
import { hydrateRoot } from 'react-dom/client';
import { HydratedRouter } from 'react-router/dom';
import { guardDoubleClicks } from './kit/double-click';
import { mendAddress } from './lib/address-bar';
import { startErrorReports } from './lib/reports/error-reports';
import { watchAppLifecycle } from './lib/reports/usage';
import { followTranslation } from './lib/translated-page';

mendAddress();
startErrorReports();
guardDoubleClicks();
followTranslation();
void watchAppLifecycle();
startTransition(() => {
  hydrateRoot(
    document,
    <StrictMode>
      <HydratedRouter />
    </StrictMode>,
  );
});
