/*
 * Lists the files of a mail as rows that toggle, and previews the selected one below them. The
 * MIME type steers the work: it is sorted into a kind, and the kind picks the badge's colour,
 * whether a preview is possible and what is fetched for it. A spreadsheet comes from the server as
 * rows and is drawn as a table, while pictures and PDFs are downloaded and shown through an object
 * address. Opening a file in a new tab is a separate path with its own fetch, so it is offered
 * even where no preview is possible.
 */
import { useState } from 'react';
import { canFramePdf } from '../../../files/local-file';
import { Picture } from '../../../files/Picture';
import { SecondaryButton } from '../../../kit/Button';
import { FormError } from '../../../kit/fields/Field';
import { ExternalLinkIcon, PaperclipIcon } from '../../../kit/icons';
import { LoadFailure } from '../../../kit/LoadFailure';
import { LoadingState } from '../../../kit/states';
import { useLoad } from '../../../kit/use-load';
import { useSaving } from '../../../kit/use-saving';
import { openWhenReady } from '../../../lib/device/open-external';
import { documentSizeLabel } from '../../../lib/formats/file-sizes';
import { isolate } from '../../../lib/formats/names';
import { pluralize } from '../../../lib/formats/plural';
import type { TokenGetter } from '../../../lib/requests/api';
import { objectAddress, shownTypeOf } from '../../../lib/untrusted/object-address';
import {
  type AttachmentTable,
  fetchSuggestionAttachment,
  getAttachmentTable,
  type SuggestionAttachment,
} from '../inbox-api';

/**
 * What a component needs, besides the file, to fetch an attachment from the server.
 */
type Source = { suggestionId: number; getToken: TokenGetter };

/**
 * Sorts a MIME type into one of four kinds. A type that contains "spreadsheetml" or is the older
 * Excel type becomes 'sheet', while "text/csv" and an empty type both end as 'none'.
 */
function previewKindOfMime(type: string) {
  if (type.startsWith('image/')) return 'image';
  if (type === 'application/pdf') return 'pdf';
  return type.includes('spreadsheetml') || type === 'application/vnd.ms-excel' ? 'sheet' : 'none';
}

/** The files of a mail, one of them previewed at a time. */
export function Attachments({ files, suggestionId, getToken }: Source & { files: SuggestionAttachment[] }) {
  // Rows are compared with the selection by object identity, so the same file objects must come in
  // on each render. `EmailView` filters its list anew each time, but passes on the same objects.
  const [selected, setSelected] = useState<SuggestionAttachment | null>(null);
  const { busy, error, save } = useSaving();
  // The fetch is handed over as a function that has not started yet, so `openWhenReady` decides
  // when it runs. Running it inside `save` gives the button its busy state and puts a failure
  // under the list.
  const openInTab = (file: SuggestionAttachment) =>
    save(() => openWhenReady(() => fetchSuggestionAttachment(suggestionId, file, getToken), file.filename));
  return (
    <section aria-label="Attachments" className="space-y-2">
      <p className="flex items-center gap-1.5 text-ink-2 text-xs">
        <PaperclipIcon size={14} />
        {pluralize(files.length, 'attachment')}
      </p>
      <div className="divide-y divide-line overflow-clip rounded-lg border border-line bg-panel">
        {files.map((file) => (
          <button
            key={file.part_id}
            type="button"
            aria-pressed={file === selected}
            onClick={() => setSelected(file === selected ? null : file)}
            className="-outline-offset-2 flex h-11 w-full items-center gap-3 px-3 text-left transition-colors hover:bg-hover aria-pressed:bg-accent-soft/60"
          >
            <FileTypeBadge file={file} />
            <span className="min-w-0 flex-1 truncate font-medium">{isolate(file.filename)}</span>
            <span className="figures shrink-0 text-ink-2 text-xs">{documentSizeLabel(file.size)}</span>
            <span className="w-12 shrink-0 text-right font-medium text-accent-ink text-xs">
              {file === selected ? 'Hide' : 'Preview'}
            </span>
          </button>
        ))}
        {selected && (
          <div className="space-y-3 p-3">
            <div className="flex items-center justify-between gap-3">
              <p className="truncate text-ink-2 text-xs">{isolate(selected.filename)}</p>
              <SecondaryButton size="sm" className="tap" busy={busy} onClick={() => openInTab(selected)}>
                <ExternalLinkIcon size={12} />
                Open in new tab
              </SecondaryButton>
            </div>
            <AttachmentPreview file={selected} suggestionId={suggestionId} getToken={getToken} />
          </div>
        )}
      </div>
      <FormError>{error}</FormError>
    </section>
  );
}

/**
 * Needs a key for each kind that `previewKindOfMime` can return, because the badge looks its
 * colours up without a fallback.
 */
const TINTS = {
  pdf: 'bg-danger-soft text-danger',
  sheet: 'bg-success-soft text-success',
  image: 'bg-info-soft text-info',
  none: 'bg-indigo-soft text-indigo',
};

/**
 * The colour follows the MIME type but the letters follow the file name, so the two can disagree.
 * "report.final.xlsx" gives "XLSX", a name without a dot such as "README" gives "READ", and an
 * empty name or one that ends in a dot gives "FILE".
 */
const FileTypeBadge = ({ file: { filename, mime_type } }: { file: SuggestionAttachment }) => (
  <span
    className={`grid h-6 w-10 shrink-0 place-items-center rounded-sm font-semibold text-2xs ${TINTS[previewKindOfMime(mime_type)]}`}
  >
    {filename.split('.').at(-1)?.slice(0, 4).toUpperCase() || 'FILE'}
  </span>
);

/**
 * Whether a PDF can be shown depends on the device and not on the file. A sheet passes at once,
 * since the server does the reading and the browser only draws rows.
 */
function canPreview({ mime_type }: SuggestionAttachment) {
  const kind = previewKindOfMime(mime_type);
  if (kind === 'pdf') return canFramePdf();
  // A picture that could carry a script, such as an SVG, gets no address that shows it.
  if (kind === 'image') return shownTypeOf({ type: mime_type }) !== null;
  return kind === 'sheet';
}

/**
 * Stays mounted when another file is selected, so the change of file has to reach `useLoad`
 * through its list of dependencies.
 */
function AttachmentPreview({ file, suggestionId, getToken }: Source & { file: SuggestionAttachment }) {
  const kind = previewKindOfMime(file.mime_type);
  const canShow = canPreview(file);
  // Gives either a table or a string with an object address. The code below tells the two apart by
  // that type alone.
  const load = async () =>
    kind === 'sheet'
      ? getAttachmentTable(suggestionId, file.part_id, getToken)
      : objectAddress(await fetchSuggestionAttachment(suggestionId, file, getToken));
  // Passing null instead of `load` keeps a file that cannot be shown from being fetched at all. An
  // object address holds its bytes in memory until it is revoked, whereas a table has nothing to
  // release.
  const { value, error, reload } = useLoad(canShow ? load : null, [suggestionId, file, getToken], {
    release: (loaded) => typeof loaded === 'string' && URL.revokeObjectURL(loaded),
  });
  // This return has to stay below the hook, because hooks must run in the same order on each
  // render.
  if (!canShow) return <p className="text-ink-2">This file cannot be shown here. Open it in a new tab.</p>;
  if (error) return <LoadFailure onRetry={reload}>{error}</LoadFailure>;
  if (!value) return <LoadingState label={`Loading ${isolate(file.filename)}…`} />;
  if (typeof value !== 'string') return <Sheets sheets={value.sheets} />;
  // Only pictures and PDFs get this far with a string, so whatever is not a picture goes into the
  // iframe.
  if (kind === 'image') return <Picture src={value} alt={file.filename} className="mx-auto max-h-[45vh] max-w-full" />;
  return <iframe title={file.filename} src={value} className="h-[50vh] w-full rounded-md border border-line" />;
}

const CELL = 'whitespace-nowrap px-2.5 py-1.5 text-left';

// biome-ignore-start lint/suspicious/noArrayIndexKey: rows and cells have no identity but their place.
function Sheets({ sheets }: AttachmentTable) {
  // Covers a file without sheets. A sheet that has no rows still gets its name and an empty table.
  if (sheets.length === 0) return <p className="text-ink-2">This spreadsheet is empty.</p>;
  // The first row becomes the header, whatever it holds: [["Item", "Price"], ["Pen", "2"]] gives
  // two header cells and one body row. The default of an empty list lets a sheet without rows
  // through.
  return sheets.map(({ name, rows: [head = [], ...rows] }) => (
    <div key={name} className="text-xs">
      <p className="mb-1.5 font-medium">{name}</p>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll the table. */}
      <section aria-label={name} tabIndex={0} className="max-h-64 overflow-auto rounded-md border border-line">
        <table className="figures w-full">
          <thead>
            <tr className="border-line border-b">
              {head.map((cell, at) => (
                <th key={at} scope="col" className={`${CELL} font-semibold`}>
                  {cell}
                </th>
              ))}
            </tr>
          </thead>
          <tbody className="divide-y divide-line text-ink-2">
            {rows.map((row, line) => (
              <tr key={line}>
                {row.map((cell, at) => (
                  <td key={at} className={CELL}>
                    {cell}
                  </td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </section>
    </div>
  ));
}
// biome-ignore-end lint/suspicious/noArrayIndexKey: see above.
