import { afterEach, expect, it, vi } from 'vitest';
import { approveBill, markBillPaid } from '../../src/bills/bill-api';
import { listBills } from '../../src/bills/bill-list';
import { deleteCompany } from '../../src/companies/company-api';
import { patchInvoice, putInvoiceAccess } from '../../src/invoices/invoice-api';
import { listInvoices } from '../../src/invoices/invoice-list';
import { downloadReadyStatusReport, listReadyStatusReports } from '../../src/invoices/status-report-api';
import { fetchAuthedBlob } from '../../src/lib/device/save-file';
import { ApiError } from '../../src/lib/requests/api-error';
import { purchaseRequestAction, receivePurchaseOrder } from '../../src/purchasing/purchase-api';
import { addComment } from '../../src/records/comments/comment-api';
import { get1099Summary } from '../../src/settings/tax/tax-api';
import { liveNumber } from '../../src/state/ids';
import { decideApproval } from '../../src/team/approval-api';
import { saveApprovalChain } from '../../src/team/approval-chain-api';
import { getApprovalChain } from '../../src/team/approval-chain-list';
import { removeMember } from '../../src/team/member-api';
import { listMembers } from '../../src/team/member-list';
import { getPermissionMatrix, savePermissionMatrix } from '../../src/team/permission-matrix';
import { buildTaskItems } from '../../src/today/feed';
import { listWorks } from '../../src/work/work-list';
import { TABLE } from '../../src/workspace/lists/table';
import type { ListValues } from '../../src/workspace/lists/values';
import type { ListName } from '../../src/workspace/state';
import { createWorkspace } from '../../src/workspace/workspace';
import { requestPurchase } from '../../tests/purchase-request';
import { TEST_ORIGIN, testSession } from '../../tests/session';
import { askToSign } from '../../tests/signing';
import { readText } from '../files/pages.ts';
import { createStandIn } from '../stand-in.ts';
import { sumOf } from './business.ts';

// The stubbed `fetch` and the fake clock are global, so without this they would carry over into
// the next test.
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/** Routes the client's requests to a new stand-in. */
function site() {
  const standIn = createStandIn();
  // The client asks for paths such as '/invoices'. A `Request` needs a full address, so the origin
  // and '/api' go in front.
  vi.stubGlobal('fetch', (path: string, ask: RequestInit) =>
    standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
  );
  return async (email: string) => {
    const { getToken, getMe } = await testSession(standIn, email);
    const me = await getMe();
    const w = createWorkspace({ user: null, me, getToken }, new URL(`${TEST_ORIGIN}/app`));
    /** Loads one list of the workspace, and returns its value or the changed data. */
    async function bring<Name extends ListName>(name: Name, openCompanyId: string | null = null) {
      // Works on a copy of the state with the wanted company open, so that one load does not
      // affect the next.
      const state = { ...w.getState(), place: { ...w.getState().place, openCompanyId } };
      const answer = await TABLE[name].load({ me, getToken }, state);
      // A loader answers either with a value or with a function that works out changed data from
      // the state. Both end up as an object, and `'data' in answer` tells them apart.
      return typeof answer === 'function' ? answer(state) : { value: answer };
    }
    async function load<Name extends ListName>(name: Name) {
      const answer = await bring(name);
      // Stops a test that asks for the value of a loader which changes data instead, and narrows
      // the type for the return.
      if ('data' in answer) throw new Error(`${name} is no list`);
      return answer.value as ListValues[Name];
    }
    // `before` is the data as it was ahead of any load, for comparison with what a loader has
    // changed.
    return { bring, load, getToken, before: w.getState().data };
  };
}

/**
 * Company comments need an open company, so the first test loads them on their own.
 */
const LISTS = (Object.keys(TABLE) as ListName[]).filter((name) => name !== 'companyComments');

/** Whether a value contains a non-empty list at any depth. */
const hasRows = (value: unknown): boolean =>
  Array.isArray(value) || value instanceof Map
    ? [...value].length > 0
    : typeof value === 'object' && value !== null && Object.values(value).some(hasRows);

it('has something in every list that the workspace asks for', async () => {
  const { load, bring, before } = await site()('ana@x.co');
  for (const name of LISTS) {
    const answer = await bring(name);
    // Changed data has no list of its own to look into, so a difference from the starting data is
    // the sign that something came.
    if ('data' in answer) expect(answer.data, name).not.toEqual(before);
    else expect(hasRows(answer.value), name).toBe(true);
  }
  const { companies } = await load('directory');
  expect(hasRows(await bring('companyComments', companies[0]?.id))).toBe(true);
  for (const record of [...(await load('invoices')), ...(await load('bills'))]) expect(record.status).toBeDefined();
});

it('shows an approved invoice everywhere', async () => {
  const signIn = site();
  const ana = await signIn('ana@x.co');
  const bea = await signIn('business+ana@x.co');
  const waiting = async () =>
    (await ana.load('approvals')).find(
      ({ objectType, requestedBy }) => objectType === 'invoice' && requestedBy !== 'Ana',
    );
  const approval = await waiting();
  if (!approval) throw new Error('Nothing waits for Ana');
  const { id, objectId, version } = approval;

  // A decision on an outdated version is refused and must leave the approval open, since the valid
  // decision below uses the same one.
  const early = decideApproval(id, { decision: 'approved', version: 'an older version' }, ana.getToken);
  await expect(early).rejects.toMatchObject({ status: 409 });
  // Sent without a version, so the refusal is about who decides and not about what they saw.
  await expect(decideApproval(id, { decision: 'approved' }, bea.getToken)).rejects.toMatchObject({ status: 403 });
  await decideApproval(id, { decision: 'approved', version }, ana.getToken);

  expect(await waiting()).toBeUndefined();
  expect((await bea.load('invoices')).find((invoice) => invoice.id === objectId)?.status).toBe('Approved');
  expect((await bea.load('notifications')).items[0]).toMatchObject({ invoiceId: objectId, read: false });
  // A decision is final: once approved, the invoice can't be rejected through the same approval.
  await expect(decideApproval(id, { decision: 'rejected' }, ana.getToken)).rejects.toMatchObject({ status: 409 });
});

it('passes an invoice on to the next approver', async () => {
  const signIn = site();
  const ana = await signIn('ana@x.co');
  const finn = await signIn('finance+ana@x.co');
  const rule = await getApprovalChain('invoice', ana.getToken);
  // With a minimum of 0 each step applies whatever the amount, so the invoice has to reach the
  // second approver. Otherwise the test would depend on the size of the demo invoice.
  await saveApprovalChain(
    'invoice',
    { ...rule, steps: rule.steps.map((step) => ({ ...step, minAmount: 0 })) },
    ana.getToken,
  );
  // Picks an approval whose current step belongs to this account. One that waits for someone else
  // could not be decided here.
  const approval = (await ana.load('approvals')).find((one) => one.objectType === 'invoice' && one.canDecide);
  await decideApproval(approval?.id ?? '', { decision: 'approved' }, ana.getToken);
  const [notice] = (await finn.load('notifications')).items;
  expect(notice).toMatchObject({ kind: 'approval_requested', invoiceId: approval?.objectId });
  // The approval keeps its id from step to step, and only the person who can decide it changes.
  expect((await finn.load('approvals')).find(({ id }) => id === approval?.id)).toMatchObject({ canDecide: true });
});

it('compares a bill with what has become of its order', async () => {
  const { load, getToken } = await site()('ana@x.co');
  const order = (await load('purchaseOrders')).find(({ status }) => status === 'Partial');
  // Loads the bills at each call, so the comparison after the receipt is a new one and not the
  // earlier object.
  const match = async () => (await load('bills')).find(({ relatedPo }) => relatedPo === order?.id)?.match;
  expect(await match()).toMatchObject({ received: 'Partial', matches: true });
  // The workspace has ids as strings and the request functions take numbers, hence `liveNumber`.
  await receivePurchaseOrder(liveNumber(order?.id ?? ''), getToken);
  expect(await match()).toMatchObject({ received: 'Received', matches: true });
});

it('forgets a deleted company with all that belongs to it, in its own organization only', async () => {
  const signIn = site();
  const ana = await signIn('ana@x.co');
  const ben = await signIn('ben@x.co');
  // All lists as one text, so that a leftover reference is found in whichever list it sits.
  const everything = async ({ bring }: typeof ana) =>
    JSON.stringify(await Promise.all(LISTS.map((name) => bring(name))));
  const { companies } = await ana.load('directory');
  const corvane = companies.find(({ name }) => name === 'Corvane Brewing');
  await deleteCompany(liveNumber(corvane?.id ?? ''), ana.getToken);
  // The quotes around the id make it match as a whole: "12" is not found inside "123".
  expect(await everything(ana)).not.toContain(`"${corvane?.id}"`);
  // The other organization has a company of the same name from its own demo data, so here the name
  // is what must remain.
  expect(await everything(ben)).toContain('Corvane Brewing');
});

it('lets each role do only what is theirs', async () => {
  const signIn = site();
  const ana = await signIn('ana@x.co');
  const bea = await signIn('business+ana@x.co');
  const vic = await signIn('vendor+ana@x.co');
  const bills = await vic.load('bills');
  // The set folds many bills into their supplier names, and exactly one name may be left.
  expect(new Set(bills.map(({ supplierName }) => supplierName))).toEqual(new Set(['Moreau Photography']));
  const all = await listBills(ana.getToken);
  // Shows that the vendor's list is really a part of the whole. If all bills had one supplier, the
  // check above would prove nothing.
  expect(all.length).toBeGreaterThan(bills.length);
  const refused = { status: 403, message: expect.stringContaining('Your role does not allow you') };
  await expect(vic.load('invoices')).rejects.toMatchObject(refused);

  const wrong = all.find(({ match }) => match?.matches === false)?.id ?? 0;
  // The vendor is told that the bill does not exist, and not that approval is forbidden.
  await expect(approveBill(wrong, true, vic.getToken)).rejects.toMatchObject({ status: 404 });
  // A bill that differs from its order is approved only with `true` as the second argument. The
  // two refusals must leave it unapproved, or the approval that follows would fail.
  await expect(approveBill(wrong, false, ana.getToken)).rejects.toMatchObject({ status: 409 });
  await approveBill(wrong, true, ana.getToken);
  // A comment of nothing but spaces is refused.
  await expect(addComment('bill', wrong, ' ', ana.getToken)).rejects.toBeInstanceOf(ApiError);

  const request = await requestPurchase(bea.getToken);
  await purchaseRequestAction(request.id, 'approve', ana.getToken);
  // Approval turns the request into an order, which comes last in the list and has 'Draft' in
  // place of a number.
  expect((await bea.load('purchaseOrders')).at(-1)).toMatchObject({ number: 'Draft', items: request.description });
});

it.each(['2027-02-26', '2027-04-26', '2027-12-31'])(
  'asks vendors for their next bills in good time on %s',
  async (today) => {
    // Only `Date` is faked, so real timers go on and pending requests can finish. The time has no
    // zone and is therefore local. Noon keeps the UTC date equal to the local one in zones less
    // than twelve hours away.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${today}T12:00`) });
    const { load } = await site()('ana@x.co');
    // All other sources are empty, so each task comes from a bill reminder.
    const tasks = buildTaskItems({
      approvals: [],
      invoices: [],
      bills: [],
      statusReports: [],
      companies: [],
      today,
      billReminders: await load('billReminders'),
    });
    // The order counts as well as the tone: the more urgent vendor comes first on all three dates,
    // which include the end of a year.
    expect(tasks.map(({ title, tone }) => [title, tone])).toEqual([
      ['Moreau Photography', 'warning'],
      ['Dunmere Hosting', 'neutral'],
    ]);
  },
);

it('counts a bill for the 1099 of the year in which it was paid', async () => {
  // In late December a bill due in the next year can be paid in this one, which separates the date
  // of payment from the due date.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-20T12:00') });
  const { getToken } = await site()('ana@x.co');
  // `sumOf` adds up `amount` fields, so the paid totals are passed under that name.
  const paidIn = async (year: number) =>
    sumOf((await get1099Summary(year, getToken)).recipients.map(({ paid_total: amount }) => ({ amount })));
  const before = await paidIn(2026);
  const bill = (await listBills(getToken)).find(
    ({ due_date, amount }) => due_date?.startsWith('2027') && Number(amount) > 600,
  );
  await markBillPaid(bill?.id ?? 0, getToken);
  // The year's total rises by exactly this bill, and the next year stays at zero although the bill
  // is due then.
  expect(await paidIn(2026)).toBe(before + Number(bill?.amount));
  expect(await paidIn(2027)).toBe(0);
});

it('ends what was shared with a member who is removed', async () => {
  const { getToken } = await site()('ana@x.co');
  const finn = (await listMembers(getToken)).find(({ role }) => role === 'Finance');
  const isShared = async () =>
    (await listWorks(getToken)).some(({ access }) => access?.some(({ user_id }) => user_id === finn?.id));
  // Has to hold first, or the last check would pass even if nothing had ever been shared.
  expect(await isShared()).toBe(true);
  await removeMember(finn?.id ?? 0, getToken);
  expect(await isShared()).toBe(false);
});

it("names a project's private document only to those who may open it", async () => {
  const signIn = site();
  const ana = await signIn('ana@x.co');
  const finn = await signIn('finance+ana@x.co');
  const seenBy = async ({ getToken }: typeof ana) =>
    (await listWorks(getToken)).flatMap(({ documents }) => documents ?? []).map(({ id }) => id);
  // The first document that the finance account sees is the one to be withdrawn. The rest are kept
  // to show that nothing else disappears with it.
  const [first = 0, ...others] = await seenBy(finn);
  // Asking someone else to sign takes the document out of the finance account's view, while the
  // account that asked still sees it.
  await askToSign(first, ['kim@x.co'], ana.getToken, []);
  expect(await seenBy(finn)).toEqual(others);
  expect(await seenBy(ana)).toEqual([first, ...others]);
});

// The cases cover a currency with a symbol, one without decimals, and one that is written with its
// code.
it.each([
  ['EUR', '€1,250.00'],
  ['JPY', '¥1,250'],
  ['INR', 'INR 1,250.00'],
])('writes an amount in %s as %s into the status report', async (currency, amount) => {
  const { getToken } = await site()('ana@x.co');
  const [draft] = await listInvoices(getToken, { status: 'draft' });
  // A single line without discount or tax makes the invoice's total equal to the unit price, 1250.
  const line = { description: 'Logo', sku: '', qty: 1, unit_price: 1250, discount_pct: 0, tax_pct: 0 };
  await patchInvoice(draft?.id ?? 0, { currency, lines: [line] }, getToken);
  const report = await fetchAuthedBlob('/invoices/status-report/generate', getToken, {
    method: 'POST',
    body: JSON.stringify({ format: 'pdf', filters: {} }),
  });
  // The spaces and the word after the amount pin down the whole figure, so a longer number that
  // ends in the same digits does not pass.
  expect(await readText(new Uint8Array(await report.arrayBuffer()))).toContain(` ${amount} Due `);
});

it('leaves private invoices out of the finished report for those who may not open them', async () => {
  const signIn = site();
  const ana = await signIn('ana@x.co');
  const finn = await signIn('finance+ana@x.co');
  const [sent] = await listInvoices(ana.getToken, { status: 'sent' });
  // Private with an empty access list, which shuts out the finance account but not the one that
  // sets it.
  await putInvoiceAccess(sent?.id ?? 0, { visibility: 'private', access: [] }, ana.getToken);
  // Reads the same finished report as a given account, both its count in the list and the text of
  // its file.
  async function read({ getToken }: typeof ana) {
    const [report] = await listReadyStatusReports(getToken);
    const file = await downloadReadyStatusReport(report?.id ?? 0, getToken);
    const text = await readText(new Uint8Array(await file.arrayBuffer()));
    return { count: report?.invoice_count ?? 0, isNamed: text.includes(sent?.number ?? '') };
  }
  const whole = await read(ana);
  // Makes sure that the invoice is in the report at all, since its absence for the other account
  // would otherwise mean nothing.
  expect(whole.isNamed).toBe(true);
  // The count drops by one along with the name, so the list does not hint at an invoice that the
  // file leaves out.
  expect(await read(finn)).toEqual({ count: whole.count - 1, isNamed: false });
});

it('lists the bills for a role that may only view them', async () => {
  const signIn = site();
  const ana = await signIn('ana@x.co');
  const bea = await signIn('business+ana@x.co');
  const opened = await getPermissionMatrix(ana.getToken);
  // The Business role is left with this one permission, and the other roles go back as they were
  // opened.
  const edited = opened.map((role) =>
    role.name === 'Business' ? { ...role, permissions: ['view_bills' as const] } : role,
  );
  await savePermissionMatrix(edited, opened, ana.getToken);
  // Viewing alone is enough for the full list: both accounts get the same number of bills.
  expect(await listBills(bea.getToken)).toHaveLength((await listBills(ana.getToken)).length);
});
