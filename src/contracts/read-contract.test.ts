/*
 * Checks the path from a server's reading and a contract's text to contacts, addresses and a
 * payment plan. The first group tests the wording of due dates directly, then sends rows through
 * `readContractText` into schedule detection and the finished plan. The second group checks how
 * people and streets are recognised in running text, and that a contract adds no more than a
 * missing unit to a known address. Most expectations are tables, whose rows are flattened to short
 * strings where that keeps them readable.
 */
import { describe, expect, it } from 'vitest';
import type { Address } from '../state/company';
import { oneTimeFeeTotal } from '../work/plan/payment-plan';
import { emptyProposedInvoice } from './contract-draft';
import { billWhenFromContract } from './fee-timing';
import { detectScheduleType, paymentPlanFromProposedInvoices, rowsForScheduleType } from './proposed-plan';
import { type ExtractedInvoice, readContractText } from './read-contract';
import { addressesAfterContract, contractAddresses } from './reading/addresses';

/**
 * With an empty text, `readContractText` skips its placeholder step, so the cases that pass '' get
 * no row added by it.
 */
const proposals = (text: string, proposed_invoices: ExtractedInvoice[] = []) =>
  readContractText({ doc_kind: 'contract', proposed_invoices }, text).proposedInvoices;

describe('from proposals to a plan', () => {
  // The rows come in near pairs that differ by the words that decide. "Upon signing" starts the
  // work, but "upon signing of the acceptance" contains a later event and waits for confirmation.
  // "Annual fee" with "in monthly installments" is monthly because the shortest rhythm is tried
  // first. "Bi-weekly" is no known rhythm, and an hourly rate waits for confirmation even when it
  // is invoiced monthly. The 31st is capped at 28, a day that each month has.
  it.each([
    ['Monthly retainer', 'on the 15th', 'calendar 15 monthly'],
    ['Retainer', 'first invoice on June 1, 2031', 'calendar 1 monthly'],
    ['Retainer', 'upon signing', 'start'],
    ['Retainer', 'upon execution of this agreement', 'start'],
    ['Retainer', 'due at booking', 'confirm'],
    ['Retainer', 'due June 18, 2031', 'confirm'],
    ['Retainer', 'June 18, 2031', 'end'],
    ['Retainer', 'from June 1, 2031, for an initial term of a year', 'calendar 1 monthly'],
    ['Retainer', 'from the date of this letter', 'calendar 1 monthly'],
    ['Retainer', 'by direct deposit', 'calendar 1 monthly'],
    ['Balance', 'upon signing of the acceptance', 'confirm'],
    ['Build', 'at the start of phase 2', 'confirm'],
    ['Framing', 'at the start of framing', 'confirm'],
    ['Payment 2', 'start of month 2', 'confirm'],
    ['Deposit', 'at the start of the work', 'start'],
    ['Balance', '90 days after signing', 'confirm'],
    ['Hosting', '$500 a month', 'calendar 1 monthly'],
    ['Hosting', '$500/mo', 'calendar 1 monthly'],
    ['Checks', 'every week', 'calendar 1 weekly'],
    ['Report', 'each quarter', 'calendar 1 quarterly'],
    ['Report', 'every three months', 'calendar 1 quarterly'],
    ['Annual fee', 'in monthly installments', 'calendar 1 monthly'],
    ['Design', 'within a month', 'confirm'],
    ['Setup', 'one-time, at the start of the monthly service', 'start'],
    ['Cleaning', 'bi-weekly', 'confirm'],
    ['Support', '$150 an hour, invoiced monthly', 'confirm'],
    ['Monthly retainer', 'upon signing', 'calendar 1 monthly'],
    ['Quarterly subscription', 'on the 31st', 'calendar 28 quarterly'],
    ['Retention', 'March 3, 2031', 'end'],
    ['Retention', 'monthly', 'confirm'],
    ['Hourly support', 'monthly', 'confirm'],
  ])('bills %s, %s at %s', (label, hint, expected) => {
    // `Object.values` follows the order in which the fields were written, so the strings rely on
    // `calendarFromWords` putting type, day and frequency in that order.
    expect(Object.values(billWhenFromContract(label, hint)).join(' ')).toBe(expected);
  });

  // The number is the count of rows left for the type. A lone draft label without an amount is a
  // placeholder and leaves 0; beside two real fees it is dropped and leaves 2. "15% of gross fees"
  // makes the whole set a commission, although "Setup" is an ordinary fee.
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

  // "Total price" is a whole price, but "total sales" is not, because the word after "total" is
  // checked too. The line break in the last text tests that the gap after "of" is skipped in full.
  it.each([
    ['Late payments bear interest of 2% of the open balance.', 'milestone'],
    ['We receive 2% of all sales.', 'commission'],
    ['We receive 2% of the total sales.', 'commission'],
    ['A deposit of 50% of\n  the total price is due on signing.', 'milestone'],
  ])('%j makes a fixed fee a %s', (text, type) => {
    // The row is a plain fee of 900, so the contract's text alone can turn the result into a
    // commission.
    expect(detectScheduleType([emptyProposedInvoice({ label: 'Design', amount: 900 })], text)).toBe(type);
  });

  // "50% upon signing and 50% on delivery" names the start and a later event, so it waits for
  // confirmation. The last row has an amount beside its percent; therefore its words decide and it
  // bills at the start.
  it.each([
    ['Deposit: Upon signing; Delivery: On acceptance', 'confirm, confirm'],
    ['Retainer: Upon signing; Hourly support: Net 30; Care: Monthly', 'start, confirm, calendar'],
    ['Deposit: January 15th, 2031; Delivery: March 31, 2031', 'end, end'],
    ['Design: 50% upon signing and 50% on delivery', 'confirm'],
    ['Deposit: 50% of the price, upon signing', 'start'],
  ])('bills nothing too early of "%s"', (given, expected) => {
    // A small notation: "; " parts the rows and ": " parts label from due hint, so neither may
    // occur inside a value.
    const rows = given.split('; ').map((row) => {
      const [label, due_hint] = row.split(': ');
      return { label, due_hint, amount: 900 };
    });
    const { items } = paymentPlanFromProposedInvoices(proposals('', rows));
    expect(items.map(({ billWhen }) => billWhen?.type).join(', ')).toBe(expected);
  });

  // Paid on signing or to reserve a date, the retainer belongs to the price: 900 + 100 = 1000. "On
  // the 1st" puts it on the calendar, which leaves the prints' 100 as the one-time total.
  it.each([
    ['Upon signing', 1000],
    ['To reserve the date', 1000],
    ['On the 1st', 100],
  ])('a retainer that is due "%s" makes a project of $100 one of $%i', (due_hint, total) => {
    const rows = proposals('', [
      { label: 'Retainer', due_hint, amount: 900 },
      { label: 'Prints', amount: 100 },
    ]);
    expect(oneTimeFeeTotal(paymentPlanFromProposedInvoices(rows))).toBe(total);
  });

  it('counts an estimate from today, and bills at the start and at the end on the days that were chosen', () => {
    const row = emptyProposedInvoice({ amount: 5, estimateAmount: 2, estimateUnit: 'weeks' });
    // The fixed day keeps the forecast independent of the clock. Months count from 0, so this is 1
    // January, and two weeks later is the 15th.
    expect(paymentPlanFromProposedInvoices([row], new Date(2031, 0, 1))).toEqual({
      kind: 'items',
      pricing: 'fee',
      items: [{ label: 'Payment', amount: 5, billWhen: { type: 'confirm' }, endDate: '2031-01-15' }],
    });
    const chosen = { startDate: '2031-02-03', endDate: '2031-03-31' };
    // The row still carries its estimate of two weeks, which shows that a chosen end date outranks
    // it. No day is passed, since neither compared date is counted from today.
    const itemAt = (type: 'start' | 'end') =>
      paymentPlanFromProposedInvoices([{ ...row, ...chosen, billWhen: { type } }]).items[0];
    expect([itemAt('start')?.startDate, itemAt('end')?.endDate]).toEqual(Object.values(chosen));
  });
});

describe('contacts and addresses', () => {
  // Stands before each text, so that "the project sponsor" or a bare name after "cc:" can be
  // resolved to a person. The first case shows that this line alone yields no contact.
  const SPONSOR = 'Project Sponsor: Dana Reyes, dana@x.co, 207.555.0100\n';
  // Without a stated name, the mailbox supplies one: "mia.lund" gives "Mia Lund" and "ap" gives
  // "Accounts payable".
  it.each([
    ['Nothing about invoices.', []],
    ['Invoices are e-mailed to mia.lund@x.co.', ['Mia Lund|mia.lund@x.co|Invoice recipient']],
    ['Invoices must be sent to ap@x.co, attention Lee Park, Controller.', ['Lee Park|ap@x.co|Controller']],
    ['Invoices are sent to ap@x.co, Attn.: Ms. Lee Park, Controller.', ['Lee Park|ap@x.co|Controller']],
    [
      'Invoices shall be sent to ap@x.co with a copy to the project sponsor.',
      ['Accounts payable|ap@x.co|Invoice recipient', 'Dana Reyes|dana@x.co|Project sponsor'],
    ],
    [
      'Invoices sent to billing@x.co, cc: Lee Park.',
      ['Billing|billing@x.co|Invoice recipient', 'Lee Park||Project sponsor'],
    ],
  ])('%j', (text, expected) => {
    const { contacts } = readContractText({}, SPONSOR + text);
    // `join` writes a missing email as nothing, hence the two bars in "Lee Park||Project sponsor".
    expect(contacts.map(({ name, email, jobTitle }) => [name, email, jobTitle].join('|'))).toEqual(expected);
  });

  // The two spellings of "Nuñez" look alike, but the second builds its ñ from an n and a combining
  // mark.
  it.each([
    'Dana O’Brien',
    'Maria Nuñez',
    'Maria Nun\u0303ez',
    'Sean McDonald',
    'Anna van der Berg',
    'Łucja Żak',
    'Lee J. Park',
  ])('keeps %s whole, with the phone number of the reading', (name) => {
    // The same person must come out of the reading with the text, of the text alone, and of the
    // reading when the text names just the mailbox.
    const person = { name, email: 'lee@x.co', phone: '+49 171 2345678' };
    const text = `Invoices are sent to lee@x.co, attention ${name}, phone +49 171 2345678.`;
    const details = { name, email: person.email, phone: person.phone };
    expect(readContractText({ contacts: [person] }, text).contacts).toMatchObject([details]);
    expect(readContractText({}, text).contacts).toMatchObject([details]);
    expect(readContractText({ contacts: [person] }, 'Invoices are sent to lee@x.co.').contacts).toMatchObject([
      details,
    ]);
  });

  // The line breaks and the lower-case "me" are deliberate: the lines have to be joined and the
  // state put in capitals to give `UNIT`.
  const TEXT = 'Notices go to 12 Quay St.\n  Suite 4B,\nPortland, me 04101 by post.';
  const UNIT = {
    line1: '12 Quay St.',
    line2: 'Suite 4B',
    city: 'Portland',
    state: 'ME',
    postalCode: '04101',
    country: 'US',
  };
  // "12 Quay St." and "12 Quay Street" are compared as "12quayst" and "12quaystreet"; one begins
  // the other, so the suite is taken while the draft's own spelling stays. "Flagler" must not be
  // read as the floor "agler".
  it.each([
    { street: '12 Quay Street', text: TEXT, line1: '12 Quay Street', line2: 'Suite 4B' },
    { street: '9 Elm Road', text: TEXT, line1: '9 Elm Road', line2: '' },
    { street: '9 Elm Road, Floor 2', text: '', line1: '9 Elm Road', line2: 'Floor 2' },
    { street: '9 West Flagler', text: '', line1: '9 West Flagler', line2: '' },
  ])('completes the street $street', ({ street, text, line1, line2 }) => {
    const billing_address = { line1: street, city: 'Portland', postal_code: '04101' };
    expect(readContractText({ billing_address }, text).billingAddress).toMatchObject({ line1, line2 });
  });

  // In the first text the match begins at 2027, and the cut moves it to 40, the last number that
  // can open an address. A number after "Highway" or "W" belongs to the road's name and causes no
  // cut.
  it.each([
    ['March 3, 2027\nCorvane Brewing\n40 Mill Road', '40 Mill Road'],
    ['200 Highway 1 Service Road', '200 Highway 1 Service Road'],
    ['12 W 34 St', '12 W 34 St'],
    ['20 W 8 Mile Road', '20 W 8 Mile Road'],
  ])('finds the street of %j', (text, line1) => {
    const [found] = contractAddresses(`${text}, Suite 4B, Portland, ME 04101`);
    expect(found).toEqual({ ...UNIT, line1 });
  });

  it("gives a client no address that the server has not read, since it may be the person's own", () => {
    expect(readContractText({}, TEXT).billingAddress).toBeUndefined();
  });

  const bare = { ...UNIT, line1: '12 Quay Street', line2: undefined };
  const elsewhere = { ...UNIT, line1: '1 Pier Road', line2: undefined };
  type Addresses = { billing?: Address; shipping?: Address };
  // `changes` names the addresses that get a new value. The unit inside "12 Quay St, # 9" counts
  // as present although `line2` is empty, and Salem fails on the city despite the same street.
  it.each<{ what: string; before: Addresses; changes: Addresses }>([
    { what: 'none that is empty', before: {}, changes: {} },
    {
      what: 'the missing unit of the same street',
      before: { billing: bare, shipping: elsewhere },
      changes: { billing: { ...bare, line2: 'Suite 4B' } },
    },
    {
      what: 'no unit that is there',
      before: { billing: { ...bare, line2: 'Floor 2' }, shipping: { ...bare, line1: '12 Quay St, # 9' } },
      changes: {},
    },
    { what: 'no unit in another town', before: { billing: { ...bare, city: 'Salem' } }, changes: {} },
    { what: 'no other address', before: { billing: elsewhere }, changes: {} },
  ])('a contract changes $what', ({ before, changes }) => {
    // `toEqual` ignores undefined fields, so `{}` stands for a result in which both addresses are
    // undefined.
    expect(addressesAfterContract(before.billing, before.shipping, [UNIT])).toEqual(changes);
  });
});
