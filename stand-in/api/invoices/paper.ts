import { Hono } from 'hono';
import { html, raw } from 'hono/html';
import { settingsOf } from '../../data/templates.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { pdf } from '../../files/make-pdf.ts';
import { fillLayout } from '../../files/template-reading.ts';
import type { Env } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { findInvoice, invoiceAnswer } from './invoices.ts';

const ACCENTS = { classic: '#c94540', modern: '#0f766e', minimal: '#64748b', bold: '#1e3a5f' };
const dayOf = (date?: string | null) =>
  date ? new Date(date.length > 10 ? date : `${date}T12:00`).toLocaleDateString('en-US', { dateStyle: 'medium' }) : '—';

/** The texts of an invoice's paper, which the page and the PDF share. */
function paperOf(c: Call) {
  const invoice = invoiceAnswer(c, findInvoice(c));
  const business = businessOf(c.var.organization);
  const template = settingsOf(business, invoice.template_id);
  const named = business.templates.find(({ id }) => id === invoice.template_id);
  const { subtotal, discount_amount, tax_amount, total, balance, currency, status } = invoice;
  const money = (amount: number) => amount.toLocaleString('en-US', { style: 'currency', currency: currency || 'USD' });
  const due = Math.max(0, balance ?? total);
  const isPartlyPaid = status !== 'voided' && due < total;
  const columns = (template.line_item_columns ?? []).filter(({ visible }) => visible);
  const cells = (invoice.lines ?? []).map(
    ({ description, qty, unit_price, amount, discount_pct, ...line }): Record<string, string | null | undefined> => ({
      description,
      sku: line.sku,
      qty: String(qty),
      price: money(unit_price),
      discount: `${discount_pct}%`,
      tax: `${line.tax_pct}%`,
      amount: money(amount ?? qty * unit_price * (1 - discount_pct / 100)),
    }),
  );
  const note = invoice.notes || template.default_note;
  const customLayout =
    named?.paper_html &&
    fillLayout(
      named.paper_html,
      {
        customer_name: invoice.company_name,
        invoice_number: invoice.number ?? 'Draft',
        note,
        invoice_date: dayOf(invoice.issued_at),
        due_date: dayOf(invoice.due_date),
        company_logo: named.paper_logo_url,
        invoice_subtotal: money(subtotal),
        invoice_total: money(total),
        payment_terms: invoice.terms?.replace('net_', 'Net '),
        discount: money(discount_amount ?? 0),
        tax: money(tax_amount),
      },
      cells.map((line) => ({
        line_items: line.description,
        line_qty: line.qty,
        line_rate: line.price,
        line_amount: line.amount,
      })),
    );
  const facts = [
    ['Bill to', invoice.company_name],
    ['Issued', dayOf(invoice.issued_at)],
    ['Due', dayOf(invoice.due_date)],
  ];
  if (invoice.customer_po && template.show_customer_po) facts.push(['Customer PO', invoice.customer_po]);
  const totals = [['Subtotal', money(subtotal)]];
  if (discount_amount) totals.push([template.discount_row_label ?? 'Discount', money(-discount_amount)]);
  totals.push(['Tax', money(tax_amount)], ['Total', money(total)]);
  if (isPartlyPaid) totals.push(['Paid', money(due - total)], ['Amount due', money(due)]);
  return {
    customLayout,
    look: `h1 { color: ${ACCENTS[template.layout_style]} } ${template.logo_position === 'right' ? 'header { flex-direction: row-reverse } header div { text-align: left }' : ''}`,
    from: c.var.organization.name,
    number: `${invoice.number ?? 'Draft'}${status === 'voided' ? ' (void)' : ''}`,
    facts,
    heads: columns.map(({ label }) => label),
    lines: cells.map((line) => columns.map(({ kind }) => line[kind] || '—')),
    totals,
    notes: [note, template.payment_instructions, template.footer_text].flatMap((text) => text || []),
  };
}

const STYLE = `
  body { margin: 0; padding: clamp(16px, 6vw, 44px); background: #fff; color: #1b1b22; font: 13px/1.55 system-ui, sans-serif;
    overflow-wrap: anywhere }
  header, dl { display: flex; justify-content: space-between; gap: 20px; margin: 0 0 32px }
  h1 { margin: 0; font-size: 20px } h2 { margin: 0; font-size: 15px } p, dt { margin: 0; color: #5d5d68 }
  dl div { flex: 1 } dd { margin: 0; font-weight: 500 } header div { flex: none; max-width: 50%; text-align: right }
  table { width: 100%; border-collapse: collapse; font-variant-numeric: tabular-nums }
  th, td { padding: 9px 0 9px 12px; border-bottom: 1px solid #e4e3df; text-align: right; white-space: nowrap }
  th { border-color: #1b1b22; font-weight: 500 }
  tr > :first-child { padding-left: 0; text-align: left; white-space: normal; overflow-wrap: anywhere }
  .totals { width: 230px; margin: 16px 0 36px auto } .totals td { padding-block: 3px; border: 0 }
  .totals tr:last-child td { padding-top: 8px; border-top: 1px solid #1b1b22; font-size: 15px; font-weight: 600 }`;

const rows = (table: string[][]) => table.map((cells) => html`<tr>${cells.map((cell) => html`<td>${cell}</td>`)}</tr>`);

export const invoicePaper = new Hono<Env>()
  .get('/invoices/:id{\\d+}/preview', (c) => {
    const { customLayout, look, from, number, facts, heads, lines, totals, notes } = paperOf(c);
    if (customLayout) return c.html(customLayout);
    return c.html(html`<!doctype html><html lang="en"><title>${number}</title><style>${raw(STYLE + look)}</style>
      <header><h2>${from}</h2><div><h1>Invoice</h1><p>${number}</p></div></header>
      <dl>${facts.map(([name, value]) => html`<div><dt>${name}</dt><dd>${value}</dd></div>`)}</dl>
      <table><tr>${heads.map((head) => html`<th>${head}</th>`)}</tr>${rows(lines)}</table>
      <table class="totals">${rows(totals)}</table>
      ${notes.map((note) => html`<p>${note}</p>`)}</html>`);
  })
  .get('/invoices/:id{\\d+}/pdf', (c) => {
    const { from, number, facts, heads, lines, totals, notes } = paperOf(c);
    return pdf(c, [
      `# Invoice ${number}`,
      from,
      '',
      ...facts.map((fact) => fact.join(': ')),
      '',
      `## ${heads.join('\t')}`,
      ...lines.map((cells) => cells.join('\t')),
      '',
      ...totals.map((cells) => `\t\t${cells.join('\t')}`),
      '',
      ...notes,
    ]);
  });
