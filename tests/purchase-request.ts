import { listCompanies } from '../src/companies/company-list';
import type { TokenGetter } from '../src/lib/requests/api';
import { createPurchaseRequest } from '../src/purchasing/purchase-api';

/** Asks for a purchase that waits for approval. The demo has none, because no workspace shows purchases. */
export async function requestPurchase(getToken: TokenGetter) {
  const [vendor] = await listCompanies(getToken, 'supplier');
  return createPurchaseRequest(
    {
      description: 'Lamps',
      reason: '',
      requester: '',
      supplier_id: vendor?.id ?? 0,
      work_id: null,
      required_date: null,
      estimated_cost: 860,
    },
    getToken,
  );
}
