/*
 * Draws an invoice's history, its progress and the notice of a payment under way. The components
 * hold no state: the invoice is turned into entries or steps by the helpers of invoice-history,
 * and they only lay these out. The notice appears only while isProcessing holds for the invoice.
 */
import { DetailActivityList } from '../../records/page/DetailActivityList';
import { monthDayLabel } from '../../state/day-labels';
import type { InvoiceRecord } from '../invoice-record';
import { PaymentProcessingNotice } from '../PaymentProcessingNotice';
import { isProcessing } from './invoice-facts';
import { invoiceProgress, invoiceTimeline } from './invoice-history';

export const InvoiceActivityTimeline = ({ invoice }: { invoice: InvoiceRecord }) => (
  <DetailActivityList
    items={invoiceTimeline(invoice).map(({ key, label, detail, actor, via, when }) => ({
      id: key,
      label,
      detail,
      actor: actor ?? '',
      via: via ?? '',
      at: when ?? undefined,
    }))}
  />
);

/**
 * Keyed by the state of a step. The line takes the look of the step it leads to, so it is coloured
 * up to and including the current one.
 */
const LOOKS = {
  passed: { line: 'bg-accent', dot: 'border-accent bg-accent', label: 'text-ink-2' },
  current: { line: 'bg-accent', dot: 'border-3 border-accent', label: 'font-semibold text-ink' },
  ahead: { line: 'bg-edge', dot: 'border-2 border-edge', label: 'text-ink-3' },
};

/**
 * The grid has five columns, one for each step in a row, and labels serve as keys, so they must
 * differ. A connecting line runs from the previous dot to this one, stopping 9px short of each
 * centre: in columns 100px wide it is 82px long. An actual date takes precedence over an expected
 * one, which is marked "est.".
 */
export const InvoiceProgressTracker = ({ invoice }: { invoice: InvoiceRecord }) => (
  <ol aria-label="Progress" className="mt-1 grid grid-cols-5 text-center text-2xs">
    {invoiceProgress(invoice).map(({ label, state, at, expectedOn }, position) => (
      <li
        key={label}
        aria-current={state === 'current' ? 'step' : undefined}
        className="relative flex flex-col items-center"
      >
        {position > 0 && (
          <span className={`absolute top-[5px] right-[calc(50%+9px)] h-0.5 w-[calc(100%-18px)] ${LOOKS[state].line}`} />
        )}
        <span className={`mb-1.5 size-3 rounded-full ${LOOKS[state].dot}`} />
        <span className={LOOKS[state].label}>{label}</span>
        <span
          title={expectedOn ? 'Estimated. The bank decides the actual day.' : undefined}
          className="figures min-h-lh whitespace-nowrap text-ink-3"
        >
          {at ? monthDayLabel(at) : expectedOn && `est. ${monthDayLabel(expectedOn)}`}
        </span>
      </li>
    ))}
  </ol>
);

/** Says that the customer has paid and the money is on its way. */
export const InvoiceProcessingNotice = ({ invoice }: { invoice: InvoiceRecord }) =>
  isProcessing(invoice) && (
    <PaymentProcessingNotice
      expectedOn={invoice.stripe_payment_expected_on}
      byStripe={invoice.stripe_payment_expected_by_stripe}
      debitOn={invoice.stripe_payment_debit_on}
      after="The invoice is marked paid when it does."
    />
  );
