import { Hono } from 'hono';
import type { InvoiceExtraction } from '../../../src/invoices/editor/editor-api.ts';
import type { InvoiceChanges } from '../../../src/invoices/invoice-payload.ts';
import type { InvoiceLineRecord } from '../../../src/invoices/invoice-record.ts';
import type { Invoice } from '../../data/business.ts';
import { demand } from '../../data/rights.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { contractFacts } from '../../files/contract-facts.ts';
import { type Env, invalid, read, refuse } from '../../routing/answers.ts';
import { type Fields, readChanges } from '../../routing/changes.ts';
import type { Call } from '../../routing/records.ts';
import { findCompany, listedCompanies } from '../companies/companies.ts';
import { demandText, pastedText, uploadedText } from '../works/contracts.ts';
import { findInvoice, invoiceAnswer } from './invoices.ts';

const EDITABLE: Invoice['status'][] = ['scheduled', 'draft', 'in_review', 'changes_requested', 'rejected'];

/** The type of each field that the editor sends. */
const FIELDS: Required<Fields<InvoiceChanges>> = {
  contact_id: 'id',
  terms: 'string',
  currency: 'string',
  customer_po: 'string',
  due_date: 'date',
  notes: 'string',
  bill_discount_pct: 'number',
  lines: 'list',
  linked_file_ids: 'list',
  show_stripe_link: 'boolean',
  show_quickbooks_link: 'boolean',
  stripe_account_row_id: 'id',
};

async function readDraft(c: Call) {
  const changes = await readChanges<Invoice>(c, FIELDS);
  const { nextId } = businessOf(c.var.organization);
  const keep = (line: InvoiceLineRecord) =>
    line.qty >= 0
      ? {
          ...line,
          id: nextId(),
          amount: line.amount ?? Math.round(line.qty * line.unit_price * (100 - line.discount_pct)) / 100,
        }
      : invalid('qty', 'Input should be greater than or equal to 0');
  return changes.lines ? { ...changes, lines: changes.lines.map(keep) } : changes;
}

/** Finds a known customer, labelled fields, and a line for each row such as "3 x Poster at $40" or each fee. */
function invoiceReading(c: Call, text: string): InvoiceExtraction {
  const { heading, party, contactEmail, terms, fees } = contractFacts(demandText(text), c.var.organization.name);
  const field = (label: string) => new RegExp(`^(?:${label})\\b[:# ]+(.+)$`, 'im').exec(text)?.[1]?.trim();
  const known = listedCompanies(c).find(({ name }) => text.toLowerCase().includes(name.toLowerCase()));
  const rows = [...text.matchAll(/^(\d+) ?x (.+) (?:at|@) \$?([\d,]+(?:\.\d+)?)/gim)].map(
    ([, qty, description, price = '']) => ({
      description,
      qty: Number(qty),
      unit_price: Number(price.replaceAll(',', '')),
    }),
  );
  return {
    document_kind: /receipt/i.test(heading) ? 'receipt' : 'invoice',
    customer_name: field('bill to|customer') ?? known?.name ?? party,
    contact_email: contactEmail,
    terms,
    customer_po: field('PO number|PO'),
    notes: field('notes?'),
    invoice_date: field('invoice date|date'),
    due_date: field('due date|due'),
    lines:
      rows.length > 0 ? rows : fees.map(({ label, amount }) => ({ description: label, qty: 1, unit_price: amount })),
  };
}

/** What the invoice editor calls: creating and changing drafts, and reading one out of a document. */
export const invoiceDrafts = new Hono<Env>()
  .post('/invoices', async (c) => {
    demand(c, 'manage_invoices', 'create invoices');
    const business = businessOf(c.var.organization);
    const { id: company_id } = findCompany(c, (await read(c, { company_id: 'number' })).company_id);
    const now = new Date().toISOString();
    const invoice: Invoice = {
      id: business.nextId(),
      owners: [c.var.person],
      guests: [],
      visibility: 'public',
      company_id,
      status: 'draft',
      number: null,
      terms: 'net_30',
      currency: 'USD',
      due_date: null,
      issued_at: null,
      lines: [],
      payments: [],
      approvedBy: [],
      created_at: now,
      updated_at: now,
      last_activity: 'Created',
      last_activity_at: now,
      ...(await readChanges<Invoice>(c, { work_id: 'id', template_id: 'id' })),
      ...(await readDraft(c)),
    };
    business.invoices.unshift(invoice);
    return c.json(invoiceAnswer(c, invoice), 201);
  })
  .patch('/invoices/:id{\\d+}', async (c) => {
    const invoice = findInvoice(c);
    demand(c, 'manage_invoices', 'change invoices');
    const { stripe_account_row_id = invoice.stripe_account_row_id, ...changes } = await readDraft(c);
    // The receiving account can be chosen at any time, and choosing it does not make an approval stale.
    if (Object.keys(changes).length > 0) {
      if (!EDITABLE.includes(invoice.status))
        refuse(409, "This invoice has been issued and can't be changed any more.");
      const now = new Date().toISOString();
      Object.assign(invoice, changes, {
        updated_at: now,
        edited_at: now,
        last_activity: 'Edited',
        last_activity_at: now,
      });
    }
    return c.json(invoiceAnswer(c, Object.assign(invoice, { stripe_account_row_id })));
  })
  .post('/invoices/extract', async (c) => c.json(invoiceReading(c, await pastedText(c))))
  .post('/invoices/extract-file', async (c) => c.json(invoiceReading(c, await uploadedText(c))))
  .get('/integrations/stripe/choices', (c) => c.json(businessOf(c.var.organization).stripeAccounts));
