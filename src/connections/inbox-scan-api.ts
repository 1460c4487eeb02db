import { apiGet, type TokenGetter } from '../lib/requests/api';
import { apiChange } from '../lib/requests/writes';

/** Whether, and how far, the server reads the person's new e-mail for suggestions. */
export type InboxScanStatus = {
  enabled: boolean;
  running: boolean;
  gmail_read: boolean;
  /** Why reading has stopped. */
  error?: string | null;
  scanned_at?: string | null;
  done: number;
  total: number;
};

export const NO_SCAN: InboxScanStatus = { enabled: false, running: false, gmail_read: false, done: 0, total: 0 };

export const getInboxScan = (getToken: TokenGetter) => apiGet<InboxScanStatus>('/inbox/scan', getToken);

export const setInboxScan = (enabled: boolean, getToken: TokenGetter) =>
  apiChange('PUT', '/inbox/scan', { enabled }, getToken, { read: () => getInboxScan(getToken) });
