/*
 * Checks the sample data for contradictions that its types let through. One test pins each work to
 * a stage and to the sizes of its lists and then compares its money figures, another looks for
 * repeated ids, and the last compares names with the people in the seed. Adding an entry to a list
 * counted here means changing its row too.
 */
import { expect, it } from 'vitest';
import { PLATFORM_SEED as seed } from './seed';

// A list is given as `{ length: n }`, so that `toMatchObject` compares only its size and not its
// entries.
it.each([
  {
    id: 'w-orvik-kit',
    stage: 'request',
    attention: 'attention',
    offer: { status: 'draft', options: { length: 3 } },
    agreements: { length: 2 },
    fulfillmentSteps: { length: 6 },
    purchases: { length: 0 },
    activity: { length: 3 },
    comments: { length: 3 },
    documents: { length: 2 },
  },
  {
    id: 'w-orvik-quote',
    stage: 'agreement',
    attention: 'ai',
    offer: { status: 'approved', options: { length: 1 } },
    agreements: { length: 2 },
    fulfillmentSteps: { length: 4 },
    purchases: { length: 0 },
    activity: { length: 2 },
    comments: { length: 1 },
    documents: { length: 1 },
  },
  {
    id: 'w-acme-consult',
    stage: 'fulfillment',
    attention: 'clear',
    offer: { status: 'approved', options: { length: 1 } },
    agreements: { length: 2 },
    fulfillmentSteps: { length: 4 },
    purchases: { length: 0 },
    activity: { length: 1 },
    comments: { length: 1 },
    documents: { length: 1 },
  },
  {
    id: 'w-summit-ship',
    stage: 'invoice',
    attention: 'attention',
    offer: { status: 'approved', options: { length: 1 } },
    agreements: { length: 1 },
    fulfillmentSteps: { length: 3 },
    purchases: { length: 1 },
    activity: { length: 1 },
    comments: { length: 1 },
    documents: { length: 0 },
  },
  {
    id: 'w-orvik-ar',
    stage: 'payment',
    attention: 'blocked',
    offer: { status: 'approved', options: { length: 0 } },
    agreements: { length: 1 },
    fulfillmentSteps: { length: 1 },
    purchases: { length: 1 },
    activity: { length: 1 },
    comments: { length: 2 },
    documents: { length: 1 },
  },
])('$id is where the story has it, and its sums add up', (expected) => {
  const work = seed.works.find(({ id }) => id === expected.id);
  expect(work).toMatchObject(expected);
  // An unknown id has already failed above, so this only narrows the type.
  if (!work) return;
  const { financials } = work;
  expect(financials.revenue).toBe(work.value);
  expect(financials.expectedProfit).toBe(financials.revenue - financials.supplierCost - financials.otherCosts);
  const first = work.offer.options[0];
  // Only the first option has to add up to the work's value. The payment row has no options, so it
  // skips this sum.
  if (first) expect(first.items.reduce((sum, item) => sum + item.qty * item.customerUnit, 0)).toBe(work.value);
  const margins = [financials, ...work.offer.options].map(({ marginPct }) => marginPct);
  // The work's margin and those of its options may differ by rounding only: 31.2 and 31.3 pass,
  // 31.2 and 31.5 do not.
  expect(Math.max(...margins) - Math.min(...margins)).toBeLessThan(0.2);
});

it('gives every record an id of its own', () => {
  const { works, playbooks } = seed;
  const lists = [seed.companies, seed.contacts, seed.products, seed.attention, seed.notifications, seed.auditLog];
  const inWorks = works.flatMap((work) => [
    work.offer,
    ...work.offer.options,
    ...[work.agreements, work.fulfillmentSteps, work.purchases, work.activity, work.comments, work.documents].flat(),
  ]);
  // All these ids go into one pool, so a contact and a playbook step cannot share one either.
  const ids = [...lists.flat(), ...works, ...inWorks, ...playbooks, ...playbooks.flatMap(({ steps }) => steps)].map(
    ({ id }) => id,
  );
  // Keeps each repeat after the first, so a failure prints the repeated ids: in a, b, a the last
  // one stays, because its index 2 is not its first index 0.
  expect(ids.filter((id, index) => ids.indexOf(id) !== index)).toEqual([]);
});

it('names as actors, owners and approvers only people it knows', () => {
  const people = new Set([...seed.teamMembers, ...seed.contacts].map(({ name }) => name));
  const named = [
    ...seed.companies.map(({ owner }) => owner),
    ...seed.purchaseRequests.map(({ requester }) => requester),
    ...seed.approvalRules.flatMap(({ steps }) => steps.map(({ approverName }) => approverName)),
    ...seed.works.flatMap((work) => [
      work.owner,
      ...work.comments.flatMap(({ author, mentions }) => [author, ...mentions]),
      ...work.activity.map(({ actor }) => actor),
    ]),
  ];
  // The unknown names must match exactly. A misspelt name fails, and so does dropping the last use
  // of one of these three.
  expect(new Set(named.filter((name) => !people.has(name)))).toEqual(new Set(['Plovrin', 'Ops', 'Finance']));
});
