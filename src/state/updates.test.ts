/*
 * Runs the local updates on a frozen copy of the sample data and checks what they return. An
 * update takes the whole data and gives back new data, so a test chains updates by storing the
 * result in `data`, which is reset before each test. New works, companies, notices and audit
 * entries are expected at the front of their lists, which is why so many checks look at index 0,
 * and new contacts at the end.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { pickApprovalPolicy, requestOfferApproval, submitPurchaseRequest } from './approval-updates';
import type { PlatformCompany } from './company';
import type { ApprovalRule, PlatformData } from './data';
import { PLATFORM_SEED } from './sample/seed';
import { addCompany, addContact, appendAudit, dropAttention, pushNotification, updateWork } from './updates';
import type { PlatformWork } from './work';
import { addWork, createWorkRecord, shareOffer, workPartyLabel } from './work-updates';

/**
 * Freezes a value and everything in it, since `Object.freeze` covers one level only. The
 * `isFrozen` check skips what is already done, which also ends a cycle. Writing to a frozen object
 * throws in module code, because that is strict.
 */
const freeze = <T>(value: T): T => {
  if (value && typeof value === 'object' && !Object.isFrozen(value))
    Object.values(Object.freeze(value)).forEach(freeze);
  return value;
};

/** The data is frozen, so that an update that mutates its input fails. */
const start: PlatformData = freeze(structuredClone(PLATFORM_SEED));
/**
 * The tests look for this work at index 0 of `works`, so it has to be the first one. The cast
 * rules out undefined for the type checker only.
 */
const [work] = start.works as [PlatformWork];
const [company] = start.companies.filter(({ id }) => id === work.companyId) as [PlatformCompany];
const nameOf = (memberId: string) => start.teamMembers.find(({ id }) => id === memberId)?.name;

let data: PlatformData;
beforeEach(() => {
  // Assigning the same object again is enough, because a frozen start cannot have been changed by
  // an earlier test.
  data = start;
});

/**
 * `changes` is spread last, so it can override any default, such as `enabled`.
 */
const rule = (id: string, objectType: string, conditionLabel: string, changes: Partial<ApprovalRule> = {}) => ({
  id,
  name: `Rule ${id}`,
  objectType,
  conditionLabel,
  steps: [{ approverName: `Approver ${id}`, required: true }],
  enabled: true,
  ...changes,
});

it('keeps the newest 200 audit entries and 100 notices', () => {
  // Runs once more than the audit log holds, so entry 1 must drop out. Only the last notice is
  // marked read, which shows that a given `read` replaces the default false.
  for (let index = 1; index <= 201; index++) {
    data = appendAudit(data, { action: `${index}`, objectType: 'work', objectLabel: '', source: 'user' });
    data = pushNotification(data, { kind: 'mention', title: `${index}`, body: '', read: index === 201 });
  }
  // Newest first: index 0 gives 201 and index 199 gives 2.
  expect(data.auditLog.map(({ action }) => action)).toEqual(
    Array.from({ length: 200 }, (_, index) => `${201 - index}`),
  );
  expect(data.notifications).toHaveLength(100);
  expect(data.notifications[0]).toMatchObject({ title: '201', read: true, at: 'Just now' });
});

it('changes nothing but the record it is about', () => {
  const renamed = updateWork(data, work.id, (current) => ({ ...current, name: 'New name' }));
  expect(renamed.works[0]).toEqual({ ...work, name: 'New name' });
  // Compares by identity: the other works must be the same objects, not equal copies. `slice(1)`
  // shifts the list, hence `index + 1`.
  expect(renamed.works.slice(1).every((other, index) => other === data.works[index + 1])).toBe(true);
  // Compares contents, as `works` is a new array even if no id matches.
  expect(updateWork(data, 'nothing', () => work).works).toEqual(data.works);
  expect(dropAttention(data, ({ workId }) => workId === work.id).attention).toEqual(
    data.attention.filter(({ workId }) => workId !== work.id),
  );
});

it('adds a company first and its contact last', () => {
  const added = addCompany(data, {
    name: 'Lumo',
    type: 'customer',
    website: 'lumo.co',
    visibility: 'public',
    access: [],
  });
  expect(added.data.companies[0]).toBe(added.company);
  // A public company stores no access list, even if an empty one is passed.
  expect(added.company).toMatchObject({ industry: '—', insights: ['Website: lumo.co'], access: undefined });
  data = addContact(added.data, { companyId: added.company.id, name: 'Ira', email: 'ira@lumo.co', role: 'Billing' });
  expect(data.contacts.at(-1)).toMatchObject({ name: 'Ira', companyId: added.company.id });
  // Each entry is put in front, so the later action comes first.
  expect(data.auditLog.slice(0, 2).map(({ action }) => action)).toEqual(['Contact added', 'Company created']);
});

describe('new work', () => {
  it('counts at its companies and tells its owner', () => {
    const quote = createWorkRecord({
      name: 'Mugs',
      companyId: company.id,
      companyName: company.name,
      type: 'order',
      stage: 'offer',
      owner: 'Ana',
      value: 500,
      collaborators: ['Ben', 'Cleo'],
    });
    expect(quote.activity[0]).toMatchObject({ label: 'Quote created', detail: 'Collaborators: Ben, Cleo' });
    data = addWork(data, quote);
    expect(data.works[0]).toBe(quote);
    // `company` was read from the start data, so it still holds the count from before.
    expect(data.companies.find(({ id }) => id === company.id)?.openWork).toBe(company.openWork + 1);
    expect(data.notifications[0]).toMatchObject({ title: 'Quote: Mugs', body: `Ana · ${company.name}` });
    expect(data.attention[0]).toMatchObject({ workId: quote.id, primaryAction: 'Build offer options' });
  });

  // A work's own company name beats the list, and blank names in the list leave no stray comma.
  it.each([
    [' Orvik ', ['Other'], 'Orvik'],
    [' ', ['Lumo', ' ', 'Orvik'], 'Lumo, Orvik'],
    ['', [], 'Stand-alone'],
  ])('of "%s" with %j is for %s', (companyName, names, label) => {
    const companies = names.map((name) => ({ id: name, name, type: 'customer' as const }));
    expect(workPartyLabel({ companyName, companies })).toBe(label);
  });
});

describe('an offer', () => {
  const approve = { approverName: 'Ana', required: true };

  // No steps and an empty list differ: undefined falls back to the matching rule, while `[]`
  // passes over that same rule and goes to member `tm-2`.
  it.each([
    ['the people given', [approve], [], 'Ana'],
    ['the rule', undefined, [rule('a', 'offer', 'Default')], 'Approver a'],
    ['the account manager when an empty list is given', [], [rule('a', 'offer', 'Default')], nameOf('tm-2')],
  ])('is approved by %s', (_, steps, approvalRules, name) => {
    data = requestOfferApproval({ ...data, approvalRules }, work.id, steps);
    expect(data.approvals[0]).toMatchObject({ objectType: 'offer', workId: work.id, status: 'pending' });
    expect(data.approvals[0]?.steps.map(({ approverName }) => approverName)).toEqual([name]);
    expect(data.works[0]).toMatchObject({ offer: { status: 'pending_approval' }, attention: 'attention' });
    expect(data.notifications[0]?.approvalId).toBe(data.approvals[0]?.id);
  });

  it('is shared with the customer', () => {
    data = shareOffer(data, work.id, 'Ira');
    expect(data.works[0]?.offer.status).toBe('shared');
    expect(data.works[0]?.activity[0]).toMatchObject({ detail: 'Sent to Ira', visibility: 'customer' });
  });

  it('of a work that is gone changes nothing', () => {
    // `toBe` demands the same object back, so no audit entry or notice may be added either.
    expect(requestOfferApproval(data, 'nothing')).toBe(data);
    expect(shareOffer(data, 'nothing')).toBe(data);
  });
});

describe('a purchase request', () => {
  const small = rule('small', 'purchase_request', 'If above $1,000');
  const always = rule('always', 'purchase_request', 'Every request');
  const large = rule('large', 'purchase_request', 'If above $10,000');

  // The first rule in the list does not simply win. 10,000 is not above $10,000, so the large rule
  // is out and the one for every request beats the small one; at 10,001 the large rule beats both.
  // A disabled rule is passed over, a rule for offers does not count, and a default beats a rule
  // for every request listed before it.
  it.each([
    [10_000, [small, large, always], 'Rule always policy'],
    [10_001, [small, large, always], 'rule large policy'],
    [10_001, [small, { ...large, enabled: false }], 'Rule small policy'],
    [undefined, [rule('other', 'offer', 'Default')], 'team policy'],
    [5, [always, rule('plain', 'purchase_request', 'The DEFAULT')], 'Rule plain policy'],
  ])('of %s goes by one rule', (amount, rules, policyName) => {
    expect(pickApprovalPolicy(rules, 'purchase_request', amount).policyName).toBe(policyName);
  });

  // Returns the result without storing it in `data`, so each call starts from the same data.
  const submit = (estimatedCost: number, approvalRules: ApprovalRule[] = []) =>
    submitPurchaseRequest(
      { ...data, approvalRules },
      {
        requester: 'Ana',
        supplierId: 'co-promo',
        supplierName: 'Promo',
        description: '200 mugs',
        estimatedCost,
        reason: '',
        workId: work.id,
        workName: work.name,
        requiredDate: '—',
      },
      [],
    );

  it('needs approval from $1,000 on, or when a rule names somebody', () => {
    // $999 is below the limit: the request is stored as pending and noted on the work, but no
    // approval or notice is made.
    const free = submit(999);
    expect(free.purchaseRequests[0]).toMatchObject({ description: '200 mugs', approvalStatus: 'Pending' });
    expect(free.works[0]?.activity[0]?.label).toBe('Purchase request submitted');
    expect([free.approvals, free.notifications]).toEqual([data.approvals, data.notifications]);

    // $1,000 itself counts. With no rules given, the approval goes to member `tm-3`.
    expect(submit(1000).approvals[0]).toMatchObject({
      reason: 'Purchase request requires approval',
      steps: [{ approverName: nameOf('tm-3'), role: 'Manager' }],
    });
    // A cost of $5 alone would need no approval. The rule's named approver brings it about, and
    // the rule's condition becomes the reason.
    expect(submit(5, [always]).approvals[0]).toMatchObject({
      reason: 'Every request',
      steps: [{ approverName: 'Approver always' }],
    });
  });
});
