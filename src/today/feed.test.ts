/*
 * Checks the whole path from source lists to the sorted task feed, by calling the real
 * `buildTaskItems` through a small helper. Small factories make one valid record each, and a test
 * passes just the fields that matter to it. Table rows pair such changes with the task they should
 * give, or null for no task. The default records share ids on purpose: they belong to the viewer,
 * and approvals, invoices and companies refer to one another by id. The last test also sends the
 * feed through `withinLimits`.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { BillReminder } from '../bills/bill-request-list';
import type { ReadyStatusReport } from '../invoices/status-report-api';
import type { PlatformBill } from '../state/bill';
import type { PlatformCompany } from '../state/company';
import type { Approval, TeamMember } from '../state/data';
import type { PlatformInvoice } from '../state/invoice';
import { buildTaskItems, type TaskSources } from './feed';
import { type TaskItem, withinLimits } from './tasks';

// One test sets the time zone through the environment; without this reset it would carry over into
// the tests that run after it.
afterEach(() => void vi.unstubAllEnvs());

/**
 * A fixed day keeps the expected labels true whenever the tests run. It parses as midnight UTC and
 * `day` adds whole days of 86,400,000 ms, so daylight saving cannot shift the result: `day(-5)` is
 * 2026-09-30.
 */
const TODAY = '2026-10-05';
/** The date `days` from today. */
const day = (days: number) => new Date(Date.parse(TODAY) + days * 86_400_000).toISOString().slice(0, 10);

/**
 * Pending and open to the viewer's decision, but without `version` or `forecastDate`, so a case
 * adds the dates it is about. The object id matches no default invoice.
 */
const approval = (changes: Partial<Approval> = {}) =>
  ({
    id: 'a1',
    objectType: 'purchase_request',
    objectId: 'live-9',
    objectLabel: 'New press',
    companyName: 'Orvik',
    reason: 'Over 1,000',
    status: 'pending',
    steps: [
      { id: 's1', approverName: 'Ben', status: 'approved' },
      { id: 's2', approverName: 'Cleo', status: 'pending' },
    ],
    canDecide: true,
    ...changes,
  }) as Approval;
/**
 * Sent, owned by the viewer and due in 3 days, so it shows as waiting until a case changes it.
 */
const invoice = (changes: Partial<PlatformInvoice> = {}) =>
  ({
    id: 'live-1',
    number: 'INV-1',
    companyId: 'live-c1',
    companyName: 'Orvik',
    workId: '',
    dueDate: day(3),
    status: 'Sent',
    ownerUserId: '7',
    ...changes,
  }) as PlatformInvoice;
const bill = (changes: Partial<PlatformBill> = {}) =>
  ({
    id: 'live-1',
    number: 'BILL-1',
    supplierId: 'live-v1',
    supplierName: 'Halverd',
    dueDate: day(3),
    status: 'Ready to Pay',
    ownerUserId: '7',
    ...changes,
  }) as PlatformBill;
/**
 * Day 8 is 3 days after the fixed today, within the 14 days in which reminders show.
 */
const reminder = (changes: Partial<BillReminder> = {}): BillReminder => ({
  companyId: 'live-v1',
  companyName: 'Halverd',
  dayOfMonth: 8,
  lastSentOn: null,
  ...changes,
});
const report = (changes: Partial<ReadyStatusReport> = {}): ReadyStatusReport => ({
  id: 4,
  filename: 'r.pdf',
  invoiceCount: 42,
  createdAt: `${TODAY}T08:00:00`,
  format: 'pdf',
  ...changes,
});

/**
 * The sources are spread last, so a field given as undefined also replaces its default. Members
 * are left out unless a test gives them, which means nobody counts as a vendor or as having left.
 */
const feed = (sources: Partial<TaskSources>, today = TODAY) =>
  buildTaskItems({
    today,
    viewerId: '7',
    approvals: [],
    invoices: [],
    bills: [],
    billReminders: [],
    statusReports: [],
    companies: [],
    ...sources,
  });
const ids = (items: TaskItem[]) => items.map(({ id }) => id);

type Shown = Partial<TaskItem> | null;
/**
 * `toMatchObject` ignores extra fields of a task but not extra tasks: the list must have exactly
 * one item, or none for null.
 */
const check = (items: TaskItem[], shown: Shown) => expect(items).toMatchObject(shown ? [shown] : []);

describe('an approval', () => {
  // The sort numbers show the order of precedence. A forecast up to 14 days ahead, or already
  // past, gives the days themselves, so 14 sorts at 14 while 15 falls back to the submission. A
  // submission sorts at 50 plus its age, held at 57 from a week on: both 7 and 14 days give 57.
  // With neither date it is 40. A request by the viewer that others decide shows as waiting when
  // it is recent, but not after 8 days or without a date.
  it.each<[string, Partial<Approval>, Shown]>([
    [
      'without any date',
      {},
      { when: 'Needs your decision', party: 'Orvik', detail: 'Over 1,000', lane: 'approval', sort: 40 },
    ],
    ['asked for today', { version: `${TODAY}T09:00:00` }, { when: 'Submitted today', sort: 50, tone: 'neutral' }],
    ['asked for yesterday', { version: `${day(-1)}T09:00:00` }, { when: 'Submitted yesterday', sort: 51 }],
    ['asked for a week ago', { version: `${day(-7)}T09:00:00` }, { when: 'Submitted 7 days ago', sort: 57 }],
    ['asked for a fortnight ago', { version: `${day(-14)}T09:00:00` }, { when: 'Submitted 14 days ago', sort: 57 }],
    ['old, but expected soon', { version: day(-30), forecastDate: day(14) }, { when: 'Due in 14 days', sort: 14 }],
    ['old and expected later', { version: day(-30), forecastDate: day(15) }, { when: 'Submitted 30 days ago' }],
    ['late', { forecastDate: day(-2) }, { when: '2 days overdue', tone: 'danger', sort: -2 }],
    ['decided', { status: 'approved' }, null],
    ['of a bill', { objectType: 'bill' }, null],
    ['for others to decide', { canDecide: false, version: TODAY }, null],
    [
      'that the person asked for',
      { canDecide: false, requestedByMe: true, version: TODAY },
      { lane: 'waiting', party: 'Orvik', detail: 'Waiting on Ben, Cleo' },
    ],
    ['that the person asked for once', { canDecide: false, requestedByMe: true }, null],
    ['that the person asked for long ago', { canDecide: false, requestedByMe: true, version: day(-8) }, null],
    ['of expenses', { objectType: 'expense_report' }, { target: { kind: 'expense', id: 9 } }],
    ['of an estimated date', { objectType: 'billing_event', forecastDate: day(-45) }, null],
    ['of an invoice', { objectType: 'invoice' }, { target: { kind: 'invoice', id: 'live-9' } }],
    ['of a payment', { objectType: 'invoice_confirm' }, { target: { kind: 'approvals' } }],
  ])('%s', (_, changes, shown) => check(feed({ approvals: [approval(changes)] }), shown));

  // The milestone's invoice lends its name, work and due date: "Kickoff" sorts at 3 because the
  // invoice is due in 3 days, though the request is 90 days old. Object `live-0` matches no
  // invoice, so the approval's own label is used and the sort is 5. The requester still sees a
  // milestone this old, unlike the purchase request above.
  it.each<[string, Partial<Approval>, Shown]>([
    ['to decide', {}, { when: 'Needs your decision', lane: 'approval', sort: 3, title: 'Kickoff', workId: 'live-w' }],
    ['without an invoice', { objectId: 'live-0' }, { title: 'New press', sort: 5 }],
    [
      'with others',
      { canDecide: false, requestedByMe: true },
      { when: 'Waiting on Cleo', party: 'Orvik', detail: 'Waiting on Cleo', lane: 'waiting', sort: 40 },
    ],
  ])('of a milestone %s', (_, changes, shown) =>
    check(
      feed({
        approvals: [approval({ objectType: 'milestone', objectId: 'live-1', version: day(-90), ...changes })],
        // The invoice belongs to somebody else, so that it shows as an approval or not at all.
        invoices: [invoice({ milestoneName: 'Kickoff', workId: 'live-w', ownerUserId: '8' })],
      }),
      shown,
    ),
  );

  it.each(['invoice', 'invoice_confirm', 'milestone'] as const)(
    'of the type %s stands for its invoice',
    (objectType) => {
      // The object id equals the default invoice's id. That invoice would be listed by itself too,
      // as it is the viewer's and due soon, if the pending approval did not take its place.
      const approvals = [approval({ objectType, objectId: 'live-1' })];
      expect(ids(feed({ approvals, invoices: [invoice()] }))).toEqual(['approval-a1']);
    },
  );
});

it("counts this evening's request for today, though it is tomorrow in UTC", () => {
  vi.stubEnv('TZ', 'America/Los_Angeles');
  // 02:00 UTC on 6 October is 19:00 on 5 October in Los Angeles, so the age is 0 and the sort is
  // 50. Counting in UTC days would put the request in the future.
  check(feed({ approvals: [approval({ version: `${day(1)}T02:00:00Z` })] }), { when: 'Submitted today', sort: 50 });
});

// Day 14 is still soon and day 15 is not, both for sent invoices and for drafts. An approved
// invoice skips that limit, and `waitsForApproval` no longer holds it back. A dash is not a date,
// so the task reads "Ready" and takes the fallback sort of 20.
it.each<[string, Partial<PlatformInvoice>, Shown]>([
  [
    'waits for payment',
    {},
    { lane: 'waiting', party: 'Orvik', detail: 'Waiting on payment', when: 'Due in 3 days', sort: 3 },
  ],
  ['is due in two weeks', { dueDate: day(14) }, { when: 'Due in 14 days', tone: 'neutral' }],
  ['is due later', { dueDate: day(15) }, null],
  ['is late', { dueDate: day(-1) }, { when: '1 day overdue', tone: 'danger' }],
  ['is paid', { status: 'Paid' }, null],
  ['has an unknown status', { status: undefined }, null],
  [
    'is a draft for soon',
    { status: 'Draft', dueDate: day(14) },
    { lane: 'send', party: 'Orvik', detail: 'Send invoice' },
  ],
  ['is a draft for later', { status: 'Draft', dueDate: day(15) }, null],
  ['is a draft to approve', { status: 'Draft', waitsForApproval: true }, null],
  ['is approved', { status: 'Approved', dueDate: day(90), waitsForApproval: true }, { lane: 'send', sort: 90 }],
  ['is approved, without a day', { status: 'Approved', dueDate: '—' }, { when: 'Ready', sort: 20, tone: 'neutral' }],
  ['is of somebody else', { ownerUserId: '8' }, null],
])('an invoice that %s', (_, changes, shown) => check(feed({ invoices: [invoice(changes)] }), shown));

it.each<[string, Partial<PlatformInvoice>, Shown]>([
  ['would be due soon', {}, { lane: 'send', when: 'Ready', tone: 'neutral', sort: 20 }],
  ['would be overdue', { createdAt: day(-90) }, { when: 'Ready', tone: 'neutral', sort: 20 }],
  ['has just been made', { createdAt: day(0) }, null],
  ['is due as soon as it is sent', { createdAt: day(0), paymentTerms: 'Due on receipt' }, { when: 'Ready' }],
  ['belongs to a billing plan', { billingScheduleId: 4 }, null],
])('a draft that takes its date when it is sent, and that %s', (_, changes, shown) => {
  // Net 30 less an age of 16 days leaves 14, just inside the limit. Made today, the same draft has
  // 30 days left and stays hidden; made 90 days ago it stands at -60 and shows. That number only
  // decides whether the draft shows: with no real due date, the label stays "Ready", the tone
  // neutral and the sort 20.
  const draft = { status: 'Draft', dueDate: '—', paymentTerms: 'Net 30', createdAt: day(-16) } as const;
  check(feed({ invoices: [invoice({ ...draft, ...changes })] }), shown);
});

// Unlike invoices, bills show however far off they are: at 60 days only the label changes to
// "Pay", while the sort keeps the 60. A checker sees somebody else's bill only while its status is
// one that still needs the check, so the same bill disappears at "Ready to Pay".
it.each<[string, Partial<PlatformBill>, Shown]>([
  [
    'is due soon',
    {},
    { lane: 'payment', when: 'Due in 3 days', tone: 'warning', party: 'Halverd', detail: 'Pay bill' },
  ],
  ['is late', { dueDate: day(-2) }, { when: '2 days overdue', tone: 'danger' }],
  ['is due in two weeks', { dueDate: day(14) }, { when: 'Due in 14 days', tone: 'warning' }],
  ['is due later', { dueDate: day(60) }, { when: 'Pay', tone: 'neutral', sort: 60 }],
  ['has no day and no number', { dueDate: '—', number: '' }, { title: 'Bill', when: 'Pay', sort: 25 }],
  ['is on its way', { status: 'Payment Processing' }, null],
  ['is only asked for', { status: 'Pending' }, null],
  ['is of somebody else', { ownerUserId: '8' }, null],
  ['the person checks', { ownerUserId: '8', approverUserId: '7', status: 'Needs Approval' }, { id: 'bill-live-1' }],
  ['the person has checked', { ownerUserId: '8', approverUserId: '7', status: 'Ready to Pay' }, null],
])('a bill that %s', (_, changes, shown) => check(feed({ bills: [bill(changes)] }), shown));

it.each<[string, Partial<PlatformBill>, Shown]>([
  ['is approved', {}, { lane: 'payment', when: 'Due in 3 days' }],
  ['a colleague has to check', { status: 'Needs Approval', approverUserId: '8' }, null],
  ['nobody in particular has to check', { status: 'Needs Approval' }, { lane: 'payment' }],
])('a bill of a vendor who signs in, and that %s', (_, changes, shown) => {
  // Colleague 8 has to be on this list. A checker who is missing from known members counts as
  // having left, and the bill would then show to everybody instead of waiting for that colleague.
  const members = [{ id: '7' }, { id: '8' }, { id: '9', role: 'Vendor' }] as TeamMember[];
  check(feed({ members, bills: [bill({ ownerUserId: '9', ...changes })] }), shown);
});

// The explicit undefined replaces the helper's default viewer, and without a viewer every owner
// passes.
it('shows everybody’s invoices and bills to nobody in particular', () =>
  expect(ids(feed({ viewerId: undefined, invoices: [invoice()], bills: [bill()] }))).toHaveLength(2));

// With no reminder sent yet, day 4 has passed on the 5th, so the next one is 4 November, 30 days
// off and hidden. Once one has been sent, its month decides: September leaves 3 October overdue by
// 2 days, October moves on to November. Day 20 is 15 days away, one too many. An unknown day
// counts as the 1st, and a December reminder rolls over into January.
it.each<[string, string, Partial<BillReminder>, Shown]>([
  ['comes soon', TODAY, {}, { title: 'Halverd', when: 'Due in 3 days', lane: 'send', sort: 3 }],
  ['is today, for the first time', TODAY, { dayOfMonth: 5 }, { when: 'Due today' }],
  ['had passed before the first reminder', TODAY, { dayOfMonth: 4 }, null],
  ['is not known', '2026-12-28', { dayOfMonth: null }, { when: 'Due in 4 days' }],
  ['has passed', TODAY, { dayOfMonth: 3, lastSentOn: '2026-09-03' }, { when: '2 days overdue', tone: 'danger' }],
  ['has been kept', TODAY, { dayOfMonth: 3, lastSentOn: '2026-10-03' }, null],
  ['comes later this month', TODAY, { dayOfMonth: 20 }, null],
  ['comes with the new year', '2026-12-28', { dayOfMonth: 2, lastSentOn: '2026-12-02' }, { when: 'Due in 5 days' }],
])('a reminder whose day %s', (_, today, changes, shown) =>
  check(feed({ billReminders: [reminder(changes)] }, today), shown),
);

it.each<[Partial<ReadyStatusReport>, Shown]>([
  [{}, { detail: 'PDF · 42 invoices', when: 'Ready today', tone: 'neutral', sort: 0, lane: 'approval' }],
  [
    { createdAt: day(-1), invoiceCount: 1, format: 'xlsx' },
    { detail: 'Excel · 1 invoice', when: 'Ready yesterday' },
  ],
  [{ createdAt: day(-3) }, { when: 'Ready 3 days ago', tone: 'warning', sort: 3 }],
])('a finished report %j', (changes, shown) => check(feed({ statusReports: [report(changes)] }), shown));

// The names differ on purpose. "Orvik Ltd" and "Halverd Electric" are not names in the company
// list, so those records can be recognised only by company id, and approval `a2` only through its
// invoice. Approval `a1` has nothing but its name to go by.
it('says nothing of inactive companies, known by id or by name', () => {
  const sources = {
    approvals: [
      approval(),
      approval({ id: 'a2', objectType: 'invoice', objectId: 'live-2', companyName: 'Orvik Ltd' }),
    ],
    invoices: [invoice({ companyName: 'Orvik Ltd' }), invoice({ id: 'live-2', companyName: 'Orvik Ltd' })],
    bills: [bill({ supplierName: 'Halverd Electric' })],
    billReminders: [reminder()],
  };
  const companies = (active?: boolean) =>
    [
      { id: 'live-c1', name: 'Orvik', active },
      { id: 'live-v1', name: 'Halverd', active },
    ] as PlatformCompany[];
  // Six records give five tasks, because invoice `live-2` shows as its approval. `active` is
  // undefined here, and only an explicit false makes a company inactive.
  expect(feed({ ...sources, companies: companies() })).toHaveLength(5);
  expect(feed({ ...sources, companies: companies(false) })).toEqual([]);
});

it('keeps the records of an active company that has an inactive namesake', () => {
  const companies = [
    { id: 'live-c2', name: 'Orvik', active: false },
    { id: 'live-v2', name: 'Halverd', active: false },
  ] as PlatformCompany[];
  // These records carry the ids of other companies than the inactive ones, so the shared names
  // must not hide them. The bill without a vendor id can be judged only by name, and it is the one
  // that drops out.
  const items = feed({
    companies,
    approvals: [approval({ objectType: 'invoice', objectId: 'live-2' })],
    invoices: [invoice(), invoice({ id: 'live-2' })],
    bills: [bill({ dueDate: day(-2) }), bill({ id: 'without-vendor-id', supplierId: '' })],
    billReminders: [reminder()],
  });
  // The overdue bill leads at -2. The reminder and the invoice both sort at 3, so their titles
  // decide.
  expect(ids(items)).toEqual(['bill-live-1', 'vendor-bill-live-v1', 'invoice-live-1', 'approval-a1']);
});

it('has the most urgent first, then by title', () => {
  // The bills tie on their day and come in the wrong order, so only the comparison of titles can
  // put "A" before "b".
  const bills = [bill({ id: '1', number: 'b', dueDate: day(1) }), bill({ id: '2', number: 'A', dueDate: day(1) })];
  expect(ids(feed({ bills, invoices: [invoice({ id: '3', dueDate: day(-4) })] }))).toEqual([
    'invoice-3',
    'bill-2',
    'bill-1',
  ]);
});

describe('what belonged to somebody who has left', () => {
  // Member 8 is the one who leaves, and has a different part in each record: owner of an approved
  // invoice and of a bill, approver of the draft behind the milestone, and checker of a bill whose
  // owner stays.
  const sources = {
    approvals: [approval({ objectType: 'milestone', objectId: 'live-2', canDecide: false })],
    invoices: [
      invoice({ status: 'Approved', ownerUserId: '8' }),
      invoice({ id: 'live-2', status: 'Draft', ownerUserId: '8', approverUserId: '8' }),
    ],
    bills: [
      bill({ ownerUserId: '8' }),
      // The vendor who has sent this one is still there.
      bill({ id: 'live-3', ownerUserId: '9', approverUserId: '8', status: 'Needs Approval' }),
    ],
  };
  // Invoice `live-2` is absent because its approval stands for it.
  const shownThen = ['bill-live-1', 'bill-live-3', 'invoice-live-1', 'approval-a1'];
  const member = (id: string, status: TeamMember['status'] = 'Active') => ({ id, status }) as TeamMember;

  // Being missing from the list and being disabled both count as having left. An undefined list
  // means that the members are not known yet, so nothing is handed to everybody.
  it.each<[string, TeamMember[] | undefined, string[]]>([
    ['is removed', [member('7'), member('9')], shownThen],
    ['is disabled', [member('7'), member('8', 'Disabled'), member('9')], shownThen],
    ['is still there', [member('7'), member('8'), member('9')], []],
    ['may be there', undefined, []],
  ])('is on everybody’s list when that member %s', (_, members, shown) => {
    // Order does not matter here, so both sides are sorted. `toSorted` copies, which keeps the
    // array that two rows share unchanged.
    expect(ids(feed({ ...sources, members })).sort()).toEqual(shown.toSorted());
  });
});

it('draws twenty of a lane on the home, and two decisions of a work, and counts all', () => {
  const many = <T>(count: number, make: (id: string) => T) => Array.from({ length: count }, (_, n) => make(`${n}`));
  // Without a work the id starts with the text "undefined", which the count below uses as a prefix
  // to tell the two groups apart.
  const ofWork = (workId?: string) => (id: string) =>
    approval({ id: `${workId}-${id}`, objectType: 'milestone', objectId: id, workId });
  const approvals = [...many(30, ofWork('w')), ...many(30, ofWork())];
  const items = feed({ approvals, bills: many(21, (id) => bill({ id })) });
  const counts = (listed: TaskItem[]) =>
    ['approval-w-', 'approval-undefined', 'bill'].map(
      (start) => ids(listed).filter((id) => id.startsWith(start)).length,
    );
  expect(counts(items)).toEqual([30, 30, 21]);
  // The work's approvals come first, but only 2 pass. The 28 turned away use up no room in the
  // lane, so 18 without a work fill it to 20. Bills have a lane of their own and lose just the
  // 21st.
  expect(counts(withinLimits(items))).toEqual([2, 18, 20]);
});
