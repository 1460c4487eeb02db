import { makePdf } from '../stand-in/files/make-pdf.ts';

/** What the sample contract says. Its milestones are billed on confirmation. */
export const SAMPLE_CONTRACT = {
  title: 'Harbour guide and signs',
  client: 'Wrenfield Ferries',
  contact: { name: 'Odile Marsh', email: 'odile@wrenfield.example' },
  start: '2031-03-03',
  end: '2031-08-29',
  total: 12_000.5,
  milestones: [
    { label: 'Research', amount: 3000, due: 'On approval of the findings' },
    { label: 'Design', amount: 5000, due: 'On approval of the drawings' },
    { label: 'Delivery', amount: 4000.5, due: 'On acceptance' },
  ],
};

const dollars = (amount: number) => `$${amount.toLocaleString('en-US', { minimumFractionDigits: 2 })}`;

/** A real PDF contract with three milestones, in the form that Playwright's `setInputFiles` takes. */
export function sampleContractPdf(client = SAMPLE_CONTRACT.client) {
  const { title, contact, start, end, total, milestones } = SAMPLE_CONTRACT;
  const bytes = makePdf([
    `# Statement of work: ${title}`,
    `Client: ${client}`,
    'Address: 7 Slipway Road, Suite 210, Camden, ME 04843',
    `Contact: ${contact.name}, ${contact.email}`,
    `Start date: ${start}`,
    `End date: ${end}`,
    '## 1. Services',
    'A printed guide to the harbour, and signs for both piers.',
    '## 2. Fees',
    ...milestones.map(({ label, amount, due }) => `${label}\t${due}\t${dollars(amount)}`),
    `Total\t\t${dollars(total)}`,
    '## 3. Payment',
    'Payment terms: Net 15. Invoices shall be sent to ap@wrenfield.example.',
  ]);
  return { name: 'Harbour guide SOW.pdf', mimeType: 'application/pdf', buffer: Buffer.from(bytes) };
}
