import { useRef } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { ChevronRightIcon } from '../../kit/icons';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { LoadingState } from '../../kit/states';
import { type Load, useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { isolate } from '../../lib/formats/names';
import { pluralize } from '../../lib/formats/plural';
import type { TokenGetter } from '../../lib/requests/api';
import { type GmailMessage, listGmailMessages } from '../google-api';
import { AttachmentChoice } from './AttachmentChoice';
import { receivedText, senderName, subjectText } from './mail-labels';
import { MailFailure, MailList, NoMail } from './mail-list';
import { useAttachments } from './use-attachments';

const MOST_MESSAGES = 100;

type GmailAttachmentPickerProps = {
  getToken: TokenGetter;
  /** Whether only the first selected file is taken. */
  readsOne?: boolean;
  onPick: (files: File[]) => void;
  onCancel: () => void;
};

/** A dialog in two steps: choose a recent e-mail, then the attachments to take from it. */
export function GmailAttachmentPicker({ getToken, readsOne, onPick, onCancel }: GmailAttachmentPickerProps) {
  const messages = useLoad(async () => (await listGmailMessages(getToken, MOST_MESSAGES)).messages, [getToken]);
  const attachments = useAttachments(getToken);
  const { isOpen, selected, preview, previewError } = attachments;
  const taken = readsOne ? selected.slice(0, 1) : selected;
  const leftOut = selected.slice(taken.length).map(({ filename }) => isolate(filename));
  const { busy, error, setError, save } = useSaving();
  const body = useRef<HTMLDivElement>(null);

  const open = (messageId: string | null) => {
    setError(null);
    attachments.open(messageId);
    // The pressed button goes away with its step, and would take the focus with it.
    body.current?.focus();
  };
  const extract = () => save(async () => onPick(await attachments.download(taken)));

  return (
    <Dialog
      title={isOpen ? 'Choose attachments' : 'Read from email'}
      detail={
        isOpen
          ? 'Select one or more documents from this email to extract.'
          : 'Pick from your 100 most recent emails. We’ll list its attachments next.'
      }
      size={preview ? 'lg' : 'md'}
      busy={busy}
      onClose={onCancel}
      footer={
        <>
          {isOpen && (
            <SecondaryButton disabled={busy} onClick={() => open(null)} className="mr-auto">
              Back
            </SecondaryButton>
          )}
          <SecondaryButton disabled={busy} onClick={onCancel}>
            Cancel
          </SecondaryButton>
          {isOpen && (
            <PrimaryButton busy={busy} disabled={taken.length === 0} onClick={extract}>
              {busy ? 'Importing…' : `Extract ${pluralize(taken.length, 'file')}`}
            </PrimaryButton>
          )}
        </>
      }
    >
      <div ref={body} tabIndex={-1} className="flex flex-col gap-3 outline-none">
        {isOpen ? (
          <AttachmentChoice attachments={attachments} disabled={busy} />
        ) : (
          <RecentMessages messages={messages} onOpen={open} />
        )}
        {/* It is there from the start, or its text would not be read out. Empty, it takes no room. */}
        <p role="status" className="text-ink-2 text-xs [overflow-wrap:anywhere] empty:-mt-3">
          {leftOut.length > 0 &&
            `Only ${isolate(taken[0]?.filename ?? '')} will be read. Left out: ${leftOut.join(', ')}.`}
        </p>
        <FormError>{previewError}</FormError>
        <FormError>{error}</FormError>
      </div>
    </Dialog>
  );
}

function RecentMessages({ messages, onOpen }: { messages: Load<GmailMessage[]>; onOpen: (id: string) => void }) {
  const { value: rows, error, reload } = messages;
  if (error) return <MailFailure why={error} onAction={reload} />;
  if (!rows) return <LoadingState label="Loading recent emails…" />;
  if (rows.length === 0) return <NoMail>No recent emails found.</NoMail>;
  return (
    <>
      <MailList label="Recent emails">
        {rows.map(({ message_id, subject, sender, received_at, attachment_count: count }) => (
          <li key={message_id}>
            <button
              type="button"
              onClick={() => onOpen(message_id)}
              className="-outline-offset-2 flex w-full items-center gap-3 px-3 py-2 text-left hover:bg-hover"
            >
              <span className="min-w-0 flex-1 [overflow-wrap:anywhere]">
                <span className="line-clamp-2 font-medium">{subjectText(subject)}</span>
                <span className="block text-ink-2 text-xs">
                  <bdi>{senderName(sender)}</bdi> ·{' '}
                  <span className="whitespace-nowrap">{receivedText(received_at)} ·</span>{' '}
                  <span className="whitespace-nowrap">
                    {count > 0 ? pluralize(count, 'importable file') : 'no importable files'}
                  </span>
                </span>
              </span>
              <ChevronRightIcon size={14} className="shrink-0 text-ink-3" />
            </button>
          </li>
        ))}
      </MailList>
      <p className="text-ink-3 text-xs">
        Showing {pluralize(rows.length, 'recent email')}
        {rows.length >= MOST_MESSAGES && ' (max 100)'}.
      </p>
    </>
  );
}
