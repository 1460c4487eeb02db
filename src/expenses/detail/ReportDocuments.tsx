import { FileTextIcon } from '../../kit/icons';
import { useSaving } from '../../kit/use-saving';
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

export type ReceiptFile = ExpenseReport['receipts'][number];
type ReportDocumentsProps = {
  report: ExpenseReport;
  /** Saves the Excel form. Undefined until there is one. */
  onDownload?: () => unknown;
  onOpen: (receipt: ReceiptFile) => unknown;
};

/** The Excel form and every receipt. */
export function ReportDocuments({ report, onDownload, onOpen }: ReportDocumentsProps) {
  const receipts = dedupeByFileId(report.receipts);
  if (!onDownload && receipts.length === 0)
    return <p className="text-ink-3">Receipts and the Excel form appear here.</p>;
  return (
    <ul className="-m-2">
      {onDownload && <DocumentRow name={`${report.number}.xlsx`} action="Download" onOpen={onDownload} />}
      {receipts.map((receipt) => (
        <DocumentRow
          key={receipt.file_id}
          name={receipt.filename}
          action="Open"
          onOpen={receipt.download_url ? () => onOpen(receipt) : undefined}
        />
      ))}
    </ul>
  );
}

type DocumentRowProps = { name: string; action: 'Download' | 'Open'; onOpen?: () => unknown };

/** A file that can take long to arrive. Until then, its row says so and asks for no second one. */
function DocumentRow({ name, action, onOpen }: DocumentRowProps) {
  const { busy, save } = useSaving();
  return (
    <li>
      <button
        type="button"
        disabled={!onOpen || busy}
        onClick={onOpen && (() => save(onOpen))}
        className="flex min-h-10 w-full items-center gap-2.5 rounded-md px-2 text-left hover:bg-hover"
      >
        <FileTextIcon size={16} className="shrink-0 text-ink-3" />
        <span className="min-w-0 flex-1 truncate font-medium">{name}</span>
        {onOpen && <span className="font-medium text-accent-ink text-xs">{busy ? `${action}ing…` : action}</span>}
      </button>
    </li>
  );
}
