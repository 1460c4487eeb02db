/*
 * Shows the card and ACH processing fees with a note on where the figures come from. Each fee is
 * taken from the build's settings if given there and otherwise from the published rate, and the
 * note follows the same test, so figures and wording agree.
 */
import { ExternalLinkIcon } from '../../../kit/icons';

/**
 * An unset value and one of blanks alone both end as an empty string, which means "not configured"
 * below.
 */
const CARD_FEE: string = import.meta.env.PLOVRIN_QUICKBOOKS_CARD_FEE?.trim() ?? '';
const ACH_FEE: string = import.meta.env.PLOVRIN_QUICKBOOKS_ACH_FEE?.trim() ?? '';
const RATES_URL = import.meta.env.PLOVRIN_QUICKBOOKS_RATES_URL;
/**
 * The date is printed with the rates, so the three must be changed together.
 */
const PUBLISHED = { card: '2.99%', ach: '1%', on: 'September 18, 2026' };

/** Says which of the two fees come from the build's settings, and which are the published ones. */
function sourceNote(isCardSet: boolean, isAchSet: boolean) {
  if (isCardSet && isAchSet) {
    return 'These are the card and ACH rates configured for this QuickBooks merchant account. Confirm them on your QuickBooks statement.';
  }
  if (!isCardSet && !isAchSet) {
    return `Intuit's published pay-as-you-go rates for invoice payments, per transaction, as of ${PUBLISHED.on}. A merchant account can have a different contracted rate.`;
  }
  // Exactly one fee is configured by now. With only the card fee set, the note says that Card uses
  // the configured rate and ACH is the published one.
  const [configured, published] = isCardSet ? ['Card', 'ACH'] : ['ACH', 'Card'];
  return `${configured} uses the rate configured for this merchant account. ${published} is Intuit's published pay-as-you-go rate as of ${PUBLISHED.on}.`;
}

/**
 * The configured text is shown as it is, with no sign added: "2.5%" has to include its percent
 * sign.
 */
const FEES = [
  { name: 'Card', detail: 'Invoices and digital wallets', fee: CARD_FEE || PUBLISHED.card },
  { name: 'ACH', detail: 'Bank payments', fee: ACH_FEE || PUBLISHED.ach },
];

export const QuickBooksPaymentsFees = () => (
  <section aria-label="QuickBooks Payments fees" className="rounded-md bg-sunken p-3 text-xs">
    <h3 className="font-medium text-ink">QuickBooks Payments fees</h3>
    <p>QuickBooks charges these processing fees. Plovrin does not.</p>
    <dl className="my-3 flex flex-wrap gap-x-10 gap-y-2">
      {FEES.map(({ name, detail, fee }) => (
        <div key={name}>
          <dt>
            <span className="mr-1 font-medium text-ink">{name}</span> {detail}
          </dt>
          <dd className="figures font-semibold text-ink text-lg">{fee}</dd>
        </div>
      ))}
    </dl>
    <p>{sourceNote(CARD_FEE !== '', ACH_FEE !== '')}</p>
    <a
      href={RATES_URL}
      target="_blank"
      rel="noopener noreferrer"
      className="relative mt-1 inline-flex min-h-6 items-center gap-1 font-medium text-accent-ink hover:underline"
    >
      QuickBooks Payments pricing
      <ExternalLinkIcon size={12} />
      <span className="sr-only"> (opens in a new tab)</span>
    </a>
  </section>
);
