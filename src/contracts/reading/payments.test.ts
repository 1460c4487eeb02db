import fc from 'fast-check';
import { describe, expect, it } from 'vitest';
import { paymentPlanFromProposedInvoices } from '../proposed-plan';
import { type ExtractedInvoice, readContractFile, readContractText } from '../read-contract';
import { extractFeeTable } from './fee-table';

/** What is billed of a contract: "Design 500 once" or "Care 90 monthly until 2031-08-31". */
function billed(text: string, proposed_invoices: ExtractedInvoice[] = []): string[] {
  const { proposedInvoices } = readContractText({ doc_kind: 'contract', proposed_invoices }, text);
  return paymentPlanFromProposedInvoices(proposedInvoices).items.map(
    ({ label, amount = 0, billWhen, additional, hasEndDate, endDate, slices }) => {
      const rhythm = billWhen?.frequency ?? (additional === 'hourly' ? 'hourly' : 'once');
      const parts = slices?.map(({ percent }) => `${percent}%`).join(' and ');
      return `${label} ${amount} ${rhythm}${hasEndDate ? ` until ${endDate}` : ''}${parts ? ` in ${parts}` : ''}`;
    },
  );
}

describe('fee tables', () => {
  const TWO = ['Design|12500||Upon signing', 'Support|80|hour|Net 30'];
  it.each([
    ['stacked', 'Design\n$12,500.00\nUpon signing\nSupport\nUSD 80.00 per hour\nNet 30', TWO],
    ['inline', 'Design | $12,500.00 | Upon signing\nSupport: 80.00 per hour\nNet 30\nTotal 10,000.00', TWO],
    ['commas', 'Design 12,500.00, Upon signing\nSupport: 80.00 per hour, Net 30', TWO],
    ['USD', 'Care USD 90.00 on order\nHosting 9.00/month', ['Care|90||on order', 'Hosting|9||/month']],
    [
      'an hour',
      'Care 95.00 an hour, net 30\nWeb 9.00 a month, due monthly',
      ['Care|95||an hour, net 30', 'Web|9||a month, due monthly'],
    ],
    ['columns', 'Design\nSupport\n$12,500.00\n$80.00 per hour\nUpon signing\nNet 30', TWO],
    ['lettered', 'A. Design\n$12,500\nUpon signing\nB. Notes\nNone\nC. Support\n$80 per hour\nNet 30', TWO],
    ['one group', 'Design\n$12,500.00\nUpon signing', []],
    ['one section', 'A. Design\n$12,500\nUpon signing', []],
    ['no cents', 'Design $12,500 on signing\nBuild $500 on delivery', []],
  ])('%s', (_, text, rows) => {
    expect(extractFeeTable(text).map((row) => Object.values(row).join('|'))).toEqual(rows);
  });

  it('uses the server’s rows only where the file’s text has no table', () => {
    const fee_rows = ['One', 'Two'].map((label) => ({ label, amount: 5, unit: '', when: 'Soon' }));
    const firstLabel = (text?: string) => readContractFile({ text, fee_rows }).proposedInvoices[0]?.label;
    expect([firstLabel(), firstLabel('Design 100.00 on order\nBuild 200.00 on delivery')]).toEqual(['One', 'Design']);
    const sparse = ['Soon', 'Later'].map((when) => ({ when, label: null, amount: null }));
    expect(readContractFile({ fee_rows: sparse }).proposedInvoices).toMatchObject([{ dueHint: 'Soon' }, { amount: 0 }]);
    expect(readContractFile({ fee_rows: fee_rows.map((row) => ({ ...row, when: '' })) }).proposedInvoices).toEqual([]);
  });
});

describe('a reading without sums gets what is owed, or nothing', () => {
  it.each([
    [
      'Total: $10,000 30% upon signing, 40% at midpoint, 30% on completion',
      ['Signing (30%) 3000 once', 'Midpoint (40%) 4000 once', 'Completion (30%) 3000 once'],
    ],
    ['Total: $900. 50% upon signing and 50% on delivery', ['Signing (50%) 450 once', 'Delivery (50%) 450 once']],
    ['Total $900\n50% onboarding\n50% once accepted', ['Onboarding (50%) 450 once', 'Once accepted (50%) 450 once']],
    [
      'Total: $900\n50% upon signing\n50% after a month\nA 3% discount applies to early payment.',
      ['Signing (50%) 450 once', 'A month (50%) 450 once'],
    ],
    ['Total budget: $1,000', ['Contract invoice 1000 once']],
    ['Fee: $1,000. 25% deposit.', ['Contract invoice 1000 once']],
    ['Total: $900. 50% on order, 50% on delivery, 5% for rush work.', ['Contract invoice 900 once']],
    ['Total: $10,000 plus 8% sales tax. Rush work is 1% per day.', ['Contract invoice 10000 once']],
    ['Total: $10,000. Interest on the balance:\n2% on top\nWe give 15% off in May.', ['Contract invoice 10000 once']],
    ['Total: $10,000. Late payments to Acme Inc. cost 2% on top.', ['Contract invoice 10000 once']],
    ['Total: $900\nOwned 50% by us and 50% by you on delivery', ['Contract invoice 900 once']],
    ['A fixed fee of $1,000 is due within 30 days.', ['Contract invoice 1000 once']],
    ['3D render x 2 @ $500\n10 hours @ 150', ['Contract invoice 2500 once']],
    ['- design: $400\nBuild — $600\nTotal: $1,000', ['Design 400 once', 'Build 600 once']],
    ['Total project cost: $8,500\nDesign: $3,000\nDrafts: $500', ['Contract invoice 8500 once']],
    ['Total: $900\nOption A: $400\nOption B: $500', ['Contract invoice 900 once']],
    [
      'Total: $1,000\nOrder 500.00 on order\nRest 500.00 on delivery\nHelp 80.00 per hour\nAgain: Order 500.00 on order',
      ['Contract invoice 1000 once'],
    ],
    [
      'The total is $900: (a) fifty percent (50%) on order, (b) fifty percent (50%) on delivery',
      ['Order (50%) 450 once', 'Delivery (50%) 450 once'],
    ],
    ['Contract sum: $900\nUpon signing: $400\nHandover: $500', ['Upon signing 400 once', 'Handover 500 once']],
    ['Kickoff: $250\nDraft: $250\nHandover: $500', ['Kickoff 250 once', 'Draft 250 once', 'Handover 500 once']],
    [
      'First payment: $500\nAt the second coat: $250\nAt the end: $250',
      ['First payment 500 once', 'At the second coat 250 once', 'At the end 250 once'],
    ],
    ['Care: $500 a month\nChecks: $90 each quarter', ['Care 500 monthly', 'Checks 90 quarterly']],
    [
      'Hosting | $90.00 per month | Net 30\nSetup | $500.00 | On order',
      ['Hosting (per month) 90 monthly', 'Setup 500 once'],
    ],
    ['A. Setup\n$500\nB. Referrals\nWe get 10% of fees', ['Setup 500 once', 'Referrals (10%) 0 once']],
    [
      'A. Setup\n$500\nB. Hosting\n$90\nC. Late payments\n2% of the open balance',
      ['Setup 500 once', 'Hosting 90 once'],
    ],
    [
      'A. Build\n$500\nB. Care\n$90 per month\nC. Insurance\n$1,000,000',
      ['Build 500 once', 'Care (per month) 90 monthly'],
    ],
    ['Nothing is agreed.', ['Contract draft invoice 0 once']],
    ['  ', []],
  ])('%j', (text, expected) => {
    expect(billed(text)).toEqual(expected);
  });

  it('loses no cent of a total that is split by percents', () => {
    fc.assert(
      fc.property(fc.integer({ min: 100, max: 1e9 }), fc.integer({ min: 1, max: 49 }), (cents, share) => {
        const text = `Total: $${(cents / 100).toFixed(2)}; ${share}% on order, ${share}% on proof, ${100 - 2 * share}% on delivery`;
        const amounts = readContractText({}, text).proposedInvoices.map(({ amount }) => Math.round(amount * 100));
        expect(amounts.reduce((sum, amount) => sum + amount, 0)).toBe(cents);
      }),
    );
  });

  it.each([
    'We pay a fee of $150,000 per year.',
    'The total annual charge is $24,000.',
    'We were paid $500 for the first visit, and $700 for the second.',
    'The fee is $500. A second visit costs $700.',
    'Insurance: $1,000,000\nDeductible: $5,000',
    'Total liability: $50,000',
    'Total contract value: not to exceed $50,000',
    'The total is estimated at $1.2 million.',
    'Mileage: $0.67/mile\nCopies: $0.25/page',
    'Mileage $0.67/mile\nMeals $25.00 USD',
    'Session: $500\nDeposit: $250',
    'Project fee: $900\nDesign: $400\nBuild: $500',
    'Hosting: $1,200 per year, in monthly installments\nSetup: $500',
    'Hosting | $1,200.00 per year | billed monthly\nSetup | $500.00 | on order',
    'Hourly rate: $120\nBudget: $10,000',
    'Hourly rate: $120\nEstimated cost: $3,800',
    'Logo package: $750\nFirst half: $375 due on signing\nSecond half: $375 due on delivery',
    'Session 250.00 due at booking\nPrints from 95.00 on order',
    'Design: $500\nNot-to-exceed amount: $700',
    'The client shall pay $500.00 on signing,\nand a retainer of $90.00 on the 1st.',
    'A. Scope\nWe design.\nB. Laptop\nYou lend one worth $1,400.',
    'Section 2.01 Fees are due on the first.\nSection 4.01 Term begins on signing.',
    'Design begins 01.03.2026 on signing.\nBuild begins 2026.04.01 after approval.',
    'Hosting €349.00/month\nCare 1,249.00 € per month',
  ])('%j holds none', (text) => {
    expect(billed(text)).toEqual(['Contract draft invoice 0 once']);
  });

  it('keeps all payments of a long table', () => {
    const rows = Array.from({ length: 18 }, (_, at) => `Stage ${'I'.repeat(at + 1)} | $500.00 | On approval`);
    expect(billed(rows.join('\n'))).toHaveLength(18);
  });
});

describe('a correct reading stays', () => {
  const RETAINER = { label: 'Retainer', amount: 2000, due_hint: 'Monthly' };
  const DESIGN = { label: 'Design', amount: 9000, due_hint: 'On delivery' };
  it.each([
    'Invoices outstanding for more than 30 days are subject to a 5% service charge.',
    'Late payments bear interest at 1.5% per month. Late fee: $25. Reminder fee: $10.',
    'A discount of 2% applies if an invoice is paid within 10 days.',
    'Payments by credit card carry a fee of 3%.',
    'Materials are billed at cost plus a markup of 15%.',
    'Change orders: 50% due upon approval, 50% due upon completion.',
    'Retainage of 10% is withheld until completion, and 90% is paid on approval.',
    'If the client cancels after kickoff, 50% of the fee is due, and 100% after delivery.',
    'On termination, 50% of the remaining fees are due.',
    'Liquidated damages are 1% per week, up to $5,000.',
    'The total liability is limited to $9,000.',
    'Insurance: $1,000,000 per claim, $2,000,000 in total.',
    'The deductible is $2,500 and the minimum order $500.',
    'On renewal, the fee increases by 4%.',
    'Sales tax of 8.25% is added. Total with tax: $9,742.50.',
    'Extra work is billed at $150.00 per hour, rush work at $225.00 per hour on weekends.',
    'Travel: $0.67 per mile\nMeals: $60 per day',
    'Work is done 60% on site and 40% remote.',
    'The consultant spends 50% on design and 50% on training.',
    'Results are owned 50% by each party upon delivery, 50% before.',
    'A refund of 50% is given within 14 days, and of 50% on recall.',
    'A. Setup\n$100\nB. Training\n$200\nC. Support\n$300',
  ])('beside %j', (clause) => {
    const expected = ['Retainer 2000 monthly', 'Design 9000 once'];
    expect(billed(clause, [RETAINER, DESIGN])).toEqual(expected);
    expect(billed(clause, [DESIGN])).toEqual(expected.slice(1));
    expect(billed(`Total: $9,000\n${clause}`, [DESIGN])).toEqual(expected.slice(1));
  });

  it('but for one payment of the whole sum, which its shares split', () => {
    const text = 'Total: $9,000, 40% on order and 60% on delivery.';
    expect(billed(text, [DESIGN])).toEqual(['Order (40%) 3600 once', 'Delivery (60%) 5400 once']);
    expect(billed(text, [{ ...DESIGN, amount: 8000 }])).toEqual(['Design 8000 once']);
  });

  it('but for fractions of a cent', () => {
    expect(billed('', [{ ...DESIGN, amount: 5320 / 3 }])).toEqual(['Design 1773.33 once']);
  });

  it('but for shares without sums, which get those of the total', () => {
    const rows = [30, 70].map((percent) => ({ label: `${percent}%`, percent, due_hint: 'On approval' }));
    expect(billed('Total: $9,000', rows)).toEqual(['30% 2700 once', '70% 6300 once']);
    expect(billed('Total: $9,000', rows.slice(1))).toEqual(['70% 0 once']);
  });

  it('and is not split again by the rule that it follows', () => {
    const rows = ['On kickoff', 'On acceptance'].map((due_hint) => ({ label: 'Design', amount: 4500, due_hint }));
    const text = 'Each milestone is billed 50% on kickoff and 50% on acceptance.';
    expect(billed(text, rows)).toEqual(['Design 4500 once', 'Design 4500 once']);
    expect(billed(text, [DESIGN])).toEqual(['Design 9000 once in 50% and 50%']);
  });
});

describe('a range of months', () => {
  const TWO = 'March – August 2031: $4,000 per month. From September 2031: $5,000 per month.';
  const care = (label: string, amount: number, end_date?: string) => ({ label, amount, due_hint: 'Monthly', end_date });
  it.each([
    {
      does: 'ends only its own fee',
      rows: [care('A', 4000), care('B', 5000)],
      expected: ['A 4000 monthly until 2031-08-31', 'B 5000 monthly'],
    },
    {
      does: 'changes no end',
      rows: [care('A', 4000, '2031-07-31')],
      expected: ['A 4000 monthly until 2031-07-31'],
    },
    {
      does: 'merges equal rows',
      rows: [care('A', 4000), care('A', 4000)],
      expected: ['A 4000 monthly until 2031-08-31'],
    },
    {
      does: 'merges no others',
      rows: [care('A', 4000), care('B', 4000)],
      expected: ['A 4000 monthly', 'B 4000 monthly'],
    },
    { does: 'adds nothing to a repeating fee', rows: [care('A', 900)], expected: ['A 900 monthly'] },
    {
      does: 'adds nothing to its installments',
      rows: [{ label: 'May', amount: 4000, due_hint: 'May 31, 2031' }],
      expected: ['May 4000 once'],
    },
  ])('$does', ({ rows, expected }) => {
    expect(billed(TWO, rows)).toEqual(expected);
  });

  it.each([
    ['March–August 2031: $4,000 per month', 'Monthly fee 4000 monthly until 2031-08-31'],
    ['May through August 2031: $90 per week', 'Weekly fee 90 weekly until 2031-08-31'],
  ])('is a fee by itself in %j', (text, fee) => {
    expect(billed(text)).toEqual([fee]);
  });
});

describe('milestones are split', () => {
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
    ['The print fee is $12,000.50, payable 50% upon signing and 50% upon delivery.', ['', '', '']],
    ['Each milestone is billed 50% on kickoff, 40% on acceptance.', ['', '', '']],
    ['Each milestone is billed 98% on acceptance. Late payments bear interest at 2% per month.', ['', '', '']],
  ])('by %j', (text, expected) => {
    const { proposedInvoices } = readContractText({ proposed_invoices: FEES }, text);
    const shown = proposedInvoices.map(({ slices = [] }) =>
      slices.map(({ label, percent, billWhen }) => `${label} ${percent} ${billWhen?.type}`).join(),
    );
    expect(shown).toEqual(expected);
  });
});
