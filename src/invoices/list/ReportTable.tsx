import type { Column } from '../../kit/list/columns';
import { List } from '../../kit/list/List';
import { formatShortDate } from '../../lib/formats/dates';
import { InvoiceAmount } from '../../records/InvoiceAmount';
import { formatInvoiceMoney } from '../../state/currencies';
import type { PlatformInvoice } from '../../state/invoice';
import { leftToPay } from '../../state/left-to-pay';
import { InvoiceStatusPill } from '../InvoiceStatusPill';
import { milestoneOf, ownersOf } from './invoice-filters';
import { type ReportColumn, SHOWN_COLUMNS } from './report-api';

const cutOff = (text: string) => (
  <span title={text} className="block truncate">
    {text}
  </span>
);
const invoiceDateOf = ({ sentDate, createdAt }: PlatformInvoice) => formatShortDate(sentDate || createdAt);

const CELLS: Record<ReportColumn, Pick<Column<PlatformInvoice>, 'cell' | 'align' | 'width'>> = {
  customer: { cell: ({ companyName }) => cutOff(companyName), width: 160 },
  reference: { cell: ({ number }) => number || '—', width: 92 },
  milestone: { cell: (invoice) => cutOff(milestoneOf(invoice) || '—'), width: 160 },
  amount: { cell: (invoice) => <InvoiceAmount invoice={invoice} />, align: 'right', width: 100 },
  due: { cell: ({ dueDate }) => formatShortDate(dueDate), width: 80 },
  status: { cell: (invoice) => <InvoiceStatusPill inv={invoice} />, width: 92 },
  owner: { cell: (invoice) => ownersOf(invoice) || '—' },
  invoice_date: { cell: invoiceDateOf, width: 104 },
};
const COLUMNS: Column<PlatformInvoice>[] = SHOWN_COLUMNS.map(({ id, label }) => ({ key: id, label, ...CELLS[id] }));

const card = (invoice: PlatformInvoice) => ({
  title: invoice.companyName,
  amount: formatInvoiceMoney(invoice.amount, invoice.currency),
  status: <InvoiceStatusPill inv={invoice} />,
  meta: [
    leftToPay(invoice),
    invoice.number,
    milestoneOf(invoice),
    `Due ${formatShortDate(invoice.dueDate)}`,
    `Invoice date ${invoiceDateOf(invoice)}`,
  ],
});
const nameOf = ({ companyName }: PlatformInvoice) => companyName;

type ReportTableProps = { invoices: PlatformInvoice[]; onSelect?: (id: string) => void };

/** The rows of the status report, in the order given. */
export const ReportTable = ({ invoices, onSelect }: ReportTableProps) => (
  <List<PlatformInvoice>
    label="Invoices in the report"
    rows={invoices}
    columns={COLUMNS}
    card={card}
    nameOf={nameOf}
    onOpen={onSelect && (({ id }) => onSelect(id))}
  />
);
