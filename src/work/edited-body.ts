import { isLiveId, liveNumber } from '../state/ids';
import type { PlatformWork } from '../state/work';
import type { WorkBody } from './work-api';
import { endDateOf } from './work-facts';

/** The companies to link when the primary client changes, the new one first. */
function companyIdsOf(companyId: string, work: PlatformWork) {
  if (!companyId) return [];
  if (!isLiveId(companyId)) return undefined;
  const others = (work.companies ?? []).map(({ id }) => id).filter((id) => id !== companyId && id !== work.companyId);
  return [companyId, ...others].map(liveNumber);
}

/** The request body that saves the changed fields of a work, and no others. */
export function changedWorkBody(changes: Partial<PlatformWork>, work: PlatformWork): WorkBody {
  const { name, stage, value, request, offer, payment, companyId, dueDate } = changes;
  const body: WorkBody = { name, stage, value, request, offer, payment };
  if (dueDate !== undefined) body.due_date = endDateOf({ dueDate }) || null;
  if ('startDate' in changes) body.start_date = changes.startDate ?? null;
  if ('skippedStages' in changes) body.skipped_stages = changes.skippedStages ?? [];
  if (companyId !== undefined) body.company_ids = companyIdsOf(companyId, work);
  return body;
}
