/*
 * Runs the dialog from opening the files to sending the request. `usePreparation` supplies the
 * opened request, the draft, its edits and the sending; `useDocumentPages` supplies the page
 * images. The same `draft` and `onEdit` go to the field view and the recipients panel, so both
 * work on one state, while the email preview only reads it. Until both request and draft exist,
 * `NotOpened` takes their place. `signingLink` decides what is shown after sending: undefined
 * means not sent, an empty string sent without a link to show, and other text a link to pass on.
 */
import { useId, useRef, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import type { MeRecord } from '../../auth/me';
import { LinkButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { SegmentedControl } from '../../kit/fields/choices';
import { FormError } from '../../kit/fields/Field';
import { SendIcon } from '../../kit/icons';
import { Note } from '../../kit/Note';
import { Layer } from '../../kit/pop-ups/Layer';
import { FailedState, LoadingState } from '../../kit/states';
import { askToLeave } from '../../kit/use-unsaved';
import { isSafeLink } from '../../lib/untrusted/safe-link';
import { signaturePageImage } from '../signature-api';
import type { SignatureRequestIntent } from '../signature-contexts';
import { useDocumentPages } from '../use-document-pages';
import { set } from './draft';
import { FieldsView } from './FieldsView';
import { RecipientsPanel } from './RecipientsPanel';
import { SignatureEmailPreview } from './SignatureEmailPreview';
import { ccListOf } from './sending';
import { type PreparationEvents, usePreparation } from './use-preparation';

/**
 * The order matters: `otherView` picks the entry by its position.
 */
const VIEWS = [
  { id: 'fields', label: 'Place fields' },
  { id: 'email', label: 'Preview email' },
] as const;

/**
 * Works out how the sender appears in the email. Without a signed-in record the address and
 * organization are empty and the name is "A teammate"; an empty display name gives way to the
 * email address.
 */
function senderOf(me: MeRecord | null) {
  const { user, organizations = [] } = me ?? {};
  // If no organization matches the user's own id, the first in the list is taken. An empty list
  // leaves this undefined, which becomes an empty name below.
  const organization = organizations.find(({ id }) => id === user?.organization_id) ?? organizations[0];
  return {
    ownEmail: user?.email.trim() ?? '',
    sender: (user?.display_name || user?.email)?.trim() || 'A teammate',
    organization: organization?.name.trim() ?? '',
  };
}

/** The full-window layer in which stored files or invoices become a signature request. */
export function SignaturePrepare(props: SignatureRequestIntent & PreparationEvents) {
  // The callbacks are taken out, so that `intent` holds just what describes the request.
  const { onClose, onSent, onSending, ...intent } = props;
  const { me, getToken } = useAuth();
  const { ownEmail, sender, organization } = senderOf(me);
  const preparation = usePreparation(intent, ownEmail, { onClose, onSent, onSending });
  const { opening, draft, isChanged, onEdit, addSigner, send, isSending, error, signingLink } = preparation;
  const request = opening.value;
  // Asks for no documents until the request has been opened. The check inside the callback covers
  // a missing request or token getter, for which it answers with an empty string instead of
  // calling the server.
  const pages = useDocumentPages(request?.documents ?? [], async (documentId, page) =>
    request && getToken ? signaturePageImage({ requestId: request.id, documentId, page }, getToken) : '',
  );
  const [view, setView] = useState<'fields' | 'email'>('fields');
  const otherView = VIEWS[view === 'fields' ? 1 : 0];
  const titleId = useId();
  // The intent's name serves only until the draft exists. After that the draft counts alone, so
  // clearing the field also clears the heading.
  const batchName = (draft ?? intent).batchName?.trim();
  // Compared with undefined because an empty link also means sent; a truthiness test would enable
  // the Send button again.
  const isSent = signingLink !== undefined;
  // After sending there is nothing left to lose, so closing no longer asks, even if the draft
  // differs from what was opened.
  const isUnsaved = isChanged && !isSent;
  const sendLabel = isSent ? 'Sent' : 'Send';

  /** On a phone both views scroll in one box, and each begins at its top. */
  const body = useRef<HTMLDivElement>(null);
  // The scroll box stays mounted while its content changes, so it would otherwise keep the old
  // position. It doesn't exist while the documents load, hence the optional call.
  function show(next: typeof view) {
    setView(next);
    body.current?.scrollTo(0, 0);
  }

  // Goes back one step at a time: from the preview of an unsent draft to the fields, and from
  // there out of the dialog. With unsaved changes it closes only if the sender agrees to leave;
  // once sent, it closes straight from either view.
  async function goBack() {
    if (draft && view === 'email' && !isSent) return show('fields');
    if (!isUnsaved || (await askToLeave())) onClose();
  }

  // In the preview's props `cc` must follow `{...draft}`, because the draft holds the typed string
  // and the preview needs the list. The view switch is hidden on narrow screens, where the button
  // passed to the panel as a child replaces it. A link that fails `isSafeLink` gets no `href`, but
  // its text can still be copied.
  return (
    <Layer
      modal
      onClose={onClose}
      // Closing would discard all that was placed and typed.
      onEscape={() => onEdit(set({ selectedKey: undefined }))}
      isUnsaved={isUnsaved}
      busy={isSending}
      firstFocus={(root) => root}
      role="dialog"
      aria-modal="true"
      aria-labelledby={titleId}
      tabIndex={-1}
      className="fixed inset-0 z-dialog flex animate-fade flex-col bg-panel pt-[env(safe-area-inset-top)] pb-[env(safe-area-inset-bottom)] text-ink text-sm outline-none"
    >
      <div className="flex shrink-0 items-center gap-2 border-line border-b px-4 py-2">
        <div className="min-w-0 flex-1">
          <h2 id={titleId} className="font-semibold text-lg">
            Send for e-signature
          </h2>
          <p className="line-clamp-2 text-ink-2 text-xs [overflow-wrap:anywhere] sm:line-clamp-1">
            {batchName
              ? `Batch: ${batchName} · Place fields, then preview the email.`
              : 'Place fields, then preview the email before you send it.'}
          </p>
        </div>
        <div className="mr-2 max-sm:hidden">
          <SegmentedControl options={VIEWS} value={view} onChange={show} />
        </div>
        <SecondaryButton disabled={isSending} onClick={goBack}>
          Back
        </SecondaryButton>
        <PrimaryButton busy={isSending} disabled={!request || isSent} onClick={send}>
          <SendIcon size={14} />
          {isSending ? 'Sending…' : sendLabel}
        </PrimaryButton>
      </div>
      {(error || pages.error || isSent) && (
        <div className="shrink-0 border-line border-b px-4 py-2">
          <FormError>{error}</FormError>
          {pages.error && (
            <FormError>
              {pages.error} <LinkButton onClick={pages.retry}>Try again</LinkButton>
            </FormError>
          )}
          {signingLink === '' && (
            <Note tone="warning">
              Not everybody got the email. “Resend” at each recipient, on the document’s page, gives the link to pass
              on.
            </Note>
          )}
          {signingLink && (
            <Note tone="warning">
              The email could not be sent. Copy this link for the signer:{' '}
              <a
                href={isSafeLink(signingLink) ? signingLink : undefined}
                target="_blank"
                rel="noreferrer"
                className="font-medium text-accent-ink underline"
              >
                {signingLink}
              </a>
            </Note>
          )}
        </div>
      )}
      {request && draft ? (
        <div ref={body} className="min-h-0 flex-1 overscroll-contain max-md:overflow-y-auto md:flex">
          {view === 'fields' ? (
            <FieldsView draft={draft} onEdit={onEdit} imageOf={pages.imageOf} documents={request.documents} />
          ) : (
            <div className="min-w-0 flex-1 bg-sunken p-4 md:overflow-y-auto lg:p-6">
              <SignatureEmailPreview
                {...draft}
                signingLink={signingLink}
                sender={sender}
                organization={organization}
                cc={ccListOf(draft, ownEmail)}
                documents={request.documents}
              />
            </div>
          )}
          <RecipientsPanel draft={draft} onEdit={onEdit} ownEmail={ownEmail} onAddSigner={addSigner}>
            <SecondaryButton className="sm:hidden" onClick={() => show(otherView.id)}>
              {otherView.label}
            </SecondaryButton>
          </RecipientsPanel>
        </div>
      ) : (
        <NotOpened why={opening.error} onRetry={opening.reload} />
      )}
    </Layer>
  );
}

function NotOpened({ why, onRetry }: { why: string | null; onRetry: () => void }) {
  // No error means that opening is still under way, including the moment when the request has
  // arrived but the draft has not.
  if (!why) return <LoadingState label="Reading the documents…" />;
  return (
    <div role="alert" className="p-6">
      <FailedState title="The documents could not be prepared" why={why} onRetry={onRetry} />
    </div>
  );
}
