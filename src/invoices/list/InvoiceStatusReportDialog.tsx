import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { MetricStrip } from '../../kit/MetricStrip';
import { Dialog } from '../../kit/pop-ups/Dialog';
import type { ShowNotice } from '../../kit/pop-ups/Notice';
import { EmptyState } from '../../kit/states';
import { useSaving } from '../../kit/use-saving';
import { localToday } from '../../lib/formats/now';
import { pluralize } from '../../lib/formats/plural';
import type { TokenGetter } from '../../lib/requests/api';
import type { PlatformInvoice } from '../../state/invoice';
import { sumsInOneCurrency } from '../one-currency';
import type { InvoiceFilters } from './invoice-filters';
import { ReportTable } from './ReportTable';
import { downloadStatusReport, type ReportFormat } from './report-api';
import { invoiceCount, reportSummary } from './report-summary';
import { ScheduleLine } from './ScheduleLine';

type InvoiceStatusReportDialogProps = {
  filters: InvoiceFilters;
  /** The invoices that pass `filters`, in the list's order. */
  invoices: PlatformInvoice[];
  usualCurrency: string;
  getToken: TokenGetter;
  onClose: () => void;
  onToast: ShowNotice;
  onSelect?: (id: string) => void;
};

/** Sums up the invoices that the list shows, downloads them as a file, and schedules such a report. */
export function InvoiceStatusReportDialog(props: InvoiceStatusReportDialogProps) {
  const { filters, invoices, getToken, onClose, onToast, onSelect } = props;
  const { busy, busyWith, error, setError, save } = useSaving<ReportFormat>();

  const download = (format: ReportFormat, done: string) =>
    save(async () => {
      if ((await downloadStatusReport(format, filters, getToken)) !== null) onToast(done);
    }, format);

  const count = invoices.length;
  const cannotDownload = busy || count === 0;
  return (
    <Dialog
      size="full"
      title="Invoice status report"
      detail={`${invoiceCount(count)} from the current filters`}
      onClose={onClose}
      busy={busy}
      footer={
        <>
          <SecondaryButton
            disabled={cannotDownload}
            busy={busyWith === 'xlsx'}
            onClick={() => download('xlsx', 'Excel downloaded')}
          >
            {busyWith === 'xlsx' ? 'Preparing…' : 'Download Excel'}
          </SecondaryButton>
          <PrimaryButton
            disabled={cannotDownload}
            busy={busyWith === 'pdf'}
            onClick={() => download('pdf', 'PDF downloaded')}
          >
            {busyWith === 'pdf' ? 'Preparing…' : 'Download PDF'}
          </PrimaryButton>
        </>
      }
    >
      <ScheduleLine filters={filters} getToken={getToken} onToast={onToast} busy={busy} onError={setError} />
      {error && (
        <div className="border-line border-b px-5 py-2">
          <FormError>{error}</FormError>
        </div>
      )}
      <div className="min-h-0 flex-1 overflow-y-auto overscroll-contain bg-canvas p-5 max-sm:p-3">
        <MetricStrip
          label="Report summary"
          {...sumsInOneCurrency(invoices, props.usualCurrency, (rows) => reportSummary(rows, localToday()))}
          className="grid-cols-2 lg:grid-cols-4"
        />
        <div className="mt-5 mb-2 flex items-baseline justify-between">
          <h3 className="font-semibold text-base">Invoices</h3>
          <p className="figures text-ink-3 text-xs">{count === 0 ? 'No invoices match' : pluralize(count, 'row')}</p>
        </div>
        {count === 0 ? (
          <EmptyState title="Adjust the filters on the Invoices list, then open the report again." />
        ) : (
          <ReportTable invoices={invoices} onSelect={onSelect} />
        )}
      </div>
    </Dialog>
  );
}
