/*
 * Lays out the integrations page and picks, for each service, a live card or a plain catalogue
 * card. useIntegrations supplies the Google and QuickBooks loads and the shared notice; a live
 * card needs both a token getter and a loaded status. The Slack card reports its connection
 * upwards through a callback, and the tally in the subtitle joins it with the two loads.
 */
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
import { type Outside, useIntegrations } from './use-integrations';

export function IntegrationsSettings(outside: Outside) {
  const session = useAuth();
  // Null stands for a build without an API. Google and QuickBooks then stay catalogue cards, and
  // Slack is not drawn.
  const getToken = isApiConfigured ? session.getToken : null;
  const screen = useIntegrations(getToken, outside);
  const { google, quickBooks, notice } = screen;
  const [isSlackConnected, setIsSlackConnected] = useState<boolean>();
  // Slack is not in the catalogue, so it counts once its card has reported a state. With Google
  // and Slack connected and QuickBooks not, the subtitle says "2 of 4 connected"; before Slack has
  // reported, it says "1 of 3".
  const total = Object.keys(INTEGRATION_CATALOG).length + (isSlackConnected === undefined ? 0 : 1);
  const connected = [google.value?.connected, quickBooks.value?.connected, isSlackConnected].filter(Boolean).length;
  // Left out while either status is unread, since the count could be too low.
  const tally = [google, quickBooks].some(isUnread) ? '' : ` · ${connected} of ${total} connected`;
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
        <GoogleCard screen={screen} getToken={getToken} status={google.value} />
      ) : (
        <CatalogCard integration={INTEGRATION_CATALOG.google} load={google} />
      )}
      <CatalogCard integration={INTEGRATION_CATALOG.outlook} />
      {getToken && quickBooks.value ? (
        <QuickBooksCard screen={screen} getToken={getToken} status={quickBooks.value} />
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

/**
 * Without put, a catalogue card can show a status and reload it, but not replace it.
 */
type Reading = Omit<Load<unknown>, 'put'>;

/** A service whose status was not read yet, or could not be read, may be connected. */
const isUnread = ({ value, loading, error }: Reading) => !value && (loading || error !== null);

/**
 * Outlook passes no load and so reads "Not connected". With a load that is pending or failed the
 * badge is withheld, and a failure adds a line whose retry reloads the status.
 */
type CatalogCardProps = { integration: Integration; load?: Reading };

/** The card of a service whose status is not known. */
const CatalogCard = ({ integration, load }: CatalogCardProps) => (
  <IntegrationCard
    {...integration}
    connected={load && isUnread(load) ? undefined : false}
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
