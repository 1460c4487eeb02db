import type { InvoiceTemplate, LineItemColumn } from '../../state/invoice-template';
import { PAYMENT_TERMS_OPTIONS } from '../../state/terms-options';
import type { TemplateSampleMatch } from '../named-template-api';
import { BUILT_IN_KINDS, columnsPatch, customColumn, withColumnsAdded } from './columns';
import { shownOrHidden } from './describe-changes';

const LAYOUT_STYLES = ['classic', 'modern', 'minimal', 'bold'] as const;
const PAYMENT_TERM_IDS = PAYMENT_TERMS_OPTIONS.map(({ id }) => id);

function matchedColumns(current: LineItemColumn[], { columns, extra_columns }: TemplateSampleMatch) {
  const extra = extra_columns?.map((label) => label.trim()).filter(Boolean);
  const all = extra
    ? withColumnsAdded(
        current.filter(({ kind }) => kind !== 'custom'),
        extra.map((label, at) => customColumn(`match-${at}`, label)),
      )
    : current;
  return all.map((column) => {
    const { id, kind, label } = column;
    return columns && kind !== 'custom' ? { id, kind, label, visible: columns.includes(kind) } : column;
  });
}

/** The draft with all that a sample invoice showed. What the sample left open stays. */
export function applySampleMatch(draft: InvoiceTemplate, match: TemplateSampleMatch): InvoiceTemplate {
  const { tax_rate, discount_row_percent, next_number } = match;
  return {
    ...draft,
    layoutStyle: LAYOUT_STYLES.find((style) => style === match.layout_style) ?? draft.layoutStyle,
    paymentTerms: PAYMENT_TERM_IDS.find((id) => id === match.payment_terms) ?? draft.paymentTerms,
    currency: match.currency || draft.currency,
    taxEnabled: match.tax_enabled ?? (typeof tax_rate === 'number' || draft.taxEnabled),
    taxRate: tax_rate ?? draft.taxRate,
    defaultNote: match.default_note || draft.defaultNote,
    emailSubject: match.email_subject || draft.emailSubject,
    emailMessage: match.email_message || draft.emailMessage,
    numberPrefix: match.number_prefix || draft.numberPrefix,
    nextNumber: next_number && next_number > 0 ? next_number : draft.nextNumber,
    showDiscountRow: match.show_discount_row ?? (typeof discount_row_percent === 'number' || draft.showDiscountRow),
    discountRowPercent: discount_row_percent ?? draft.discountRowPercent,
    showLogo: match.show_logo ?? draft.showLogo,
    showCompanyAddress: match.show_company_address ?? draft.showCompanyAddress,
    showCustomerPo: match.show_customer_po ?? draft.showCustomerPo,
    ...columnsPatch(matchedColumns(draft.lineItemColumns, match)),
  };
}

const MATCHED_REGIONS = [
  ['show_logo', 'logo', 'Logo'],
  ['show_company_address', 'address', 'Company address'],
  ['show_ship_to', 'ship_to', 'Ship-to'],
  ['show_discount_row', 'discount', 'Discount'],
  ['tax_enabled', 'tax', 'Tax'],
] as const;

/** The hidden regions of a custom layout after a match, and a line for each block that came or went. */
export function matchRegions(before: string[], match: TemplateSampleMatch) {
  const hidden = new Set(before);
  const set = (id: string, isShown: boolean) => (isShown ? hidden.delete(id) : hidden.add(id));
  const lines: string[] = [];
  for (const [field, id, name] of MATCHED_REGIONS) {
    const isShown = match[field];
    if (typeof isShown !== 'boolean') continue;
    if (isShown === hidden.has(id)) lines.push(shownOrHidden(name, isShown));
    set(id, isShown);
  }
  if (match.columns) for (const kind of BUILT_IN_KINDS) set(`column_${kind}`, match.columns.includes(kind));
  return { hidden: [...hidden], lines };
}
