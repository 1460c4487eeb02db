import { localToday } from '../lib/formats/now';
import { monthDayLabel } from '../state/day-labels';
import type { PlatformWork } from '../state/work';

/** A step that moves a work on. "next_action" stands for the step that the work's own next action names. */
export type WorkAction =
  | { type: 'select_option'; optionId: string }
  | {
      type:
        | 'generate_invoice'
        | 'next_action'
        | 'request_approval'
        | 'share_offer'
        | 'customer_approve'
        | 'create_purchase_request';
    };

export const chosenOption = ({ offer }: PlatformWork) =>
  offer.options.find(({ id }) => id === offer.selectedOptionId) ?? offer.options[0];

/** The fields that change when the customer accepts a work's offer. */
export function acceptedFields(work: PlatformWork, agreementId: string) {
  const agreement = {
    id: agreementId,
    type: 'Accepted Quote',
    name: `${chosenOption(work)?.label ?? 'Quote'} accepted`,
    status: 'Accepted',
    date: monthDayLabel(localToday()),
    amount: work.value,
    source: 'Customer portal',
  };
  return {
    stage: 'agreement',
    offer: { ...work.offer, status: 'approved' },
    nextAction: 'Start fulfillment or create PO',
    attention: 'clear',
    agreements: [agreement, ...work.agreements],
  } satisfies Partial<PlatformWork>;
}
