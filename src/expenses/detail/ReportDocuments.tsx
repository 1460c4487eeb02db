import { FileTextIcon } from '../../kit/icons';
import { dedupeByFileId, type ExpenseReport } from '../expense-report';

const FIGURE = /^-?\$?[\d,]+\.\d\d$/;

/** The Excel form as a grid of cells. */
export function FormPreview({ rows }: { rows: ExpenseReport['workbook_preview'] }) {
  if (!rows?.length) return <p className="py-16 text-center text-ink-2">Excel preview is not available yet.</p>;
  const width = Math.max(...rows.map((cells) => cells.length));
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: A wide form must be scrollable by keyboard.
    <section tabIndex={0} aria-label="Excel form" className="overflow-x-auto bg-paper text-paper-ink shadow-card">
      <table className="figures w-full border-collapse text-xs">
        <tbody>
          {rows.map((cells, row) => (
            <tr key={row}>
              {Array.from({ length: width }, (_, column) => (
                <td
                  key={column}
                  className={`h-8 min-w-22 border border-paper-line px-2 ${FIGURE.test(cells[column] ?? '') ? 'text-right' : ''}`}
                >
                  {cells[column]}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </section>
  );
}

/** Finds the address of a file in a report that was read just now: an address can be used for a while only. */
export type FindAddress = (now: ExpenseReport) => string | null | undefined;
export const addressOfForm: FindAddress = (now) => now.workbook_download_url;
const addressOfReceipt =
  (fileId: number): FindAddress =>
  (now) =>
    now.receipts.find(({ file_id }) => file_id === fileId)?.download_url;

type ReportDocumentsProps = { report: ExpenseReport; onOpen: (name: string, find: FindAddress) => void };

/** Opens the Excel form and every receipt. */
export function ReportDocuments({ report, onOpen }: ReportDocumentsProps) {
  const receipts = dedupeByFileId(report.receipts);
  const form = `${report.number}.xlsx`;
  const hasForm = Boolean(report.workbook_download_url);
  if (!hasForm && receipts.length === 0) return <p className="text-ink-3">Receipts and the Excel form appear here.</p>;
  return (
    <ul className="-m-2">
      {hasForm && <DocumentRow name={form} action="Download" onOpen={() => onOpen(form, addressOfForm)} />}
      {receipts.map(({ file_id, filename, download_url }) => (
        <DocumentRow
          key={file_id}
          name={filename}
          action="Open"
          onOpen={download_url ? () => onOpen(filename, addressOfReceipt(file_id)) : undefined}
        />
      ))}
    </ul>
  );
}

function DocumentRow({ name, action, onOpen }: { name: string; action: string; onOpen?: () => void }) {
  return (
    <li>
      <button
        type="button"
        disabled={!onOpen}
        onClick={onOpen}
        className="flex min-h-10 w-full items-center gap-2.5 rounded-md px-2 text-left hover:bg-hover"
      >
        <FileTextIcon size={16} className="shrink-0 text-ink-3" />
        <span className="min-w-0 flex-1 truncate font-medium">{name}</span>
        {onOpen && <span className="font-medium text-accent-ink text-xs">{action}</span>}
      </button>
    </li>
  );
}
