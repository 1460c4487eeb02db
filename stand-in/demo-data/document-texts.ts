// The texts of the demo documents, as lines for `makePdf` and `docx`.

import type { Company } from '../data/business.ts';

/**
 * The amount is a number in dollars and is summed by `feeTable`. The due part is printed as it
 * stands, so it can be a date or a phrase such as 'On approval'.
 */
export type Fee = [label: string, amount: number, due: string];

/**
 * Groups thousands and pads to at least two decimals: 4500 becomes $4,500.00. The locale is fixed,
 * so the result does not depend on the machine's settings.
 */
const dollars = (amount: number) => `$${amount.toLocaleString('en-US', { minimumFractionDigits: 2 })}`;
const addressOf = (company: Company) =>
  `${company.billing_line1}, ${company.billing_city}, ${company.billing_state} ${company.billing_postal_code}`;

/**
 * Builds tab-separated rows of label, due and amount, between a heading row and a total row marked
 * with '## '. The two tabs after 'Total' leave the due column empty, so the sum falls under the
 * amounts. Fees of 4500, 6000 and 4500 end in a total of $15,000.00, and an empty list gives
 * $0.00.
 */
export const feeTable = (fees: Fee[]) => [
  '## Item\tDue\tAmount',
  ...fees.map(([label, amount, due]) => `${label}\t${due}\t${dollars(amount)}`),
  `## Total\t\t${dollars(fees.reduce((sum, [, amount]) => sum + amount, 0))}`,
];

type Agreement = {
  title: string;
  ourName: string;
  company: Company;
  contact: string;
  /** The date from which the agreement holds. */
  from: string;
  services: string;
  /**
   * Without fees, clause 2 refers to the statement of work. An empty array still counts as given
   * and prints a table with a zero total.
   */
  fees?: Fee[];
};

/** An agreement of two pages with a client or a vendor. */
export function agreementText({ title, ourName, company, contact, from, services, fees }: Agreement) {
  // Only a pure supplier is treated as a vendor. A company of type 'both' gets the client wording.
  const isVendor = company.type === 'supplier';
  // With a vendor we are the client and the company provides the work; otherwise the roles are
  // swapped. The ownership clause and the signature blocks rely on this pair.
  const [client, provider] = isVendor ? [ourName, company.name] : [company.name, ourName];
  // Each clause ends with an empty line, which separates it from the next one without further
  // entries in the list.
  const clause = (heading: string, ...text: string[]) => [`## ${heading}`, ...text, ''];
  // The form feed between clauses 4 and 5 divides the agreement into its two pages, so a clause
  // added before it lengthens the first page.
  return [
    `# ${title}`,
    '',
    `This agreement is made between ${provider} and ${client}.`,
    '',
    `${isVendor ? 'Vendor' : 'Client'}: ${company.name}`,
    `Address: ${addressOf(company)}`,
    `Contact: ${contact}`,
    `Effective date: ${from}`,
    '',
    ...clause('1. Services', services),
    ...clause(
      '2. Fees',
      ...(fees ? feeTable(fees) : ['The fees for each project are set out in its statement of work.']),
    ),
    ...clause(
      '3. Payment',
      `Payment terms: ${company.payment_terms}. Amounts are in US dollars. A late payment bears interest of one percent a month.`,
    ),
    ...clause('4. Changes', 'Work beyond these services is agreed in writing, with its price, before it begins.'),
    '\f',
    ...clause(
      '5. Ownership',
      `The finished work belongs to ${client} once it is paid for. Drafts stay with ${provider}.`,
    ),
    ...clause(
      '6. Confidentiality',
      'Each party keeps to itself what it learns of the business of the other, for two years after this agreement ends.',
    ),
    ...clause('7. Liability', 'Neither party is liable for more than the fees paid under this agreement.'),
    ...clause(
      '8. Termination',
      'Either party may end this agreement with 30 days’ written notice. Work done until then is paid for.',
    ),
    '',
    `For ${provider}`,
    '',
    'Signature: ______________________________     Date: ______________',
    '',
    '',
    `For ${client}`,
    '',
    'Signature: ______________________________     Date: ______________',
  ];
}

/** A sample in place of the official form: blank, or filled in by a vendor. */
export function w9Text(vendor?: Company) {
  // Fills each field when no vendor is given. The signature line uses it in both cases, so a form
  // filled in for a vendor is still unsigned.
  const blank = '________________________________________';
  return [
    '# SAMPLE, NOT THE OFFICIAL FORM W-9',
    '',
    'Request for a taxpayer identification number',
    '',
    `Name: ${vendor?.name ?? blank}`,
    '',
    `Address: ${vendor ? addressOf(vendor) : blank}`,
    '',
    `Taxpayer identification number: ${vendor ? '00-0001234' : blank}`,
    '',
    '',
    `Signature: ${blank}`,
  ];
}

/**
 * Label and value are separated by a tab. `until` is printed unchanged, so the caller formats the
 * date.
 */
export const certificateText = (title: string, vendor: Company, until: string) => [
  `# ${title}`,
  '',
  'A sample without legal force.',
  '',
  `Holder\t${vendor.name}`,
  `Trade\t${vendor.industry}`,
  `Town\t${vendor.billing_city}`,
  `Valid until\t${until}`,
];

/**
 * Takes only our name, since the other party is left open in the text.
 */
export const nondisclosureText = (ourName: string) => [
  '# Mutual non-disclosure agreement',
  `${ourName} and the other party wish to talk about working together, and will show each other things that are not public.`,
  '## 1. What is confidential',
  'Plans, prices, drafts and customer lists, in whatever form they are handed over.',
  '## 2. What each party does',
  'Each party uses what it learns only to decide on the work, and shows it only to people who need it for that.',
  '## 3. How long',
  'These duties end two years after the last signature below.',
  'Signature: ______________________________',
];
