/*
 * Opens the campaign whose id is in the address and lets an admin edit, schedule, send, duplicate
 * or delete it. The page loads the issue, then hands it to `CampaignEditor`, where `useCampaign`
 * holds the state that the tabs, the buttons and the recipients dialog share. The issue's status
 * decides whether the text can be edited and which buttons are offered.
 */
import { useEffect, useRef } from 'react';
import { useLocation } from 'react-router';
import { DeleteButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError, TextField } from '../../kit/fields/Field';
import { focusLandmark, isFocusLost } from '../../kit/focus';
import { LoadFailure } from '../../kit/LoadFailure';
import { Note } from '../../kit/Note';
import { LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { formatDateTimeWithZone } from '../../lib/formats/dates';
import type { TokenGetter } from '../../lib/requests/api';
import { fetchNewsletterIssue, type NewsletterIssue } from '../../newsletter/newsletter-api';
import { ADMIN } from '../../site-frame/admin-addresses';
import { Link } from '../../site-frame/Link';
import { AdminShell } from '../AdminShell';
import { CONSOLE_PAGES } from '../console-pages';
import type { ScreenProps } from '../screen-props';
import { CampaignTabs } from './CampaignTabs';
import { isTextEditable, statusLine } from './campaign';
import { RecipientsDialog } from './RecipientsDialog';
import { type Campaign, useCampaign } from './use-campaign';

/**
 * Shared by the loading page and the editor, so the heading and the way back are there even when
 * the campaign can't be loaded. The editor puts the subject in place of the title once there is
 * one.
 */
const FRAME = {
  ...CONSOLE_PAGES.issue.heading,
  breadcrumb: (
    <Link to={ADMIN.issues} className="tap text-ink-2 hover:text-ink">
      ← Campaigns
    </Link>
  ),
};

export function NewsletterIssueEditPage({ getToken, guarded }: ScreenProps) {
  // Takes the digits that end the path, with or without a last slash: `/issues/42/` gives "42".
  // For `/issues/42a` there is no match and `id` is undefined.
  const id = /\/(\d+)\/?$/.exec(useLocation().pathname)?.[1];
  const load = () => guarded(fetchNewsletterIssue(Number(id), getToken));
  // Without an id there is no loader to run, so no request goes out for `NaN` and the page says
  // that the address has no campaign.
  const { value, error, loading, reload } = useLoad(id ? load : null, [id, getToken]);
  // The value is checked first, so an editor with a loaded campaign is not swapped for a loading
  // or error message.
  if (value) return <CampaignEditor loaded={value} getToken={getToken} />;
  return (
    <AdminShell {...FRAME}>
      {!id && <FormError>There is no campaign at this address.</FormError>}
      {loading && <LoadingState label="Loading…" />}
      {error && <LoadFailure onRetry={reload}>{error}</LoadFailure>}
    </AdminShell>
  );
}

function CampaignEditor({ loaded, getToken }: { loaded: NewsletterIssue; getToken: TokenGetter }) {
  const campaign = useCampaign(loaded, getToken);
  const { issue, choosing, confirmed, busy, message, error, actions } = campaign;
  const outcome = useRef<HTMLDivElement>(null);
  // An action that changes the status takes its own button away. The focus then goes on to the outcome.
  useEffect(() => {
    // Waits until the action is over and the dialog is closed. Focus moves only if it was lost, so
    // someone who is typing elsewhere isn't pulled away.
    if (message && !busy && !choosing && outcome.current && isFocusLost()) focusLandmark(outcome.current);
  }, [message, busy, choosing]);
  return (
    <AdminShell
      {...FRAME}
      title={issue.subject || FRAME.title}
      description={statusLine(issue)}
      actions={<CampaignButtons campaign={campaign} />}
    >
      {issue.status === 'scheduled' && issue.scheduled_at && (
        <Note tone="warning">
          Scheduled for {formatDateTimeWithZone(issue.scheduled_at)}. Content is locked — cancel the schedule to edit,
          or release now to send immediately.
        </Note>
      )}
      <TextField
        label="Subject"
        value={campaign.text.subject}
        disabled={!isTextEditable(issue)}
        onChange={(event) => campaign.setSubject(event.target.value)}
      />
      <CampaignTabs campaign={campaign} getToken={getToken} />
      {/* The outcome sticks to the window's foot: below a long body, nobody would see it. */}
      <div ref={outcome} className="sticky bottom-4 z-sticky grid gap-2 outline-none">
        {message && <Note>{message}</Note>}
        {!choosing && <FormError>{error}</FormError>}
      </div>
      {choosing && (
        <RecipientsDialog
          mode={choosing}
          confirmed={confirmed}
          issue={issue}
          getToken={getToken}
          busy={busy}
          error={error}
          onClose={actions.endChoosing}
          onConfirm={actions.confirmRecipients}
        />
      )}
    </AdminShell>
  );
}

/**
 * Puts together the buttons that fit the current status. Duplicate and Delete are offered in each
 * status, and all of them are disabled while an action runs.
 */
function CampaignButtons({ campaign: { issue, busy, actions } }: { campaign: Campaign }) {
  // The click is wrapped so that the action is called without the event as an argument. The label
  // is also the key, so two buttons of one status can't have the same label.
  const button = (label: string, onClick: () => void, Button = SecondaryButton) => (
    <Button key={label} disabled={busy} onClick={() => onClick()}>
      {label}
    </Button>
  );
  const save = button('Save', actions.saveText);
  const resend = button('Resend', () => actions.choose('resend'), PrimaryButton);
  // Only a draft can be scheduled, and a scheduled issue must be released or have its schedule
  // cancelled. A failed one can retry the failed recipients or choose recipients for a resend.
  const byStatus = {
    draft: [
      button('Save draft', actions.saveText),
      button('Schedule…', () => actions.choose('schedule')),
      button('Release', () => actions.choose('release'), PrimaryButton),
    ],
    scheduled: [
      button('Cancel schedule', actions.cancelSchedule),
      button('Release now', actions.releaseNow, PrimaryButton),
    ],
    sending: [button('Cancel remaining', actions.cancelRemaining)],
    sent: [save, resend],
    failed: [save, button('Retry failed', actions.retryFailed), resend],
    cancelled: [save, resend],
  };
  // A status without an entry here still gets Duplicate and Delete. `Object.hasOwn` keeps names
  // that objects inherit from passing as a status.
  return (
    <>
      {Object.hasOwn(byStatus, issue.status) && byStatus[issue.status]}
      {button('Duplicate', actions.duplicate)}
      <DeleteButton disabled={busy} onClick={actions.remove} />
    </>
  );
}
