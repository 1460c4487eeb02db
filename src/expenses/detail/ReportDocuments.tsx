import { FileTextIcon } from '../../kit/icons';
import { isSafeLink } from '../../lib/untrusted/safe-link';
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

/** Links to the Excel form and to every receipt. */
export function ReportDocuments({ report }: { report: ExpenseReport }) {
  const receipts = dedupeByFileId(report.receipts);
  const formUrl = report.workbook_download_url;
  if (!formUrl && receipts.length === 0) return <p className="text-ink-3">Receipts and the Excel form appear here.</p>;
  return (
    <ul className="-m-2">
      {formUrl && <DocumentLink name={`${report.number}.xlsx`} url={formUrl} action="Download" />}
      {receipts.map(({ file_id, filename, download_url }) => (
        <DocumentLink key={file_id} name={filename} url={download_url} action="Open" />
      ))}
    </ul>
  );
}

function DocumentLink({ name, url, action }: { name: string; url: string | null; action: string }) {
  const href = url && isSafeLink(url) ? url : undefined;
  return (
    <li>
      <a
        href={href}
        target="_blank"
        rel="noreferrer"
        className="flex min-h-10 items-center gap-2.5 rounded-md px-2 hover:bg-hover"
      >
        <FileTextIcon size={16} className="shrink-0 text-ink-3" />
        <span className="min-w-0 flex-1 truncate font-medium">{name}</span>
        {href && <span className="font-medium text-accent-ink text-xs">{action}</span>}
      </a>
    </li>
  );
}
