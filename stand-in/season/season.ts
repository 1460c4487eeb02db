import {
  type Bill,
  type Business,
  type Company,
  type Invoice,
  newBusiness,
  notify,
  type Owned,
  sumOf,
  type Work,
} from '../business.ts';
import { kept } from '../kept.ts';
import type { Organization } from '../people.ts';
import { BILL_REQUESTS, BILL_SCHEDULES, BILLS, PURCHASE_ORDERS, PURCHASE_REQUESTS } from './bills.ts';
import { COMPANY_ROWS, type CompanyKey } from './companies.ts';
import { day, moment } from './days.ts';
import { type About, COMMENTS, NOTICES } from './talk.ts';
import { type Colleague, teamOf } from './team.ts';
import { type Milestone, SINGLE_INVOICES, WORK_ROWS, type WorkKey } from './works.ts';

/** Everything that an organization keeps: its season so far, or nothing yet. */
export const businessOf = kept((organization: Organization): Business => {
  const business = newBusiness(organization.name);
  if (organization.established) fill(business, organization);
  return business;
});

const entries = <Key extends string, Row>(table: Record<Key, Row>) => Object.entries(table) as [Key, Row][];
const EVERYBODY: Colleague[] = ['founder', 'admin', 'finance'];
const NUMBERED = ['issued', 'sent', 'partially_paid', 'paid', 'voided'];

/** The tables of the season as records. They name each other by key there and by id here. */
function fill(business: Business, organization: Organization) {
  const { nextId } = business;
  const team = teamOf(organization);
  const owned = (owner: Colleague, onlyFor?: Colleague[]): Owned => ({
    id: nextId(),
    owners: [team[owner]],
    guests: onlyFor?.map((colleague) => team[colleague]).filter((person) => person !== team[owner]) ?? [],
    visibility: onlyFor ? 'private' : 'public',
  });

  const companies = {} as Record<CompanyKey, Company>;
  for (const [key, row] of entries(COMPANY_ROWS)) {
    const { name, type, industry, owner, net, at, address, people, inactive, contractor, onlyFor } = row;
    const [line1, city, state, postal_code] = address;
    const company: Company = {
      ...owned(owner, onlyFor),
      ...{ name, type, industry, website: `https://${at}`, payment_terms: `Net ${net}`, currency: 'USD' },
      ...{ active: !inactive, track_1099: Boolean(contractor) },
      ...{ billing_line1: line1, billing_city: city, billing_state: state, billing_postal_code: postal_code },
      ...{ shipping_line1: line1, shipping_city: city, shipping_state: state, shipping_postal_code: postal_code },
      ...{ billing_country: 'US', shipping_country: 'US' },
    };
    companies[key] = company;
    business.companies.push(company);
    people.forEach(([person, job_title, ...roles], index) => {
      // The vendor among the members is this vendor's own contact, and so sees their bills.
      const email =
        key === 'moreau' && team.vendor !== team.founder ? team.vendor.email : `${person.split(' ')[0]}@${at}`;
      const phone = `(207) 555-0${110 + business.contacts.length}`;
      const contact = { id: nextId(), company_id: company.id, name: person, email: email.toLowerCase() };
      business.contacts.push({ ...contact, phone, job_title, roles, preferred_method: index ? null : 'Email' });
    });
  }

  function bill([label, amount, status, due, more = {}]: Milestone, client: CompanyKey, owner: Owned, work?: Work) {
    const { net } = COMPANY_ROWS[client];
    const issuedOn = due - net;
    const started = Math.min(issuedOn, -3);
    const paid = status === 'paid' ? amount : (more.paid ?? 0);
    const open = ['sent', 'partially_paid'].includes(status);
    const [done, doneAt] =
      status === 'paid' ? ['Paid', due - 2] : NUMBERED.includes(status) ? ['Sent', issuedOn] : ['Edited', started + 1];
    const invoice: Invoice = {
      ...{ ...owner, id: nextId(), status, number: null, terms: `net_${net}`, currency: 'USD', due_date: day(due) },
      company_id: companies[client].id,
      work_id: work?.id ?? null,
      notes: more.note ?? '',
      lines: (more.lines ?? [[label, 1, amount]]).map(([description, qty, unit_price]) => ({
        ...{ id: nextId(), sku: '', description, qty, unit_price, amount: qty * unit_price },
        ...{ discount_pct: 0, tax_pct: 0 },
      })),
      payments: paid
        ? [{ id: nextId(), amount: paid, confirmed: true, needs_refund: false, created_at: moment(due - 2) }]
        : [],
      ...{
        created_at: moment(started),
        updated_at: moment(doneAt),
        last_activity: done,
        last_activity_at: moment(doneAt),
      },
      issued_at: NUMBERED.includes(status) ? moment(issuedOn) : null,
      submitted_at: ['in_review', 'changes_requested'].includes(status) ? moment(-1.4) : null,
      approvedBy: [],
      billing_event_label: work ? label : null,
      billing_event_bill_when: more.confirm ? 'confirm' : null,
      disputed_at: more.disputed ? moment(-3.5) : null,
      dispute_note: more.disputed,
      promise_to_pay_on: more.promised === undefined ? null : day(more.promised),
      next_reminder_on: open ? day(due > 3 ? due - 3 : 4) : null,
      stripe_payment_processing: more.arriving !== undefined,
      stripe_payment_expected_on: more.arriving === undefined ? null : day(more.arriving),
      stripe_payment_expected_by_stripe: more.arriving !== undefined,
    };
    business.invoices.push(invoice);
    return invoice;
  }

  const works = {} as Record<WorkKey, Work>;
  for (const [key, row] of entries(WORK_ROWS)) {
    const { name, type, stage, summary, next, milestones, budget, steps = [], onlyFor } = row;
    const value = milestones.reduce((sum, [, amount, status]) => {
      return ['voided', 'rejected'].includes(status) ? sum : sum + amount;
    }, budget ?? 0);
    const costs = BILLS.filter(({ work, status }) => work === key && status !== 'Voided');
    const supplierCost = costs.reduce((sum, { lines }) => sum + lines.reduce((all, [, amount]) => all + amount, 0), 0);
    const access = owned(row.owner, onlyFor);
    const [first] = milestones;
    const start = first ? Math.min(first[3] - 40, -10) : -5;
    const work: Work = {
      ...access,
      ...{ name, type, stage, value, next_action: next, due_date: day(row.due), start_date: day(start) },
      company_ids: [companies[row.client].id],
      attention: row.attention ?? 'clear',
      skipped_stages: [],
      request: {
        ...{ summary, productsNeeded: [], quantity: '', budget: `$${value.toLocaleString('en-US')}` },
        ...{ targetDelivery: day(row.due), requirements: [], attachments: [], customerNotes: '' },
        ...{ aiUnderstanding: '', sources: ['Email'] },
      },
      offer: {
        id: `offer-${access.id}`,
        workId: `live-${access.id}`,
        status: budget ? 'draft' : 'approved',
        options: [],
      },
      agreements: first
        ? [
            {
              id: `ag-${access.id}`,
              type: 'SOW',
              name,
              status: 'Signed',
              date: day(start),
              source: 'Email',
              amount: value,
            },
          ]
        : [],
      fulfillment_steps: steps.map(([step, status, due], index) => ({
        ...{ id: `step-${access.id}-${index}`, name: step, owner: team[row.owner].name, status, dueDate: day(due) },
        automation: 'Manual',
      })),
      financials: {
        ...{ revenue: value, supplierCost, otherCosts: 0, expectedProfit: value - supplierCost },
        marginPct: value ? Math.round((1 - supplierCost / value) * 1000) / 10 : 0,
      },
      activity: [
        {
          ...{ id: nextId(), at: moment(start), actor: team[row.owner].name, label: 'Work created' },
          ...{ visibility: 'internal', kind: 'created' },
        },
      ],
      documents: [],
      payment: {
        kind: 'items',
        pricing: 'fee',
        items: milestones.map(([label, amount, , due, more]) => ({
          ...{ label, amount, billWhen: { type: more?.confirm ? 'confirm' : 'end' } },
          endDate: day(due - COMPANY_ROWS[row.client].net),
        })),
      },
    };
    works[key] = work;
    business.works.push(work);
    milestones.forEach((milestone, position) => {
      const invoice = bill(milestone, row.client, access, work);
      Object.assign(invoice, { billing_event_position: position, billing_schedule_id: work.id });
    });
  }
  for (const { client, owner, milestone } of SINGLE_INVOICES) bill(milestone, client, owned(owner));
  const issued = business.invoices.filter(({ issued_at }) => issued_at);
  issued.sort((a, b) => (a.issued_at ?? '').localeCompare(b.issued_at ?? ''));
  for (const invoice of issued) invoice.number = `INV-${business.template.next_number++}`;

  for (const { vendor, number, status, items, quantity, cost, delivery, work } of PURCHASE_ORDERS) {
    const place = { supplier_id: companies[vendor].id, work_id: work && works[work].id };
    business.purchaseOrders.push({
      ...{ ...owned('business'), ...place, number, status, items, quantity, cost, delivery_date: day(delivery) },
    });
  }
  for (const row of PURCHASE_REQUESTS) {
    business.purchaseRequests.push({
      ...owned(row.by),
      supplier_id: companies[row.vendor].id,
      work_id: row.work && works[row.work].id,
      requester: team[row.by].name,
      ...{ description: row.description, estimated_cost: row.cost, reason: row.reason, required_date: day(row.needed) },
      ...{ approval_status: row.status, requested_at: moment(-0.02) },
    });
  }

  for (const { vendor, number, status, due, work, lines, approver = 'founder', order } of BILLS) {
    const created = Math.min(due - COMPANY_ROWS[vendor].net, -1);
    const purchase = business.purchaseOrders.find((one) => order && one.number === order);
    const amounts = lines.map(([description, amount]) => ({ id: nextId(), description, amount }));
    const extra = sumOf(amounts) - (purchase?.cost ?? 0);
    const record: Bill = {
      ...owned(vendor === 'moreau' ? 'vendor' : 'finance'),
      ...{ supplier_id: companies[vendor].id, number, status, due_date: day(due), created_at: moment(created) },
      work_id: work && works[work].id,
      related_po_id: purchase?.id,
      match: purchase && {
        ...{
          po_amount: purchase.cost,
          received: purchase.status,
          invoice_amount: sumOf(amounts),
          matches: extra === 0,
        },
        exception_reason: extra ? `$${extra} more than ordered` : null,
      },
      lines: amounts,
      approver: team[approver],
      payouts_ready: vendor !== 'electric',
      payment_expected_on: status === 'Payment Processing' || status === 'Scheduled' ? day(due) : null,
      activity: [
        {
          ...{ id: nextId(), at: moment(created), actor: companies[vendor].name, label: 'Bill received' },
          ...{ visibility: 'internal', kind: 'bill_received' },
        },
      ],
    };
    business.bills.push(record);
  }
  for (const { vendor, purpose, work, expired } of BILL_REQUESTS) {
    const id = nextId();
    const email = business.contacts.find(({ company_id }) => company_id === companies[vendor].id)?.email ?? '';
    const link = `/bill/${crypto.randomUUID()}`;
    business.billRequests.push({
      ...{ id, company_id: companies[vendor].id, email, purpose, work_id: work && works[work].id, expired, link },
    });
  }
  for (const { vendor, next } of BILL_SCHEDULES) {
    const day_of_month = Math.min(Number(day(next).slice(8)), 28);
    const last_sent_on = day(next - 31);
    business.billSchedules.set(companies[vendor].id, { active: true, day_of_month, last_sent_on });
  }

  /** The kind and the id of a record that a comment or a notice names. */
  function subject(about: About) {
    if ('company' in about) return { subject_type: 'company' as const, subject_id: companies[about.company].id };
    if ('work' in about) return { subject_type: 'work' as const, subject_id: works[about.work].id };
    if ('bill' in about) {
      return {
        subject_type: 'bill' as const,
        subject_id: business.bills.find((one) => one.number === about.bill)?.id ?? 0,
      };
    }
    const [work, label] = about.invoice;
    const invoice = business.invoices.find(
      (one) => one.work_id === works[work].id && one.billing_event_label === label,
    );
    return { subject_type: 'invoice' as const, subject_id: invoice?.id ?? 0 };
  }
  for (const { about, at, by, body, to } of COMMENTS) {
    const { subject_type, subject_id } = subject(about);
    if (subject_type === 'invoice') continue;
    business.comments.push({
      ...{ id: nextId(), subject_type, subject_id, author: team[by].name, author_user_id: team[by].id, at: moment(at) },
      ...{ body: to ? `@${team[to].name} ${body}` : body, mentions: to ? [team[to].name] : [] },
    });
  }
  for (const { at, kind, title, body, about, unread, to = EVERYBODY } of NOTICES) {
    const people = to.map((colleague) => team[colleague]);
    notify(business, people, { kind, title, body, ...(about ? subject(about) : { subject_id: null }) }, moment(at));
    for (const notice of business.notices.slice(-new Set(people).size)) notice.read = !unread;
  }

  business.chains = {
    invoice: {
      enabled: true,
      steps: [
        { approver: team.founder, min_amount: 0 },
        { approver: team.finance, min_amount: 5000 },
      ],
    },
    expense_report: { enabled: true, steps: [{ approver: team.founder, min_amount: 0 }] },
  };
  business.templates = [
    { id: nextId(), name: 'Standard invoice', is_default: true, has_draft: false, has_paper: false },
    { id: nextId(), name: 'Monthly care', is_default: false, has_draft: true, has_paper: false },
  ];
  business.statusReports = [
    { id: nextId(), filename: 'open-invoices.pdf', invoice_count: 9, created_at: moment(-1), format: 'pdf' },
    { id: nextId(), filename: 'paid-invoices.pdf', invoice_count: 17, created_at: moment(-4), format: 'pdf' },
  ];
}
