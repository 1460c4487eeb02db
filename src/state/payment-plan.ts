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

export type PaymentItem = {
  label: string;
  amount?: number;
  percent?: number;
  billWhen?: BillWhen;
  startDate?: string;
  endDate?: string;
  hasEndDate?: boolean;
  dueHint?: string;
  /** A fee that is invoiced on its own, beside the milestones. */
  additional?: 'retention' | 'cost_plus' | 'hourly' | 'retainer' | 'subscription';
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
