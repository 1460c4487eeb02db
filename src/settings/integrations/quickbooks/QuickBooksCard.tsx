/*
 * Shows the QuickBooks connection with its one action, and the preferences once connected.
 * Connecting and disconnecting go through the screen's run together with the words for a failure,
 * and both end by renewing the status that the page passes down. Hence the card keeps no state of
 * its own.
 */
import {
  disconnectQuickBooks,
  getQuickBooksStatus,
  type QuickBooksStatus,
  startQuickBooksConnect,
} from '../../../connections/quickbooks-api';
import { PrimaryButton, SecondaryButton } from '../../../kit/Button';
import { BuildingIcon } from '../../../kit/icons';
import { leavePage } from '../../../lib/device/leave-page';
import type { TokenGetter } from '../../../lib/requests/api';
import { INTEGRATION_CATALOG } from '../catalog';
import { IntegrationCard, IntegrationDetailRow } from '../IntegrationCard';
import type { Integrations } from '../use-integrations';
import { QuickBooksPreferencesPanel } from './QuickBooksPreferencesPanel';

type QuickBooksCardProps = { screen: Integrations; status: QuickBooksStatus; getToken: TokenGetter };

export function QuickBooksCard({ screen, status, getToken }: QuickBooksCardProps) {
  const { configured, connected, company_name } = status;
  const connect = () =>
    screen.run('Could not start QuickBooks', async () => {
      // The reload waits for leavePage to settle, and is skipped if starting the connection or
      // leaving throws.
      await leavePage(await startQuickBooksConnect(getToken));
      screen.quickBooks.reload();
    });
  const disconnect = () =>
    screen.run('Could not disconnect QuickBooks', async () => {
      await disconnectQuickBooks(getToken);
      // Reads the status after disconnecting and puts it straight into the load, which turns the
      // button to Connect and removes the preferences. If either request fails, the old status
      // stays.
      screen.quickBooks.put(await getQuickBooksStatus(getToken));
    });
  // Missing server keys block Connect but not Disconnect, so an existing connection can still be
  // ended.
  const action = connected ? (
    <SecondaryButton disabled={screen.busy} onClick={disconnect}>
      Disconnect
    </SecondaryButton>
  ) : (
    <PrimaryButton disabled={screen.busy || !configured} onClick={connect}>
      Connect
    </PrimaryButton>
  );
  // Whoever may not manage the integration gets no button, but a line saying whom to ask, worded
  // by whether QuickBooks is connected.
  return (
    <IntegrationCard {...INTEGRATION_CATALOG.quickbooks} connected={connected} actions={screen.canManage && action}>
      {connected && company_name && (
        <IntegrationDetailRow icon={<BuildingIcon size={14} />} label="Company" value={company_name} />
      )}
      {configured && !screen.canManage && (
        <p>Ask an administrator to {connected ? 'change these settings' : 'connect QuickBooks'}.</p>
      )}
      {connected && <QuickBooksPreferencesPanel screen={screen} status={status} getToken={getToken} />}
      {!configured && <p>QuickBooks is not set up on the server yet. Add the Intuit app keys to the API.</p>}
    </IntegrationCard>
  );
}
