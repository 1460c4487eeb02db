import type { OrganizationProfile } from '../lib/organization-api';
import type { PlatformData } from '../state/data';
import type { InvoiceTemplate } from '../state/invoice-template';
import { PLATFORM_SEED } from '../state/sample/seed';
import { deriveReceivables } from './derive';
import { SAMPLE_LEDGER } from './sample-ledger';

/** Loads the sample's receivables, unless the workspace has them already. */
export const hydrateReceivables = (data: PlatformData): PlatformData =>
  data.ar?.hydrated ? data : deriveReceivables({ ...data, ar: SAMPLE_LEDGER });

/**
 * What the workspace starts with when there is no server. Work and purchasing start empty: their screens open only
 * what a server knows or the person has made.
 */
export function sampleWorkspace(
  applyOrganization: (organization: OrganizationProfile, template: InvoiceTemplate) => InvoiceTemplate,
): PlatformData {
  const data = hydrateReceivables(PLATFORM_SEED);
  return {
    ...data,
    works: [],
    purchaseOrders: [],
    purchaseRequests: [],
    invoiceTemplate: applyOrganization(data.organization, data.invoiceTemplate),
  };
}
