import { isLiveId, liveNumber } from '../state/ids';
import type { PlatformWork } from '../state/work';
import type { WorkBody } from './work-api';
import { endDateOf } from './work-facts';

/** The companies to link after an edit, the primary client first. Undefined leaves the links as they are. */
function companyIdsOf({ companyId, companies = [] }: PlatformWork, before: PlatformWork) {
  if (companyId === before.companyId) return undefined;
  if (!companyId) return [];
  if (!isLiveId(companyId)) return undefined;
  const others = companies.map(({ id }) => id).filter((id) => id !== companyId && id !== before.companyId);
  return [companyId, ...others].map(liveNumber);
}

/** The request body that saves an edited work. */
export function editedWorkBody(work: PlatformWork, before: PlatformWork): WorkBody {
  const { name, type, stage, value, request, offer, agreements, financials } = work;
  return {
    ...{ name, type, stage, value, request, offer, agreements, financials },
    next_action: work.nextAction,
    due_date: endDateOf(work) || null,
    start_date: work.startDate ?? null,
    skipped_stages: work.skippedStages ?? [],
    fulfillment_steps: work.fulfillmentSteps,
    payment: work.payment ?? null,
    owner_user_id: work.ownerUserId ? Number(work.ownerUserId) : undefined,
    company_ids: companyIdsOf(work, before),
  };
}
