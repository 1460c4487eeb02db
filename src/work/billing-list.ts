import { apiGet, type TokenGetter } from '../lib/requests/api';

/** A work whose payments are being billed. */
export type ActiveBillingRow = {
  id: number;
  work_id: number;
  work_name: string | null;
  company_name: string | null;
  fees: unknown;
};

export const listActiveBilling = (getToken: TokenGetter) =>
  apiGet<ActiveBillingRow[]>('/works/active-billing', getToken);
