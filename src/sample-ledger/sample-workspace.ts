import type { PlatformData } from '../state/data';
import { applyOrganizationToTemplate } from '../state/organization-template';
import { PLATFORM_SEED } from '../state/sample/seed';
import { deriveReceivables } from './derive';
import type { LedgerData } from './ledger';
import { SAMPLE_LEDGER } from './sample-ledger';

const isHydrated = (data: PlatformData): data is LedgerData => data.ar?.hydrated === true;

/** Loads the sample's receivables, unless the workspace has them already. */
export const hydrateReceivables = (data: PlatformData): LedgerData =>
  isHydrated(data) ? data : { ...deriveReceivables({ ...data, ar: SAMPLE_LEDGER }), ar: SAMPLE_LEDGER };

/**
 * The initial data when there is no server. Projects and purchasing start empty: their screens open only records that
 * come from a server or that the person has created.
 */
export function sampleWorkspace(): PlatformData {
  const data = hydrateReceivables(PLATFORM_SEED);
  return {
    ...data,
    works: [],
    purchaseOrders: [],
    purchaseRequests: [],
    invoiceTemplate: applyOrganizationToTemplate(data.organization, data.invoiceTemplate),
  };
}
