import { ChevronDownIcon, InfoIcon } from '../kit/icons';
import { weekdayDateLabel } from '../state/day-labels';

type PaymentProcessingNoticeProps = {
  expectedOn?: string | null;
  /** Whether the expected date comes from Stripe itself. */
  byStripe?: boolean;
  debitOn?: string | null;
  /** A sentence that says what happens when the money clears. */
  after: string;
};

/** Explains a card or bank payment that is still clearing, on an invoice or a bill. */
export const PaymentProcessingNotice = ({ expectedOn, byStripe, debitOn, after }: PaymentProcessingNoticeProps) => (
  <div role="status" className="flex gap-2.5 rounded-md bg-info-soft px-3 py-2.5 text-ink text-sm">
    <InfoIcon size={16} className="mt-0.5 shrink-0 text-info" />
    <div className="min-w-0">
      <p>
        <strong className="font-semibold">Payment processing</strong>
        {' · '}
        {expectedOn ? `Expected to clear around ${weekdayDateLabel(expectedOn)}` : 'Clear date not known yet'}
      </p>
      <details className="group text-ink-2 text-xs">
        <summary className="flex w-fit cursor-pointer list-none items-center gap-1 py-1 font-medium text-info [&::-webkit-details-marker]:hidden">
          {expectedOn ? 'Why an estimate?' : 'More'}
          <ChevronDownIcon size={12} className="group-open:rotate-180" />
        </summary>
        <p>
          {after}{' '}
          {byStripe && debitOn
            ? `Stripe expects to take the money from the bank on ${weekdayDateLabel(debitOn)}; a bank payment usually succeeds about 3 business days after that.`
            : 'Bank payments usually take about 4 business days from when they start.'}{' '}
          This date is only an estimate. The bank decides the actual day.
        </p>
      </details>
    </div>
  </div>
);
