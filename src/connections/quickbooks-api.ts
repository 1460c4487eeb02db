import { apiGet, apiPost, type TokenGetter } from '../lib/requests/api';
import { holds } from '../lib/requests/holds';
import { apiChange, apiRemove } from '../lib/requests/writes';
import { type Sparse, withDefaults } from '../lib/sparse';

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
  company_name: string | null;
  preferences: QuickBooksPreferences;
};

export type QuickBooksAccount = { id: string; name: string; account_type: string; kind: QuickBooksAccountKind };

type Reason = { detail: string | null };
type SkippedCompany = Reason & { name: string | null };
type SkippedPaper = Reason & { number: string | null };

export type QuickBooksSyncResult = { synced: unknown[]; failed: Reason[] };
export type QuickBooksImportResult = {
  created: number;
  linked: number;
  skipped: number;
  failed: number;
  failed_customers?: Reason[] | null;
  failed_vendors?: Reason[] | null;
  failed_invoices?: Reason[] | null;
  failed_bills?: Reason[] | null;
  skipped_customers?: SkippedCompany[] | null;
  skipped_vendors?: SkippedCompany[] | null;
  skipped_invoices?: SkippedPaper[] | null;
  skipped_bills?: SkippedPaper[] | null;
};

type BillSample = {
  number?: string | null;
  vendor?: string | null;
  description?: string | null;
  amount?: number | null;
};
export type QuickBooksAccountToClassify = {
  quickbooks_account_id: string;
  name: string | null;
  account_type: string | null;
  /** Some of the bills that are coded to the account. */
  samples?: BillSample[] | null;
};
type NeedsAccounts = { status: 'needs_accounts'; accounts?: QuickBooksAccountToClassify[] | null };

const QUICKBOOKS = '/integrations/quickbooks';

type StatusAnswer = Omit<QuickBooksStatus, 'preferences'> & {
  preferences?: Sparse<QuickBooksPreferences, 'bill_account_kinds'> | null;
};
const statusOf = (answer: StatusAnswer): QuickBooksStatus => ({
  ...answer,
  preferences: withDefaults(answer.preferences ?? {}, { bill_account_kinds: {} }),
});

export const getQuickBooksStatus = async (getToken: TokenGetter) =>
  statusOf(await apiGet<StatusAnswer>(QUICKBOOKS, getToken));

/** Gives the address of the consent page. With `popup`, the flow ends on the callback page. */
export const startQuickBooksConnect = async (getToken: TokenGetter, popup = false) =>
  (await apiPost<{ url: string }>(`${QUICKBOOKS}/connect`, { popup }, getToken)).url;

export const disconnectQuickBooks = (getToken: TokenGetter) =>
  apiRemove(QUICKBOOKS, getToken, async () => (await getQuickBooksStatus(getToken)).connected);

export async function patchQuickBooksPreferences(changes: QuickBooksPreferences, getToken: TokenGetter) {
  const answer = await apiChange('PATCH', `${QUICKBOOKS}/preferences`, changes, getToken, {
    read: () => getQuickBooksStatus(getToken),
    isDone: ({ preferences }) => holds(preferences, changes),
  });
  return statusOf(answer);
}

export async function listQuickBooksAccounts(getToken: TokenGetter): Promise<{ accounts: QuickBooksAccount[] }> {
  type Answer = QuickBooksAccount[] | { accounts?: QuickBooksAccount[] | null };
  const answer = await apiGet<Answer>(`${QUICKBOOKS}/accounts`, getToken);
  return { accounts: Array.isArray(answer) ? answer : (answer.accounts ?? []) };
}

const run =
  <Answer>(operation: string) =>
  (getToken: TokenGetter) =>
    apiPost<Answer>(`${QUICKBOOKS}/${operation}`, {}, getToken);

function sync(operation: string) {
  const send = run<Sparse<QuickBooksSyncResult, 'synced' | 'failed'>>(operation);
  return async (getToken: TokenGetter): Promise<QuickBooksSyncResult> =>
    withDefaults(await send(getToken), { synced: [], failed: [] });
}
export const syncQuickBooksCustomers = sync('customers/sync');
export const syncQuickBooksVendors = sync('vendors/sync');
export const syncQuickBooksInvoices = sync('invoices/sync');
export const syncQuickBooksBills = sync('bills/sync');
export const importQuickBooksCustomers = run<QuickBooksImportResult>('customers/import');
export const importQuickBooksVendors = run<QuickBooksImportResult>('vendors/import');
export const importQuickBooksInvoices = run<QuickBooksImportResult>('invoices/import');
export const importQuickBooksBills = run<QuickBooksImportResult | NeedsAccounts>('bills/import');

export const billImportNeedsAccounts = (answer: QuickBooksImportResult | NeedsAccounts): answer is NeedsAccounts =>
  'status' in answer && answer.status === 'needs_accounts';
