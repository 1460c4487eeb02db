import { apiGet, apiPost, type TokenGetter } from '../lib/requests/api';
import { holds } from '../lib/requests/holds';
import { apiChange, apiRemove } from '../lib/requests/writes';

/** What a bill coded to an account becomes on import. */
export type QuickBooksAccountKind = 'vendor_bill' | 'expense_report';

/** The organization's switches. An absent switch is off. */
export type QuickBooksPreferences = {
  /** Issued invoices carry the QuickBooks pay link. */
  payments?: boolean;
  /** Issued invoices are copied to QuickBooks. */
  invoices?: boolean;
  invoices_from_quickbooks?: boolean;
  customers_to_quickbooks?: boolean;
  customers_from_quickbooks?: boolean;
  vendors_to_quickbooks?: boolean;
  vendors_from_quickbooks?: boolean;
  bills_from_quickbooks?: boolean;
  /** Approved bills are pushed to QuickBooks. */
  bills?: boolean;
  default_vendor_bill_account_id?: string | null;
  /** By the id of the QuickBooks account. */
  bill_account_kinds?: Record<string, QuickBooksAccountKind>;
};

export type QuickBooksStatus = {
  configured: boolean;
  connected: boolean;
  company_name: string;
  preferences: QuickBooksPreferences;
};

export type QuickBooksAccount = { id: string; name: string; account_type: string; kind: QuickBooksAccountKind };

type Reason = { detail: string };
export type QuickBooksSyncResult = { synced: unknown[]; failed: Reason[] };
export type QuickBooksImportResult = Record<'created' | 'linked' | 'skipped' | 'failed', number> &
  Partial<
    Record<'failed_customers' | 'failed_vendors' | 'failed_invoices' | 'failed_bills', Reason[]> &
      Record<'skipped_customers' | 'skipped_vendors', (Reason & { name: string })[]> &
      Record<'skipped_invoices' | 'skipped_bills', (Reason & { number: string })[]>
  >;

export type QuickBooksAccountToClassify = {
  quickbooks_account_id: string;
  name: string;
  account_type: string;
  /** Some of the bills that are coded to the account. */
  samples?: { number: string; vendor: string; amount: number; description: string }[];
};
type NeedsAccounts = { status: 'needs_accounts'; accounts: QuickBooksAccountToClassify[] };

const QUICKBOOKS = '/integrations/quickbooks';

export const getQuickBooksStatus = (getToken: TokenGetter) => apiGet<QuickBooksStatus>(QUICKBOOKS, getToken);

/** Gives the address of the consent page. With `popup`, the flow ends on the callback page. */
export const startQuickBooksConnect = async (getToken: TokenGetter, popup = false) =>
  (await apiPost<{ url: string }>(`${QUICKBOOKS}/connect`, { popup }, getToken)).url;

export const disconnectQuickBooks = (getToken: TokenGetter) =>
  apiRemove(QUICKBOOKS, getToken, async () => (await getQuickBooksStatus(getToken)).connected);

export const patchQuickBooksPreferences = (changes: QuickBooksPreferences, getToken: TokenGetter) =>
  apiChange('PATCH', `${QUICKBOOKS}/preferences`, changes, getToken, {
    read: () => getQuickBooksStatus(getToken),
    isDone: ({ preferences }) => holds(preferences, changes),
  });

export async function listQuickBooksAccounts(getToken: TokenGetter): Promise<{ accounts: QuickBooksAccount[] }> {
  type Answer = QuickBooksAccount[] | { accounts?: QuickBooksAccount[] };
  const answer = await apiGet<Answer>(`${QUICKBOOKS}/accounts`, getToken);
  return { accounts: Array.isArray(answer) ? answer : (answer.accounts ?? []) };
}

const run =
  <Answer>(operation: string) =>
  (getToken: TokenGetter) =>
    apiPost<Answer>(`${QUICKBOOKS}/${operation}`, {}, getToken);

export const syncQuickBooksCustomers = run<QuickBooksSyncResult>('customers/sync');
export const syncQuickBooksVendors = run<QuickBooksSyncResult>('vendors/sync');
export const syncQuickBooksInvoices = run<QuickBooksSyncResult>('invoices/sync');
export const syncQuickBooksBills = run<QuickBooksSyncResult>('bills/sync');
export const importQuickBooksCustomers = run<QuickBooksImportResult>('customers/import');
export const importQuickBooksVendors = run<QuickBooksImportResult>('vendors/import');
export const importQuickBooksInvoices = run<QuickBooksImportResult>('invoices/import');
export const importQuickBooksBills = run<QuickBooksImportResult | NeedsAccounts>('bills/import');

export const billImportNeedsAccounts = (answer: QuickBooksImportResult | NeedsAccounts): answer is NeedsAccounts =>
  'status' in answer && answer.status === 'needs_accounts';
