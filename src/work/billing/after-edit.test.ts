/*
 * Checks the note that billingNote gives after somebody edits a work whose payment plan is
 * confirmed. The constants come in matching pairs: a PaymentItem of the plan, with a plain amount,
 * and a BillingEvent that bills it, in cents. The first table compares whole messages for many
 * kinds of edit. The second asks only whether a billed fee counts as changed. Both pass one
 * schedule as the state before and after, since the text about kept billing appears only when the
 * events are the same in both.
 */
import { expect, it } from 'vitest';
import type { PaymentItem } from '../../state/payment-plan';
import type { PlatformWork } from '../../state/work';
import { billingNote } from './after-edit';
import type { BillingEvent, BillingSchedule } from './billing-api';

const sign: PaymentItem = { label: 'Sign', amount: 900, billWhen: { type: 'confirm' } };
const care: PaymentItem = { label: 'Care', amount: 90, billWhen: { type: 'calendar', dayOfMonth: 1 } };
/**
 * An absent frequency counts as monthly, so this differs from `care` in one term. Events carry no
 * frequency, so only comparing the two plans can reveal the change.
 */
const weekly: PaymentItem = { ...care, billWhen: { type: 'calendar', dayOfMonth: 1, frequency: 'weekly' } };
const ending: PaymentItem = { ...care, hasEndDate: true, endDate: '2027-06-30' };
/**
 * Equal to `care` in all but the name, so the label alone tells which event bills which fee.
 */
const hosting: PaymentItem = { ...care, label: 'Hosting' };
const upkeep: PaymentItem = { ...care, label: 'Upkeep' };
const raised = (item: PaymentItem) => ({ ...item, amount: 2000 });

/**
 * Fields left out are undefined: a missing day of the month then counts as day 1, and a missing
 * `billing_off` as a fee that is on.
 */
const event = (fields: Partial<BillingEvent>) => fields as BillingEvent;
const draft = event({ bill_when: 'confirm', invoice_id: 1, invoice_status: 'draft' });
/**
 * A paid invoice is no draft, so the message must not open with "Drafts stay as they are".
 */
const paid = { ...draft, invoice_status: 'paid' };
const fee = event({ label: 'Care', bill_when: 'calendar', amount_cents: 9000 });
/**
 * Bills 8000 cents while `care` says 90, so no fee matches exactly and `care` is matched as the
 * nearest, at distance 1.
 */
const feeRaisedSince = { ...fee, amount_cents: 8000 };
const dearFee = { ...fee, amount_cents: 200000 };
const feeOff = { ...fee, billing_off: true };
const dearFeeOff = { ...dearFee, billing_off: true };
const hostingFee = { ...fee, label: 'Hosting' };
const hostingOff = { ...feeOff, label: 'Hosting' };

const planOf = (...items: PaymentItem[]): Partial<PlatformWork> => ({ payment: { kind: 'items', items } });

const KEPT = 'The invoices of the confirmed plan stay as they are. Correct the drafts, or add an invoice.';
/**
 * Starts in lower case because it follows either "The" or "Drafts stay as they are, and the".
 */
const FEE_GOES_ON =
  'recurring fee goes on as confirmed: turn it off in the payment schedule, and confirm the new one in another project.';

// The optional last entry is the plan before the edit; without it, that plan holds `sign` and
// `care`. An edit without `payment`, such as a new value, is about the fee only if every event is
// a calendar one and a fee still runs.
it.each<[string, BillingEvent[], Partial<PlatformWork>, string, Partial<PlatformWork>?]>([
  ['a raised fee', [fee], planOf(raised(care)), `The ${FEE_GOES_ON}`],
  [
    'a raised fee beside a draft',
    [draft, fee],
    planOf(sign, raised(care)),
    `Drafts stay as they are, and the ${FEE_GOES_ON}`,
  ],
  ['a raised fee beside a paid invoice', [paid, fee], planOf(sign, raised(care)), `The ${FEE_GOES_ON}`],
  ['another price of a project with a fee alone', [fee], { value: 2000 }, `The ${FEE_GOES_ON}`],
  ['a removed fee', [fee], planOf(), `The ${FEE_GOES_ON}`],
  ['another frequency of a fee', [fee], planOf(weekly), `The ${FEE_GOES_ON}`],
  ['an added payment beside a fee alone', [fee], planOf(care, sign), KEPT],
  ['an added fee beside a fee alone', [fee], planOf(hosting, care), KEPT],
  ['an added fee that goes again', [fee], planOf(care), KEPT, planOf(care, hosting)],
  ['an added fee that is raised', [fee], planOf(care, raised(hosting)), KEPT, planOf(care, hosting)],
  ['a confirmed fee that goes', [fee, fee], planOf(care), `The ${FEE_GOES_ON}`, planOf(care, care)],
  ['an added payment beside a fee raised since', [draft, feeRaisedSince], planOf(sign, care, sign), KEPT],
  ['a raised fee that is off', [draft, feeOff], planOf(sign, raised(care)), KEPT],
  ['a raised milestone beside a fee', [draft, fee], planOf(raised(sign), care), KEPT],
  ['an added fee', [draft, fee], planOf(sign, care, hosting), KEPT],
  [
    'a raised fee of a completed project',
    [fee],
    { ...planOf(raised(care)), stage: 'completed' },
    `The ${FEE_GOES_ON} Still billed: Care ($90.00). Turn off in the payment schedule what has ended.`,
  ],
])('tells after %s what the confirmed plan goes on with', (_, events, changes, told, stored = planOf(sign, care)) => {
  const schedule = { status: 'active', events } as BillingSchedule;
  expect(billingNote({ changes, stored }, schedule, schedule, '2027-01-01')).toBe(told);
});

// Columns are the billed events, the fees before and the fees after. A wrong name adds 2 to the
// distance between fee and event; a wrong amount, end date or day adds 1 each. So `raised(upkeep)`
// lies 3 from `fee`, yet is the nearest when it stands alone, and removing it means the billed fee
// goes on.
it.each<[string, BillingEvent[], PaymentItem[], PaymentItem[], 'goes on' | 'is kept']>([
  ['one of two equal fees goes', [hostingFee, fee], [hosting, care], [hosting], 'goes on'],
  ['one of two equal fees is raised', [hostingFee, fee], [hosting, care], [hosting, raised(care)], 'goes on'],
  ['one of two equal fees gets an end date', [hostingFee, fee], [hosting, care], [hosting, ending], 'goes on'],
  ['one of two equal fees gets another frequency', [hostingFee, fee], [hosting, care], [hosting, weekly], 'goes on'],
  ['one of two equal fees gets another name', [hostingFee, fee], [hosting, care], [hosting, upkeep], 'is kept'],
  ['two fees swap their amounts', [hostingFee, dearFee], [hosting, raised(care)], [raised(hosting), care], 'goes on'],
  ['a fee goes beside an equal one that is off', [hostingOff, fee], [hosting, care], [hosting], 'goes on'],
  [
    'a fee that was renamed goes beside an equal one that is off',
    [hostingOff, fee],
    [hosting, upkeep],
    [hosting],
    'goes on',
  ],
  ['a fee goes after an equal one that was off', [hostingOff, fee], [care], [], 'goes on'],
  ['a raised fee goes after one that was off', [hostingOff, fee], [raised(care)], [], 'goes on'],
  ['a fee that is off goes', [hostingOff, fee], [hosting, care], [care], 'is kept'],
  ['a fee gets another name, and a new one its old name', [fee], [care], [upkeep, raised(care)], 'is kept'],
  ['a raised fee is put back', [fee], [raised(care)], [care], 'is kept'],
  ['an end date is taken back', [fee], [ending], [care], 'is kept'],
  ['a fee that was renamed and raised goes', [fee], [raised(upkeep)], [], 'goes on'],
  ['an added fee goes beside one that was renamed', [fee], [upkeep, raised(hosting)], [upkeep], 'is kept'],
  ['an added fee goes beside one of the same name', [fee], [care, raised(care)], [care], 'is kept'],
  ['a fee that is off goes beside one of the same name', [fee, dearFeeOff], [care, raised(care)], [care], 'is kept'],
  [
    'a fee gets the name of another',
    [hostingFee, dearFee],
    [hosting, raised(care)],
    [hosting, raised(hosting)],
    'is kept',
  ],
  ['a fee is raised, and one is added at its old price', [fee], [care], [raised(care), upkeep], 'goes on'],
])('after %s, tells whether a fee is billed on', (_, fees, before, after, outcome) => {
  const edit = { changes: planOf(...after), stored: planOf(...before) };
  // A paid invoice beside the fees must not alter the answer, since an edit of the payment is
  // judged by the fees that run.
  const told = [fees, [paid, ...fees]].map((events) => {
    const schedule = { status: 'active', events } as BillingSchedule;
    return billingNote(edit, schedule, schedule, '2027-01-01');
  });
  const expected = outcome === 'goes on' ? `The ${FEE_GOES_ON}` : KEPT;
  expect(told).toEqual([expected, expected]);
});
