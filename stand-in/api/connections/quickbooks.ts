import { Hono } from 'hono';
import type { QuickBooksPreferences, QuickBooksStatus } from '../../../src/connections/quickbooks-api.ts';
import { ACCOUNTS, importBills, importCompanies, importInvoices, linkedOf } from '../../data/books.ts';
import type { Business } from '../../data/business.ts';
import { connectionsOf } from '../../data/connections.ts';
import { demand } from '../../data/rights.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { type Env, readBody, refuse } from '../../routing/answers.ts';
import { readChanges } from '../../routing/changes.ts';
import type { Call } from '../../routing/records.ts';
import { visit } from '../../visits.ts';

/** The records that a sync sends. */
const SENDABLE: Record<string, (business: Business) => { id: number }[]> = {
  customers: ({ companies }) => companies.filter(({ type }) => type !== 'supplier'),
  vendors: ({ companies }) => companies.filter(({ type }) => type !== 'customer'),
  invoices: ({ invoices }) =>
    invoices.filter(({ status }) => ['issued', 'sent', 'partially_paid', 'paid'].includes(status)),
  bills: ({ bills }) => bills.filter(({ status }) => status === 'Ready to Pay'),
};

function statusOf({ var: { organization } }: Call): QuickBooksStatus {
  const { connected, preferences } = connectionsOf(organization).quickBooks;
  return { configured: true, connected, company_name: connected ? organization.name : '', preferences };
}

function managed(c: Call) {
  demand(c, 'manage_settings', 'manage QuickBooks');
  return connectionsOf(c.var.organization).quickBooks;
}

function booksOf(c: Call) {
  const { connected, preferences } = managed(c);
  if (!connected) refuse(409, 'Connect QuickBooks first.');
  const business = businessOf(c.var.organization);
  return { preferences, business, linked: linkedOf(business) };
}

export const quickBooks = new Hono<Env>()
  .basePath('/integrations/quickbooks')
  .get('/', (c) => c.json(statusOf(c)))
  .post('/connect', async (c) => {
    const connection = managed(c);
    const back = `${(await readBody(c)).popup === true ? '/quickbooks-callback/' : '/app/integrations'}?quickbooks=`;
    const allow = () => {
      connection.connected = true;
      return `${back}connected`;
    };
    return c.json({ url: visit(c, 'QuickBooks', { Allow: allow, Deny: () => `${back}denied` }) });
  })
  .delete('/', (c) => {
    managed(c).connected = false;
    return c.body(null, 204);
  })
  .patch('/preferences', async (c) => {
    const changes = await readChanges<QuickBooksPreferences>(c, {
      payments: 'boolean',
      invoices: 'boolean',
      invoices_from_quickbooks: 'boolean',
      customers_to_quickbooks: 'boolean',
      customers_from_quickbooks: 'boolean',
      vendors_to_quickbooks: 'boolean',
      vendors_from_quickbooks: 'boolean',
      bills: 'boolean',
      bills_from_quickbooks: 'boolean',
      default_vendor_bill_account_id: 'string',
      bill_account_kinds: 'object',
    });
    Object.assign(booksOf(c).preferences, changes);
    return c.json(statusOf(c));
  })
  .get('/accounts', (c) => {
    const kinds = statusOf(c).preferences.bill_account_kinds;
    return c.json(
      ACCOUNTS.map(({ quickbooks_account_id: id, name, account_type }) => ({
        id,
        name,
        account_type,
        kind: kinds?.[id],
      })),
    );
  })
  .post('/:kind{customers|vendors|invoices|bills}/sync', (c) => {
    const { business, linked } = booksOf(c);
    const kind = c.req.param('kind');
    const unsent = (SENDABLE[kind]?.(business) ?? []).filter(({ id }) => !linked.has(`${kind} ${id}`));
    for (const { id } of unsent) linked.add(`${kind} ${id}`);
    return c.json({ synced: unsent.map(({ id }) => ({ id })), failed: [] });
  })
  .post('/customers/import', (c) => c.json(importCompanies(booksOf(c).business, c.var.person, 'customers')))
  .post('/vendors/import', (c) => c.json(importCompanies(booksOf(c).business, c.var.person, 'vendors')))
  .post('/invoices/import', (c) => c.json(importInvoices(booksOf(c).business, c.var.person)))
  .post('/bills/import', (c) => {
    const { business, preferences } = booksOf(c);
    const kinds = preferences.bill_account_kinds ?? {};
    const accounts = ACCOUNTS.filter(({ quickbooks_account_id: id }) => !kinds[id]);
    return c.json(
      accounts.length > 0 ? { status: 'needs_accounts', accounts } : importBills(business, c.var.person, kinds),
    );
  });
