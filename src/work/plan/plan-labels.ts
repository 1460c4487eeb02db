import type { AdditionalFee } from '../../state/payment-plan';

export const CONTRACT_SCHEDULE_OPTIONS = [
  { id: 'milestone', label: 'Milestone' },
  { id: 'recurring', label: 'Recurring' },
  { id: 'time_based', label: 'Time-based' },
  { id: 'commission', label: 'Commission' },
  { id: 'other', label: 'Other' },
] as const;
export type ContractScheduleType = (typeof CONTRACT_SCHEDULE_OPTIONS)[number]['id'];

const SCHEDULE_TYPE_HELP: Record<ContractScheduleType, string> = {
  milestone: 'Fixed fees tied to events or deliverables. Each row can become an invoice when that trigger happens.',
  recurring: 'Flat amounts on a calendar cadence (monthly retainer, subscription). Each row is its own invoice.',
  time_based: 'Time and materials or hourly rates — invoices as time is worked, usually after someone confirms.',
  commission:
    'Referral fees, revenue share, or usage — amount or percent per trigger. Create invoices when the event happens.',
  other: 'No schedule from this contract. Create invoices later as you need them.',
};
export const scheduleTypeHelper = (type: ContractScheduleType) => SCHEDULE_TYPE_HELP[type];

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
