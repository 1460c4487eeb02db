import { FileButton } from '../../files/FileButton';
import { FileRow, FileRows } from '../../files/FileRow';
import { IconButton } from '../../kit/Button';
import { XIcon } from '../../kit/icons';
import { StatusPill } from '../../kit/StatusPill';
import { fileSizeLabel } from '../../lib/formats/file-sizes';
import { type EditorAttachment, linkDocument, linkedDocumentId, toPickedFile, workDocumentsOf } from './attachments';
import type { Editor } from './editor';

function markOf(entry: EditorAttachment) {
  if (linkedDocumentId(entry)) return 'Linked';
  if (entry.fromTemplate) return 'From template';
  return entry.file && 'Uploads on save';
}

export function SupportingFiles({ editor: { form, works, settings, change } }: { editor: Editor }) {
  const { attachments, templateFiles } = form;
  const documents = workDocumentsOf(works, form.workId);
  const add = (entries: EditorAttachment[]) => change((now) => ({ attachments: [...now.attachments, ...entries] }));
  const remove = (entry: EditorAttachment) =>
    change((now) => ({ attachments: now.attachments.filter((one) => one !== entry) }));

  return (
    <section aria-label="Supporting files" className="grid grid-cols-1 gap-3">
      <div>
        <h3 className="font-semibold text-base">Supporting files</h3>
        <p className="mt-1 text-ink-2 text-xs">
          Invoice PDF is always included when sending. A contract on a work is listed here only after this invoice is
          linked to that work. Upload packing slips, POs, and other docs anytime.
        </p>
      </div>
      {documents.length > 0 && (
        <fieldset className="flex min-w-0 flex-wrap gap-1.5">
          <legend className="mb-1.5 font-medium text-xs">From company docs</legend>
          {documents.map((document) => {
            const linked = attachments.find((entry) => linkedDocumentId(entry) === document.id);
            return (
              <button
                key={document.id}
                type="button"
                aria-pressed={linked !== undefined}
                onClick={() => (linked ? remove(linked) : add([linkDocument(document)]))}
                className="h-8 max-w-full truncate rounded-full border border-edge px-3 font-medium text-ink-2 text-xs transition-colors hover:bg-hover aria-pressed:border-accent aria-pressed:bg-accent-soft aria-pressed:text-accent-ink"
              >
                {linked ? 'Linked' : 'Link'} · {document.name}
              </button>
            );
          })}
        </fieldset>
      )}
      <div className="flex items-center gap-3">
        <FileButton label="Upload files" multiple onFiles={(files) => add(files.map(toPickedFile))} />
        <span className="text-ink-3 text-xs">Any file type</span>
      </div>
      {settings.areFilesUnknown && (
        <p className="text-ink-2 text-xs">The files of this invoice could not be listed. They stay attached.</p>
      )}
      {attachments.length + templateFiles.length > 0 && (
        <FileRows label="Attached files">
          {[...templateFiles, ...attachments].map((entry) => {
            const name =
              entry.name || documents.find(({ id }) => id === linkedDocumentId(entry))?.name || 'Client document';
            const mark = markOf(entry);
            return (
              <FileRow
                key={entry.id}
                name={name}
                badge={mark && <StatusPill>{mark}</StatusPill>}
                size={entry.size > 0 ? fileSizeLabel(entry.size) : undefined}
              >
                {!entry.fromTemplate && (
                  <IconButton name={`Remove ${name}`} className="size-6" onClick={() => remove(entry)}>
                    <XIcon size={14} />
                  </IconButton>
                )}
              </FileRow>
            );
          })}
        </FileRows>
      )}
    </section>
  );
}
