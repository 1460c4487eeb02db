/*
 * Builds a demo Gmail inbox and one Drive file, complete with attachments that can be opened.
 * Small helpers pair a file name and media type with a function that produces the content, and
 * nothing is generated until somebody asks for the bytes. The inbox depends on the organization,
 * whose name is printed in several documents, and its dates are counted from the moment the list
 * is built. The message ids link the mails to the findings in inbox-findings.ts.
 */
import { kept } from '../data/kept.ts';
import type { Organization } from '../data/people.ts';
import { DOCX, docx } from '../files/make-docx.ts';
import { makePdf } from '../files/make-pdf.ts';
import { XLSX, xlsx } from '../files/make-xlsx.ts';
import { pagePicture } from '../files/pages.ts';
import { moment } from './days.ts';
import { feeTable } from './document-texts.ts';
import { BILL_HTML, NEWSLETTER_HTML } from './mail-markup.ts';

/** A file that lies with an outside service. Its bytes are made when they are first asked for. */
type OutsideFile = {
  name: string;
  type: string;
  /**
   * Asynchronous even for content that is made at once, so callers handle PDF, Word, spreadsheet
   * and image files alike.
   */
  bytes: () => Promise<Uint8Array<ArrayBuffer>>;
  /** The cells of a spreadsheet. */
  rows?: string[][];
};

export type Mail = {
  /**
   * findingsIn uses this id as its key, so renaming it here alone would separate the mail from its
   * findings.
   */
  message_id: string;
  about: 'bill' | 'receipt' | 'w9' | 'contract' | 'other';
  /**
   * Written as in a mail header, in varying forms: a quoted name, a plain name, or only an address
   * in angle brackets.
   */
  sender: string;
  /**
   * May be empty, as in 'harbor-receipt', so a display cannot count on having a subject.
   */
  subject: string;
  /**
   * An ISO timestamp from `moment`, not an offset as in the other demo tables.
   */
  received_at: string;
  /**
   * A mail here has either HTML or plain text, or neither: 'fernhollow-note' has just its subject,
   * and 'moreau-w9' only a subject and a file.
   */
  html?: string;
  text?: string;
  files: OutsideFile[];
};

/**
 * Wraps a maker function so that it runs on the first call of `bytes` and not when the mailbox is
 * built. Creating the list therefore generates no documents.
 */
function file(name: string, type: string, make: () => Promise<Uint8Array> | Uint8Array): OutsideFile {
  // Holds the promise and not the finished bytes, and belongs to this one file through the
  // closure.
  let made: ReturnType<OutsideFile['bytes']> | undefined;
  // `await` accepts makers that return bytes directly as well as those that return a promise.
  // Copying into a new Uint8Array gives the result a plain ArrayBuffer of its own, as the type of
  // `bytes` demands.
  const makeBytes = async () => new Uint8Array(await make());
  // Because the promise is stored at once, a second call made while the first is still running
  // shares its work. All callers receive the same array, so they should treat it as read-only.
  return { name, type, bytes: () => (made ??= makeBytes()) };
}
const pdfFile = (name: string, lines: string[]) => file(name, 'application/pdf', () => makePdf(lines));
const wordFile = (name: string, lines: string[]) => file(name, DOCX, () => docx(lines));
/**
 * Keeps the cells next to the file, so they can be read without unpacking the workbook. Both come
 * from the same `rows`, which keeps them in agreement.
 */
const sheet = (name: string, rows: string[][]) => ({ ...file(name, XLSX, () => xlsx(rows)), rows });
/**
 * Lays the lines out as a PDF and takes a picture of its first page, index 0. Lines that ran on to
 * a second page would not appear.
 */
const photo = (name: string, lines: string[]) => file(name, 'image/png', () => pagePicture(makePdf(lines), 0));

/** By the ids that the picker in outside.js reports. */
export const DRIVE_FILES = new Map([
  [
    '1',
    pdfFile('Offer.pdf', [
      'OFFER',
      'For Corvane Brewing',
      '',
      'Labels for four seasonal beers    $3,600.00',
      '',
      'Valid for 30 days.',
    ]),
  ],
]);

/**
 * Cuts the date from an ISO timestamp: 2030-05-04T10:00:00.000Z gives 2030-05-04. This is the date
 * in UTC, whereas `day` in days.ts uses the local calendar, so the two can differ by a day around
 * midnight.
 */
const day = (offset: number) => moment(offset).slice(0, 10);

/** The inbox of whoever lets the site read their Gmail, newest first. */
export const mailboxOf = kept(({ name: us }: Organization): Mail[] => [
  {
    message_id: 'print-works-bill',
    about: 'bill',
    sender: '"Sorrelby Print Works" <casper@sorrelbyprint.example>',
    subject: 'Invoice SPW-2291 for the menu cards',
    received_at: moment(-0.2),
    html: BILL_HTML,
    files: [
      pdfFile('Sorrelby Print Works invoice SPW-2291.pdf', [
        'INVOICE',
        'From: Sorrelby Print Works',
        '12 Foundry Yard, Rockland, ME 04841',
        `Bill to: ${us}`,
        '',
        'Invoice number: SPW-2291',
        `Invoice date: ${day(-1)}`,
        `Due date: ${day(29)}`,
        '',
        'Menu cards, 500 pieces    $640.00',
        'Delivery    $45.00',
        '',
        'Amount due: $685.00',
      ]),
    ],
  },
  {
    message_id: 'quillon-contract',
    about: 'contract',
    sender: 'Maren Oakhollow <maren@quilloncoffee.example>',
    subject: 'Our agreement for the new brand',
    received_at: moment(-1.1),
    text: 'Hello,\n\nHere is the agreement, with our brief. More about us <https://quilloncoffee.example/story>\n\nMaren\n\nOn Monday you wrote:\n> We would be glad to design the new bags.',
    files: [
      pdfFile('Quillon Coffee services agreement.pdf', [
        'SERVICES AGREEMENT',
        '',
        `This agreement is made between ${us} and Quillon Coffee Roasters.`,
        '',
        'Client: Quillon Coffee Roasters',
        'Address: 48 Wharf Lane, Portland, ME 04101',
        'Contact: Maren Oakhollow, maren@quilloncoffee.example',
        'Project: Brand and packaging',
        `Start date: ${day(7)}`,
        `End date: ${day(97)}`,
        '',
        '1. Services',
        'The provider designs a brand and the packaging of three coffees.',
        '',
        '2. Fees',
        ...feeTable([
          ['Deposit', 4500, 'On order'],
          ['Brand design', 6000, 'On approval'],
          ['Packaging', 4500, 'On delivery'],
        ]),
        '',
        '3. Payment',
        'Payment terms: Net 30',
        '',
        '4. Termination',
        'Either party may end this agreement with 30 days of written notice.',
      ]),
      wordFile('Quillon Coffee brief.docx', [
        'Brief for the new brand',
        'We roast in small batches and sell to cafes along the coast.',
        'The new bags should be on the shelves before the summer season.',
      ]),
    ],
  },
  {
    message_id: 'harbor-receipt',
    about: 'receipt',
    sender: '<receipts@pierroadsupply.example>',
    subject: '',
    received_at: moment(-2.4),
    files: [
      photo('Pier Road Supply receipt.png', [
        'RECEIPT',
        'Pier Road Supply',
        `Date: ${day(-3)}`,
        '',
        'Foam board, 12 sheets    $54.00',
        'Spray mount    $18.40',
        '',
        'Total: $72.40',
        'Paid in full',
      ]),
    ],
  },
  {
    message_id: 'fernhollow-note',
    about: 'other',
    sender: 'Isolde Brandt <isolde@fernhollow.example>',
    subject: 'Thursday works for us',
    received_at: moment(-3.3),
    files: [],
  },
  {
    message_id: 'moreau-w9',
    about: 'w9',
    sender: 'Moreau Photography <studio@moreau.example>',
    subject: 'The W-9 that you asked for',
    received_at: moment(-5.2),
    files: [
      pdfFile('Moreau Photography W-9.pdf', ['SAMPLE, NOT THE OFFICIAL FORM W-9', '', 'Name: Moreau Photography']),
    ],
  },
  {
    message_id: 'dunmere-bill',
    about: 'bill',
    sender: 'Dunmere Hosting <billing@dunmere.example>',
    subject: 'Your monthly invoice',
    received_at: moment(-8.5),
    files: [
      pdfFile('Dunmere Hosting invoice DH-7730.pdf', [
        'INVOICE',
        'From: Dunmere Hosting',
        `Bill to: ${us}`,
        '',
        'Invoice number: DH-7730',
        `Invoice date: ${day(-9)}`,
        `Due date: ${day(6)}`,
        '',
        'Managed hosting    $240.00',
        '',
        'Amount due: $240.00',
      ]),
    ],
  },
  {
    message_id: 'courier-bill',
    about: 'other',
    sender: 'Edda Rusk <edda@halverdcouriers.example>',
    subject: 'Deliveries of last month',
    received_at: moment(-9.2),
    text: 'Good morning,\n\nThe sheet lists our three runs for you. They come to $126.50, under the number HC-118.\n\nEdda Rusk',
    files: [
      sheet('Deliveries.xlsx', [
        ['Date', 'To', 'Amount'],
        [day(-30), 'Marrowick Hotels', '38.00'],
        [day(-22), 'Osterby Books', '46.50'],
        [day(-14), 'Corvane Brewing', '42.00'],
      ]),
    ],
  },
  {
    message_id: 'bank-notice',
    about: 'other',
    sender: 'Stand-in Bank <alerts@bank.example>',
    subject: 'You received a deposit',
    received_at: moment(-9.6),
    text: 'A deposit of $500.00 was credited to your business account.',
    files: [],
  },
  {
    message_id: 'dunmere-newsletter',
    about: 'other',
    sender: 'Dunmere Hosting <news@dunmere-billing.example>',
    subject: 'Dunmere Dispatch: faster servers, and a new bank',
    received_at: moment(-10.4),
    html: NEWSLETTER_HTML,
    files: [],
  },
]);
