/*
 * Shows an approved invoice read-only, apart from the account picker and the deletion: its header
 * with the PDF actions, a line of facts, the lines and totals, and its mails and reminders. The
 * parts read from the invoice in detail, and a newly saved account calls for a reload so that the
 * page shows the stored state. Money is formatted in the invoice's own currency throughout.
 * Optional facts are left out together with their separators.
 */
import { SecondaryButton } from '../../kit/Button';
import { Surface } from '../../kit/Surface';
import { isSafeLink } from '../../lib/untrusted/safe-link';
import { LinkedRecordName } from '../../records/LinkedRecordName';
import { DetailHeader } from '../../records/page/DetailHeader';
import { formatInvoiceMoney } from '../../state/currencies';
import { liveId } from '../../state/ids';
import { INVOICE_ROW_STATUS } from '../invoice-list';
import type { InvoiceLineRecord, InvoiceRecord } from '../invoice-record';
import { InvoiceAccountPicker } from './InvoiceAccountPicker';
import { DeleteInvoiceButton, ErrorLine, type ViewProps } from './InvoicePage';
import { openInvoicePdf } from './invoice-actions';
import { MailSection, ReminderList, SentEmails } from './mail-lists';

/**
 * Without these handlers the company is shown as plain text and the work is not shown at all.
 */
type InvoiceApprovedViewProps = ViewProps & { onOpenCompany?: (id: string) => void; onOpenWork?: (id: string) => void };

/** An invoice that is approved but not issued yet. */
export function InvoiceApprovedView({
  detail,
  backLabel,
  loadError,
  onOpenCompany,
  onOpenWork,
}: InvoiceApprovedViewProps) {
  const { invoice } = detail;
  const { company_id, work_id, work_name, due_date, customer_po, notes, quickbooks_payment_url: payLink } = invoice;
  // May be missing for a status without a row label, in which case the line of facts skips it.
  const status = INVOICE_ROW_STATUS[invoice.status];
  // The company name can be opened only with both a handler and an id, and falls back to a dash
  // when it is missing. The payment link becomes an href only after isSafeLink has accepted it,
  // because it comes with the invoice data and opens in a new tab.
  return (
    <div>
      <DetailHeader backLabel={backLabel} onBack={detail.onBack} title={invoice.number || 'Draft invoice'}>
        <SecondaryButton size="sm" className="max-md:tap" onClick={() => openInvoicePdf(detail, 'view')}>
          View PDF
        </SecondaryButton>
        <SecondaryButton size="sm" className="max-md:tap" onClick={() => openInvoicePdf(detail, 'save')}>
          Download
        </SecondaryButton>
        {invoice.can_delete && <DeleteInvoiceButton detail={detail} size="sm" />}
      </DetailHeader>
      <ErrorLine detail={detail} loadError={loadError} />
      <div className="mt-1 grid grid-cols-1 gap-4 max-md:p-4">
        <p className="text-ink-2 [overflow-wrap:anywhere]">
          <LinkedRecordName
            label={invoice.company_name ?? '—'}
            onOpen={onOpenCompany && company_id ? () => onOpenCompany(liveId(company_id)) : undefined}
          />
          {onOpenWork && work_id && work_name && (
            <>
              {' · '}
              <LinkedRecordName label={work_name} onOpen={() => onOpenWork(liveId(work_id))} />
            </>
          )}
          {status && ` · ${status}`}
          {due_date && (
            <>
              {' · '}
              <span className="whitespace-nowrap">due {due_date}</span>
            </>
          )}
        </p>
        {payLink && isSafeLink(payLink) && (
          <p className="text-ink-2">
            Customers can also{' '}
            <a href={payLink} target="_blank" rel="noopener noreferrer" className="text-accent-ink underline">
              pay in QuickBooks
            </a>
            .
          </p>
        )}
        <InvoiceAccountPicker detail={detail} onSaved={detail.reload} />
        <Surface>
          <LineTable invoice={invoice} />
          <Totals invoice={invoice} />
        </Surface>
        {(notes || customer_po) && (
          <p className="text-ink-2 [overflow-wrap:anywhere]">
            {customer_po && `Customer PO: ${customer_po}. `}
            {notes}
          </p>
        )}
        <MailSection title="Scheduled reminders">
          <ReminderList invoice={invoice} reminders={detail.reminders} emptyText="No reminders scheduled." />
        </MailSection>
        <SentEmails detail={detail} />
      </div>
    </div>
  );
}

/**
 * The order must match the cells in LineTable, which are written out by hand: quantity, price,
 * discount, tax, amount. The names also serve as keys, so they have to differ.
 */
const FIGURE_COLUMNS = ['Qty', 'Unit price', 'Disc %', 'Tax %', 'Amount'];

/**
 * A stored amount wins, even when it is 0. Otherwise 2 pieces at 50 with a 10 % discount give 2 *
 * 50 * 0.9 = 90. Missing figures count as 0, and tax is not part of the result.
 */
const amountOf = ({ amount, qty, unit_price, discount_pct }: InvoiceLineRecord) =>
  amount ?? (qty ?? 0) * (unit_price ?? 0) * (1 - (discount_pct ?? 0) / 100);

/**
 * An invoice without lines shows just the header row. A missing price is shown as zero money,
 * while a missing quantity, discount or tax leaves its cell empty.
 */
const LineTable = ({ invoice: { lines, currency } }: { invoice: InvoiceRecord }) => (
  // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard needs the focus to scroll the table sideways.
  <section aria-label="Lines" tabIndex={0} className="relative overflow-x-auto border-line border-b">
    <table className="w-full min-w-160 text-right [&_:is(th,td)]:px-4">
      <thead className="caps h-9 whitespace-nowrap text-ink-3">
        <tr className="h-9">
          <th className="text-left">Description</th>
          <th className="text-left">Item ID</th>
          {FIGURE_COLUMNS.map((name) => (
            <th key={name}>{name}</th>
          ))}
        </tr>
      </thead>
      <tbody className="figures text-ink-2">
        {(lines ?? []).map((line) => (
          <tr key={line.id} className="h-11 border-line border-t">
            <td className="py-2 text-left font-medium text-ink">{line.description}</td>
            <td className="text-left">{line.sku}</td>
            <td>{line.qty}</td>
            <td>{formatInvoiceMoney(line.unit_price ?? 0, currency)}</td>
            <td>{line.discount_pct}</td>
            <td>{line.tax_pct}</td>
            <td className="font-medium text-ink">{formatInvoiceMoney(amountOf(line), currency)}</td>
          </tr>
        ))}
      </tbody>
    </table>
  </section>
);

/**
 * The figures are those stored on the invoice and are not summed from the lines, so they stay the
 * same even where a line amount had to be worked out.
 */
function Totals({ invoice }: { invoice: InvoiceRecord }) {
  const money = (amount: number) => formatInvoiceMoney(amount, invoice.currency);
  // The discount is stored without a sign and gets its minus here. Total has to stay last, since
  // the styling below stresses whichever row is the last one.
  const rows = [
    ['Subtotal', money(invoice.subtotal)],
    ['Discount', `-${money(invoice.discount_amount)}`],
    ['Tax', money(invoice.tax_amount)],
    ['Total', money(invoice.total)],
  ];
  return (
    <dl className="figures ml-auto max-w-72 space-y-1.5 p-4 text-ink-2">
      {rows.map(([name, amount]) => (
        <div key={name} className="flex justify-between gap-4 last:font-semibold last:text-base last:text-ink">
          <dt>{name}</dt>
          <dd>{amount}</dd>
        </div>
      ))}
    </dl>
  );
}
