import { Hono } from 'hono';
import type {
  QuickBooksAccountToClassify,
  QuickBooksImportResult,
  QuickBooksPreferences,
  QuickBooksStatus,
} from '../../../src/connections/quickbooks-api.ts';
import type { Business } from '../../data/business.ts';
import { connectionsOf } from '../../data/connections.ts';
import { kept } from '../../data/kept.ts';
import { demand } from '../../data/rights.ts';
import { businessOf } from '../../demo-data/season.ts';
import { type Env, readBody, refuse } from '../../routing/answers.ts';
import { readChanges } from '../../routing/changes.ts';
import type { Call } from '../../routing/records.ts';
import { visit } from '../../visits.ts';

/** What stands in the books and not in Plovrin. */
const NEW_COMPANIES = { customer: ['Harbor Lights Cafe', 'Tidewater Dental'], supplier: ['Marlow Paper Supply'] };
const ACCOUNTS = [
  {
    quickbooks_account_id: '64',
    name: 'Printing',
    account_type: 'Cost of Goods Sold',
    samples: [{ number: 'KP-311', vendor: 'Kestrel Press', amount: 420, description: 'Posters' }],
  },
  {
    quickbooks_account_id: '81',
    name: 'Travel',
    account_type: 'Expense',
    samples: [{ number: 'CR-17', vendor: 'Coast Rail', amount: 86, description: 'Client visit' }],
  },
] satisfies QuickBooksAccountToClassify[];

/** The records that a sync sends. */
const SENDABLE: Record<string, (business: Business) => { id: number }[]> = {
  customers: ({ companies }) => companies.filter(({ type }) => type !== 'supplier'),
  vendors: ({ companies }) => companies.filter(({ type }) => type !== 'customer'),
  invoices: ({ invoices }) =>
    invoices.filter(({ status }) => ['issued', 'sent', 'partially_paid', 'paid'].includes(status)),
  bills: ({ bills }) => bills.filter(({ status }) => status === 'Ready to Pay'),
};
/** The records that are in the books too, each as its kind and id. */
const linkedOf = kept((_: Business) => new Set<string>());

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
  const linked = linkedOf(business);
  const countLinked = (kind: string) => [...linked].filter((key) => key.startsWith(kind)).length;
  return { preferences, business, linked, countLinked };
}

const NOTHING: QuickBooksImportResult = { created: 0, linked: 0, skipped: 0, failed: 0 };

function importCompanies(c: Call, kind: string, type: keyof typeof NEW_COMPANIES) {
  const { business, linked, countLinked } = booksOf(c);
  const names = NEW_COMPANIES[type].filter((name) => !business.companies.some((company) => company.name === name));
  const result = { ...NOTHING, created: names.length, linked: countLinked(kind) };
  for (const name of names) {
    const id = business.nextId();
    business.companies.push({ id, name, type, owners: [c.var.person], guests: [], visibility: 'public' });
    linked.add(`${kind} ${id}`);
  }
  return c.json(result);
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
      ...{ payments: 'boolean', invoices: 'boolean', invoices_from_quickbooks: 'boolean' },
      ...{ customers_to_quickbooks: 'boolean', customers_from_quickbooks: 'boolean' },
      ...{ vendors_to_quickbooks: 'boolean', vendors_from_quickbooks: 'boolean' },
      ...{ bills: 'boolean', bills_from_quickbooks: 'boolean' },
      ...{ default_vendor_bill_account_id: 'string', bill_account_kinds: 'object' },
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
  .post('/customers/import', (c) => importCompanies(c, 'customers', 'customer'))
  .post('/vendors/import', (c) => importCompanies(c, 'vendors', 'supplier'))
  .post('/invoices/import', (c) => c.json({ ...NOTHING, linked: booksOf(c).countLinked('invoices') }))
  .post('/bills/import', (c) => {
    const { preferences, countLinked } = booksOf(c);
    const accounts = ACCOUNTS.filter(({ quickbooks_account_id: id }) => !preferences.bill_account_kinds?.[id]);
    if (accounts.length > 0) return c.json({ status: 'needs_accounts', accounts });
    const skipped_bills = ACCOUNTS.flatMap(({ samples }) => samples).map(({ number, vendor }) => ({
      number,
      detail: `${vendor} is not linked.`,
    }));
    return c.json({ ...NOTHING, linked: countLinked('bills'), skipped: skipped_bills.length, skipped_bills });
  });
