/*
 * Fills the business with what it owes its vendors: purchase orders and requests, then bills,
 * links for requested bills, and recurring bill schedules. Both functions turn rows of the demo
 * tables into records and replace company, work and colleague keys with ids or people, so the
 * companies and works must exist first. `addPurchases` has to run before `addBills`, which looks
 * up a bill's order in `business.purchaseOrders`; in the other order the bills would carry no
 * order id.
 */
import type { BillRequest } from '../../../src/bills/bill-request-list.ts';
import { addBillLink, vendorBanksOf } from '../../data/bill-links.ts';
import { type Business, type Company, contactOf, type Work } from '../../data/business.ts';
import { BILL_REQUESTS, BILL_SCHEDULES, BILLS } from '../bills.ts';
import { COMPANIES, type CompanyKey } from '../companies.ts';
import { day, moment } from '../days.ts';
import { PURCHASE_ORDERS, PURCHASE_REQUESTS } from '../purchases.ts';
import { owned, type Team } from '../team.ts';
import type { WorkKey } from '../works.ts';

type Companies = Record<CompanyKey, Company>;
type Works = Record<WorkKey, Work>;

export function addPurchases(business: Business, team: Team, companies: Companies, works: Works) {
  for (const { vendor, work, delivery, ...order } of PURCHASE_ORDERS) {
    business.purchaseOrders.push({
      ...owned(business, team, 'business'),
      ...order,
      supplier_id: companies[vendor].id,
      work_id: work && works[work].id,
      delivery_date: day(delivery),
    });
  }
  for (const { vendor, work, by, description, cost, reason, needed, status, asked } of PURCHASE_REQUESTS) {
    business.purchaseRequests.push({
      ...owned(business, team, by),
      supplier_id: companies[vendor].id,
      work_id: work && works[work].id,
      requester: team[by].name,
      description,
      estimated_cost: cost,
      reason,
      required_date: day(needed),
      approval_status: status,
      requested_at: moment(-asked),
    });
  }
}

export function addBills(business: Business, team: Team, companies: Companies, works: Works, organizationId: number) {
  const { nextId } = business;
  for (const { vendor, number, status, due, work, approver = 'founder', order, ...row } of BILLS) {
    // A bill arrives its vendor's payment term before it is due, but at the latest one day ago.
    // With a term of 30, due 20 gives day -10, while due 45 would give day 15 and becomes -1.
    const received = moment(Math.min(due - COMPANIES[vendor].net, -1));
    // Keyed by company, so a vendor with several bills still has one entry. The same condition
    // decides `payouts_ready` below; keep the two alike.
    if (vendor !== 'electric') vendorBanksOf(business).set(companies[vendor].id, { last4: '6789' });
    business.bills.push({
      ...owned(business, team, row.owner ?? (vendor === 'moreau' ? 'vendor' : 'finance')),
      number,
      status,
      supplier_id: companies[vendor].id,
      work_id: work && works[work].id,
      related_po_id: business.purchaseOrders.find((one) => order && one.number === order)?.id,
      due_date: day(due),
      paid_on: status === 'Paid' ? day(due) : undefined,
      created_at: received,
      lines: row.lines.map(([description, amount]) => ({ id: nextId(), description, amount })),
      approver: team[approver],
      payouts_ready: vendor !== 'electric',
      payment_expected_on: status === 'Payment Processing' || status === 'Scheduled' ? day(due) : null,
      activity: [
        {
          id: nextId(),
          at: received,
          actor: companies[vendor].name,
          label: 'Bill received',
          visibility: 'internal',
          kind: 'bill_received',
        },
      ],
    });
  }
  for (const { vendor, purpose, work, expired } of BILL_REQUESTS) {
    const request: BillRequest = {
      id: nextId(),
      company_id: companies[vendor].id,
      email: contactOf(business, companies[vendor].id)?.email ?? '',
      purpose,
      work_id: work && works[work].id,
      expired,
    };
    // The link entry takes the request itself, so the object has to exist before its `link` can be
    // filled in.
    request.link = `/bill/${addBillLink(business, organizationId, { request, owner: team.finance, isLogging: false })}`;
    business.billRequests.push(request);
  }
  for (const { vendor, next } of BILL_SCHEDULES) {
    const [year = 0, month = 0, date = 0] = day(next).split('-').map(Number);
    // Every month has a 28th. With 31, the step back into February below would spill over into
    // March.
    const day_of_month = Math.min(date, 28);
    // `Date.UTC` counts months from 0, so `month - 2` is the month before `next`. A next date of
    // 2026-03-31 gives 2026-02-28, and January gives -1, which rolls back to December of the year
    // before.
    const last_sent_on = new Date(Date.UTC(year, month - 2, day_of_month)).toISOString().slice(0, 10);
    business.billSchedules.set(companies[vendor].id, { active: true, day_of_month, last_sent_on });
  }
}
