import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createStandIn } from '../../stand-in/stand-in.ts';
import { requestPurchase } from '../../tests/purchase-request';
import { TEST_ORIGIN, testSession } from '../../tests/session';
import { getMe } from '../auth/me';
import * as bills from '../bills/bill-api';
import { listBills } from '../bills/bill-list';
import * as billRequests from '../bills/bill-request-api';
import { listBillRequests } from '../bills/bill-request-list';
import * as companies from '../companies/company-api';
import { listAllContacts, listCompanies } from '../companies/company-list';
import { saveVendorBillSchedule } from '../companies/vendor-api';
import { listDocuments, listFiles, uploadFile } from '../files/file-api';
import { recordPayment, sendScheduledReminder } from '../invoices/detail/detail-api';
import { createInvoice, sendInvoice } from '../invoices/invoice-api';
import { listInvoices } from '../invoices/invoice-list';
import { invoiceLinesToApi, invoicePayloadToApi } from '../invoices/invoice-payload';
import type { TokenGetter } from '../lib/requests/api';
import { UNREACHABLE } from '../lib/requests/api-error';
import { foundOrganization, patchOrganization } from '../lib/requests/organization-api';
import { duringPress } from '../lib/requests/presses';
import { MAYBE_SAVED } from '../lib/requests/write-once';
import { startNegotiate, uploadNegotiateVersion } from '../negotiation/negotiation-api';
import * as purchases from '../purchasing/purchase-api';
import * as comments from '../records/comments/comment-api';
import { listComments, toPlatformComment } from '../records/comments/comment-list';
import type { PaymentItem } from '../state/payment-plan';
import { decideApproval } from '../team/approval-api';
import { saveApprovalChain } from '../team/approval-chain-api';
import { getApprovalChain } from '../team/approval-chain-list';
import { listApprovals } from '../team/approval-list';
import { listMembers } from '../team/member-list';
import { activateBillingSchedule } from '../work/billing/billing-api';
import { createWork, patchWork } from '../work/work-api';
import { listWorks } from '../work/work-list';
import { markAllNotificationsRead } from './notifications/notification-api';

let getToken: TokenGetter;
let company: number;
let colleague: TokenGetter;
/** What happens to the next request that stores something. With "outage", the read after it fails too. */
let trouble: 'lost' | 'outage' | 500 | null;
/** Runs before the next request that fails with a 500 is answered. */
let meanwhile: () => Promise<unknown>;

beforeEach(async () => {
  const standIn = createStandIn();
  ({ getToken } = await testSession(standIn, 'ana@x.co'));
  colleague = (await testSession(standIn, 'admin+ana@x.co')).getToken;
  trouble = null;
  meanwhile = async () => {};
  let isDown = false;
  vi.stubGlobal('fetch', async (path: string, ask: RequestInit) => {
    const request = new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask);
    // The steps of an upload whose path names 'upload-url' or 'storage' do not count as storing.
    // They pass, and `trouble` waits for the request after them that records the file.
    const stores = request.method !== 'GET' && !/upload-url|storage/.test(path);
    if (!isDown && !(stores && trouble)) return standIn.fetch(request);
    const now = trouble;
    // Cleared before anything else happens, so that one setting breaks one write. After an
    // 'outage' the next request, even a GET, finds isDown set, resets it here and fails without
    // reaching the server.
    [trouble, isDown] = [null, now === 'outage'];
    if (now === 500) {
      // The server never gets the failed request, so nothing of it is stored. `trouble` is already
      // null, so what `meanwhile` writes goes through.
      await meanwhile();
      return Response.json({ detail: 'Out of order.' }, { status: 500 });
    }
    // When the answer is lost the server has done its work, and only the caller does not learn of
    // it.
    if (now) await standIn.fetch(request);
    throw new TypeError('Failed to fetch');
  });
  // Comes after the stub, because this reading needs it too.
  company = await idOf(listCompanies(getToken, 'supplier'));
});
afterEach(() => void vi.unstubAllGlobals());

/**
 * Throws if no row fits, so that a test cannot go on with an undefined id.
 */
async function idOf<Row extends { id: unknown }>(rows: Promise<Row[]>, isIt = (_: Row) => true): Promise<Row['id']> {
  const row = (await rows).find(isIt);
  if (!row) throw new Error('The demo data has no such record');
  return row.id;
}

/**
 * The fixed lastModified makes two files of the same name equal in all their details, which the
 * tests with an older, equal document need.
 */
const pdf = (name: string) => new File(['%PDF'], name, { type: 'application/pdf', lastModified: 1 });
const upload = (name: string) =>
  uploadFile(pdf(name), { purpose: 'contract', subjectType: 'company', subjectId: company }, getToken);
/**
 * The price tells two drafts apart: 2 signs at 40 come to 80, at 900 to 1,800 and at 9,000 to
 * 18,000.
 */
async function newInvoice(as = getToken, unitPrice = 40) {
  const companyId = await idOf(listCompanies(getToken, 'customer'));
  const lines = invoiceLinesToApi([{ sku: '', description: 'Signs', qty: 2, unitPrice }], true, 0);
  const texts = { terms: 'net_30', currency: 'USD', customerPo: '', dueDate: null, notes: '' };
  const links = { showStripeLink: true, showQuickBooksLink: true };
  return createInvoice(invoicePayloadToApi({ companyId, lines, billDiscountPct: 0, ...texts, ...links }), as);
}
const files = () => listFiles('company', company, getToken);

describe.each<[string, () => Promise<{ id: number }>, () => Promise<{ id: number }[]>]>([
  [
    'comment',
    () => comments.addComment('company', company, 'Called them.', getToken),
    () => listComments('company', company, getToken),
  ],
  [
    'contact',
    () => companies.createContact(company, { name: 'Ida', email: 'ida@x.co' }, getToken),
    () => companies.listContacts(company, getToken),
  ],
  [
    'company',
    () => companies.createCompany({ name: ' Fern ', type: 'customer' }, getToken),
    () => listCompanies(getToken),
  ],
  ['invoice', () => newInvoice(), () => listInvoices(getToken)],
  ['document', () => upload('Terms.pdf'), files],
  ['sensitive document', () => upload('W-9.pdf'), files],
  ['library document', () => uploadFile(pdf('A.pdf'), { purpose: 'library' }, getToken), () => listDocuments(getToken)],
  ['organization', () => foundOrganization('Fern', getToken), async () => (await getMe(getToken)).organizations],
  [
    'request for a bill',
    () => billRequests.createOwnBillRequest({ company_id: company }, getToken),
    () => listBillRequests(getToken),
  ],
])('a new %s beside an older, equal one', (_, create, list) => {
  // The ids from before the tested write. What `added` returns is therefore new, however much it
  // equals an older record.
  let before: number[];
  const added = async () => (await list()).map(({ id }) => id).filter((id) => !before.includes(id));
  // Stores the older twin while `trouble` is still null. Code that looked for a record with the
  // same content could take this one for the new one.
  beforeEach(async () => {
    await create();
    before = (await list()).map(({ id }) => id);
  });

  it('counts as stored when only the answer was lost', async () => {
    trouble = 'lost';
    // The write must succeed with the id of the one new record. A blind repeat would add two ids,
    // and a mix-up with the twin would return an id that is not among the added ones.
    const { id } = await create();
    expect(await added()).toEqual([id]);
  });

  it.each([
    ['a 500 that stored nothing', 500, 'Out of order.'],
    ['a lost answer and a failed reload', 'outage', UNREACHABLE],
  ] as const)('shows the error after %s, and is there once after the next press', async (_, what, error) => {
    // Both presses get the same object, so the second counts as a repeat of the first. After the
    // 500 it has to store the record; after the outage it has to find the one already stored.
    // Either way exactly one is added.
    const form = {};
    trouble = what;
    await expect(duringPress(form, create)).rejects.toThrow(error);
    const { id } = await duringPress(form, create);
    expect(await added()).toEqual([id]);
  });
});

const bill = (status: string) => idOf(listBills(getToken), (row) => row.status === status);
const MESSAGE = { note: '', to: '', cc: '', copy_self: false, subject: '', message: 'Why?' };
async function comment() {
  const row = await comments.addComment('company', company, 'Old', getToken);
  toPlatformComment(row);
  return row.id;
}

/**
 * Each entry looks up its record and then writes. The lookups are GET requests, so `trouble` stays
 * for the write. An entry runs twice in its test, so it must still be possible after the failed
 * first run.
 */
const CHANGES: Record<string, () => Promise<unknown>> = {
  'changing a company': () => companies.patchCompany(company, { name: 'Fern', website: '' }, getToken),
  'changing a contact': async () =>
    companies.patchContact(await idOf(listAllContacts(getToken)), { phone: '1' }, getToken),
  'sharing a company': async () => {
    const members = await listMembers(getToken);
    const access = members.slice(1).map(({ id }) => ({ userId: String(id), name: '', role: 'Access' as const }));
    const ownerUserIds = [String((await getMe(getToken)).user.id)];
    return companies.putCompanyAccess(company, { visibility: 'private', access, ownerUserIds }, getToken);
  },
  'a monthly reminder': () => saveVendorBillSchedule(company, { active: true, day_of_month: 27 }, getToken),
  'changing the organization': () => patchOrganization({ city: 'Bath' }, getToken),
  'changing a project': async () => patchWork(await idOf(listWorks(getToken)), { name: 'Fern' }, getToken),
  'a decision': async () =>
    decideApproval(await idOf(listApprovals(getToken), (row) => row.can_decide), { decision: 'approved' }, getToken),
  'a chain of approvers': async () => {
    // Flips `enabled`, so the saved chain differs from the stored one. The 500 stores nothing, so
    // the second run reads the same rule and flips it the same way.
    const rule = await getApprovalChain('invoice', getToken);
    return saveApprovalChain('invoice', { ...rule, enabled: !rule.enabled }, getToken);
  },
  'paying a bill': async () => {
    const id = await idOf(listBills(getToken), (row) => row.status === 'Ready to Pay' && !!row.payouts_ready);
    return bills.startBillPayment(id, getToken);
  },
  'asking for changes to a bill': async () => bills.requestBillChanges(await bill('Ready to Pay'), MESSAGE, getToken),
  'deleting a bill': async () => bills.deleteBill(await bill('Ready to Pay'), getToken),
  'approving a purchase': async () => {
    const id = await idOf(purchases.listPurchaseRequests(getToken), (row) => row.approval_status === 'Pending');
    return purchases.purchaseRequestAction(id, 'approve', getToken);
  },
  'editing a comment': () => comments.editComment(ownComment, 'New', getToken),
  'deleting a comment': () => comments.deleteComment(ownComment, getToken),
  '"Mark all read"': () => markAllNotificationsRead(getToken),
};
/**
 * Set by the test before a change runs; the entries above read it only when they are called.
 */
let ownComment: number;

it.each(Object.entries(CHANGES))('%s fails after a 500, and is done after a lost answer', async (_, change) => {
  // These two store something themselves, so they have to come before `trouble` is set, or they
  // would use it up.
  ownComment = await comment();
  await requestPurchase(getToken);
  trouble = 500;
  await expect(change()).rejects.toThrow('Out of order.');
  trouble = 'lost';
  await change();
  // Shows that a storing request really went out: without one, `trouble` would still be 'lost' and
  // the test would have proved nothing.
  expect(trouble).toBeNull();
});

async function openInvoice() {
  const invoice = (await listInvoices(getToken)).find(({ status }) => status === 'sent');
  if (!invoice) throw new Error('The demo data has no open invoice');
  return invoice;
}
const pay = async (confirmed: boolean, as: TokenGetter) =>
  recordPayment(await openInvoice(), { amount: 7, reference: '', confirmed }, as);
const mail = (to: string) => ({ recipients: [to], subject: 'Your invoice', message: '' });
/**
 * Ids of the document under review and of the planned project. The test fills them in before the
 * rows of the table use them.
 */
let [reviewed, planned] = [0, 0];
const uploadVersion = (name: string, as: TokenGetter) => uploadNegotiateVersion(reviewed, pdf(name), as);

// First one's own write, then the colleague's. Most pairs differ in a detail, such as the price or
// the recipient. The two comments are equal to the word, so only their author tells them apart.
it.each<[string, (as: TokenGetter) => Promise<unknown>, (as: TokenGetter) => Promise<unknown>]>([
  ['payment', (as) => pay(true, as), (as) => pay(false, as)],
  ['draft', (as) => newInvoice(as, 900), (as) => newInvoice(as, 9000)],
  [
    'reminder',
    async (as) => sendScheduledReminder((await openInvoice()).id, mail('ida@x.co'), as),
    async (as) => sendInvoice((await openInvoice()).id, { ...mail('bo@x.co'), send_me_a_copy: false }, as),
  ],
  ['marked-up version', (as) => uploadVersion('Ours.pdf', as), (as) => uploadVersion('Theirs.pdf', as)],
  [
    'comment',
    (as) => comments.addComment('company', company, 'Agreed.', as),
    (as) => comments.addComment('company', company, 'Agreed.', as),
  ],
  [
    'billing plan',
    (as) => activateBillingSchedule(planned, as, { ask_for_approval: true }),
    (as) => activateBillingSchedule(planned, as, { ask_for_approval: false }),
  ],
])('a colleague’s %s does not stand in for one’s own that failed', async (_, own, other) => {
  const items: PaymentItem[] = [{ label: 'Care', amount: 90, billWhen: { type: 'calendar' } }];
  const company_id = await idOf(listCompanies(getToken, 'customer'));
  planned = (await createWork({ name: 'Signs', company_id, payment: { kind: 'items', items } }, getToken)).id;
  reviewed = (await upload('Terms.pdf')).id;
  const request = { email: 'ida@x.co', name: 'Ida', message: '', subject: '', notify: false };
  await startNegotiate(reviewed, request, getToken);
  // The colleague's write lands after one's own has failed and before the 500 is answered. A look
  // at the server afterwards finds a fresh record that resembles the missing one.
  meanwhile = () => other(colleague);
  trouble = 500;
  // Taking the colleague's record for one's own would make the call succeed. It has to fail
  // instead, with the message that leaves open whether the write was saved.
  await expect(own(getToken)).rejects.toThrow(MAYBE_SAVED);
});
