import { expect, it } from 'vitest';
import { PLATFORM_SEED as seed } from './seed';

it.each([
  // Columns: id, stage, attention, offer, options, agreements, steps, purchases, activity, comments, documents
  ['w-orvik-kit', 'request', 'attention', 'draft', 3, 2, 6, 0, 3, 3, 2],
  ['w-orvik-quote', 'agreement', 'ai', 'approved', 1, 2, 4, 0, 2, 1, 1],
  ['w-acme-consult', 'fulfillment', 'clear', 'approved', 1, 2, 4, 0, 1, 1, 1],
  ['w-summit-ship', 'invoice', 'attention', 'approved', 1, 1, 3, 1, 1, 1, 0],
  ['w-orvik-ar', 'payment', 'blocked', 'approved', 0, 1, 1, 1, 1, 2, 1],
])('%s is where the story has it, and its sums add up', (id, stage, attention, offer, ...counts) => {
  const work = seed.works.find((each) => each.id === id);
  expect(work).toMatchObject({ stage, attention, offer: { status: offer } });
  if (!work) return;
  const { agreements, fulfillmentSteps, purchases, activity, comments, documents, financials } = work;
  const lists = [work.offer.options, agreements, fulfillmentSteps, purchases, activity, comments, documents];
  expect(lists.map((list) => list.length)).toEqual(counts);

  expect(financials.revenue).toBe(work.value);
  expect(financials.expectedProfit).toBe(financials.revenue - financials.supplierCost - financials.otherCosts);
  const first = work.offer.options[0];
  if (first) expect(first.items.reduce((sum, item) => sum + item.qty * item.customerUnit, 0)).toBe(work.value);
  const margins = [financials, ...work.offer.options].map(({ marginPct }) => marginPct);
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
  const ids = [...lists.flat(), ...works, ...inWorks, ...playbooks, ...playbooks.flatMap(({ steps }) => steps)].map(
    ({ id }) => id,
  );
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
  expect(new Set(named.filter((name) => !people.has(name)))).toEqual(new Set(['Plovrin', 'Ops', 'Finance']));
});
