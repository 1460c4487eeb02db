/*
 * Shows a work's invoices and bills as two variants of one list, with a count, a due date, an
 * amount and a coloured status per row. WorkInvoices and WorkBills turn their records into rows
 * and choose the colours, then hand both to MoneyList, which does all the drawing. Presses travel
 * back as the id of the row. Nothing here loads or stores data.
 */
import type { ReactNode } from 'react';
import { SecondaryButton } from '../../kit/Button';
import { type PillTone, StatusPill } from '../../kit/StatusPill';
import { formatDate } from '../../lib/formats/dates';
import { joinParts } from '../../lib/formats/names';
import type { PlatformBill } from '../../state/bill';
import { formatWholeInvoiceMoney } from '../../state/currencies';
import type { PlatformInvoice } from '../../state/invoice';
import { leftToPay } from '../../state/left-to-pay';

type MoneyListProps = {
  title: string;
  empty: string;
  rows: {
    id: string;
    number: string;
    dueDate: string;
    amount: number;
    currency?: string;
    /**
     * A row without a status gets no pill, and toneOf is not called for it.
     */
    status?: string;
    left?: string;
  }[];
  toneOf: (status: string) => PillTone;
  onOpen?: (id: string) => void;
  action?: ReactNode;
  /** What to say while there is no row, if the list must not call itself empty. */
  unknown?: string;
};

/**
 * The count has three cases: three rows show 3, an empty list shows 0, and an empty list with a
 * text in unknown shows no number, because 0 would claim that there are none. Once there is a row,
 * unknown is no longer used.
 */
const MoneyList = ({ title, empty, rows, toneOf, onOpen, action, unknown }: MoneyListProps) => (
  <section aria-label={title} className="p-4">
    <div className="flex min-h-6 items-center gap-2">
      <h3 className="font-semibold text-base">{title}</h3>
      <span className="figures mr-auto text-ink-3 text-xs">{rows.length || (unknown ? '' : 0)}</span>
      {action}
    </div>
    {rows.length === 0 ? (
      <p className="mt-1 text-ink-3">{unknown ?? empty}</p>
    ) : (
      <ul className="-mx-2 mt-1 -mb-2 divide-y divide-line">
        {rows.map(({ id, number, dueDate, amount, currency, status, left }) => (
          <li key={id}>
            <button
              type="button"
              onClick={() => onOpen?.(id)}
              className="-outline-offset-2 flex min-h-13 w-full items-center gap-3 px-2 text-left transition-colors hover:bg-hover"
            >
              <span className="figures min-w-0 flex-1">
                <span className="block truncate font-medium">{number}</span>
                <span className="block text-ink-2 text-xs">{joinParts([left, `Due ${formatDate(dueDate)}`])}</span>
              </span>
              <span className="figures font-medium">{formatWholeInvoiceMoney(amount, currency)}</span>
              <span className="flex justify-end sm:min-w-26">
                {status && <StatusPill tone={toneOf(status)}>{status}</StatusPill>}
              </span>
            </button>
          </li>
        ))}
      </ul>
    )}
  </section>
);

/**
 * A status that is not listed here is drawn as a warning by WorkInvoices, so a new harmless status
 * needs an entry of its own.
 */
const INVOICE_TONES: Record<string, PillTone> = {
  Overdue: 'danger',
  Rejected: 'danger',
  Paid: 'success',
  Approved: 'success',
  Void: 'neutral',
  Closed: 'neutral',
  Draft: 'neutral',
  Scheduled: 'info',
};
/**
 * Unlike with invoices, a bill status missing from this table falls back to the accent tone.
 */
const BILL_TONES: Record<string, PillTone> = {
  Paid: 'success',
  'Needs Review': 'warning',
  'Needs Approval': 'warning',
};

type Common = Pick<MoneyListProps, 'onOpen' | 'unknown'>;

/**
 * The number and the left text are set after the spread, so they replace fields of the same name
 * on the invoice. An invoice with an empty number reads "Draft".
 */
export const WorkInvoices = ({
  invoices,
  title = 'Invoices',
  ...common
}: Common & { title?: string; invoices: PlatformInvoice[] }) => (
  <MoneyList
    title={title}
    empty="No invoices yet."
    rows={invoices.map((invoice) => ({ ...invoice, number: invoice.number || 'Draft', left: leftToPay(invoice) }))}
    toneOf={(status) => INVOICE_TONES[status] ?? 'warning'}
    {...common}
  />
);

/**
 * The request button appears only if onRequest is given. It is wrapped in a function so that the
 * click event is not passed on as an argument.
 */
export const WorkBills = ({
  bills,
  onRequest,
  ...common
}: Common & { bills: PlatformBill[]; onRequest?: () => void }) => (
  <MoneyList
    title="Bills"
    empty="No bills yet."
    rows={bills}
    toneOf={(status) => BILL_TONES[status] ?? 'accent'}
    {...common}
    action={
      onRequest && (
        <SecondaryButton size="sm" className="max-md:tap" onClick={() => onRequest()}>
          Request bill
        </SecondaryButton>
      )
    }
  />
);
