import type { ReactNode } from 'react';
import { Checkbox } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import { isApiConfigured } from '../../lib/build-settings';
import { formatInvoiceMoney } from '../../state/currencies';
import type { Editor } from './editor';
import type { InvoiceForm } from './invoice-form';
import type { InvoiceTotals } from './lines/invoice-lines';

const Row = ({ amount, children }: { amount: string; children: ReactNode }) => (
  <div className="flex min-h-6 items-center justify-between gap-3">
    <dt className="flex min-w-0 flex-1 items-center justify-between gap-1.5 text-ink-2">{children}</dt>
    <dd className="figures min-w-20 shrink-0 text-right font-medium">{amount}</dd>
  </div>
);

const Percent = ({ name, value, onChange }: { name: string; value: number; onChange: (value: number) => void }) => (
  <NumberField
    aria-label={name}
    suffix="%"
    min={0}
    className="w-21 shrink-0"
    value={value}
    onChange={(typed) => onChange(typed ?? 0)}
  />
);

type AmountDueProps = { editor: Editor; total: number; className: string };

/** The sum, which stays in view. So does the client's own currency, if the invoice has taken the template's. */
export const AmountDue = ({ editor: { form, settings }, total, className }: AmountDueProps) => (
  <div className={className}>
    <p className="flex flex-wrap items-baseline justify-between gap-x-3">
      <span className="font-semibold text-sm tracking-normal">Amount due</span>{' '}
      <span className="figures font-semibold [overflow-wrap:anywhere]">
        {formatInvoiceMoney(total, form.currency)}{' '}
        <span className="font-medium text-ink-3 text-xs">{form.currency}</span>
      </span>
    </p>
    {settings.currencyOnFileHint && <p className="text-ink-2 text-xs tracking-normal">{settings.currencyOnFileHint}</p>}
  </div>
);

export function TotalsBox({ editor, totals }: { editor: Editor; totals: InvoiceTotals }) {
  const { form, change } = editor;
  const { showDiscount, discountPercent, taxExempt, taxRate } = form;
  // With one of the fields of a group chosen, the others no longer follow the template.
  const setDiscount = (fields: Partial<InvoiceForm>) => change({ showDiscount, discountPercent, ...fields });
  const setTax = (fields: Partial<InvoiceForm>) => change({ taxExempt, taxRate, ...fields });
  const money = (amount: number) => formatInvoiceMoney(amount, form.currency);
  const discount = Number.isNaN(totals.discount) ? '—' : `−${money(totals.discount)}`;
  return (
    <section aria-label="Totals" className="grid grid-cols-1 gap-3">
      <dl className="grid grid-cols-1 gap-1.5">
        <Row amount={money(totals.subtotal)}>Subtotal</Row>
        {showDiscount ? (
          <Row amount={discount}>
            <span className="min-w-0 [overflow-wrap:anywhere]">{form.discountLabel}</span>
            <Percent
              name="Discount percent"
              value={discountPercent}
              onChange={(percent) => setDiscount({ discountPercent: percent })}
            />
          </Row>
        ) : (
          totals.discount > 0 && <Row amount={discount}>Discount</Row>
        )}
        <Row amount={taxExempt ? 'Exempt' : money(totals.tax)}>
          Tax
          {!taxExempt && <Percent name="Tax rate" value={taxRate} onChange={(rate) => setTax({ taxRate: rate })} />}
        </Row>
      </dl>
      <div className="flex flex-wrap gap-x-5">
        {isApiConfigured && (
          <Checkbox
            label="Show discount"
            checked={showDiscount}
            onChange={(isShown) =>
              setDiscount({ showDiscount: isShown, discountPercent: discountPercent > 0 ? discountPercent : 5 })
            }
          />
        )}
        <Checkbox label="Tax exempt" checked={taxExempt} onChange={(isExempt) => setTax({ taxExempt: isExempt })} />
      </div>
      <AmountDue editor={editor} total={totals.total} className="border-line border-t pt-3 text-2xl" />
    </section>
  );
}
