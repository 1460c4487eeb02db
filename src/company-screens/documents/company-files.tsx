/*
 * Lists a company's files in two forms: a plain list, and a table that also shows what each file
 * counts toward. Both are built from the same small parts and take the ticks and actions from the
 * panel, so they keep no state of their own. A file opens by the button with its name or by a
 * press elsewhere on its row; `opener` decides which presses on a row count. `menuOf` supplies the
 * entries of a row's menu.
 */
import { type MouseEvent, useId } from 'react';
import type { ComplianceSlot } from '../../companies/vendor-compliance';
import { signatureStatusLabel, signatureStatusTone } from '../../esign/signature-labels';
import { SensitiveBadge } from '../../files/SensitiveBadge';
import type { CompanyDocument, StoredFile } from '../../files/stored-file';
import { AppSelect } from '../../kit/fields/AppSelect';
import { FileTextIcon } from '../../kit/icons';
import { RowCheckbox } from '../../kit/list/RowCheckbox';
import { hasSelectedText, notePressStart } from '../../kit/list/row-press';
import type { Selection } from '../../kit/list/selection';
import { ActionsColumnHeader, RowActions } from '../../kit/pop-ups/RowActions';
import { StatusPill } from '../../kit/StatusPill';
import { formatDate } from '../../lib/formats/dates';
import { documentSizeLabel } from '../../lib/formats/file-sizes';
import { joinParts } from '../../lib/formats/names';
import { countsTowardLabel, kindOptionOf, VENDOR_DOCUMENT_KIND_OPTIONS } from './checklist-rules';
import type { CompanyDocumentActions } from './use-company-document-actions';

/**
 * The props that pass unchanged from the panel through a list to the parts of its rows. `ticked`
 * and `onTick` use the file's id as a string.
 */
type Shared = { ticked: Selection; onTick: (id: string) => void; actions: CompanyDocumentActions };
type FilesProps = Shared & { files: CompanyDocument[] };
type RowProps = Shared & { file: CompanyDocument };

/** The files of a company that has no checklist. */
export const CompanyFileList = ({ files, ...shared }: FilesProps) => (
  <ul aria-label="Files" className="divide-y divide-line border-line border-t">
    {files.map((file) => (
      // biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard opens the file by the button with its name.
      <li
        key={file.id}
        onMouseDown={notePressStart}
        onClick={opener(file, shared.actions)}
        className="flex min-h-13 cursor-pointer items-center gap-3 px-4 py-1.5 transition-colors hover:bg-hover"
      >
        <Tick file={file} {...shared} />
        <Name file={file} added={formatDate(file.created_at)} {...shared} />
        <Signature file={file} />
        <RowActions name={file.filename} actions={shared.actions.menuOf(file)} />
      </li>
    ))}
  </ul>
);

const HEAD = 'caps h-8 px-2 text-left text-ink-3';

/** A contractor's files, each with the checklist slot that it counts toward. In a narrow place a row takes two lines. */
export const VendorFileTable = ({ files, ...shared }: FilesProps & { slots: ComplianceSlot[] }) => (
  <table aria-label="Files" className="figures w-full table-fixed @max-2xl:block">
    <thead className="@max-2xl:sr-only">
      <tr>
        <th scope="col" className="w-9">
          <span className="sr-only">Select</span>
        </th>
        {Object.entries({ File: '', 'Counts toward': 'w-48', Signature: 'w-32', Added: 'w-26' }).map(
          ([name, width]) => (
            <th key={name} scope="col" className={`${HEAD} ${width}`}>
              {name}
            </th>
          ),
        )}
        <ActionsColumnHeader className="w-11" />
      </tr>
    </thead>
    <tbody className="divide-y divide-line border-line border-t @max-2xl:block">
      {files.map((file) => (
        <CompanyFileRow key={file.id} file={file} {...shared} />
      ))}
    </tbody>
  </table>
);

/**
 * One row of the table. The kind can be changed only by a person who may manage the files, and
 * only on a file of the company itself; a file of a project shows its label as text. `setKind`
 * gets the option's value, which can be "none".
 */
function CompanyFileRow({ slots, ...row }: RowProps & { slots: ComplianceSlot[] }) {
  const { file, actions } = row;
  // Each row needs an id of its own, as its hidden label finds the select by it.
  const kindId = useId();
  // `data-controls` marks the cells whose whole area belongs to a control, so that a press that
  // just misses the select or the menu doesn't open the file. On narrow places the row becomes a
  // grid, and the `col-start` and `row-start` classes put the cells in two lines.
  return (
    <tr
      onMouseDown={notePressStart}
      onClick={opener(file, actions)}
      className="cursor-pointer grid-cols-[2.25rem_minmax(0,1fr)_auto_2.75rem] items-center transition-colors hover:bg-hover @max-2xl:grid @max-2xl:pb-2"
    >
      <td className="pl-4">
        <Tick {...row} />
      </td>
      <td className="col-span-2 p-2">
        <Name {...row} />
      </td>
      <td data-controls className="col-start-2 px-2 text-ink-2">
        {actions.canManage && file.subject_type === 'company' ? (
          <>
            <label htmlFor={kindId} className="sr-only">
              Counts toward for {file.filename}
            </label>
            <AppSelect
              size="sm"
              className="w-full"
              id={kindId}
              options={VENDOR_DOCUMENT_KIND_OPTIONS}
              value={kindOptionOf(file)}
              disabled={actions.isSavingKind}
              onChange={(kind) => actions.setKind(file, kind)}
            />
          </>
        ) : (
          countsTowardLabel(file, slots)
        )}
      </td>
      <td className="col-span-2 px-2 text-ink-2">
        {file.signature_status ? <Signature file={file} /> : <span className="@max-2xl:invisible">—</span>}
      </td>
      <td className="whitespace-nowrap px-2 text-ink-2 @max-2xl:hidden">{formatDate(file.created_at)}</td>
      <td data-controls className="col-start-4 row-start-1 pr-3">
        <RowActions name={file.filename} actions={actions.menuOf(file)} />
      </td>
    </tr>
  );
}

/** Opens the file for a press on its row. Presses in a row's menus bubble up to it too, from outside the row. */
const opener = (file: StoredFile, actions: CompanyDocumentActions) => (event: MouseEvent) => {
  // What was pressed, which can be an element deep inside the row, while `currentTarget` is the
  // row that carries the handler.
  const target = event.target as Element;
  // `contains` rejects menus that stand elsewhere in the page, whose events reach the row through
  // React's tree only. `closest` rejects buttons: the one with the name opens the file by its own
  // handler, and without this test a press on it would open the file twice.
  const isOnRow = event.currentTarget.contains(target) && !target.closest('button, [data-controls]');
  // A drag that selects text in the row ends in a click too, and must not open the file.
  // `notePressStart` on the row has run at the mouse down before.
  if (isOnRow && !hasSelectedText(event)) void actions.openCompanyFile(file);
};

/**
 * The id goes in as a string in both places, since a lookup of the number 8 would not find "8" in
 * the selection. The panel turns the strings back into numbers before it sends them.
 */
const Tick = ({ file, ticked, onTick }: RowProps) => (
  <RowCheckbox
    label={`Select ${file.filename}`}
    checked={ticked.has(`${file.id}`)}
    onChange={() => onTick(`${file.id}`)}
  />
);

/**
 * `added` comes from the plain list only, as the table has a column for the date. The name is a
 * real button, which gives the keyboard a way to open the file that the press on the row can't
 * offer, and its `title` holds the full name when the text is cut off.
 */
const Name = ({ file, added, actions }: RowProps & { added?: string }) => (
  <div className="flex min-w-0 flex-1 items-center gap-2.5">
    <FileTextIcon size={16} className="shrink-0 text-ink-3 @max-2xl:hidden" />
    <div className="min-w-0">
      <button
        type="button"
        title={file.filename}
        onClick={() => actions.openCompanyFile(file)}
        className="block min-h-6 max-w-full truncate text-left font-medium"
      >
        {file.filename}
      </button>
      <div className="figures flex flex-wrap items-center gap-x-2 text-ink-2 text-xs">
        {joinParts([documentSizeLabel(file.size), added])}
        {file.sensitive && <SensitiveBadge />}
      </div>
    </div>
  </div>
);

/**
 * A file without a signature status gets no pill. The plain list relies on that, while the table
 * tests the status itself to draw a dash instead.
 */
const Signature = ({ file: { signature_status: status } }: { file: StoredFile }) =>
  status && <StatusPill tone={signatureStatusTone(status)}>{signatureStatusLabel(status)}</StatusPill>;
