import type { WorkOffer, WorkStage } from '../state/work';

/** The statuses that people choose and read, in the order of every status select. */
export const WORK_START_STATUSES = [
  'Agreements',
  'Proposal',
  'In review',
  'Changes requested',
  'Accepted',
  'In progress',
  'Completed',
  'Denied',
] as const;
export type WorkStatus = (typeof WORK_START_STATUSES)[number];

type Stored = { stage: WorkStage; offer: WorkOffer['status']; skipped?: WorkStage[] };

const STORED: Record<WorkStatus, Stored> = {
  Agreements: { stage: 'request', offer: 'draft' },
  Proposal: { stage: 'offer', offer: 'draft' },
  'In review': { stage: 'offer', offer: 'pending_approval' },
  'Changes requested': { stage: 'offer', offer: 'changes_requested' },
  Accepted: { stage: 'agreement', offer: 'approved', skipped: ['request', 'offer'] },
  'In progress': { stage: 'fulfillment', offer: 'approved', skipped: ['request', 'offer', 'agreement'] },
  Completed: { stage: 'completed', offer: 'approved' },
  Denied: { stage: 'offer', offer: 'rejected' },
};

const storedFor = (status: string) => STORED[WORK_START_STATUSES.find((known) => known === status) ?? 'Proposal'];

/** The stage and the offer status in which a status is stored. */
export function stageForStatus(status: string) {
  const { stage, offer } = storedFor(status);
  return { stage, offer };
}

export const skippedStagesForStatus = (status: string): WorkStage[] => [...(storedFor(status).skipped ?? [])];

const BY_OFFER = new Map<WorkOffer['status'], WorkStatus>([
  ['approved', 'Accepted'],
  ['rejected', 'Denied'],
  ['changes_requested', 'Changes requested'],
  ['pending_approval', 'In review'],
]);

export function workStatusFromStage({
  stage,
  offer,
}: {
  stage: WorkStage;
  offer: Pick<WorkOffer, 'status'>;
}): WorkStatus {
  if (stage === 'completed') return 'Completed';
  if (stage === 'fulfillment' || stage === 'invoice' || stage === 'payment') return 'In progress';
  if (stage === 'agreement') return 'Accepted';
  if (stage === 'request') return 'Agreements';
  return BY_OFFER.get(offer.status) ?? 'Proposal';
}
