/*
 * Turns each row of the works table into a full work record, with its offer, agreement, steps,
 * financials and payment terms. Amounts come from the milestones or the budget, and costs from the
 * bills table itself, so no bill has to be stored yet. Only the companies must exist. Each work
 * goes into `business.works` and is also returned under its key, as the same object, so a later
 * step that changes one changes both.
 */
import type { Business, Company, Work } from '../../data/business.ts';
import { BILLS } from '../bills.ts';
import { COMPANIES, type CompanyKey } from '../companies.ts';
import { day, dayName, moment } from '../days.ts';
import { mapRows, owned, type Team } from '../team.ts';
import { WORKS, type WorkKey } from '../works.ts';

/**
 * An empty list gives 0, as for a work without bills.
 */
const sum = (amounts: number[]) => amounts.reduce((all, amount) => all + amount, 0);

/** What vendors have billed for a work. */
const costOf = (key: WorkKey) =>
  sum(
    BILLS.filter(({ work, status }) => work === key && status !== 'Voided').flatMap(({ lines }) =>
      lines.map(([, amount]) => amount),
    ),
  );

/**
 * Having milestones is what makes a work count as agreed: its offer is approved and it gets an
 * agreement. Without them the offer is a draft and the list of agreements is empty.
 */
export const addWorks = (business: Business, team: Team, companies: Record<CompanyKey, Company>) =>
  mapRows(WORKS, (row, key) => {
    const { name, milestones, steps = [] } = row;
    const own = owned(business, team, row.owner, row.onlyFor);
    // Voided and rejected milestones don't count towards the value: `letterhead` is worth 1960,
    // not 2600. They do stay in the payment items below.
    const agreed = milestones.filter(([, , status]) => status !== 'voided' && status !== 'rejected');
    // A budget wins over the milestones. A row with neither would have a value of 0, which the
    // margin below is divided by.
    const value = row.budget ?? sum(agreed.map(([, amount]) => amount));
    const supplierCost = costOf(key);
    // Work starts 40 days before the first milestone is due, and at least 5 days ago. `rooms`
    // gives -68 - 40 = -108; `bakery` has no milestones and gives 25 - 40 = -15.
    const start = Math.min((milestones[0]?.[3] ?? 25) - 40, -5);
    const owner = team[row.owner].name;
    // The ids of the offer, agreement and steps are built from the work's own id. The margin is a
    // percentage with one decimal: a value of 3000 and a cost of 1000 give 667 / 10 = 66.7.
    const work: Work = {
      ...own,
      name,
      company_ids: [companies[row.client].id],
      type: row.type,
      stage: row.stage,
      value,
      next_action: row.next,
      due_date: day(row.due),
      start_date: day(start),
      attention: row.attention ?? 'clear',
      skipped_stages: [],
      request: {
        summary: row.summary,
        productsNeeded: [],
        quantity: '',
        budget: `$${value.toLocaleString('en-US')}`,
        targetDelivery: dayName(row.due),
        requirements: [],
        attachments: [],
        customerNotes: '',
        aiUnderstanding: '',
        sources: ['Email'],
      },
      offer: {
        id: `offer-${own.id}`,
        workId: `live-${own.id}`,
        status: milestones.length ? 'approved' : 'draft',
        options: [],
      },
      agreements: milestones.length
        ? [
            {
              id: `ag-${own.id}`,
              type: 'SOW',
              name,
              status: row.stage === 'agreement' ? 'Sent' : 'Signed',
              date: dayName(start),
              source: 'Email',
              amount: value,
            },
          ]
        : [],
      fulfillment_steps: steps.map(([step, status, due], index) => ({
        id: `step-${own.id}-${index}`,
        name: step,
        owner,
        status,
        dueDate: day(due),
        automation: 'Manual',
      })),
      financials: {
        revenue: value,
        supplierCost,
        otherCosts: 0,
        expectedProfit: value - supplierCost,
        marginPct: Math.round((1 - supplierCost / value) * 1000) / 10,
      },
      activity: [
        {
          id: business.nextId(),
          at: moment(start),
          actor: owner,
          label: 'Created',
          visibility: 'internal',
          kind: 'work',
        },
      ],
      payment: {
        kind: 'items',
        pricing: 'fee',
        items: milestones.map(([label, amount, , due, more]) => ({
          label,
          amount,
          billWhen: { type: more?.confirm ? 'confirm' : 'end' },
          endDate: day(due - COMPANIES[row.client].net),
        })),
      },
    };
    business.works.push(work);
    return work;
  });
