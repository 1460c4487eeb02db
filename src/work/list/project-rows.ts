import { matchesQuery } from '../../kit/matches-query';
import type { PillTone } from '../../kit/StatusPill';
import { formatShortDate } from '../../lib/formats/dates';
import { localToday } from '../../lib/formats/now';
import type { PlatformInvoice } from '../../state/invoice';
import { ownerDisplayLabel } from '../../state/sharing';
import { JUST_NOW } from '../../state/updates';
import type { PlatformWork } from '../../state/work';
import { workPartyLabel } from '../../state/work-updates';
import { isCalendarItem, paymentPlanFromLegacy } from '../plan/payment-plan';
import { isInForce } from '../work-facts';
import { type WorkStatus, workStatusFromStage } from '../work-status';

export type WorkInvoice = Pick<PlatformInvoice, 'workId' | 'status'>;

/** Whether a recurring fee goes on, so that the next invoice is only a matter of time. */
const billsAgain = ({ payment }: Pick<PlatformWork, 'payment'>) =>
  paymentPlanFromLegacy(payment).items.some(
    (item) => isCalendarItem(item) && !(item.hasEndDate && item.endDate && item.endDate < localToday()),
  );

/** The status that a work shows. Its invoices decide before its stage does. */
export function deriveWorkStatus(
  work: Pick<PlatformWork, 'id' | 'stage' | 'offer' | 'payment'>,
  invoices: readonly WorkInvoice[],
): WorkStatus {
  const own = invoices.filter((invoice) => invoice.workId === work.id && isInForce(invoice));
  const isPaid = own.length > 0 && own.every(({ status }) => status === 'Paid');
  if (isPaid && (work.stage === 'completed' || !billsAgain(work))) return 'Completed';
  if (own.some(({ status }) => status !== 'Scheduled' && status !== 'Draft')) return 'In progress';
  return workStatusFromStage(work);
}

const TONES: Record<WorkStatus, PillTone> = {
  Agreements: 'neutral',
  Proposal: 'neutral',
  'In review': 'warning',
  'Changes requested': 'warning',
  Accepted: 'success',
  'In progress': 'warning',
  Completed: 'success',
  Denied: 'danger',
};
export const workStatusTone = (status: WorkStatus) => TONES[status];

/** What the list shows of a work. */
export type ProjectRow = {
  id: string;
  name: string;
  client: string;
  status: WorkStatus;
  /** Empty for a work without an owner. */
  owner: string;
  lastEdit: string;
  /** The moment of the last edit in milliseconds, or null for a work without one. */
  editedAt: number | null;
  canDelete: boolean;
};

function lastEditOf({ activity: [entry], comments: [comment] }: PlatformWork) {
  const at = entry?.at ?? comment?.at;
  if (!at) return { lastEdit: '—', editedAt: null };
  return { lastEdit: formatShortDate(at), editedAt: at === JUST_NOW ? Number.MAX_VALUE : Date.parse(at) || 0 };
}

export function projectRows(works: readonly PlatformWork[], invoices: readonly WorkInvoice[]): ProjectRow[] {
  const byWork = new Map<WorkInvoice['workId'], WorkInvoice[]>(works.map(({ id }) => [id, []]));
  for (const invoice of invoices) byWork.get(invoice.workId)?.push(invoice);
  return works.map((work) => ({
    id: work.id,
    name: work.name,
    client: workPartyLabel(work),
    status: deriveWorkStatus(work, byWork.get(work.id) ?? []),
    owner: ownerDisplayLabel(work.owner, work.access, ''),
    ...lastEditOf(work),
    canDelete: Boolean(work.canDelete),
  }));
}

export type ProjectFilters = { search: string; statuses: string[]; clients: string[]; owners: string[] };
export const NO_PROJECT_FILTERS: ProjectFilters = { search: '', statuses: [], clients: [], owners: [] };

const allows = (chosen: string[], value: string) => chosen.length === 0 || chosen.includes(value);

export const passesFilters = ({ name, client, owner, status }: ProjectRow, filters: ProjectFilters) =>
  allows(filters.statuses, status) &&
  allows(filters.clients, client) &&
  allows(filters.owners, owner) &&
  matchesQuery(filters.search, name, client, owner, status);
