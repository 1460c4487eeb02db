/*
 * Shows, creates and changes works, and shares the lookups that other routes need. The records
 * helper supplies the common routes and functions, and show builds the answer from the work and
 * the purchases, files and comments linked to it. Creating and changing both go through change,
 * which reads the body, checks the companies and the owner and then writes to the work. Creating
 * passes it a blank work that joins the stored list after these checks.
 */
import type { ApiWork } from '../../../src/work/work-list.ts';
import { commentsOn, nameOf, type Work } from '../../data/business.ts';
import { demand } from '../../data/rights.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { mayDelete, maySee } from '../../files/access.ts';
import { filesOf } from '../../files/store.ts';
import { invalid } from '../../routing/answers.ts';
import { readChanges } from '../../routing/changes.ts';
import { type Call, records } from '../../routing/records.ts';

const { routes, find, listed, answer } = records<Work, ApiWork>({
  path: '/works',
  noun: 'work',
  all: ({ works }) => works,
  see: 'view_works',
  manage: 'manage_works',
  // Taking these fields out of the row keeps the spread below from sending them as they are
  // stored. The answer has the names and ids derived from the owners and companies.
  show(c, { owners, guests, visibility, company_ids, ...row }) {
    const business = businessOf(c.var.organization);
    const companies = business.companies.filter(({ id }) => company_ids.includes(id));
    // Each file has its own access check, so a person who may see the work still gets just the
    // documents open to them.
    const files = filesOf(business, 'work', row.id).filter((file) => maySee(c, file));
    return {
      ...row,
      company_id: company_ids[0] ?? null,
      company_name: nameOf(companies, company_ids[0]) || null,
      companies: companies.map(({ id, name, type }) => ({ id, name, type })),
      owner: owners[0]?.name ?? null,
      purchases: business.purchaseOrders
        .filter(({ work_id }) => work_id === row.id)
        .map(({ id, supplier_id, number, items, cost, status, delivery_date }) => ({
          id,
          supplier_id,
          supplier_name: nameOf(business.companies, supplier_id),
          po_number: number,
          description: items,
          cost,
          status,
          expected_delivery: delivery_date,
        })),
      documents: files.map((file) => ({
        id: file.id,
        company_id: null,
        name: file.filename,
        date: file.created_at,
        shared_with: [],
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

/** The member with the id that a field of the body gives, if it gives one. */
export function memberOf(c: Call, id: number | null | undefined, field: string) {
  // A missing, null or zero id means that nobody was chosen, which is no error. Any other id has
  // to belong to a member.
  if (!id) return undefined;
  return (
    [...c.var.organization.members.keys()].find((one) => one.id === id) ?? invalid(field, 'This person is not a member')
  );
}

/** Writes the fields of the request's body into a work. */
async function change(c: Call, work: Work) {
  // The two single ids are split off because a work stores lists; they are merged into those lists
  // below.
  const { company_id, owner_user_id, ...changes } = await readChanges<
    Work & { company_id: number; owner_user_id: number }
  >(c, {
    name: 'string',
    type: 'string',
    stage: 'string',
    value: 'number',
    next_action: 'string',
    attention: 'string',
    due_date: 'date',
    start_date: 'date',
    skipped_stages: 'list',
    fulfillment_steps: 'list',
    payment: 'object',
    ask_for_approval: 'boolean',
    request: 'object',
    offer: 'object',
    agreements: 'list',
    financials: 'object',
    company_ids: 'list',
    company_id: 'id',
    owner_user_id: 'id',
  });
  if (company_id !== undefined) {
    // The company given by company_id goes first, because show treats the first id as the main
    // company. With company_id 7 and company_ids 3 and 7 the result is 7, 3. Sent alone,
    // company_id replaces the whole list, and an empty one clears it.
    changes.company_ids = [...new Set([...(company_id ? [company_id] : []), ...(changes.company_ids ?? [])])];
  }
  const { companies } = businessOf(c.var.organization);
  // Runs after the merge, so it covers company_id as well as the list.
  if (changes.company_ids?.some((linked) => !companies.some(({ id }) => id === linked))) {
    invalid('company_ids', 'This company does not exist any more');
  }
  const owner = memberOf(c, owner_user_id, 'owner_user_id');
  // Replaces the first owner, whose name the answer shows, and keeps the rest. The Set prevents
  // repeats: if Ana and Finn own the work and Finn is chosen, Finn alone remains.
  if (owner) work.owners = [...new Set([owner, ...work.owners.slice(1)])];
  // The checks are done by now, so a refused request has changed nothing. The object that was
  // passed in is changed and returned, which for a stored work is the save itself.
  return Object.assign(work, changes);
}

/**
 * Fills in the fields that a request may leave out, with the caller as the owner. The work is not
 * stored yet. Its id also goes into the offer, so work 12 gets offer-12 and live-12.
 */
function blankWork(c: Call): Work {
  const { nextId } = businessOf(c.var.organization);
  const id = nextId();
  return {
    id,
    owners: [c.var.person],
    guests: [],
    visibility: 'public',
    company_ids: [],
    name: '',
    type: 'project',
    stage: 'request',
    value: 0,
    next_action: '',
    attention: 'clear',
    due_date: null,
    skipped_stages: [],
    agreements: [],
    fulfillment_steps: [],
    payment: null,
    request: {
      summary: '',
      quantity: '',
      budget: '',
      targetDelivery: '',
      customerNotes: '',
      aiUnderstanding: '',
      productsNeeded: [],
      requirements: [],
      attachments: [],
      sources: [],
    },
    offer: { id: `offer-${id}`, workId: `live-${id}`, status: 'draft', options: [] },
    financials: { revenue: 0, supplierCost: 0, otherCosts: 0, expectedProfit: 0, marginPct: 0 },
    activity: [
      {
        id: nextId(),
        at: new Date().toISOString(),
        actor: c.var.person.name,
        label: 'Created',
        visibility: 'internal',
        kind: 'work',
      },
    ],
  };
}

export const works = routes
  .post('/works', async (c) => {
    demand(c, 'manage_works', 'create works');
    const work = await change(c, blankWork(c));
    // The blank work has an empty name, so this refuses a request that gives none. It stands
    // before the push, which keeps nameless works out of the list.
    if (!work.name) invalid('name', 'Field required');
    businessOf(c.var.organization).works.push(work);
    return c.json(answer(c, work), 201);
  })
  .patch('/works/:id{\\d+}', async (c) => {
    const work = find(c);
    demand(c, 'manage_works', 'change works');
    return c.json(answer(c, await change(c, work)));
  });
