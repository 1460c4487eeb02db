/*
 * Reads the settings of an invoice sample from its plain text, and supplies and fills the HTML
 * layout used for templates. matchSample only guesses by patterns and leaves null or undefined
 * where nothing matches. layoutHeaded puts in the heading but leaves the names in double braces,
 * which fillLayout later replaces with real values.
 */
import { html } from 'hono/html';
import type { TemplateSampleMatch } from '../../src/templates/named-template-api.ts';

/**
 * The order here is the order of the columns found, wherever they stand in the sample's heading
 * line.
 */
const COLUMN_WORDS = {
  sku: /\b(sku|item id)\b/i,
  description: /\bdescription\b/i,
  qty: /\b(qty|quantity|hours)\b/i,
  price: /\b(price|rate)\b/i,
  amount: /\bamount\b/i,
};

function termsIn(text: string) {
  // Only these day counts are known: "Net 20" does not match and goes on to the receipt check.
  const days = /\bnet ?(7|15|30|45|60)\b/i.exec(text)?.[1];
  if (days) return `net_${days}`;
  return /on receipt/i.test(text) ? 'due_on_receipt' : null;
}

/** Finds terms, currency, percentages, a number and a row of column headings in the text of an invoice. */
export function matchSample(text: string): TemplateSampleMatch {
  // Allows up to 12 characters other than digits before the number, so "Tax (8.25%)" gives 8.25.
  // No match gives NaN, which turns into null just as 0% does.
  const percent = (name: string) => Number(new RegExp(`${name}\\D{0,12}([\\d.]+) ?%`, 'i').exec(text)?.[1]) || null;
  // "INV-0042" gives the prefix "INV-" and the next number 43, without its leading zeros. With no
  // match, the spread below adds neither field.
  const [, number_prefix, number] = /\b([A-Z]{2,6}-)(\d{3,9})\b/.exec(text) ?? [];
  // A heading line must name both a description and an amount, so that a lone "Description:" is
  // not taken for a table.
  const headings = text.split('\n').find((line) => COLUMN_WORDS.description.test(line) && /amount/i.test(line));
  return {
    payment_terms: termsIn(text),
    currency: /\b(USD|EUR|GBP|CAD|AUD)\b/.exec(text)?.[1],
    tax_rate: percent('(?:tax|vat)'),
    discount_row_percent: percent('discount'),
    ...(number && { number_prefix, next_number: Number(number) + 1 }),
    columns: headings
      ? Object.entries(COLUMN_WORDS).flatMap(([kind, word]) => (word.test(headings) ? kind : []))
      : null,
  };
}

/** The one layout that every uploaded PDF is turned into, under a heading of its own. */
export const layoutHeaded = (heading: string) =>
  String(html`<style>
  body { margin: 0; padding: 40px; color: #22201c; font: 14px/1.5 Georgia, serif }
  header, section { display: flex; justify-content: space-between; gap: 24px; margin-bottom: 28px }
  h1 { margin: 0; font-size: 24px; font-weight: 400 } b { display: block } table { width: 100%; border-collapse: collapse }
  th, td { padding: 8px; text-align: right } th { background: #f3eee3 } tr > :first-child { text-align: left }
  aside { margin: 20px 8px; text-align: right }
</style>
<header><div><h1>${heading}</h1>Invoice {{invoice_number}}</div>
  <div data-region="logo" style="width: 96px; height: 48px"><img src="{{company_logo}}" alt=""></div></header>
<section><div data-region="bill_to"><b>Bill to</b>{{customer_name}}</div>
  <div><b>Date</b>{{invoice_date}}</div><div><b>Due</b>{{due_date}}</div>
  <div data-region="payment_terms"><b>Terms</b>{{payment_terms}}</div></section>
<table><tr><th data-region="column_description">Service</th><th data-region="column_qty">Qty</th>
    <th data-region="column_price">Rate</th><th data-region="column_amount">Amount</th></tr>
  <tr class="line"><td data-region="column_description">{{line_items}}</td><td data-region="column_qty">{{line_qty}}</td>
    <td data-region="column_price">{{line_rate}}</td><td data-region="column_amount">{{line_amount}}</td></tr></table>
<aside>Subtotal {{invoice_subtotal}}<div data-region="discount">Discount {{discount}}</div>
  <div data-region="tax">Tax {{tax}}</div><b>Total {{invoice_total}}</b></aside>
<p data-region="note">{{note}}</p>`);

type Values = Record<string, string | null | undefined>;

/** Fills a layout, repeating its row of class "line" for each of `lines`. */
export function fillLayout(layout: string, values: Values, lines: Values[]) {
  // The html helper escapes each value, so a customer's name cannot add markup. A name without a
  // value becomes empty.
  const fill = (text: string, from: Values) =>
    text.replace(/\{\{(\w+)\}\}/g, (_, name) => String(html`${from[name] ?? ''}`));
  return layout
    .split(/(<tr class="line">.*?<\/tr>)/s)
    .map((part, at) => (at % 2 ? lines.map((line) => fill(part, line)).join('') : fill(part, values)))
    .join('');
}
