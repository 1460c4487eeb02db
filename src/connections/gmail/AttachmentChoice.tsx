import { Picture } from '../../files/Picture';
import { LinkButton } from '../../kit/Button';
import { TickBox } from '../../kit/fields/TickBox';
import { LoadingState } from '../../kit/states';
import { fileSizeLabel } from '../../lib/formats/file-sizes';
import type { GmailAttachment } from '../google-api';
import { MailFailure, MailList, NoMail } from './mail-list';
import { type Attachments, isPdfAttachment, isPreviewableAttachment } from './use-attachments';

type AttachmentChoiceProps = { attachments: Attachments; disabled: boolean };

/** The attachments of one message to tick, beside the preview of one of them. */
export function AttachmentChoice({ attachments, disabled }: AttachmentChoiceProps) {
  const { rows, listError, reload, preview, loadingPreview, showPreview } = attachments;
  if (listError) return <MailFailure why={listError} onAction={reload} />;
  if (!rows) return <LoadingState label="Loading attachments…" />;
  if (rows.length === 0) return <NoMail>No importable attachments on this email.</NoMail>;
  return (
    <div className={`grid grid-cols-1 items-start gap-3 ${preview ? 'md:grid-cols-[17rem_minmax(0,1fr)]' : ''}`}>
      <MailList label="Attachments">
        {rows.map((row) => (
          <AttachmentRow key={row.attachment_id} row={row} attachments={attachments} disabled={disabled} />
        ))}
      </MailList>
      {preview ? (
        <div className="flex h-80 flex-col overflow-hidden rounded-lg border border-line bg-sunken md:h-120">
          <div className="flex items-center gap-3 border-line border-b bg-panel px-3 py-2">
            <p title={preview.row.filename} className="min-w-0 flex-1 truncate font-medium">
              {preview.row.filename}
            </p>
            <LinkButton onClick={() => showPreview(null)} className="tap text-xs">
              Hide
            </LinkButton>
          </div>
          {isPdfAttachment(preview.row) ? (
            <iframe title={preview.row.filename} src={preview.address} className="min-h-0 w-full flex-1" />
          ) : (
            <Picture
              src={preview.address}
              alt={preview.row.filename}
              className="min-h-0 flex-1 object-scale-down p-3"
            />
          )}
        </div>
      ) : (
        loadingPreview && <LoadingState label="Loading preview…" />
      )}
    </div>
  );
}

function AttachmentRow({ row, attachments, disabled }: AttachmentChoiceProps & { row: GmailAttachment }) {
  const { selected, select, preview, loadingPreview, showPreview } = attachments;
  const isShown = preview?.row === row;
  let previewLabel = isShown ? 'Showing preview' : 'Preview';
  if (loadingPreview === row) previewLabel = 'Loading…';
  return (
    <li className={`flex items-center gap-3 px-3 py-2 ${isShown ? 'bg-accent-soft/60' : ''}`}>
      <label className="flex min-w-0 flex-1 items-center gap-3">
        <TickBox
          name={`Select ${row.filename}`}
          checked={selected.includes(row)}
          disabled={disabled}
          onChange={(isOn) => select(row, isOn)}
        />
        <span className="min-w-0">
          <span className="block font-medium [overflow-wrap:anywhere]">{row.filename}</span>
          <span className="figures block text-ink-2 text-xs">{fileSizeLabel(row.size)}</span>
        </span>
      </label>
      {isPreviewableAttachment(row) ? (
        <LinkButton disabled={disabled} onClick={() => showPreview(row)} className="tap shrink-0 text-xs">
          {previewLabel}
        </LinkButton>
      ) : (
        <span className="shrink-0 text-ink-3 text-xs">No preview</span>
      )}
    </li>
  );
}
