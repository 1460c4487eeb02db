/*
 * Draws the sample invoice on which template defaults are edited in place. The draft comes in from
 * the parent, is spread to the header, parties, terms, line columns, totals and footer, and edits
 * return as small patches through onPatch. Amounts and the due date are worked out from the draft
 * on each render, so nothing computed is stored. Colours are set once as CSS variables on the
 * outer element and inherited by the parts inside. Numeric fields may hold NaN while their text is
 * unreadable, which is why switches that remove such a field also repair its value.
 */
import type { CSSProperties } from 'react';
import { AppSelect } from '../../kit/fields/AppSelect';
import { DateInput } from '../../kit/fields/DateInput';
import { Checkbox, fieldClass } from '../../kit/fields/Field';
import { localIsoDate } from '../../lib/formats/dates';
import { daysBetween } from '../../lib/formats/due';
import { joinParts } from '../../lib/formats/names';
import { formatInvoiceMoney } from '../../state/currencies';
import type { InvoiceTemplate } from '../../state/invoice-template';
import { paymentTermsFromOffsetDays } from '../../state/payment-terms';
import { PAYMENT_TERMS_OPTIONS } from '../../state/terms-options';
import { formatCompanyAddressLines } from '../template-rules';
import { type DraftProps, ErrorText, InlineTextInput, TemplateNumberInput } from './controls';
import { Header, Parties } from './LayoutHeader';
import { LineColumns } from './LineColumns';
import { SAMPLE_INVOICE_DATE, SAMPLE_SUBTOTAL, sampleDueDate, sampleTotals } from './sample-invoice';

/**
 * The values must stay six-digit hex colours, because paperColours appends two alpha digits to
 * them.
 */
const LAYOUT_ACCENT_COLOURS = { classic: '#c94540', modern: '#0f766e', minimal: '#64748b', bold: '#1e3a5f' };

/** The colours of a style. The theme's own are replaced too, so that the kit's fields stay light on the paper. */
function paperColours(style: InvoiceTemplate['layoutStyle']) {
  // A stored style that is not among the keys gives undefined here and falls back to the classic
  // accent.
  const accent = LAYOUT_ACCENT_COLOURS[style] ?? LAYOUT_ACCENT_COLOURS.classic;
  // Two styles tint their table heads and colour the total. The suffix 0d is an alpha of 13 out of
  // 255, about 5 percent, so modern gives '#0f766e0d'.
  const isTinted = style === 'modern' || style === 'bold';
  return {
    colorScheme: 'light',
    '--style': accent,
    '--style-tint': isTinted ? `${accent}0d` : 'transparent',
    '--style-total': isTinted ? accent : 'var(--color-paper-ink)',
    '--style-head': style === 'minimal' ? accent : 'var(--color-paper-ink-2)',
    '--color-panel': 'var(--color-paper)',
    // Behind fields that are off.
    '--color-sunken': 'transparent',
    '--color-ink': 'var(--color-paper-ink)',
    '--color-ink-2': 'var(--color-paper-ink-2)',
    '--color-ink-3': 'var(--color-paper-ink-2)',
    '--color-line': 'var(--color-paper-line)',
    '--color-press': 'var(--color-paper-line)',
    '--color-danger': 'var(--color-danger-fill)',
  } as CSSProperties;
}

type InvoiceLayoutPreviewProps = DraftProps & {
  /**
   * Here it only decides whether the paper itself takes the focus; the fields are disabled by the
   * fieldset that the editor puts around this preview.
   */
  readOnly: boolean;
  /**
   * Stands in for an empty sender name, and comes first for the company line of the centred
   * footer.
   */
  companyFallback: string;
  numberingChanged: boolean;
};

/** A sample invoice on which the defaults are changed in place. */
export function InvoiceLayoutPreview(inputs: InvoiceLayoutPreviewProps) {
  // Takes off what the parts don't share, so that `props` is left with the draft, the errors and
  // onPatch and can be spread into them.
  const { readOnly, companyFallback, numberingChanged, ...props } = inputs;
  const { draft, onPatch } = props;
  // The header prefers the draft's sender name, while the footer's company line prefers
  // companyFallback. With 'Billing desk' and 'Head office' the header reads 'Billing desk' and the
  // company line 'Head office'; if either is empty, the other serves for both.
  const senderName = draft.senderName || companyFallback;
  return (
    <div
      // Without a control that takes the focus, the keyboard could not scroll the paper.
      tabIndex={readOnly ? 0 : undefined}
      style={paperColours(draft.layoutStyle)}
      className={`relative overflow-x-auto rounded-md border border-line bg-paper text-ink ${draft.layoutStyle === 'minimal' ? '' : 'shadow-card'}`}
    >
      <div className="min-w-144 md:min-w-136">
        <Header {...props} senderName={senderName} numberingChanged={numberingChanged} />
        <div className="space-y-6 p-6">
          <Parties {...props} />
          <Terms {...props} />
          <LineColumns columns={draft.lineItemColumns} currency={draft.currency} onPatch={onPatch} />
          <Totals {...props} />
          <div>
            <p className="caps mb-1.5 text-ink-2">Notes</p>
            <InlineTextArea
              ariaLabel="Default invoice note"
              placeholder="Add a default note…"
              value={draft.defaultNote}
              onChange={(defaultNote) => onPatch({ defaultNote })}
            />
          </div>
          <Footer {...props} senderName={senderName} companyName={companyFallback || senderName} />
        </div>
      </div>
    </div>
  );
}

/**
 * All three strings are required: the area has no visible label, so ariaLabel is its only lasting
 * name once the placeholder is covered by text.
 */
type InlineTextAreaProps = Record<'value' | 'placeholder' | 'ariaLabel', string> & {
  onChange: (text: string) => void;
  rows?: number;
  className?: string;
};

/**
 * The rest in `area` is the value and the placeholder, passed straight to the element. As the
 * value is controlled, typed text stays only if onChange leads to a new draft.
 */
const InlineTextArea = ({ ariaLabel, onChange, rows = 3, className = '', ...area }: InlineTextAreaProps) => (
  <textarea
    {...area}
    aria-label={ariaLabel}
    rows={rows}
    onChange={({ target }) => onChange(target.value)}
    className={`${fieldClass} block h-auto! px-2! py-1.5 ${className}`}
  />
);

/**
 * The select wants value and label pairs, while the terms are listed by id, so id is renamed once
 * here and not on every render.
 */
const TERMS = PAYMENT_TERMS_OPTIONS.map(({ id, label }) => ({ value: id, label }));
/**
 * Fixed as const so that the values keep their literal types and a picked unit fits customDueUnit
 * without a cast.
 */
const UNITS = [
  { value: 'days', label: 'days' },
  { value: 'weeks', label: 'weeks' },
] as const;

/**
 * The due date and the terms are two views of the same setting. The date shown is derived from the
 * draft, and picking a date is turned back into terms. Changing the select also rewrites
 * customDueDays when it is NaN or 0, to 20; a readable 45 is kept and is there again when custom
 * terms return.
 */
function Terms({ draft, errors, onPatch }: DraftProps) {
  // Stores the distance from the sample invoice date, never the date itself, since a template has
  // to work for invoices of other days. A day 14 days after the sample date passes 14 to
  // paymentTermsFromOffsetDays, and the resulting patch decides which terms appear.
  function pickDueDate(day: string) {
    const offset = daysBetween(localIsoDate(SAMPLE_INVOICE_DATE), day);
    // NaN means that no distance could be worked out; the draft then keeps its terms and the field
    // goes on showing the date they give.
    if (!Number.isNaN(offset)) onPatch(paymentTermsFromOffsetDays(offset));
  }
  return (
    <table className="w-full table-fixed text-left">
      <thead className="caps border-line border-b bg-(--style-tint) text-(--style-head)">
        <tr className="*:px-2 *:py-2">
          <th className="w-48">Due date</th>
          <th>Terms</th>
        </tr>
      </thead>
      <tbody>
        <tr className="*:px-2 *:pt-2 *:align-top">
          <td>
            <DateInput
              aria-label="Due date"
              value={localIsoDate(sampleDueDate(draft))}
              onChange={pickDueDate}
              className={`${fieldClass} h-7! px-2!`}
            />
          </td>
          <td>
            <div className="flex gap-1.5">
              <AppSelect
                size="sm"
                aria-label="Payment terms"
                className="w-36"
                options={TERMS}
                value={draft.paymentTerms}
                // An unreadable number of days leaves together with its field.
                onChange={(paymentTerms) => onPatch({ paymentTerms, customDueDays: draft.customDueDays || 20 })}
              />
              {draft.paymentTerms === 'custom' && (
                <>
                  <TemplateNumberInput
                    ariaLabel="Custom due days"
                    error={errors.customDueDays}
                    value={draft.customDueDays}
                    onChange={(customDueDays) => onPatch({ customDueDays })}
                  />
                  <AppSelect
                    size="sm"
                    aria-label="Custom due unit"
                    options={UNITS}
                    value={draft.customDueUnit}
                    onChange={(customDueUnit) => onPatch({ customDueUnit })}
                  />
                </>
              )}
            </div>
            <ErrorText>{errors.customDueDays}</ErrorText>
          </td>
        </tr>
      </tbody>
    </table>
  );
}

const ROW = 'flex min-h-7 items-center gap-1';
const AMOUNT = 'figures ml-auto whitespace-nowrap pl-2';

/**
 * The discount and tax rows follow their flags, and the amounts come from sampleTotals, so an
 * edited percent shows in the figures on the next render. An emptied discount label is stored as
 * 'Discount', so the row does not lose its name. The errors stand below the switches, outside the
 * narrow rows.
 */
function Totals({ draft, errors, onPatch }: DraftProps) {
  const { discount, tax, total } = sampleTotals(draft);
  // Ties the format to the draft's currency, so a change of currency reaches all the amounts of
  // this section together.
  const money = (amount: number) => formatInvoiceMoney(amount, draft.currency);
  // An unreadable percent leaves together with its field.
  const showDiscount = (showDiscountRow: boolean) => {
    const { discountRowPercent: percent } = draft;
    // The value used when the present percent is not above zero. Showing the row starts at 5,
    // because a row of 0 percent would show no effect; hiding it settles on 0.
    const usual = showDiscountRow ? 5 : 0;
    // NaN > 0 is false, so an unreadable percent takes the usual value as zero does. A valid 8
    // survives both directions: hide the row, show it again, and it still says 8.
    onPatch({ showDiscountRow, discountRowPercent: percent > 0 ? percent : usual });
  };
  // The checkbox asks the opposite of the stored flag, hence the negation. A rate of 8 is kept
  // while exempt and returns with the row; NaN becomes 0, as its field is about to vanish and
  // could no longer be corrected.
  const exemptFromTax = (isExempt: boolean) => onPatch({ taxEnabled: !isExempt, taxRate: draft.taxRate || 0 });
  return (
    <section aria-label="Totals" className="ml-auto w-80 space-y-1.5 px-2">
      <p className={ROW}>
        Subtotal <span className={AMOUNT}>{money(SAMPLE_SUBTOTAL)}</span>
      </p>
      {draft.showDiscountRow && (
        <div className={ROW}>
          <InlineTextInput
            ariaLabel="Discount label"
            keepsTyped
            value={draft.discountRowLabel}
            onChange={(text) => onPatch({ discountRowLabel: text || 'Discount' })}
            className="w-28!"
          />
          (
          <TemplateNumberInput
            ariaLabel="Discount percent"
            kind="percent"
            min={0}
            error={errors.discountRowPercent}
            value={draft.discountRowPercent}
            onChange={(discountRowPercent) => onPatch({ discountRowPercent })}
          />
          %) <span className={AMOUNT}>{Number.isNaN(discount) ? '—' : `−${money(discount)}`}</span>
        </div>
      )}
      {draft.taxEnabled ? (
        <div className={ROW}>
          Tax (
          <TemplateNumberInput
            ariaLabel="Tax rate"
            kind="percent"
            error={errors.taxRate}
            value={draft.taxRate}
            onChange={(taxRate) => onPatch({ taxRate })}
          />
          %) <span className={AMOUNT}>{money(tax)}</span>
        </div>
      ) : (
        <p className={ROW}>
          Tax <span className={`${AMOUNT} text-ink-2`}>Exempt</span>
        </p>
      )}
      <div className="flex gap-5">
        <Checkbox label="Show discount" checked={draft.showDiscountRow} onChange={showDiscount} />
        <Checkbox label="Tax exempt" checked={!draft.taxEnabled} onChange={exemptFromTax} />
      </div>
      <ErrorText>{errors.discountRowPercent}</ErrorText>
      <ErrorText>{errors.taxRate}</ErrorText>
      <p className={`${ROW} border-line border-t pt-2 font-semibold text-(--style-total) text-lg`}>
        Total due <span className={AMOUNT}>{money(total)}</span>
      </p>
    </section>
  );
}

/**
 * Both footer styles edit the same footerText, so switching styles keeps what was typed. Any style
 * other than 'simple' takes the centred form with the company line.
 */
function Footer({
  draft,
  onPatch,
  senderName,
  companyName,
}: DraftProps & Record<'senderName' | 'companyName', string>) {
  const text = {
    ariaLabel: 'Footer text',
    value: draft.footerText,
    // The parameter needs its type written out, because this object stands alone and gives
    // TypeScript nothing to infer it from.
    onChange: (footerText: string) => onPatch({ footerText }),
  };
  if (draft.footerStyle === 'simple') {
    return (
      <div className="flex items-center gap-6 border-line border-t pt-4">
        <InlineTextArea {...text} rows={2} placeholder="Questions? Reply to this invoice or contact billing." />
        <p className="max-w-48 shrink-0 text-ink-2 text-xs [overflow-wrap:anywhere]">{senderName}</p>
      </div>
    );
  }
  return (
    <div className="border-line border-t pt-4 text-center text-ink-2 text-xs [overflow-wrap:anywhere]">
      <InlineTextArea {...text} rows={1} placeholder="Add a footer note (optional)…" className="mb-3 text-center" />
      <CompanyFooterLine draft={draft} companyName={companyName} />
    </div>
  );
}

function CompanyFooterLine({ draft, companyName }: { draft: InvoiceTemplate; companyName: string }) {
  // The letters serve as both the visible marks and the React keys, and the entries keep the order
  // p, e, w. Blank values drop out: with only a phone filled in, a single 'p' entry remains. With
  // none, the hint to the settings appears instead.
  const contacts = Object.entries({ p: draft.companyPhone, e: draft.companyEmail, w: draft.companyWebsite }).filter(
    ([, value]) => value.trim(),
  );
  return (
    <>
      <p>{joinParts([companyName, ...formatCompanyAddressLines(draft)], ', ')}</p>
      <p className="flex flex-wrap justify-center gap-x-4">
        {contacts.length === 0 && 'Add phone, email and website in Settings → Organization'}
        {contacts.map(([letter, value]) => (
          <span key={letter}>
            <span className="font-semibold text-(--style)">{letter}</span> {value}
          </span>
        ))}
      </p>
    </>
  );
}
