/*
 * Lets somebody without a sign-in answer a bill request through a link: look at it, attach files,
 * connect a bank and send the bill. findLink turns the token into the organization, link, bill and
 * vendor, and findOpenLink also refuses links that take no more changes. Files wait on the link,
 * and bank details are filed under the link while no vendor is known, so both can arrive before
 * the bill. Submitting creates the vendor and bill if they are missing, or updates the bill under
 * revision, then stores the files and notifies people.
 */
import { Hono } from 'hono';
import type { ApiBillLink } from '../../../src/bill-link/bill-link.ts';
import type { BillExtraction, BillSubmitResult } from '../../../src/bill-link/bill-link-api.ts';
import { formatMoneyExact } from '../../../src/lib/formats/money.ts';
import { addressFieldsOf, billLinksOf, vendorBanksOf } from '../../data/bill-links.ts';
import { type Bill, type Business, type Company, contactOf, notify, sumOf } from '../../data/business.ts';
import { day } from '../../demo-data/days.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { readText } from '../../files/pages.ts';
import { storeFile } from '../../files/store.ts';
import { type Env, invalid, isObject, read, readBody, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { visit } from '../../visits.ts';
import { readUpload } from '../files/uploads.ts';

const PATH = '/bill-links/:token';

const plain = (email: string) => email.trim().toLowerCase();

/** The vendor with this address, if there is just one. A bill can be requested without choosing a vendor. */
function vendorWithEmail({ companies, contacts }: Business, email: string) {
  const named = contacts.filter((contact) => contact.email !== '' && plain(contact.email) === plain(email));
  const ids = named.map(({ company_id }) => company_id);
  // Companies are counted, not contacts: two contacts of one company still give one vendor, while
  // two companies that share the address give none.
  const found = companies.filter(({ id, type }) => type !== 'customer' && ids.includes(id));
  return found.length === 1 ? found[0] : undefined;
}

/** What the token in the path stands for. */
function findLink(c: Call) {
  const token = c.req.param('token') ?? '';
  // `parseInt` stops at the first character that is not a digit, so the organization's id is read
  // from the front of the token: `12-abc` gives 12. The whole token must then be a key among that
  // business's links.
  const organization = c.var.people.organizations.get(Number.parseInt(token, 10));
  const business = organization && businessOf(organization);
  const link = business && billLinksOf(business).get(token);
  if (!link) return refuse(404, 'This link is not valid.');
  const bill = business.bills.find(({ id }) => id === link.billId);
  // The supplier of an existing bill goes before the company named in the request. The address is
  // tried only when neither leads to a company.
  const vendor =
    business.companies.find(({ id }) => id === (bill?.supplier_id ?? link.request.company_id)) ??
    vendorWithEmail(business, link.request.email);
  // A request leaves the list when it is cancelled, and a bill when it is deleted.
  const isCancelled = bill ? bill.status === 'Voided' : !business.billRequests.includes(link.request);
  // The bill stays on the link after sending, so `isRevising` is what opens the link a second
  // time.
  const isSubmitted = bill !== undefined && !link.isRevising;
  return { token, organization, business, link, bill, vendor, isCancelled, isSubmitted };
}
type Found = ReturnType<typeof findLink>;

/**
 * The order of the two checks matters for a voided bill: a link whose bill was sent answers 409,
 * and one that is being revised answers 410.
 */
function findOpenLink(c: Call) {
  const found = findLink(c);
  if (found.isSubmitted) refuse(409, 'This bill has been sent already.');
  if (found.isCancelled || found.link.request.expired) refuse(410, 'This link does not take a bill any more.');
  return found;
}

/**
 * The key is the vendor's id, or the link object itself while no vendor is known.
 */
const bankOf = ({ business, link, vendor }: Found) => vendorBanksOf(business).get(vendor?.id ?? link);
/**
 * addBill calls this before a bill exists, so the number shown on the request is the one the bill
 * gets: request 57 becomes `BILL-57` and stays so.
 */
const numberOf = ({ bill, link }: Found) => bill?.number ?? `BILL-${link.request.id}`;
/**
 * Leaves the bytes out, since this list goes to the browser and into the bill's evidence.
 */
const filesOf = ({ link }: Found) => link.files.map(({ id, filename }) => ({ id, filename }));

function showLink(c: Call) {
  const found = findLink(c);
  const { organization, business, link, bill, vendor } = found;
  // There are three cases: no entry means no bank, an entry without `last4` means the connection
  // was left unfinished, and one with `last4` is ready for payouts. This is why the answer has
  // both `bank_connected` and `payouts_ready`.
  const bank = bankOf(found);
  // Earlier notes and lines are given back only during a revision, to be edited; otherwise both
  // are null.
  const revised = link.isRevising ? bill : undefined;
  return c.json<ApiBillLink>({
    ...addressFieldsOf(vendor ?? {}),
    organization_name: organization.name,
    organization_id: organization.id,
    supplier_name: vendor?.name ?? '',
    contact_name: (vendor && contactOf(business, vendor.id)?.name) ?? null,
    number: numberOf(found),
    payment_terms: vendor?.payment_terms ?? null,
    notes: revised?.notes ?? null,
    lines: revised?.lines.map((line) => ({ description: null, ...line })) ?? null,
    revising: link.isRevising,
    submitted: found.isSubmitted,
    cancelled: found.isCancelled,
    expired: link.request.expired,
    logging: link.isLogging,
    purpose: link.request.purpose,
    payouts_ready: Boolean(bank?.last4),
    bank_connected: bank !== undefined,
    bank: bank?.last4
      ? {
          bank_name: 'Stand-in Bank',
          holder_name: vendor?.name ?? '',
          currency: 'USD',
          status: 'verified',
          last4: bank.last4,
        }
      : null,
    files: filesOf(found),
    bill_id: bill?.id ?? null,
  });
}

/** The bank's own page. It comes back to the bill page with the query that the payment processor would add. */
function bankPage(c: Call) {
  const found = findLink(c);
  const { token, business, link, vendor } = found;
  const back = (bank: string) => new URL(`/bill/${token}?bank=${bank}&next=bill&sig=stand-in`, c.req.url).href;
  const leaveWith = (last4?: string) => {
    vendorBanksOf(business).set(vendor?.id ?? link, { last4 });
    // Bills that the vendor has already sent must follow the bank, because paying refuses a bill
    // whose `payouts_ready` is false.
    for (const bill of business.bills) if (bill.supplier_id === vendor?.id) bill.payouts_ready = Boolean(last4);
    return back('1');
  };
  // Connecting takes the last four characters of a new id, so id 12345 gives 2345. Leaving early
  // stores the earlier `last4` again, which keeps a bank that was to be replaced. Letting the page
  // expire stores nothing.
  const url = visit(c, 'Connect a bank', {
    'Connect the bank': () => leaveWith(`${business.nextId()}`.slice(-4)),
    'Leave without finishing': () => leaveWith(bankOf(found)?.last4),
    'Let this page expire': () => back('refresh'),
  });
  return c.json({ url });
}

/** A bill from somebody who is not in the vendor list adds them to it. */
function addVendor(found: Found, name: string, contactName: string): Company {
  const { business, link } = found;
  const vendor: Company = {
    owners: [link.owner],
    guests: [],
    visibility: 'public',
    id: business.nextId(),
    name,
    type: 'supplier',
  };
  business.companies.push(vendor);
  // The contact gets the address of the request, so a later request to that address can find this
  // vendor without naming a company.
  business.contacts.push({
    name: contactName || name,
    email: link.request.email,
    roles: ['Billing'],
    id: business.nextId(),
    company_id: vendor.id,
  });
  // `found` was built before the vendor existed, so this reads the entry under the link. Filing it
  // under the new id keeps a bank that was connected before the bill was sent.
  const bank = bankOf(found);
  if (bank) vendorBanksOf(business).set(vendor.id, bank);
  return vendor;
}

function addBill(found: Found, vendor: Company): Bill {
  const { business, link, organization } = found;
  // A Map keeps the order of insertion, so this is the member who was added first. The link's
  // owner approves only if there are no members.
  const [founder = link.owner] = organization.members.keys();
  const bill: Bill = {
    id: business.nextId(),
    owners: [link.owner],
    guests: [],
    visibility: 'public',
    approver: founder,
    number: numberOf(found),
    supplier_id: vendor.id,
    work_id: link.request.work_id,
    status: 'Needs Approval',
    description: link.request.purpose,
    created_at: new Date().toISOString(),
    lines: [],
    activity: [],
  };
  business.bills.push(bill);
  // The request must still be in the list, or `indexOf` would give -1 and another one would be
  // removed. findOpenLink ensures this: with no bill, it refuses a link whose request is gone.
  business.billRequests.splice(business.billRequests.indexOf(link.request), 1);
  // From here on findLink finds the bill, so the link counts as submitted and cannot create a
  // second one.
  link.billId = bill.id;
  return bill;
}

async function submit(c: Call) {
  const sent = await read(c, {
    contact_name: 'string',
    company_name: 'string',
    payment_terms: 'string',
    notes: 'string',
  });
  const body = await readBody(c);
  // The link is looked up after the body has arrived, and nothing is awaited from here on. Of two
  // submits at the same moment, the second therefore sees the first one's bill and gets the 409.
  const found = findOpenLink(c);
  const { business, link, organization } = found;
  // Entries that are not objects are dropped. The text `12.50` becomes 12.5, and an amount that is
  // not a number becomes NaN, which fails the check below.
  const lines = (Array.isArray(body.lines) ? body.lines : []).filter(isObject).map(({ description, amount }) => ({
    id: business.nextId(),
    description: `${description}`,
    amount: Number(amount),
  }));
  // The length is tested separately because `every` is true for an empty list.
  if (lines.length === 0 || !lines.every(({ amount }) => amount > 0)) invalid('lines', 'Every line needs an amount');

  const vendor =
    found.vendor ?? addVendor(found, sent.company_name || sent.contact_name || link.request.email, sent.contact_name);
  // This applies to known vendors too, so a bill can update the address on file.
  Object.assign(vendor, addressFieldsOf(body));
  const bill = found.bill ?? addBill(found, vendor);
  const number = numberOf(found);
  Object.assign(bill, { lines, notes: sent.notes, status: 'Needs Approval', revise_link: null });
  // `Net 30` gives `day(30)`. Terms without such a number give `day(0)`.
  bill.due_date = day(Number(/net (\d+)/i.exec(sent.payment_terms)?.[1] ?? 0));
  // For a vendor added above, `found` still has none, so this reads the entry under the link,
  // which addVendor leaves in place.
  bill.payouts_ready = Boolean(bankOf(found)?.last4);
  bill.evidence = filesOf(found);
  // A revision still carries the files of the first version. Skipping the ids already stored keeps
  // them from being filed twice.
  for (const file of link.files.filter(({ id }) => !business.files.some((stored) => stored.id === id))) {
    storeFile(business, {
      ...file,
      purpose: 'library',
      subject_type: 'bill',
      subject_id: bill.id,
      uploaded_by: vendor.name,
    });
  }
  // The label must be chosen before the flag is reset, or a revision would be announced as a new
  // bill. The reset then closes the link again.
  const label = link.isRevising ? 'Bill revised' : 'Bill received';
  link.isRevising = false;
  bill.activity.push({
    id: business.nextId(),
    at: new Date().toISOString(),
    actor: sent.contact_name || vendor.name,
    label,
    via: 'Bill link',
    visibility: 'supplier',
    kind: 'bill_received',
  });
  notify(business, [...bill.owners, bill.approver], {
    kind: 'bill_received',
    title: label,
    body: `${number} from ${vendor.name}`,
    subject_type: 'bill',
    subject_id: bill.id,
  });
  return c.json<BillSubmitResult>({
    number,
    bill_id: bill.id,
    organization_id: organization.id,
    files: filesOf(found),
    owner_email: bill.approver.email,
    self_email: link.request.email,
    supplier_name: vendor.name,
    amount_label: formatMoneyExact(sumOf(lines)),
  });
}

/**
 * A missing id becomes NaN, which equals no file's id, so it ends in the 404 as well.
 */
const fileOf = ({ link }: Found, id?: string) =>
  link.files.find((file) => file.id === Number(id)) ?? refuse(404, 'This file is not attached any more.');

/** The routes behind a bill link. The token is their only credential. */
export const billLinks = new Hono<Env>()
  .get(PATH, showLink)
  .post(PATH, submit)
  .post(`${PATH}/notify`, async (c) => {
    // Uses findLink because the bill has been sent by now, and findOpenLink would refuse it.
    const { bill, organization } = findLink(c);
    if (!bill) return refuse(409, 'Send the bill first.');
    const { to, subject } = await read(c, { to: 'string', subject: 'string' });
    const address = new URL(`/app/money?section=bills&bill=live-${bill.id}&org=${organization.id}`, c.req.url).href;
    for (const one of to.split(',')) c.var.messages.send(one.trim(), subject, address);
    return c.body(null, 204);
  })
  .post(`${PATH}/files`, async (c) => {
    const { link, business } = findOpenLink(c);
    const { content } = await readUpload(c, 'upload');
    // The limit is 10,485,760 bytes, and a file of exactly that size passes.
    if (content.bytes.length > 10 * 1024 * 1024) refuse(413, `${content.filename} is larger than 10 MB.`);
    if (link.files.length >= 8) refuse(409, 'A bill takes 8 files at most.');
    const id = business.nextId();
    link.files.push({ ...content, id });
    return c.json({ id, filename: content.filename }, 201);
  })
  .delete(`${PATH}/files/:id`, (c) => {
    const found = findOpenLink(c);
    // fileOf answers 404 before `splice` runs, so the index is always that of a file on this link.
    found.link.files.splice(found.link.files.indexOf(fileOf(found, c.req.param('id'))), 1);
    return c.body(null, 204);
  })
  .post(`${PATH}/extract`, async (c) => {
    const text = await readText(fileOf(findOpenLink(c), c.req.query('file_id')).bytes);
    // Takes a description, then a colon or spaces, then a dollar amount that ends the line:
    // `Design work: $1,200.00` gives `Design work` and `1,200.00`, still as text. Lines that begin
    // with total or subtotal are skipped, so that sums do not become bill lines.
    const lines = [...text.matchAll(/^(?!(?:sub)?total)(.+?)[:\s]+\$([\d,]+(?:\.\d\d)?)\s*$/gim)];
    return c.json<BillExtraction>({
      lines: lines.map(([, description = '', amount = '']) => ({ description, amount })),
    });
  })
  .post(`${PATH}/bank`, bankPage)
  .post(`${PATH}/bank/replace`, bankPage)
  .post(`${PATH}/bank/sync`, showLink);
