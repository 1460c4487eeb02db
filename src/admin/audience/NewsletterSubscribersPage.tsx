/*
 * Runs the newsletter's audience page: invite links, subscribers, the MailerSend sync and the CSV
 * export. The page owns both loads, the status filter and the two messages, and passes rows and
 * handlers down to the panels. Writes go through `change`, which reloads both lists after a
 * success. The outcome of a write is shown in `info` and a failure in `saving.error`.
 */
import { useState } from 'react';
import { SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { LoadFailure } from '../../kit/LoadFailure';
import { Note } from '../../kit/Note';
import { askConfirm } from '../../kit/pop-ups/ask';
import { LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { useUnseenWrites } from '../../kit/use-unseen-writes';
import { copyText } from '../../lib/device/copy-text';
import { withStop } from '../../lib/formats/full-stop';
import { describeApiError } from '../../lib/requests/api-error';
import {
  addNewsletterSubscriber,
  createNewsletterInvite,
  downloadNewsletterCsv,
  fetchNewsletterInvites,
  fetchNewsletterSubscribers,
  forceUnsubscribeSubscriber,
  type NewsletterInvite,
  type NewsletterSubscriber,
  revokeNewsletterInvite,
  syncMailersendUnsubscribes,
} from '../../newsletter/newsletter-api';
import { AdminShell } from '../AdminShell';
import { CONSOLE_PAGES } from '../console-pages';
import type { ScreenProps } from '../screen-props';
import { SignupLinks } from './SignupLinks';
import { Subscribers } from './Subscribers';

export function NewsletterSubscribersPage({ getToken, guarded }: ScreenProps) {
  const [status, setStatus] = useState('');
  const [info, setInfo] = useState('');
  // `status` is a dependency, so picking another filter loads the subscribers again, while the
  // invites stay as they are.
  const subscribers = useLoad(() => guarded(fetchNewsletterSubscribers(getToken, status)), [getToken, status]);
  const invites = useLoad(() => guarded(fetchNewsletterInvites(getToken)), [getToken]);
  useUnseenWrites(invites.reload);
  const saving = useSaving();
  // Loads count as busy too, so the write buttons are also disabled while either list is being
  // read.
  const busy = saving.busy || subscribers.loading || invites.loading;
  // One failed load is enough to replace both panels, and the retry then reloads both lists. If
  // both fail, the subscribers' error is the one shown.
  const loadError = subscribers.error ?? invites.error;

  function reload() {
    subscribers.reload();
    invites.reload();
  }
  // The reload stands after the awaited send, so a rejected send skips it and the failure goes to
  // `saving.save`. The result of the save is returned because `LineForm` needs it to decide
  // whether to empty its field.
  const change = (send: () => Promise<unknown>) =>
    saving.save(async () => {
      await send();
      reload();
    });

  async function copy(address: string) {
    const isCopied = await copyText(address);
    // Both messages are set each time, so a success takes away an old error and a failure takes
    // away an old "Copied.".
    setInfo(isCopied ? 'Copied.' : '');
    saving.setError(isCopied ? null : 'Could not copy — select the URL and copy it yourself.');
  }
  const invite = (label: string) =>
    change(async () => {
      // Cleared before the request, so that if it fails, the outcome of an earlier action doesn't
      // stand beside the new error.
      setInfo('');
      // The label is optional. Without one the body is `{}`, not a label with no text.
      const { signup_url } = await createNewsletterInvite(label ? { label } : {}, getToken);
      setInfo(signup_url ? `Invite created: ${signup_url}` : 'Invite created.');
    });
  const add = (email: string) =>
    change(async () => {
      setInfo('');
      await addNewsletterSubscriber(email, getToken);
      setInfo('Confirmation email sent (if the address can receive mail).');
    });
  const sync = () =>
    change(async () => {
      setInfo('');
      const { updated, skipped, checked } = await syncMailersendUnsubscribes(getToken);
      setInfo(`Synced MailerSend unsubscribes: ${updated} updated, ${skipped} skipped (${checked} checked).`);
    });
  async function revoke({ id }: NewsletterInvite) {
    const isSure = await askConfirm({
      title: 'Revoke this invite link?',
      message: 'The link will stop working.',
      confirmLabel: 'Revoke',
    });
    // Nothing is sent unless the admin confirms. The revoked link then comes back with the
    // reloaded invites.
    if (isSure) await change(() => revokeNewsletterInvite(id, getToken));
  }
  async function unsubscribe({ id, email }: NewsletterSubscriber) {
    const isSure = await askConfirm({
      title: `Unsubscribe ${email}?`,
      message: 'They will stop receiving the newsletter.',
      confirmLabel: 'Unsubscribe',
    });
    if (isSure) await change(() => forceUnsubscribeSubscriber(id, getToken));
  }
  // Goes around `change`, as an export alters nothing and needs no reload. It therefore catches
  // its own failure and puts it in the error that the writes use.
  const exportCsv = () =>
    downloadNewsletterCsv(getToken).catch((failure) => saving.setError(describeApiError(failure)));

  return (
    <AdminShell
      {...CONSOLE_PAGES.subscribers.heading}
      actions={
        <>
          <SecondaryButton disabled={busy} onClick={sync}>
            Sync MailerSend
          </SecondaryButton>
          <SecondaryButton onClick={exportCsv}>Export CSV</SecondaryButton>
        </>
      }
    >
      {info && <Note role="alert">{info}</Note>}
      <FormError>{saving.error}</FormError>
      {loadError ? (
        <LoadFailure onRetry={reload}>Could not load subscribers: {withStop(loadError)}</LoadFailure>
      ) : invites.value ? (
        <>
          <SignupLinks invites={invites.value} busy={busy} onCopy={copy} onCreate={invite} onRevoke={revoke} />
          <Subscribers
            rows={subscribers.value}
            status={status}
            onStatus={setStatus}
            busy={busy}
            onAdd={add}
            onUnsubscribe={unsubscribe}
          />
        </>
      ) : (
        <LoadingState label="Loading…" />
      )}
    </AdminShell>
  );
}
