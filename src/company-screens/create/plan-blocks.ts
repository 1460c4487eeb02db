import { emptyProposedInvoice, type ProposedInvoice } from '../../contracts/contract-draft';
import { classifyProposedAdditional, invoiceBillWhen } from '../../contracts/fee-timing';
import { rowsForScheduleType } from '../../contracts/proposed-plan';
import type { PaymentItem } from '../../state/payment-plan';
import { forecastDateFromDueHint } from '../../work/plan/forecast';
import { isAboveZero, type SharedBillWhenType, sharedBillWhenType, sharesMoment } from '../../work/plan/payment-plan';
import type { ContractScheduleType } from '../../work/plan/plan-labels';

/** The billing plan that is proposed for a new company. A block is one invoice, or one bill of a vendor. */
export type PlanBlocksState = {
  scheduleType: ContractScheduleType;
  /** All blocks as they were read or added, without later edits. */
  baseRows: ProposedInvoice[];
  /** The blocks of the schedule type, with their edits. */
  rows: ProposedInvoice[];
  tickedIds: string[];
  projectManagerId: string;
};

export const NO_PLAN: PlanBlocksState = {
  scheduleType: 'other',
  baseRows: [],
  rows: [],
  tickedIds: [],
  projectManagerId: '',
};

const asItem = (row: ProposedInvoice): PaymentItem => ({
  label: row.label,
  billWhen: invoiceBillWhen(row),
  slices: row.slices,
  additional: classifyProposedAdditional(row),
});
/** Whether a block is billed at the moment that is chosen for all of them. */
export const followsPlan = (row: ProposedInvoice) => sharesMoment(asItem(row));
export const momentOf = (plan: PlanBlocksState) => sharedBillWhenType(tickedRows(plan).map(asItem));
/** A contract's own date stays, whatever date is typed for the others. */
export const isDated = ({ dueHint }: ProposedInvoice) => forecastDateFromDueHint(dueHint) !== undefined;

export const billsOnCalendar = (row: ProposedInvoice) => invoiceBillWhen(row).type === 'calendar';
export const isMilestone = (row: ProposedInvoice) => !billsOnCalendar(row) && !classifyProposedAdditional(row);
/** A percent of 0 counts too: otherwise typing "0.5" would turn the field into an amount after the first key. */
export const isPercentMode = ({ percent, amount }: ProposedInvoice, type: ContractScheduleType) =>
  type === 'commission' && percent !== undefined && !isAboveZero(amount);

export const tickedRows = ({ rows, tickedIds }: PlanBlocksState) => rows.filter(({ id }) => tickedIds.includes(id));

/** Makes a label speak of invoices where the contract speaks of bills. */
export const inInvoiceWords = (label: string) =>
  label.replace(
    /\b(a )?(bill)(s?)\b/gi,
    (_, article: string | undefined, bill: string, plural: string) =>
      (article ? `${article.trim()}n ` : '') + (bill.startsWith('B') ? 'Invoice' : 'invoice') + plural.toLowerCase(),
  );

/** Shows and ticks the blocks of a schedule type. Edits to the blocks shown before are dropped. */
export function showBlocks(plan: PlanBlocksState, scheduleType: ContractScheduleType, baseRows = plan.baseRows) {
  const rows = rowsForScheduleType(baseRows, scheduleType);
  return { ...plan, scheduleType, baseRows, rows, tickedIds: rows.map(({ id }) => id) };
}

const NEW_BLOCKS: Partial<Record<ContractScheduleType, Partial<ProposedInvoice>>> = {
  recurring: {
    label: 'Recurring fee',
    dueHint: 'Monthly',
    billWhen: { type: 'calendar', dayOfMonth: 1, frequency: 'monthly' },
    endDate: undefined,
    additional: 'subscription',
    hasEndDate: false,
  },
  time_based: { label: 'Hourly rate', dueHint: 'As worked', additional: 'hourly', billWhen: { type: 'confirm' } },
  commission: { label: 'Commission fee', dueHint: 'Upon completion' },
  milestone: { label: 'Milestone', dueHint: 'Upon completion', estimateUnit: 'days' },
};

export function addPlanBlock(plan: PlanBlocksState, terms: string): PlanBlocksState {
  const { startDate, endDate } = plan.rows.find(followsPlan) ?? {};
  const block = emptyProposedInvoice({
    billWhen: { type: momentOf(plan) },
    startDate,
    endDate,
    ...NEW_BLOCKS[plan.scheduleType],
    terms,
  });
  return {
    ...plan,
    baseRows: [...plan.baseRows, block],
    rows: [...plan.rows, block],
    tickedIds: [...plan.tickedIds, block.id],
  };
}

export const tickBlock = (plan: PlanBlocksState, id: string, isTicked: boolean): PlanBlocksState => ({
  ...plan,
  tickedIds: [...plan.tickedIds.filter((other) => other !== id), ...(isTicked ? [id] : [])],
});

export const removeBlock = (plan: PlanBlocksState, id: string): PlanBlocksState => ({
  ...tickBlock(plan, id, false),
  baseRows: plan.baseRows.filter((row) => row.id !== id),
  rows: plan.rows.filter((row) => row.id !== id),
});

/** Changes the shown blocks that `isMeant` picks. */
export const editBlocks = (
  plan: PlanBlocksState,
  isMeant: (row: ProposedInvoice) => boolean,
  changes: (row: ProposedInvoice) => Partial<ProposedInvoice>,
): PlanBlocksState => ({ ...plan, rows: plan.rows.map((row) => (isMeant(row) ? { ...row, ...changes(row) } : row)) });

export const billingAt = ({ slices }: ProposedInvoice, type: SharedBillWhenType): Partial<ProposedInvoice> => ({
  billWhen: { type },
  slices: slices?.map((slice) => ({ ...slice, billWhen: { type } })),
});

/** Prices a block with an amount, in whatever currency. A block's only line follows it. */
export const inMoney = ({ lines }: ProposedInvoice, amount: number): Partial<ProposedInvoice> => ({
  amount,
  percent: undefined,
  lines: lines.length === 1 ? lines.map((line) => ({ ...line, unitPrice: amount })) : lines,
});

export const inPercent = (row: ProposedInvoice): Partial<ProposedInvoice> => ({
  ...inMoney(row, 0),
  percent: isAboveZero(row.percent) ? row.percent : 30,
  additional: undefined,
  billWhen: row.billWhen?.type === 'calendar' ? { type: 'confirm' } : row.billWhen,
});

export const needsEstimate = (row: ProposedInvoice) => isMilestone(row) && !isDated(row);
/** The ticked milestones for which nobody has said how long they take. */
export const withoutEstimate = (plan: PlanBlocksState) =>
  plan.scheduleType === 'milestone'
    ? tickedRows(plan).filter((row) => needsEstimate(row) && !isAboveZero(row.estimateAmount))
    : [];

export function withDefaultEstimates(plan: PlanBlocksState): PlanBlocksState {
  const open = withoutEstimate(plan);
  return editBlocks(
    plan,
    (row) => open.includes(row),
    () => ({ estimateAmount: 30, estimateUnit: 'days' }),
  );
}
