import { expect, it } from 'vitest';
import { skippedStagesForStatus, stageForStatus, WORK_START_STATUSES, workStatusFromStage } from './work-status';

it.each(WORK_START_STATUSES)('"%s" reads the same after it is stored', (status) => {
  const { stage, offer } = stageForStatus(status);
  expect(workStatusFromStage({ stage, offer: { status: offer } })).toBe(status);
});

it.each([
  ['payment', 'approved', 'In progress'],
  ['offer', 'approved', 'Accepted'],
  ['offer', 'shared', 'Proposal'],
  ['offer', '__proto__' as never, 'Proposal'],
  ['request', 'rejected', 'Agreements'],
] as const)('the stage %s with an offer that is %s reads "%s"', (stage, status, read) => {
  expect(workStatusFromStage({ stage, offer: { status } })).toBe(read);
});

it('stores an unknown status as a proposal, and skips stages only on the way to a late start', () => {
  expect(stageForStatus('constructor')).toEqual({ stage: 'offer', offer: 'draft' });
  expect(WORK_START_STATUSES.filter((one) => skippedStagesForStatus(one).length)).toEqual(['Accepted', 'In progress']);
});
