/*
 * Shows the options for customer invoice payments once Stripe is ready, and a locked label until
 * then. Two groups can be changed, pay links and payment methods; each keeps its own copy of the
 * settings, its own saving state and its own error. A change shows while it is being saved and is
 * then replaced by the server's answer. The remaining groups hold disabled rows or plain text.
 */
import { type ReactNode, useState } from 'react';
import { paymentMethodsOf, type StripeStatus, saveStripePaymentMethods } from '../../connections/stripe-api';
import { LinkButton } from '../../kit/Button';
import { ToggleRow } from '../../kit/fields/Switch';
import { LockIcon } from '../../kit/icons';
import { StatusPill } from '../../kit/StatusPill';
import { Surface } from '../../kit/Surface';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { ApiError } from '../../lib/requests/api-error';
import { patchInvoiceTemplateSettings } from '../../templates/invoice-template-api';
import { getInvoiceTemplateSettings, type InvoiceTemplateRecord } from '../../templates/invoice-template-list';

type InvoicePaymentOptionsProps = {
  status: StripeStatus;
  /**
   * Null keeps the options locked even when `status.ready` is true, because the groups can neither
   * load nor save without it.
   */
  getToken: TokenGetter | null;
  /** Gets the invoice defaults after a change, so that the next invoice follows them. */
  onDefaults: (record: InvoiceTemplateRecord) => void;
};

/**
 * The groups are mounted only in the ready branch, so the invoice template settings are not
 * requested before Stripe setup is done.
 */
export function InvoicePaymentOptions({ status, getToken, onDefaults }: InvoicePaymentOptionsProps) {
  return (
    <section className="mt-6 text-sm">
      <h2 className="font-semibold text-base text-ink">Invoice payments</h2>
      <p className="mt-0.5 mb-3 text-ink-2">Pay links, card, and bank debit options for customer invoices.</p>
      {status.ready && getToken ? (
        <Surface className="divide-y divide-line">
          <PaymentOptionGroup title="Collection">
            <UnavailableRow
              label="Manual collection"
              detail="How many days after you send a bill before payment is collected."
            />
            <UnavailableRow
              label="Automatic collection"
              detail="How many days after an automatic bill before payment is collected."
            />
          </PaymentOptionGroup>
          <PayLinks getToken={getToken} onDefaults={onDefaults} />
          <PaymentOptionGroup title="Processing fees">
            <p className="px-4 py-3 text-ink-2">
              Plovrin covers Stripe processing fees on invoice pay links, expense reimbursements, and vendor bill
              payouts. Your company deals in the face amount only.
            </p>
          </PaymentOptionGroup>
          <Methods status={status} getToken={getToken} />
          <PaymentOptionGroup title="Failed payments">
            <UnavailableRow
              label="Auto-retry a failed payment"
              detail="If a payment fails, try the same charge again after 3 days."
            />
          </PaymentOptionGroup>
          <PaymentOptionGroup title="Acceptance">
            <UnavailableRow
              label="Require payment details"
              detail="The customer provides payment details before they can accept."
            />
          </PaymentOptionGroup>
        </Surface>
      ) : (
        <StatusPill>
          <LockIcon size={12} />
          Available after Stripe setup
        </StatusPill>
      )}
    </section>
  );
}

type PaymentOptionGroupProps = { title: string; error?: ReactNode; children: ReactNode };

/**
 * The error paragraph stays in the page while empty, because screen readers announce a live region
 * reliably only if it was there before its text changed. Its padding applies only when it has
 * text.
 */
const PaymentOptionGroup = ({ title, error, children }: PaymentOptionGroupProps) => (
  <div className="pt-4 pb-1">
    <h3 className="px-4 font-semibold text-ink">{title}</h3>
    {children}
    <p aria-live="polite" className="px-4 not-empty:pb-3 text-danger text-xs">
      {error}
    </p>
  </div>
);

/** An option that the API has no place for. */
const UnavailableRow = ({ label, detail }: { label: string; detail: string }) => (
  <ToggleRow label={label} detail={`Not available. ${detail}`} checked={false} disabled onChange={() => {}} />
);

const describePayLinkFailure = (failure: unknown) =>
  failure instanceof ApiError ? failure.message : 'The pay-link setting could not be saved.';

/**
 * Holds just the switch that was moved, so saving one setting leaves the other out of the request.
 */
type PayLinkChange = { include_payment_link?: boolean; email_include_payment_link?: boolean };

function PayLinks({
  getToken,
  onDefaults,
}: Pick<InvoicePaymentOptionsProps, 'onDefaults'> & { getToken: TokenGetter }) {
  const links = useLoad(() => getInvoiceTemplateSettings(getToken), [getToken]);
  // The change under way is laid over the stored settings, so a failure puts the switch back by itself.
  const { busy, busyWith, error, save } = useSaving<PayLinkChange>({ describe: describePayLinkFailure });
  // The later spread wins. With both links stored as on and `{ include_payment_link: false }`
  // under way, the first switch shows off and the second stays on. Before the load ends there is
  // nothing to spread, and both show off.
  const shown = { ...links.value, ...busyWith };
  // Without loaded settings the off state is no real answer, so the switches stay locked until a
  // load succeeds.
  const disabled = busy || !links.value;
  // `change` is used twice: it is the body of the request, and as the second argument of `save` it
  // becomes `busyWith`.
  const savePayLinkSetting = (change: PayLinkChange) =>
    save(async () => {
      // A rejected request stops here, so neither this group nor the parent takes over a change
      // that was not stored.
      const record = await patchInvoiceTemplateSettings(change, getToken);
      links.put(record);
      onDefaults(record);
    }, change);
  // Offers a new load beside the text, as the switches can't be used without one. An error from
  // saving is shown in preference to this one.
  const loadError = links.error && (
    <>
      {links.error} <LinkButton onClick={links.reload}>Try again</LinkButton>
    </>
  );
  return (
    <PaymentOptionGroup title="Invoices" error={error ?? loadError}>
      <ToggleRow
        label="Pay link on the invoice"
        detail="The PDF includes a pay button after the notes."
        disabled={disabled}
        checked={Boolean(shown.include_payment_link)}
        onChange={(include_payment_link) => savePayLinkSetting({ include_payment_link })}
      />
      <ToggleRow
        label="Pay link on the invoice email"
        detail="The email includes a Pay $X due button when a link is available."
        disabled={disabled}
        checked={Boolean(shown.email_include_payment_link)}
        onChange={(email_include_payment_link) => savePayLinkSetting({ email_include_payment_link })}
      />
    </PaymentOptionGroup>
  );
}

function Methods({ status, getToken }: { status: StripeStatus; getToken: TokenGetter }) {
  // Taken from `status` once, on mounting. A later `status` does not move the switches; the answer
  // to a save does.
  const [saved, setSaved] = useState(() => paymentMethodsOf(status));
  // With no save under way `busyWith` is undefined, and the default puts `saved` in its place.
  const { busy, busyWith: shown = saved, error, save } = useSaving<typeof saved>();
  // The request carries the changed method alone, while the view needs both. From card on and bank
  // debit off, turning on bank debit sends `{ bank_debit: true }` and shows both on. After a
  // failure `saved` is unchanged, so the switch goes back.
  const savePaymentMethods = (changes: Partial<typeof saved>) =>
    save(() => saveStripePaymentMethods(changes, getToken).then(setSaved), { ...saved, ...changes });
  return (
    <PaymentOptionGroup title="Payment methods" error={error}>
      <ToggleRow
        label="Card"
        detail="Confirmed right away. Paid in 1–2 business days."
        disabled={busy}
        checked={shown.card}
        onChange={(card) => savePaymentMethods({ card })}
      />
      <ToggleRow
        label="Bank debit"
        detail="Confirmed, then paid in 3–5 business days."
        disabled={busy}
        checked={shown.bank_debit}
        onChange={(bank_debit) => savePaymentMethods({ bank_debit })}
      />
    </PaymentOptionGroup>
  );
}
