import type { AdditionalFee } from '../../state/payment-plan';

export const CONTRACT_SCHEDULE_OPTIONS = [
  { id: 'milestone', label: 'Milestone' },
  { id: 'recurring', label: 'Recurring' },
  { id: 'time_based', label: 'Time-based' },
  { id: 'commission', label: 'Commission' },
  { id: 'other', label: 'Other' },
] as const;
export type ContractScheduleType = (typeof CONTRACT_SCHEDULE_OPTIONS)[number]['id'];

/** Explains a schedule type. A vendor's contract leads to bills, a client's to invoices. */
export function scheduleTypeHelper(type: ContractScheduleType, { usesBills = false } = {}): string {
  const noun = usesBills ? 'bill' : 'invoice';
  return {
    milestone: `Fixed fees tied to events or deliverables. Each row can become a ${noun} when that trigger happens.`,
    recurring: `Flat amounts on a calendar cadence (monthly retainer, subscription). Each row is its own ${noun}.`,
    time_based: `Time and materials or hourly rates — ${noun}s as time is worked, usually after someone confirms.`,
    commission: `Referral fees, revenue share, or usage — amount or percent per trigger. Create ${noun}s when the event happens.`,
    other: `No schedule from this contract. Create ${noun}s later as you need them.`,
  }[type];
}

const FEE_LABELS: Record<AdditionalFee, string> = {
  cost_plus: 'Cost-plus',
  retention: 'Retention',
  retainer: 'Retainer',
  hourly: 'Hourly',
  subscription: 'Subscription',
};
export const additionalFeeLabel = (kind?: AdditionalFee) => (kind && FEE_LABELS[kind]) || FEE_LABELS.subscription;

export const confirmBillLabel = (name?: string | null) =>
  name?.trim() ? `After ${name.trim()} approves` : 'After the approver confirms';
