/*
 * Shows the state of the Google connection and the actions that change it: connecting, granting
 * what is missing, disconnecting, and allowing or stopping email reading. What is shown follows
 * `status`, and the actions go through the shared `screen`, whose `busy` disables the buttons
 * while one is under way. Reading email is kept apart from the basic services, with a panel of its
 * own that asks before stopping. While reading is on, the panel also offers a switch for
 * suggestions, which loads and saves its own setting.
 */
import { useState } from 'react';
import {
  BASIC_GOOGLE_SERVICES,
  disconnectGoogle,
  type GoogleStatus,
  getGoogleStatus,
  startStopGmailRead,
} from '../../connections/google-api';
import { getInboxScan, setInboxScan } from '../../connections/inbox-scan-api';
import { LinkButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { ToggleRow } from '../../kit/fields/Switch';
import { CheckIcon, MailIcon, XIcon } from '../../kit/icons';
import { StatusPill } from '../../kit/StatusPill';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { INTEGRATION_CATALOG } from './catalog';
import { IntegrationCard, IntegrationDetailRow } from './IntegrationCard';
import type { Integrations } from './use-integrations';

/**
 * Email reading is left out on purpose of this list of pills, as `GmailReadingPanel` shows its
 * state and its buttons.
 */
const GOOGLE_ACCESS_ITEMS = [
  { service: 'gmail', label: 'Send email (Gmail)' },
  { service: 'drive', label: 'Files you attach (Drive)' },
] as const;

type GoogleCardProps = { screen: Integrations; status: GoogleStatus; getToken: TokenGetter };

export function GoogleCard({ screen, status, getToken }: GoogleCardProps) {
  const { busy, runGoogleConsent } = screen;
  const { configured, connected } = status;
  // Covers just the basic services. A connection without email reading is therefore not called
  // incomplete, and "Grant missing access" does not ask for it.
  const missing = BASIC_GOOGLE_SERVICES.filter((service) => !status[service]);
  // Reads the status again after disconnecting and puts it into `screen.google`, so the card shows
  // what the server reports and not a guess. If disconnecting throws, the status is not read and
  // the old one stays.
  const disconnect = () =>
    screen.run('Could not disconnect Google', async () => {
      await disconnectGoogle(getToken);
      screen.google.put(await getGoogleStatus(getToken));
    });
  // A connected account can add what is missing or disconnect. Otherwise there are two ways to
  // connect, which differ in whether `gmail_read` is asked for, and both stay disabled until the
  // server is configured.
  const actions = connected ? (
    <>
      {missing.length > 0 && (
        <PrimaryButton disabled={busy} onClick={() => runGoogleConsent(missing)}>
          Grant missing access
        </PrimaryButton>
      )}
      <SecondaryButton
        title="Revokes all Google access: sending, Drive and reading email"
        disabled={busy}
        onClick={disconnect}
      >
        Disconnect
      </SecondaryButton>
    </>
  ) : (
    <>
      <PrimaryButton disabled={busy || !configured} onClick={() => runGoogleConsent(BASIC_GOOGLE_SERVICES)}>
        Connect: send & files
      </PrimaryButton>
      <SecondaryButton
        disabled={busy || !configured}
        onClick={() => runGoogleConsent([...BASIC_GOOGLE_SERVICES, 'gmail_read'])}
      >
        Connect with email reading
      </SecondaryButton>
    </>
  );
  // The note about the file picker appears only once Drive is granted, because before that there
  // is nothing to pick from. The one on what to allow appears only when connecting is possible but
  // has not been done.
  return (
    <IntegrationCard {...INTEGRATION_CATALOG.google} connected={connected} actions={actions}>
      {connected && (
        <>
          <IntegrationDetailRow
            icon={<MailIcon size={14} />}
            label="Account"
            value={status.email || 'Google account'}
          />
          <ul aria-label="Google access" className="flex flex-wrap gap-2">
            {GOOGLE_ACCESS_ITEMS.map(({ service, label }) => (
              <li key={service}>
                <StatusPill tone={status[service] ? 'success' : 'warning'}>
                  {status[service] ? <CheckIcon size={12} /> : <XIcon size={12} />}
                  {status[service] ? label : `${label} — not granted`}
                </StatusPill>
              </li>
            ))}
          </ul>
          <GmailReadingPanel screen={screen} status={status} getToken={getToken} />
        </>
      )}
      {!configured && <p>Google is not set up on the server yet.</p>}
      {status.drive && !status.picker_ready && <p>The file picker is not set up on the server yet.</p>}
      {configured && !connected && (
        <p>
          Choose what to allow: sending email and the Drive files you pick, or also reading your email to import bills,
          receipts and W-9s.
        </p>
      )}
    </IntegrationCard>
  );
}

function GmailReadingPanel({ screen: { busy, runGoogleConsent }, status, getToken }: GoogleCardProps) {
  const [isAsking, setIsAsking] = useState(false);
  const isOn = status.gmail_read;
  // Reading is an addition to an existing grant: with neither sending nor Drive, the button is
  // disabled and the text says what to grant first.
  const canAllow = status.gmail || status.drive;
  // Google can't take back one permission alone, so stopping means asking for consent again with
  // the basic services and without `gmail_read`. The callback passes the popup on to
  // `startStopGmailRead`, which starts this flow in place of the usual one. The question closes
  // first, so it isn't still open when the person comes back.
  function stopReading() {
    setIsAsking(false);
    runGoogleConsent(BASIC_GOOGLE_SERVICES, (popup) => startStopGmailRead(getToken, popup));
  }
  // The panel has three states: off, with a button to allow reading; on, with a button to stop and
  // the suggestions switch; and asking, where the question replaces both. The focus then goes to
  // "Keep reading email", so pressing Enter at once changes nothing.
  return (
    <section aria-label="Reading email" className="border-line border-t pt-4">
      <div className="flex flex-wrap items-start gap-3">
        <div className="min-w-0 flex-1 basis-64">
          <h3 className="font-medium text-ink">
            <span aria-hidden="true" className={isOn ? 'text-success' : 'text-ink-3'}>
              {isOn ? '✓' : '○'}
            </span>{' '}
            Read email and attachments — {isOn ? 'on' : 'off'}
          </h3>
          <p className="mt-0.5 max-w-xl">
            {canAllow
              ? 'Lets you import bills, receipts and W-9s from your inbox, and get suggestions from new email if you turn them on below. Plovrin keeps only what you import or approve.'
              : 'Grant sending or Drive first, then you can allow reading email.'}
          </p>
        </div>
        {!isOn && (
          <PrimaryButton disabled={busy || !canAllow} onClick={() => runGoogleConsent(['gmail_read'])}>
            Allow reading email
          </PrimaryButton>
        )}
        {isOn && !isAsking && (
          <SecondaryButton disabled={busy} onClick={() => setIsAsking(true)}>
            Stop reading email
          </SecondaryButton>
        )}
      </div>
      {isOn && !isAsking && <InboxScanToggle getToken={getToken} />}
      {isOn && isAsking && (
        <div role="alert" aria-label="Stop reading email" className="mt-3 rounded-md bg-warning-soft p-3 text-ink">
          Google can't take back only this permission, so Plovrin removes its Google access and sends you to Google once
          more to keep sending email and Drive.
          <div className="mt-3 flex flex-wrap gap-2">
            <PrimaryButton disabled={busy} onClick={stopReading}>
              Stop and reconnect Google
            </PrimaryButton>
            <SecondaryButton autoFocus disabled={busy} onClick={() => setIsAsking(false)}>
              Keep reading email
            </SecondaryButton>
          </div>
        </div>
      )}
    </section>
  );
}

/**
 * Mounted only while reading is on and the question is closed, so calling off the question mounts
 * it anew and reads the setting again.
 */
function InboxScanToggle({ getToken }: { getToken: TokenGetter }) {
  const scan = useLoad(() => getInboxScan(getToken), [getToken]);
  // This `busy` is separate from the one in `screen`, so saving the switch does not disable the
  // buttons of the card.
  const { busy, error, save } = useSaving();
  // Until the setting has been read, the switch shows off and can't be used, so nobody overwrites
  // a value they haven't seen. After a change it shows what the server answered, not what was
  // clicked. An error from saving is shown ahead of one from loading, and "Try again" appears only
  // for loading, as a failed save is repeated with the switch itself.
  return (
    <div className="-mx-4 mt-1 -mb-3">
      <ToggleRow
        quiet
        label="Suggest records from new email"
        detail={
          scan.value?.error ||
          'Plovrin reads new email and suggests bills, companies and contacts on Today. Nothing is added until you approve it.'
        }
        checked={scan.value?.enabled === true}
        disabled={busy || !scan.value}
        onChange={(enabled) => save(async () => scan.put(await setInboxScan(enabled, getToken)))}
      />
      {(error ?? scan.error) && (
        <p role="alert" className="px-4 pb-3 text-danger text-xs">
          {error ?? scan.error} {scan.error && <LinkButton onClick={scan.reload}>Try again</LinkButton>}
        </p>
      )}
    </div>
  );
}
