/*
 * Defines how works are listed, shown and changed, and which of them appear as being billed. The
 * records helper receives the rules for works and returns the routes together with functions that
 * find, list and answer with a work, which the two handlers below use. A change is written
 * straight into the stored work, and the answer is built from that same object.
 */
import type { ActiveBillingRow } from '../../src/work/billing-list.ts';
import type { ApiWork } from '../../src/work/work-list.ts';
import { commentsOn, nameOf, type Work } from '../data/business.ts';
import { demand, may } from '../data/rights.ts';
import { businessOf } from '../demo-data/season.ts';
import { mayDelete } from '../files/access.ts';
import { filesOf } from '../files/store.ts';
import { invalid } from '../routing/answers.ts';
import { readChanges } from '../routing/changes.ts';
import { records } from '../routing/records.ts';

const { routes, find, listed, answer } = records<Work, ApiWork>({
  path: '/works',
  noun: 'work',
  all: ({ works }) => works,
  see: 'view_works',
  manage: 'manage_works',
  // The fields named here are taken out of the row, so the spread below does not send them. The
  // answer carries values derived from owners and company_ids instead.
  show(c, { owners, guests, visibility, company_ids, ...row }) {
    const business = businessOf(c.var.organization);
    // The result follows the order of the business's companies, not that of company_ids. The main
    // company is therefore looked up by the first id, not taken from the first element.
    const companies = business.companies.filter(({ id }) => company_ids.includes(id));
    return {
      ...row,
      company_id: company_ids[0] ?? null,
      company_name: nameOf(companies, company_ids[0]),
      companies: companies.map(({ id, name, type }) => ({ id, name, type })),
      owner: owners[0]?.name ?? '',
      purchases: business.purchaseOrders
        .filter(({ work_id }) => work_id === row.id)
        .map(({ id, supplier_id, number, items, cost, status, delivery_date }) => ({
          ...{ id, supplier_id, supplier_name: nameOf(business.companies, supplier_id), po_number: number },
          ...{ description: items, cost, status, expected_delivery: delivery_date },
        })),
      documents: filesOf(business, 'work', row.id).map((file) => ({
        ...{ id: file.id, company_id: null, name: file.filename, date: file.created_at, shared_with: [] },
        type: file.purpose === 'work_contract' ? 'Contract' : 'Attachment',
        signature_status: file.signature_status,
        can_delete: mayDelete(c, file),
      })),
      comments: commentsOn(business, 'work', row.id),
    };
  },
});
export const findWork = find;
export const listedWorks = listed;

/**
 * The id pattern of the change route accepts digits alone, so it can't match the word in the
 * active-billing path.
 */
export const works = routes
  .get('/works/active-billing', (c) => {
    // The workspace requests this for everybody, so a person without the right gets an empty list instead of a 403.
    const visible = may(c, 'view_works') ? listed(c) : [];
    const { companies, invoices } = businessOf(c.var.organization);
    // One scheduled invoice is enough for a work to be listed.
    const billed = visible.filter(({ id }) => invoices.some((row) => row.work_id === id && row.status === 'scheduled'));
    return c.json(
      billed.map(
        ({ id, name, company_ids, payment }): ActiveBillingRow => ({
          ...{ id, work_id: id, work_name: name, company_name: nameOf(companies, company_ids[0]) },
          fees: payment?.kind === 'items' ? payment.items : [],
        }),
      ),
    );
  })
  .patch('/works/:id{\\d+}', async (c) => {
    const work = find(c);
    demand(c, 'manage_works', 'change works');
    // These two fields are split off because a work stores lists of companies and owners. Left in
    // the changes, they would be written to the work as extra fields.
    const { company_id, owner_user_id, ...changes } = await readChanges<
      Work & { company_id: number; owner_user_id: number }
    >(c, {
      ...{ name: 'string', type: 'string', stage: 'string', value: 'number', next_action: 'string' },
      ...{ due_date: 'string', start_date: 'string', skipped_stages: 'list', fulfillment_steps: 'list' },
      ...{ payment: 'object', ask_for_approval: 'boolean', request: 'object', offer: 'object', agreements: 'list' },
      ...{ financials: 'object', company_ids: 'list', company_id: 'id', owner_user_id: 'id' },
    });
    const owner = [...c.var.organization.members.keys()].find(({ id }) => id === owner_user_id);
    // An id that matches no member is refused before anything is written. A missing or empty id
    // leaves the owners alone.
    if (owner_user_id && !owner) invalid('owner_user_id', 'This person is not a member');
    if (owner) work.owners = [owner];
    // Leaving the field out keeps the companies, while an empty value clears them. If the body
    // also has company_ids, that list wins, because it is assigned afterwards.
    if (company_id !== undefined) work.company_ids = company_id ? [company_id] : [];
    return c.json(answer(c, Object.assign(work, changes)));
  });
