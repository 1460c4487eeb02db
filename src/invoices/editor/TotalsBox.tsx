import type { ReactNode } from 'react';
import { Checkbox, fieldClass } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import { formatMoneyExact } from '../../lib/formats/money';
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
    className="w-21 shrink-0"
    value={value}
    onChange={(typed) => onChange(typed || 0)}
  />
);

export const AmountDue = ({ total, currency, className }: { total: number; currency: string; className: string }) => (
  <p className={`flex flex-wrap items-baseline justify-between gap-x-3 ${className}`}>
    <span className="font-semibold text-sm tracking-normal">Amount due</span>{' '}
    <span className="figures font-semibold [overflow-wrap:anywhere]">
      {formatMoneyExact(total)} <span className="font-medium text-ink-3 text-xs">{currency}</span>
    </span>
  </p>
);

export function TotalsBox({ editor: { form, change }, totals }: { editor: Editor; totals: InvoiceTotals }) {
  const setDiscount = (fields: Partial<InvoiceForm>) => change({ ...fields, chosen: { discount: true } });
  const setTax = (fields: Partial<InvoiceForm>) => change({ ...fields, chosen: { tax: true } });
  const discount = `−${formatMoneyExact(totals.discount)}`;
  return (
    <section aria-label="Totals" className="grid grid-cols-1 gap-3">
      <dl className="grid grid-cols-1 gap-1.5">
        <Row amount={formatMoneyExact(totals.subtotal)}>Subtotal</Row>
        {form.showDiscount ? (
          <Row amount={discount}>
            <input
              aria-label="Discount label"
              className={`${fieldClass} min-w-0`}
              value={form.discountLabel}
              onChange={({ target }) => setDiscount({ discountLabel: target.value })}
            />
            <Percent
              name="Discount percent"
              value={form.discountPercent}
              onChange={(discountPercent) => setDiscount({ discountPercent })}
            />
          </Row>
        ) : (
          totals.discount > 0 && <Row amount={discount}>Discount</Row>
        )}
        <Row amount={form.taxExempt ? 'Exempt' : formatMoneyExact(totals.tax)}>
          Tax
          {!form.taxExempt && (
            <Percent name="Tax rate" value={form.taxRate} onChange={(taxRate) => setTax({ taxRate })} />
          )}
        </Row>
      </dl>
      <div className="flex flex-wrap gap-x-5">
        <Checkbox
          label="Show discount"
          checked={form.showDiscount}
          onChange={(showDiscount) =>
            setDiscount({ showDiscount, ...(showDiscount && form.discountPercent <= 0 && { discountPercent: 5 }) })
          }
        />
        <Checkbox label="Tax exempt" checked={form.taxExempt} onChange={(taxExempt) => setTax({ taxExempt })} />
      </div>
      <AmountDue total={totals.total} currency={form.currency} className="border-line border-t pt-3 text-2xl" />
    </section>
  );
}
