import { saveBlobToDevice } from '../../lib/device/save-file';
import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { apiGetBytes } from '../../lib/requests/bytes';

/** The vendors who were paid enough in a year to need a 1099-NEC form. Amounts are in US dollars. */
export type Nec1099Summary = {
  threshold: number;
  year: number;
  recipients: { supplier_id: number; name: string; address: string; paid_total: number }[];
  skipped_non_usd: unknown[];
};
export type WorksheetFormat = 'csv' | 'pdf';

export const currentTaxYear = () => new Date().getUTCFullYear();

export const get1099Summary = (year: number, getToken: TokenGetter) =>
  apiGet<Nec1099Summary>(`/tax/1099-nec?year=${year}`, getToken);

export const download1099Worksheet = async (year: number, format: WorksheetFormat, getToken: TokenGetter) =>
  saveBlobToDevice(await apiGetBytes(`/tax/1099-nec/${format}?year=${year}`, getToken), `1099-nec-${year}.${format}`);
