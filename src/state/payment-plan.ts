/** The moment at which a payment is billed. */
export type BillWhen = {
  type: 'confirm' | 'start' | 'end' | 'calendar';
  /** From 1 to 28. Used only with the type "calendar". */
  dayOfMonth?: number;
  frequency?: 'weekly' | 'monthly' | 'quarterly' | 'yearly';
};

/** One part of a split milestone; its percent is of the milestone's own amount. */
export type MilestoneSlice = {
  label: string;
  percent: number;
  billWhen?: BillWhen;
  startDate?: string;
  endDate?: string;
};

/** The kinds of fee that are invoiced on their own, beside the milestones. */
export type AdditionalFee = 'retention' | 'cost_plus' | 'hourly' | 'retainer' | 'subscription';

export type PaymentItem = {
  label: string;
  amount?: number;
  percent?: number;
  billWhen?: BillWhen;
  startDate?: string;
  endDate?: string;
  hasEndDate?: boolean;
  dueHint?: string;
  additional?: AdditionalFee;
  slices?: MilestoneSlice[];
};

/** How a work is billed. */
export type PaymentPlan = {
  kind: 'items';
  /** Absent until somebody has chosen. */
  pricing?: 'fee' | 'percent';
  items: PaymentItem[];
  approverUserId?: string;
};

/** The two forms in which older works hold their plan. */
export type OlderPaymentPlan =
  | { kind: 'milestone'; milestones: { label: string; percent?: number; amount?: number; forecastDate?: string }[] }
  | { kind: 'recurring'; frequency?: BillWhen['frequency']; start?: string; end?: string };

export type StoredPaymentPlan = PaymentPlan | OlderPaymentPlan;
