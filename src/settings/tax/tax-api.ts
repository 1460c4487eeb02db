import { saveBlobToDevice } from '../../lib/device/save-file';
import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { apiGetBytes } from '../../lib/requests/bytes';
import { type Sparse, withDefaults } from '../../lib/sparse';

/** The vendors who were paid enough in a year to need a 1099-NEC form. Amounts are in US dollars. */
export type Nec1099Summary = {
  threshold: number;
  year: number;
  recipients: { supplier_id: number; name: string | null; address: string | null; paid_total: number }[];
  skipped_non_usd: unknown[];
};
/** What a vendor must have been paid in a year, unless the server names another amount. */
export const USUAL_THRESHOLD = 600;
export type WorksheetFormat = 'csv' | 'pdf';

export const currentTaxYear = () => new Date().getUTCFullYear();

export async function get1099Summary(year: number, getToken: TokenGetter): Promise<Nec1099Summary> {
  const answer = await apiGet<Sparse<Nec1099Summary, keyof Nec1099Summary>>(`/tax/1099-nec?year=${year}`, getToken);
  return withDefaults(answer, { threshold: USUAL_THRESHOLD, year, recipients: [], skipped_non_usd: [] });
}

export const download1099Worksheet = async (year: number, format: WorksheetFormat, getToken: TokenGetter) =>
  saveBlobToDevice(await apiGetBytes(`/tax/1099-nec/${format}?year=${year}`, getToken), `1099-nec-${year}.${format}`);
