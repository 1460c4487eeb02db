import { useState } from 'react';
import { LinkButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { SegmentedControl } from '../../kit/fields/choices';
import { FormError, fieldClass } from '../../kit/fields/Field';
import { LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { fileSizeLabel } from '../../lib/formats/file-sizes';
import type { TokenGetter } from '../../lib/requests/api';
import { ApiError, describeApiError } from '../../lib/requests/api-error';
import { needsGoogle } from '../../lib/requests/reconnect';
import {
  type AttachmentKind,
  downloadGmailAttachment,
  type GmailAttachment,
  listGmailAttachments,
} from '../google-api';
import { receivedText, senderName, subjectText } from './mail-labels';
import { MailFailure, MailList, NoMail } from './mail-list';

const ATTACHMENT_KIND_TABS = [
  { id: 'bills', label: 'Bills & receipts' },
  { id: 'w9', label: 'W-9s' },
  { id: 'all', label: 'All attachments' },
] as const;

type Query = { kind: AttachmentKind; text: string; attempt: number };

const search = ({ kind, text }: Query, getToken: TokenGetter) =>
  listGmailAttachments(kind, text, getToken).catch((failure) => ({
    why: describeApiError(failure),
    lacksAccess: failure instanceof ApiError && (failure.code === 'gmail_read_off' || needsGoogle(failure.code)),
  }));

const keyOf = ({ message_id, attachment_id }: GmailAttachment) => `${message_id}/${attachment_id}`;

type GmailAttachmentSearchProps = {
  getToken: TokenGetter;
  onPick: (file: File) => void;
  onCancel: () => void;
  onOpenIntegrations?: () => void;
};

/** Finds an attachment in the person's Gmail and imports it as a file. */
export function GmailAttachmentSearch({ getToken, onPick, onCancel, onOpenIntegrations }: GmailAttachmentSearchProps) {
  const [typed, setTyped] = useState('');
  const [query, setQuery] = useState<Query>({ kind: 'bills', text: '', attempt: 0 });
  const { value: found, reload } = useLoad(() => search(query, getToken), [query, getToken]);
  const { busy, busyWith, error, save } = useSaving();

  /** The same query is asked again with its rows still shown. */
  const ask = (changes: Partial<Query>) => {
    const next = { ...query, ...changes };
    if (next.kind === query.kind && next.text === query.text && next.attempt === query.attempt) reload();
    else setQuery(next);
  };
  const submit = () => ask({ text: typed.trim() });
  const take = (row: GmailAttachment) =>
    save(async () => onPick(await downloadGmailAttachment(row, getToken)), keyOf(row));

  return (
    <section aria-label="Import from Gmail" className="flex flex-col gap-3">
      <div>
        <SegmentedControl options={ATTACHMENT_KIND_TABS} value={query.kind} onChange={(kind) => ask({ kind })} />
      </div>
      <form
        className="flex items-center gap-2"
        onSubmit={(event) => {
          event.preventDefault();
          submit();
        }}
      >
        <input
          type="search"
          aria-label="Search Gmail"
          placeholder="Vendor, sender or words in the email"
          maxLength={200}
          value={typed}
          onChange={(event) => setTyped(event.target.value)}
          className={`${fieldClass} min-w-0`}
        />
        <SecondaryButton onClick={submit} className="h-9">
          Search
        </SecondaryButton>
      </form>
      <div aria-live="polite">
        <Outcome
          found={found}
          busy={busy}
          busyWith={busyWith}
          onTake={take}
          onRetry={() => ask({ attempt: query.attempt + 1 })}
          onOpenIntegrations={onOpenIntegrations}
        />
      </div>
      <FormError>{error}</FormError>
      <LinkButton disabled={busy} onClick={onCancel} className="tap self-start text-xs">
        Back
      </LinkButton>
    </section>
  );
}

type OutcomeProps = {
  found?: Awaited<ReturnType<typeof search>> | null;
  busy: boolean;
  /** The key of the attachment that is being imported. */
  busyWith?: string;
  onTake: (row: GmailAttachment) => void;
  onRetry: () => void;
  onOpenIntegrations?: () => void;
};

/** What a search has found, or why it found nothing. */
function Outcome({ found, busy, busyWith, onTake, onRetry, onOpenIntegrations }: OutcomeProps) {
  if (!found) return <LoadingState label="Looking in your Gmail…" />;
  if ('why' in found) {
    if (!found.lacksAccess || !onOpenIntegrations) return <MailFailure why={found.why} onAction={onRetry} />;
    return <MailFailure why={found.why} action="Open Integrations" onAction={onOpenIntegrations} />;
  }
  if (found.attachments.length === 0) {
    return (
      <NoMail>No PDF, Word or image attachments found in the last year. Try another tab or different words.</NoMail>
    );
  }
  return (
    <MailList label="Attachments">
      {found.attachments.map((row) => {
        const isImporting = busyWith === keyOf(row);
        return (
          <li key={keyOf(row)} className="flex items-center gap-3 px-3 py-2">
            <div className="min-w-0 flex-1">
              <p className="font-medium [overflow-wrap:anywhere]">{row.filename}</p>
              <p className="truncate text-ink-2 text-xs">
                <bdi>{senderName(row.sender)}</bdi> · {subjectText(row.subject)}
              </p>
              <p className="figures text-ink-3 text-xs">
                {receivedText(row.received_at)} · {fileSizeLabel(row.size)}
              </p>
            </div>
            <PrimaryButton size="sm" className="tap" busy={isImporting} disabled={busy} onClick={() => onTake(row)}>
              {isImporting ? 'Importing…' : 'Import'} <span className="sr-only">{row.filename}</span>
            </PrimaryButton>
          </li>
        );
      })}
    </MailList>
  );
}
