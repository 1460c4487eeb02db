/*
 * Carries expense reports from receipt text to the approvers' decisions. A receipt's text becomes
 * a row that is judged by the policy, the included rows become claims, and the claims fill the
 * Excel form. The state of the approval lies in `status`, `approvers` and `approvals` together:
 * deciding about a report and replacing an approver both derive from them who still has to act.
 */
import type { ExpenseActivityItem, ExpenseReview, ReceiptReviewRow } from '../../src/expenses/expense-report.ts';
import type { ExpensePolicy } from '../../src/settings/expense-policy/expense-policy.ts';
import { XLSX, xlsx } from '../files/make-xlsx.ts';
import { type KeptFile, storeFile, storeVersion } from '../files/store.ts';
import { type Business, notify, type Owned, sumOf } from './business.ts';
import type { Decision } from './decisions.ts';
import { kept } from './kept.ts';
import type { Person } from './people.ts';

export type Expense = Owned & {
  number: string;
  status: string;
  claimant: Person;
  created_at: string;
  submitted_at?: string;
  receipts: KeptFile[];
  review: ExpenseReview | null;
  workbook?: KeptFile;
  /** The approvers in order. The first `approvals` of them have approved. */
  approvers: Person[];
  approvals: number;
  qbo_bill_id: string | null;
  /** Newest first. */
  activity: ExpenseActivityItem[];
};

/**
 * Made on first use and then kept for the business. Later calls return the same object, so a
 * change made to it lasts.
 */
export const policyOf = kept(
  (_: Business): ExpensePolicy => ({
    company_name: '',
    mileage_rate_usd_per_mile: 0.725,
    mileage_rate_usd_per_mile_after: 0.76,
    mileage_rate_cutover_date: '2026-07-01',
    receipt_required_over_usd: 25,
    daily_meal_budget_usd: 60,
    expense_max_age_days: 60,
    wine_not_reimbursable_on_personal: true,
  }),
);

export function addExpense(
  { expenses }: Business,
  owned: Owned,
  claimant: Person,
  created_at = new Date().toISOString(),
) {
  // Continues from the highest number rather than from the count, so gaps do no harm: after
  // EXP-101 and EXP-104 comes EXP-105. The first report is EXP-101. Each number has to be `EXP-`
  // and digits, because anything else would turn the maximum into NaN.
  const last = Math.max(100, ...expenses.map(({ number }) => Number(number.slice('EXP-'.length))));
  const expense: Expense = {
    ...owned,
    number: `EXP-${last + 1}`,
    status: 'draft',
    claimant,
    created_at,
    receipts: [],
    review: null,
    approvers: [],
    approvals: 0,
    qbo_bill_id: null,
    activity: [{ kind: 'created', at: created_at, summary: 'Report started', actor_name: claimant.name }],
  };
  expenses.unshift(expense);
  return expense;
}

/**
 * `more` is spread last, so it can replace the kind `status` as well as add fields.
 */
export function logExpense({ activity }: Expense, by: Person, summary: string, more?: Partial<ExpenseActivityItem>) {
  activity.unshift({ kind: 'status', at: new Date().toISOString(), summary, actor_name: by.name, ...more });
}

/**
 * The first pattern that matches wins, so the order matters: a hotel bill that also lists a dinner
 * counts as Hotels.
 */
const CATEGORIES: [RegExp, string][] = [
  [/flight|airline/i, 'Flights'],
  [/hotel|night/i, 'Hotels'],
  [/fuel|car rent/i, 'Car Rent & Fuel'],
  [/taxi|\bcab|ride/i, 'Taxi/Rideshare'],
  [/lunch|dinner|caf[eé]|bistro|restaurant/i, 'Meals & Dining'],
  [/paper|office/i, 'Office Supplies'],
  [/postage|courier/i, 'Postage/Shipping'],
];

/** Marks what the expense policy says about a row. It is asked at each save, because the row may have been corrected. */
export function judge(row: ReceiptReviewRow, policy: ExpensePolicy): ReceiptReviewRow {
  const { expense_max_age_days: days, daily_meal_budget_usd: budget } = policy;
  const { transaction_date: date, category, amount_usd: amount } = row;
  // A row without a date is not blocked. A date that cannot be parsed gives NaN, which is not
  // greater than the limit, so it does not block either.
  const blocked = Boolean(date) && Date.now() - Date.parse(`${date}`) > days * 86_400_000;
  // The filter below drops only the value `false`, so each condition has to yield a real boolean.
  // That is why the date is wrapped in `Boolean` above. An amount of 0 is flagged like a missing
  // one. With a budget of 60, a meal of 60.00 passes and one of 60.01 is flagged.
  const flags = [
    blocked && { id: 'age', level: 'blocked', label: `Older than ${days} days` },
    !amount && { id: 'amount', level: 'warning', label: 'No amount found' },
    category === 'Meals & Dining' &&
      Number(amount) > budget && { id: 'meal', level: 'warning', label: 'Over the daily meal budget' },
  ];
  return { ...row, blocked, policy_flags: flags.filter((flag) => flag !== false) };
}

/** Reads a receipt's text: the first line is the merchant, and the amount is the total, or else the largest one. */
export function readReceipt({ id, filename }: KeptFile, text: string, policy: ExpensePolicy): ReceiptReviewRow {
  // Finds only numbers with two decimals, and takes out the thousands separators: "1,234.50" gives
  // 1234.5, while a plain "12" is ignored.
  const amountsIn = (part = '') =>
    (part.match(/\d[\d,]*\.\d\d\b/g) ?? []).map((one) => Number(one.replaceAll(',', '')));
  // The match ends with its line, and `\b` keeps "Subtotal" from counting as the total. "Lunch
  // 18.00" followed by "Total 21.50" gives 21.5. If the matched line has no amount, the largest
  // one in the text is taken. A text without amounts gives 0, which `judge` flags.
  const amount = amountsIn(/\btotal\b.*/i.exec(text)?.[0])[0] ?? Math.max(0, ...amountsIn(text));
  const [wine] = amountsIn(/\bwine\b.*/i.exec(text)?.[0]);
  const date = /\d{4}-\d\d-\d\d/.exec(text)?.[0] ?? null;
  const category = CATEGORIES.find(([words]) => words.test(text))?.[1] ?? 'Other';
  const row = judge(
    {
      id,
      filename,
      merchant: text.trim().split('\n')[0]?.slice(0, 80),
      transaction_date: date,
      category,
      amount,
      amount_usd: amount,
      ...(wine !== undefined && { has_wine: true, include_wine: true, wine_amount: wine }),
    },
    policy,
  );
  // A row starts as included unless its age blocks it.
  return { ...row, include: !row.blocked };
}

/** The included rows, each with the amount that it claims. */
export const claimsOf = ({ review }: Expense) =>
  (review?.receipts ?? [])
    .filter(({ include, blocked }) => include && !blocked)
    .map((row) => ({ ...row, amount: (row.amount_usd ?? 0) - (row.include_wine ? 0 : (row.wine_amount ?? 0)) }));

/**
 * Texts become strings, but amounts stay numbers, and the empty array leaves a blank row.
 * `claimsOf` has already deducted wine that is not included: a row of 80 with 20 of such wine
 * claims 60.
 */
export const formRows = (expense: Expense) => [
  ['Expense report', expense.number],
  ['Claimant', expense.claimant.name],
  [],
  ['Date', 'Merchant', 'Category', 'To / location', 'Notes', 'Amount'],
  ...claimsOf(expense).map(({ transaction_date, merchant, category, description, note, amount }) => [
    ...[transaction_date, merchant, category, description, note].map((text) => `${text ?? ''}`),
    amount,
  ]),
  ['Total', '', '', '', '', sumOf(claimsOf(expense))],
];

export const placeOf = ({ id }: Expense) =>
  ({ purpose: 'expense_receipt', subject_type: 'expense_report', subject_id: id }) as const;

/** Writes the Excel form, which makes the report ready for approval. */
export function writeForm(business: Business, expense: Expense) {
  const content = { bytes: xlsx(formRows(expense)), uploaded_by: expense.claimant.name };
  // The first form is stored as a new file. Later ones become versions of that file, so only the
  // first call sets the name and the place.
  expense.workbook = expense.workbook
    ? storeVersion(business, expense.workbook, content)
    : storeFile(business, { ...content, ...placeOf(expense), filename: `${expense.number}.xlsx`, content_type: XLSX });
  expense.status = 'ready';
}

/**
 * Whoever comes first here is next to decide. With the approvers A, B and C and one approval, the
 * result is B and C. In any other status nobody is waited for.
 */
export const waitsFor = ({ status, approvers, approvals }: Expense) =>
  status === 'awaiting_approval' ? approvers.slice(approvals) : [];

/** Lets `successor` decide about the reports that wait for a member who is removed, also about private ones. */
export function replaceApprover({ expenses }: Business, member: Person, successor: Person) {
  // The set removes a duplicate when the successor is already in the list: replacing A by B in A,
  // B leaves just B.
  const handOver = (people: Person[]) => [...new Set(people.map((one) => (one === member ? successor : one)))];
  for (const expense of expenses) {
    const { approvers, approvals, owners, guests, visibility } = expense;
    if (!waitsFor(expense).includes(member)) continue;
    // Those who have approved stay as they are, so that `approvals` still counts the right people.
    expense.approvers = [...approvers.slice(0, approvals), ...handOver(approvers.slice(approvals))];
    // On a private report the member is added to the guests first, so that the exchange below puts
    // the successor there. Owners are filtered out, so nobody is both owner and guest.
    const sharers = visibility === 'private' ? [...guests, member] : guests;
    expense.guests = handOver(sharers).filter((guest) => !owners.includes(guest));
  }
}

type News = { people: Person[]; kind: string; what: string; by: Person };

export const tellAbout = (business: Business, { id, number }: Expense, { people, kind, what, by }: News) =>
  notify(business, people, {
    kind,
    title: `Expense report ${number} ${what}`,
    body: `By ${by.name}.`,
    subject_type: 'expense_report',
    subject_id: id,
  });

const OUTCOMES = {
  approved: { status: 'approved', text: 'approved' },
  changes_requested: { status: 'review', text: 'sent back' },
  rejected: { status: 'rejected', text: 'rejected' },
};

export function decideExpense(business: Business, expense: Expense, decision: Decision, by: Person) {
  const { status, text } = OUTCOMES[decision];
  logExpense(expense, by, `Report ${text}`);
  // The count has to change before `waitsFor` is asked, and the status only after it. With two
  // approvers, the first approval makes the count 1 and notifies the second approver; the next one
  // makes it 2, leaves nobody waiting and completes the report. Any other decision resets the
  // count, so a new round starts with the first approver.
  expense.approvals = decision === 'approved' ? expense.approvals + 1 : 0;
  // The decision is checked again because, after a reset to 0, `waitsFor` would still name the
  // first approver.
  const next = decision === 'approved' && waitsFor(expense)[0];
  if (next) {
    tellAbout(business, expense, { people: [next], kind: 'approval_requested', what: 'needs your approval', by });
    return;
  }
  expense.status = status;
  tellAbout(business, expense, { people: [expense.claimant], kind: 'approval_completed', what: text, by });
}
