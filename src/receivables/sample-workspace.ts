import type { PlatformData } from '../state/data';
import { applyOrganizationToTemplate } from '../state/organization-template';
import { PLATFORM_SEED } from '../state/sample/seed';
import { deriveReceivables } from './derive';
import { SAMPLE_LEDGER } from './sample-ledger';

/** Loads the sample's receivables, unless the workspace has them already. */
export const hydrateReceivables = (data: PlatformData): PlatformData =>
  data.ar?.hydrated ? data : deriveReceivables({ ...data, ar: SAMPLE_LEDGER });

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
