import fc from 'fast-check';
import { describe, expect, it } from 'vitest';
import type { Address } from '../state/company';
import { emptyProposedInvoice, type ProposedInvoice } from './contract-draft';
import { billWhenFromContract } from './fee-timing';
import { detectScheduleType, paymentPlanFromProposedInvoices, rowsForScheduleType } from './proposed-plan';
import { type ExtractedInvoice, readContractFile, readContractText } from './read-contract';
import { addressesAfterContract, contractAddresses } from './reading/addresses';
import { extractFeeTable } from './reading/fee-table';

const proposals = (text: string, proposed_invoices: ExtractedInvoice[] = []) =>
  readContractText({ doc_kind: 'contract', proposed_invoices }, text).proposedInvoices;

describe('fee tables', () => {
  const TWO = ['Design|12500||Upon signing', 'Support|80|hour|Net 30'];
  it.each([
    ['stacked', 'Design\n$12,500.00\nUpon signing\nSupport\nUSD 80.00 per hour\nNet 30', TWO],
    ['inline', 'Design | $12,500.00 | Upon signing\nSupport: 80.00 per hour\nNet 30\nTotal 10,000.00', TWO],
    ['columns', 'Design\nSupport\n$12,500.00\n$80.00 per hour\nUpon signing\nNet 30', TWO],
    ['lettered', 'A. Design\n$12,500\nUpon signing\nB. Notes\nNone\nC. Support\n$80 per hour\nNet 30', TWO],
    ['one group', 'Design\n$12,500.00\nUpon signing', []],
    ['no cents', 'Design $12,500 on signing\nBuild $500 on delivery', []],
  ])('%s', (_, text, rows) => {
    expect(extractFeeTable(text).map((row) => Object.values(row).join('|'))).toEqual(rows);
  });

  it('uses the server’s rows only where the file’s text has no table', () => {
    const fee_rows = ['One', 'Two'].map((label) => ({ label, amount: 5, unit: '', when: 'Soon' }));
    const firstLabel = (text?: string) => readContractFile({ text, fee_rows }).proposedInvoices[0]?.label;
    expect([firstLabel(), firstLabel('Design 1.00 on order\nBuild 2.00 on delivery')]).toEqual(['One', 'Design']);
    const sparse = ['Soon', 'Later'].map((when) => ({ when, label: null, amount: null }));
    expect(readContractFile({ fee_rows: sparse }).proposedInvoices).toMatchObject([{ dueHint: 'Soon' }, { amount: 0 }]);
  });
});

describe('schedules', () => {
  it.each([
    [
      'Total: $10,000 30% upon signing, 40% at midpoint, 30% on completion',
      'Signing (30%) 3000, Midpoint (40%) 4000, Completion (30%) 3000',
    ],
    ['Total $900\n50% onboarding\n50% once accepted', 'Onboarding (50%) 450, Once accepted (50%) 450'],
    ['Fee: $1,000. 25% deposit.', 'Deposit (25%) 250, Remainder (75%) 750'],
    ['A. Setup\n$500\nB. Referrals\nWe get 10% of fees', 'Setup 500, Referrals (10%) 0'],
    ['- design: $400\nBuild — $600\nTotal: $1,000', 'Design 400, Build 600'],
    ['3D render x 2 @ $500\n10 hours @ 150', 'Contract invoice 2500'],
    ['Total: $800. Interest is 1.5% a month.', 'Contract invoice 800'],
    ['Total: $10,000. Late payments accrue interest at 2% per month.', 'Contract invoice 10000'],
    ['Total: $10,000. Overdue invoices carry a late fee of\n5% on the open balance.', 'Contract invoice 10000'],
    ['Total: $10,000. We hold back 1% of the fee per year.', 'Contract invoice 10000'],
    ['Total: $10,000. Late payments to Acme Inc. cost 2% on top.', 'Contract invoice 10000'],
    ['Total: $10,000. Interest on the balance:\n2% on top\nWe give 15% off in May.', 'Contract invoice 10000'],
    ['Total: $10,000 plus 8% sales tax. Rush work is 1% per day.', 'Contract invoice 10000'],
    [
      'Total: $900\n50% upon signing\n50% after a month\nA 3% discount applies to early payment.',
      'Signing (50%) 450, A month (50%) 450',
    ],
    ['Total: $900. 50% on order, 50% on delivery, 5% for rush work.', 'Contract invoice 900'],
    ['A. Setup\n$500\nB. Hosting\n$90\nC. Late payments\n2% of the open balance', 'Setup 500, Hosting 90'],
    ['Nothing is agreed.', 'Contract draft invoice 0'],
    ['  ', ''],
  ])('%j', (text, expected) => {
    expect(
      proposals(text)
        .map(({ label, amount }) => `${label} ${amount}`)
        .join(', '),
    ).toBe(expected);
  });

  it('loses no cent of a total that is split by percents', () => {
    fc.assert(
      fc.property(fc.integer({ min: 100, max: 1e9 }), fc.integer({ min: 1, max: 49 }), (cents, share) => {
        const text = `Total: $${(cents / 100).toFixed(2)}; ${share}% on order, ${share}% on proof, ${100 - 2 * share}% on delivery`;
        expect(proposals(text).reduce((sum, { amount }) => sum + Math.round(amount * 100), 0)).toBe(cents);
      }),
    );
  });

  it('folds a bounded monthly fee into one proposal, with its cents', () => {
    const text = 'March–August 2031: $1,500.50 per month';
    const month = { label: 'Monthly care', amount: 1500.5 };
    const end = { amount: 1500.5, hasEndDate: true, endDate: '2031-08-31' };
    expect(proposals(text, [month, month])).toMatchObject([{ ...end, label: 'Monthly care' }]);
    expect(proposals(text, [{ label: 'Setup', amount: 9 }])).toMatchObject([{}, { ...end, label: 'Monthly fee' }]);
  });

  const FEES = [
    { label: 'Build', amount: 12_000.5 },
    { label: 'Design', amount: 12_000.5 },
    { label: 'Retainer', amount: 5 },
  ];
  it.each([
    [
      'The design fee is $12,000.50, payable 50% upon signing and 50% upon delivery.',
      ['', 'Signing 50 start,Delivery 50 confirm', ''],
    ],
    [
      'Each milestone is billed 40% on kickoff, 60% on acceptance of the work.',
      ['Kickoff 40 start,Acceptance 60 confirm', 'Kickoff 40 start,Acceptance 60 confirm', ''],
    ],
    ['Each milestone is billed 50% on kickoff, 40% on acceptance.', ['', '', '']],
    ['Each milestone is billed 98% on acceptance. Late payments bear interest at 2% per month.', ['', '', '']],
  ])('splits by %j', (text, expected) => {
    const shown = ({ slices = [] }: ProposedInvoice) =>
      slices.map((part) => `${part.label} ${part.percent} ${part.billWhen?.type}`).join();
    expect(proposals(text, FEES).map(shown)).toEqual(expected);
  });
});

describe('from proposals to a plan', () => {
  it.each([
    ['Monthly retainer', 'on the 15th', 'calendar 15 monthly'],
    ['Retainer', 'upon signing', 'start'],
    ['Monthly retainer', 'upon signing', 'calendar 1 monthly'],
    ['Quarterly subscription', 'on the 31st', 'calendar 28 quarterly'],
    ['Retention', 'March 3, 2031', 'end'],
    ['Retention', 'monthly', 'confirm'],
    ['Hourly support', 'monthly', 'confirm'],
  ])('bills %s, %s at %s', (label, hint, expected) => {
    expect(Object.values(billWhenFromContract(label, hint)).join(' ')).toBe(expected);
  });

  it.each([
    [['Contract draft invoice'], 'other', 0],
    [['Monthly retainer', 'Subscription'], 'recurring', 2],
    [['Hourly support', 'T&M'], 'time_based', 2],
    [['15% of gross fees', 'Setup'], 'commission', 2],
    [['Monthly retainer', 'Hourly support', 'Retention'], 'milestone', 3],
    [['Onboarding fee', 'Monthly subscription', 'Contract draft invoice'], 'milestone', 2],
  ] as const)('takes %j for %s', (labels, type, count) => {
    const rows = proposals(
      '',
      labels.map((label) => ({ label })),
    );
    expect(detectScheduleType(rows)).toBe(type);
    expect(rowsForScheduleType(rows, type)).toHaveLength(count);
  });

  it.each([
    ['Late payments bear interest of 2% of the open balance.', 'milestone'],
    ['We receive 2% of all sales.', 'commission'],
  ])('%j makes a fixed fee a %s', (text, type) => {
    expect(detectScheduleType([emptyProposedInvoice({ label: 'Design', amount: 900 })], text)).toBe(type);
  });

  it.each([
    ['Deposit: Upon signing; Delivery: On acceptance', 'confirm, confirm'],
    ['Retainer: Upon signing; Hourly support: Net 30; Care: Monthly', 'start, confirm, calendar'],
    ['Deposit: January 15, 2031; Delivery: March 31, 2031', 'end, end'],
    ['Design: 50% upon signing and 50% on delivery', 'confirm'],
  ])('bills nothing too early of "%s"', (given, expected) => {
    const rows = given.split('; ').map((row) => {
      const [label, due_hint] = row.split(': ');
      return { label, due_hint, amount: 900 };
    });
    const { items } = paymentPlanFromProposedInvoices(proposals('', rows));
    expect(items.map(({ billWhen }) => billWhen?.type).join(', ')).toBe(expected);
  });

  it('counts an estimate from today', () => {
    const row = emptyProposedInvoice({ amount: 5, estimateAmount: 2, estimateUnit: 'weeks' });
    expect(paymentPlanFromProposedInvoices([row], new Date(2031, 0, 1))).toEqual({
      kind: 'items',
      pricing: 'fee',
      items: [{ label: 'Payment', amount: 5, billWhen: { type: 'confirm' }, endDate: '2031-01-15' }],
    });
  });
});

describe('contacts and addresses', () => {
  const SPONSOR = 'Project Sponsor: Dana Reyes, dana@x.co, 207.555.0100\n';
  it.each([
    ['Nothing about invoices.', []],
    ['Invoices are e-mailed to mia.lund@x.co.', ['Mia Lund|mia.lund@x.co|Invoice recipient']],
    ['Invoices must be sent to ap@x.co, attention Lee Park, Controller.', ['Lee Park|ap@x.co|Controller']],
    [
      'Invoices shall be sent to ap@x.co with a copy to the project sponsor.',
      ['Accounts payable|ap@x.co|Invoice recipient', 'Dana Reyes|dana@x.co|Project sponsor'],
    ],
    [
      'Invoices sent to billing@x.co, cc Lee Park.',
      ['Billing|billing@x.co|Invoice recipient', 'Lee Park||Project sponsor'],
    ],
  ])('%j', (text, expected) => {
    const { contacts } = readContractText({}, SPONSOR + text);
    expect(contacts.map(({ name, email, jobTitle }) => [name, email, jobTitle].join('|'))).toEqual(expected);
  });

  const TEXT = 'Notices go to 12 Quay St.\n  Suite 4B,\nPortland, me 04101 by post.';
  const UNIT = {
    line1: '12 Quay St.',
    line2: 'Suite 4B',
    city: 'Portland',
    state: 'ME',
    postalCode: '04101',
    country: 'US',
  };
  it.each([
    ['', TEXT, '12 Quay St.', 'Suite 4B'],
    ['12 Quay Street', TEXT, '12 Quay Street', 'Suite 4B'],
    ['9 Elm Road', TEXT, '9 Elm Road', ''],
    ['9 Elm Road, Floor 2', '', '9 Elm Road', 'Floor 2'],
    ['9 West Flagler', '', '9 West Flagler', ''],
  ])('completes the street %j', (given, text, line1, line2) => {
    const billing_address = { line1: given, city: 'Portland', postal_code: '04101' };
    expect(readContractText({ billing_address }, text).billingAddress).toMatchObject({ line1, line2 });
  });

  it.each([
    ['March 3, 2027\nCorvane Brewing\n40 Mill Road', '40 Mill Road'],
    ['200 Highway 1 Service Road', '200 Highway 1 Service Road'],
    ['12 W 34 St', '12 W 34 St'],
    ['20 W 8 Mile Road', '20 W 8 Mile Road'],
  ])('finds the street of %j', (text, line1) => {
    const [found] = contractAddresses(`${text}, Suite 4B, Portland, ME 04101`);
    expect(found).toEqual({ ...UNIT, line1 });
  });

  it.each([
    ['Contract.pdf', `The client provides a certificate of insurance. ${TEXT}`, 1],
    ['scan.pdf', `Software License Agreement ${TEXT}`, 1],
    ['scan.pdf', `CERTIFICATE OF LIABILITY INSURANCE. This is no contract. ${TEXT}`, 0],
    ['business_license.pdf', TEXT, 0],
  ])('takes the address of %s, which begins with "%s": %d', (name, text, count) => {
    expect(contractAddresses(text, name)).toHaveLength(count);
  });

  it("reads no client's address from a certificate", () => {
    expect(readContractText({}, `Certificate of insurance. ${TEXT}`).billingAddress).toBeUndefined();
  });

  const bare = { ...UNIT, line1: '12 Quay Street', line2: undefined };
  const elsewhere = { ...UNIT, line1: '1 Pier Road', line2: undefined };
  it.each<[string, (Address | undefined)[], (Address | undefined)[]]>([
    ['both while there is none', [undefined, undefined], [UNIT, UNIT]],
    ['no typed shipping address', [undefined, elsewhere], [UNIT, undefined]],
    ['the missing unit of the same street', [bare, elsewhere], [{ ...bare, line2: 'Suite 4B' }, undefined]],
    [
      'no unit that is there',
      [
        { ...bare, line2: 'Floor 2' },
        { ...bare, line1: '12 Quay St, # 9' },
      ],
      [],
    ],
    ['no unit in another town', [{ ...bare, city: 'Salem' }, undefined], []],
    ['no other address', [elsewhere, undefined], []],
  ])('a contract changes %s', (_, [billing, shipping], [newBilling, newShipping]) => {
    const next = addressesAfterContract(billing, shipping, [UNIT]);
    expect(next).toEqual({ billing: newBilling, shipping: newShipping });
  });
});
