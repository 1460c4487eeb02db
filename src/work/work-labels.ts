import type { PillTone } from '../kit/StatusPill';

const STAGE_LABELS: Record<string, string> = {
  request: 'Agreements',
  offer: 'Offer',
  agreement: 'Agreement',
  fulfillment: 'Fulfillment',
  invoice: 'Invoice',
  payment: 'Payment',
  completed: 'Completed',
};

export const stageLabel = (stage: string): string | undefined =>
  Object.hasOwn(STAGE_LABELS, stage) ? STAGE_LABELS[stage] : undefined;

/** The tone of a work's pill, by its attention level. */
export function attentionTone(attention?: string | null): PillTone {
  if (attention === 'blocked') return 'danger';
  if (attention === 'attention') return 'warning';
  return attention === 'ai' ? 'ai' : 'success';
}
