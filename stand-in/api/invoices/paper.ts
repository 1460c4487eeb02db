import { Hono } from 'hono';
import { html, raw } from 'hono/html';
import { businessOf } from '../../demo-data/season.ts';
import { pdf } from '../../files/make-pdf.ts';
import type { Env } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { findInvoice, invoiceAnswer } from '../invoices.ts';

const HEADS = ['Description', 'Qty', 'Unit price', 'Amount'];
const dayOf = (date?: string | null) =>
  date ? new Date(date.length > 10 ? date : `${date}T12:00`).toLocaleDateString('en-US', { dateStyle: 'medium' }) : '—';

/** The texts of an invoice's paper, which the page and the PDF share. */
function paperOf(c: Call) {
  const invoice = invoiceAnswer(c, findInvoice(c));
  const { template } = businessOf(c.var.organization);
  const { subtotal, discount_amount, tax_amount, total, balance, currency, status } = invoice;
  const money = (amount: number) => amount.toLocaleString('en-US', { style: 'currency', currency: currency || 'USD' });
  const due = Math.max(0, balance ?? total);
  const isPartlyPaid = status !== 'voided' && due < total;
  return {
    from: c.var.organization.name,
    number: `${invoice.number ?? 'Draft'}${status === 'voided' ? ' (void)' : ''}`,
    facts: [
      ['Bill to', invoice.company_name],
      ['Issued', dayOf(invoice.issued_at)],
      ['Due', dayOf(invoice.due_date)],
      ...(invoice.customer_po ? [['Customer PO', invoice.customer_po]] : []),
    ],
    lines: invoice.lines.map(({ description, qty, unit_price, amount, discount_pct }) => [
      ...[description, String(qty), money(unit_price)],
      money(amount ?? qty * unit_price * (1 - discount_pct / 100)),
    ]),
    totals: [
      ['Subtotal', money(subtotal)],
      ...(discount_amount ? [['Discount', money(-discount_amount)]] : []),
      ['Tax', money(tax_amount)],
      ['Total', money(total)],
      ...(isPartlyPaid
        ? [
            ['Paid', money(due - total)],
            ['Amount due', money(due)],
          ]
        : []),
    ],
    notes: [invoice.notes || template.default_note, template.payment_instructions].filter(Boolean),
  };
}

const STYLE = `
  body { margin: 0; padding: clamp(16px, 6vw, 44px); background: #fff; color: #1b1b22; font: 13px/1.55 system-ui, sans-serif }
  header, dl { display: flex; justify-content: space-between; gap: 20px; margin: 0 0 32px }
  h1 { margin: 0; font-size: 20px } h2 { margin: 0; font-size: 15px } p, dt { margin: 0; color: #5d5d68 }
  dl div { flex: 1 } dd { margin: 0; font-weight: 500 } header div { text-align: right }
  table { width: 100%; border-collapse: collapse; font-variant-numeric: tabular-nums }
  th, td { padding: 9px 0 9px 12px; border-bottom: 1px solid #e4e3df; text-align: right; white-space: nowrap }
  th { border-color: #1b1b22; font-weight: 500 }
  tr > :first-child { padding-left: 0; text-align: left; white-space: normal; overflow-wrap: anywhere }
  .totals { width: 230px; margin: 16px 0 36px auto } .totals td { padding-block: 3px; border: 0 }
  .totals tr:last-child td { padding-top: 8px; border-top: 1px solid #1b1b22; font-size: 15px; font-weight: 600 }`;

const rows = (table: string[][]) => table.map((cells) => html`<tr>${cells.map((cell) => html`<td>${cell}</td>`)}</tr>`);

export const invoicePaper = new Hono<Env>()
  .get('/invoices/:id{\\d+}/preview', (c) => {
    const { from, number, facts, lines, totals, notes } = paperOf(c);
    return c.html(html`<!doctype html><html lang="en"><title>${number}</title><style>${raw(STYLE)}</style>
      <header><h2>${from}</h2><div><h1>Invoice</h1><p>${number}</p></div></header>
      <dl>${facts.map(([name, value]) => html`<div><dt>${name}</dt><dd>${value}</dd></div>`)}</dl>
      <table><tr>${HEADS.map((head) => html`<th>${head}</th>`)}</tr>${rows(lines)}</table>
      <table class="totals">${rows(totals)}</table>
      ${notes.map((note) => html`<p>${note}</p>`)}</html>`);
  })
  .get('/invoices/:id{\\d+}/pdf', (c) => {
    const { from, number, facts, lines, totals, notes } = paperOf(c);
    return pdf(c, [
      ...[`# Invoice ${number}`, from, '', ...facts.map((fact) => fact.join(': ')), ''],
      ...[`## ${HEADS.join('\t')}`, ...lines.map((cells) => cells.join('\t')), ''],
      ...[...totals.map((cells) => `\t\t${cells.join('\t')}`), '', ...notes],
    ]);
  });
