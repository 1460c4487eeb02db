import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { SecondaryButton } from '../../kit/Button';
import { SectionTitle } from '../../kit/SectionTitle';
import type { Load } from '../../kit/use-load';
import { isApiConfigured } from '../../lib/build-settings';
import { INTEGRATION_CATALOG } from './catalog';
import { GoogleCard } from './GoogleCard';
import { type Integration, IntegrationCard, OutcomeLine } from './IntegrationCard';
import { problem } from './outcome';
import { QuickBooksCard } from './quickbooks/QuickBooksCard';
import { SlackIntegrationCard } from './slack/SlackIntegrationCard';
import { useIntegrations } from './use-integrations';

/** `onImported` is called after each import from QuickBooks, which may have added records. */
export function IntegrationsSettings({ onImported }: { onImported: () => void }) {
  const session = useAuth();
  const getToken = isApiConfigured ? session.getToken : null;
  const screen = useIntegrations(getToken, onImported);
  const { google, quickBooks, notice } = screen;
  const [isSlackConnected, setIsSlackConnected] = useState<boolean>();
  const total = Object.keys(INTEGRATION_CATALOG).length + (isSlackConnected === undefined ? 0 : 1);
  const connected = [google.value?.connected, quickBooks.value?.connected, isSlackConnected].filter(Boolean).length;
  // A service whose status was never read may be connected, so no count is given then.
  const isUnread = [google, quickBooks].some(({ value, error }) => error && !value);
  const tally = isUnread ? '' : ` · ${connected} of ${total} connected`;
  return (
    <div className="max-w-4xl space-y-4">
      <SectionTitle title="Integrations" subtitle={`Connect the tools your team already uses${tally}`} />
      {notice && (
        // The line sticks to the top, because the buttons whose results it tells stand far down the page.
        <div className="sticky top-0 z-sticky rounded-md bg-panel">
          <OutcomeLine outcome={notice} />
        </div>
      )}
      {getToken && google.value ? (
        <GoogleCard {...{ screen, getToken }} status={google.value} />
      ) : (
        <CatalogCard integration={INTEGRATION_CATALOG.google} load={google} />
      )}
      <CatalogCard integration={INTEGRATION_CATALOG.outlook} />
      {getToken && quickBooks.value ? (
        <QuickBooksCard {...{ screen, getToken }} status={quickBooks.value} />
      ) : (
        <CatalogCard integration={INTEGRATION_CATALOG.quickbooks} load={quickBooks} />
      )}
      {getToken && (
        <SlackIntegrationCard
          getToken={getToken}
          isInPlace={[google, quickBooks].every(({ value, error }) => value || error)}
          onConnectedChange={setIsSlackConnected}
        />
      )}
    </div>
  );
}

type CatalogCardProps = { integration: Integration; load?: Pick<Load<unknown>, 'error' | 'reload'> };

/** The card of a service whose status is not known. */
const CatalogCard = ({ integration, load }: CatalogCardProps) => (
  <IntegrationCard
    {...integration}
    connected={load?.error ? undefined : false}
    actions={<SecondaryButton disabled>Connect</SecondaryButton>}
  >
    {load?.error && (
      <OutcomeLine
        outcome={problem(`Could not load ${integration.name} status: ${load.error}`)}
        onRetry={load.reload}
      />
    )}
  </IntegrationCard>
);
