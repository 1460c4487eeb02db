import { expect, it } from 'vitest';
import { type ContractDraft, emptyProposedInvoice, type ProposedInvoice } from '../../contracts/contract-draft';
import { paymentPlanFromProposedInvoices } from '../../contracts/proposed-plan';
import { sampleWorkspace } from '../../sample-ledger/sample-workspace';
import type { CompanyType } from '../../state/company';
import { agreementOf } from './agreement';
import { blankForm, type CompanyForm, filledFromContract, withContract, withRoleFlipped } from './company-form';
import { firstObstacle, inputOf } from './company-input';
import { addPlanBlock, editBlocks, inMoney, NO_PLAN, showBlocks, tickBlock, withDefaultEstimates } from './plan-blocks';
import { addSampleCompany } from './sample-company';

const block = (label: string, more?: Partial<ProposedInvoice>) => emptyProposedInvoice({ label, amount: 100, ...more });
const planOf = (...blocks: ProposedInvoice[]) => showBlocks({ ...NO_PLAN, projectManagerId: '7' }, 'milestone', blocks);
const formOf = (type: CompanyType, more?: Partial<CompanyForm>) => ({ ...blankForm(type), name: 'Ona', ...more });
const mail = { name: '', email: 'ap@ona.example', phone: '', jobTitle: '' };
const endless = block('Care', { billWhen: { type: 'calendar', dayOfMonth: 1 }, hasEndDate: true });

it.each<[string, CompanyForm]>([
  ['Add an end date for each', formOf('customer', { plan: showBlocks(NO_PLAN, 'recurring', [endless]) })],
  ['milestone progress follow-ups', formOf('customer', { plan: { ...planOf(block('A')), projectManagerId: '' } })],
  ['for bill confirmations', formOf('both', { plan: showBlocks(NO_PLAN, 'commission', [block('A')]) })],
  ['No estimated time for Milestone.', formOf('customer', { plan: planOf(block(' ')) })],
  [
    '4 milestones have no estimated time (A, B, C…)',
    formOf('both', { plan: planOf(...[...'ABCD'].map((a) => block(a))) }),
  ],
  [
    'A needs an amount',
    formOf('customer', { plan: withDefaultEstimates(planOf(block('A', { amount: 0 }), block('B'))) }),
  ],
  ['The monthly reminder is sent there', formOf('supplier', { monthlyBill: true })],
  ['email to invite them', formOf('both', { inviteLogin: true })],
  ['Choose a login role', formOf('both', { inviteLogin: true, contact: mail })],
])('stops at "%s"', (text, form) => {
  expect(Object.values(firstObstacle(form, true) ?? {}).join()).toContain(text);
});

it("asks for no estimate where the contract names the date, and bills on each payment's own", () => {
  const plan = planOf(...['January 15, 2031', 'March 31, 2031'].map((dueHint) => block(dueHint, { dueHint })));
  const form = formOf('customer', { plan });
  expect(firstObstacle(form, true)).toBeUndefined();
  const { items } = paymentPlanFromProposedInvoices(inputOf(form, '1', []).invoices ?? []);
  expect(items.map(({ endDate }) => endDate)).toEqual(['2031-01-15', '2031-03-31']);
});

it("makes a client's project worth what is ticked and billed once", () => {
  const monthly = block('Care', { billWhen: { type: 'calendar', dayOfMonth: 1 } });
  const extra = block('Extra');
  const plan = tickBlock(planOf(block('A'), extra, monthly), extra.id, false);
  const input = inputOf(formOf('customer', { plan }), '1', []);
  expect(agreementOf(input)).toMatchObject({ value: 100, payment: { items: [{ label: 'A' }, { label: 'Care' }] } });
});

it('bills an added block at the moment and on the day of the others', () => {
  const day = { billWhen: { type: 'start' }, startDate: '2031-02-03' } as const;
  expect(addPlanBlock(planOf(block('A', day)), 'Net 30').rows).toMatchObject([day, day]);
});

it.each<{ type: CompanyType; typed: Partial<CompanyForm>; name: string; contact?: string }>([
  { type: 'supplier', typed: {}, name: 'Ona' },
  { type: 'supplier', typed: { companyName: ' Ona Print ' }, name: 'Ona Print', contact: 'Ona' },
  { type: 'customer', typed: {}, name: 'Ona' },
  { type: 'customer', typed: { contact: mail }, name: 'Ona', contact: 'ap' },
  { type: 'customer', typed: { contact: mail, companyName: 'Ona Print' }, name: 'Ona Print', contact: 'Ona' },
  { type: 'customer', typed: { contact: { ...mail, email: '', phone: '555' } }, name: 'Ona', contact: 'Ona' },
])('names a $type with $typed and its contact', ({ type, typed, name, contact }) => {
  const input = inputOf(formOf(type, typed), '1', []);
  expect([input.name, input.contact?.name]).toEqual([name, contact]);
});

it('neither checks nor hands on the plan of a vendor alone, and keeps it for a client', () => {
  const edited = editBlocks(
    planOf(block('A')),
    () => true,
    () => ({ label: 'Edited' }),
  );
  const both = withRoleFlipped(formOf('customer', { plan: edited }), 'supplier') as CompanyForm;
  const vendor = withRoleFlipped(both, 'customer') as CompanyForm;
  expect(firstObstacle(both, true)).toHaveProperty('question');
  expect(firstObstacle(vendor, true)).toBeUndefined();
  expect(inputOf(vendor, '1', []).invoices).toBeUndefined();
  expect(withRoleFlipped(vendor, 'supplier')).toBeNull();
  expect(inputOf(withRoleFlipped(vendor, 'customer') as CompanyForm, '1', []).invoices).toMatchObject([
    { label: 'Edited' },
  ]);
});

it('shows the amounts of the contract again after another schedule type', () => {
  const edited = editBlocks(
    planOf(block('A')),
    () => true,
    (row) => inMoney(row, 5),
  );
  expect(edited.rows[0]).toMatchObject({ amount: 5, lines: [{ unitPrice: 5 }] });
  expect(showBlocks(showBlocks(edited, 'commission'), 'milestone').rows[0]?.amount).toBe(100);
});

it('adds a company to the sample with its contact, billing defaults and project', () => {
  const contract = { fileName: 'sow.txt', text: 'Signs', docKind: 'sow' };
  const form = formOf('customer', { contact: mail, contract, terms: 'Net 7', plan: planOf(block('A')) });
  const { data, companyId, notice } = addSampleCompany(sampleWorkspace(), inputOf(form, '1', []));
  expect(notice).toBe('Created Ona with 1 billing line on the work — confirm the plan to create drafts');
  const billingContactId = data.contacts.find(({ email }) => email === mail.email)?.id;
  expect(data.ar?.profiles.at(-1)).toMatchObject({ companyId, billingContactId, terms: 'Net 7' });
  expect(data.works[0]).toMatchObject({ name: 'Ona SOW', companyId, value: 100, documents: [{ type: 'SOW' }] });
});

it.each([
  ['Jo Lee', 'JO@ona.example', []],
  ['Al Roe', 'al@ona.example', ['Jo Lee']],
])('with %s as the main contact, copies nobody who gets the invoices already', (contactName, contactEmail, copies) => {
  const draft: ContractDraft = {
    contactName,
    contactEmail,
    terms: 'Net 30',
    currency: 'USD',
    proposedInvoices: [],
    summary: [],
    contacts: [{ name: 'Jo Lee', email: 'jo@ona.example', role: 'Primary' }],
  };
  const input = inputOf(filledFromContract(formOf('customer'), draft, []), '1', []);
  expect([input.contact?.name, input.others.map(({ name }) => name)]).toEqual([contactName, copies]);
});

const draftOf = (more: Partial<ContractDraft>): ContractDraft => ({
  terms: '',
  currency: '',
  proposedInvoices: [],
  summary: [],
  contacts: [],
  ...more,
});
const pia = { name: 'Pia Lund', email: 'pia@corvane.example', phone: '555', role: 'Billing' as const };
const corvane = draftOf({ name: 'Corvane Brewing, LLC', website: 'corvane.example', contacts: [pia], terms: 'Net 60' });

it('takes the first company out again when a text of another one is read, or its contract is replaced', () => {
  const typed = formOf('supplier', { name: '', industry: 'Typed', notes: 'Typed', copy: mail });
  const first = filledFromContract(typed, corvane, []);
  expect(first).toMatchObject({ name: corvane.name, contact: { email: pia.email }, copy: mail, terms: 'Net 60' });

  const again = filledFromContract(first, draftOf({ name: 'corvane brewing llc', industry: 'Beer' }), []);
  expect(again).toMatchObject({ industry: 'Beer', website: 'corvane.example', contact: { email: pia.email } });
  const edited = { ...again, contact: { ...again.contact, phone: '777' } };
  const second = filledFromContract(edited, draftOf({ name: 'Wrenfield' }), []);
  expect(second).toMatchObject({
    name: 'Wrenfield',
    industry: 'Typed',
    website: '',
    notes: 'Typed',
    terms: 'Net 30',
    contact: { name: '', email: '', phone: '' },
  });
  expect(second.plan).toEqual({ ...typed.plan, projectManagerId: '' });
  const scan = { fileName: 'scan.pdf', text: '' };
  expect(withContract(first, scan, false)).toEqual({ ...typed, contract: scan });
  expect(withContract(first, scan, true)).toEqual({ ...first, contract: scan });
});

it('a second text of the same party leaves what it does not name, and what was corrected', () => {
  const address = { line1: '1 Pier Road', city: 'Salem', state: 'MA', postalCode: '01970', country: 'US' };
  const signed = { ...corvane, currency: 'EUR', billingAddress: address, proposedInvoices: [block('Kettles')] };
  const first = filledFromContract(formOf('customer', { name: '' }), draftOf(signed), []);
  const edited = { ...first, billingAddress: { ...first.billingAddress, postalCode: '01971' } };
  const letter = {
    name: 'Corvane Brewing',
    billingAddress: address,
    terms: 'Net 30',
    currency: 'USD',
    lacks: { terms: true, currency: true },
  };
  const both = filledFromContract(edited, draftOf(letter), []);
  expect(both).toEqual({ ...edited, filledIn: both.filledIn });

  const other = filledFromContract(both, draftOf({ name: 'Wrenfield' }), []);
  expect(other.billingAddress).toEqual(blankForm('customer').billingAddress);
  const jo = { contactName: 'Jo Berg', contactEmail: 'jo@corvane.example' };
  expect(filledFromContract(both, draftOf({ ...letter, lacks: undefined, ...jo }), []).contact).toMatchObject({
    name: 'Jo Berg',
    phone: '',
  });
});

it('keeps a typed address beside the one in a contract, which may be that of another party', () => {
  const address = { line1: '', line2: '', city: '', state: '', postalCode: '', country: 'US' };
  const [salem, boston] = [
    { ...address, city: 'Salem' },
    { ...address, line1: '1 Pier Road', line2: 'Suite 4' },
  ];
  const read = (form: Partial<CompanyForm>) => {
    const draft = draftOf({ name: 'Ona', billingAddress: boston });
    const again = filledFromContract(filledFromContract(formOf('customer', form), draft, []), draft, []);
    const { billingAddress, shippingAddress } = inputOf(again, '1', []);
    return [billingAddress, shippingAddress].map((one) => one?.city || one?.line1);
  };
  expect(read({})).toEqual(['1 Pier Road', '1 Pier Road']);
  expect(read({ billingAddress: salem })).toEqual(['Salem', 'Salem']);
  expect(read({ shippingAddress: salem, shippingSameAsBilling: false })).toEqual(['1 Pier Road', 'Salem']);
});

it('hands on all that was typed of an address or of a person, and no untouched address', () => {
  const copy = { name: '', email: '', phone: '555', jobTitle: '' };
  const { billingAddress } = blankForm('customer');
  const typed = inputOf(formOf('customer', { copy, billingAddress: { ...billingAddress, state: 'ME' } }), '1', []);
  expect(typed).toMatchObject({ billingAddress: { state: 'ME' }, others: [{ phone: '555' }] });
  expect(inputOf(formOf('customer'), '1', [])).toMatchObject({ billingAddress: undefined, others: [] });
  const people = { name: 'Ona Berg', companyName: 'Ona Print', contact: { ...mail, name: 'Jo Lee' } };
  const { name, contact, others } = inputOf(formOf('customer', people), '1', []);
  expect([name, contact?.name, others]).toEqual(['Ona Print', 'Jo Lee', [{ name: 'Ona Berg' }]]);
});

it('opens a private client to its creator and its owner', () => {
  const { access } = inputOf(formOf('customer', { visibility: 'private', ownerId: '8' }), '7', []);
  expect(access?.map(({ userId }) => userId)).toEqual(['7', '8']);
});

it('speaks of invoices where a contract speaks of bills', () => {
  const draft = draftOf({ proposedInvoices: [block('Bills for billed work, a bill for the rest, final BILL')] });
  expect(filledFromContract(formOf('customer'), draft, []).plan.baseRows[0]?.label).toBe(
    'Invoices for billed work, an invoice for the rest, final Invoice',
  );
});
