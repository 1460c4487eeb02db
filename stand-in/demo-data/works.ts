/*
 * Describes the demo's works, their milestones and some single invoices as plain tables, from
 * which other steps build the records. Days are counted from today, with negative numbers in the
 * past, so the demo keeps its shape whenever it is made. Amounts are in whole currency units, not
 * cents. The order of milestones carries meaning: the first one sets the work's start date, and
 * billing events are matched to invoices by position.
 */
import type { InvoiceRecordStatus } from '../../src/invoices/invoice-record.ts';
import type { FulfillmentStep, WorkStage } from '../../src/state/work.ts';
import type { CompanyKey } from './companies.ts';
import type { Colleague } from './team.ts';

/**
 * Details that only some milestones need. The types don't tie them to a status, so whoever edits a
 * row has to keep the two in step. In `rooms`, for example, the 'partially_paid' invoice of 11,200
 * has `paid: 5000`, which leaves 6200 open. Likewise, `answer` stands in the table beside
 * 'rejected' and 'changes_requested'.
 */
type More = {
  /** The amount received so far on a partly paid invoice. */
  paid?: number;
  /** The invoice's lines, which add up to the milestone's amount. */
  lines?: [description: string, qty: number, unitPrice: number][];
  /** The milestone is billed only after somebody confirms that it is reached. */
  confirm?: true;
  /**
   * What the client objects to, in words. The invoice keeps its ordinary status, such as 'sent',
   * and the dispute is noted beside it.
   */
  disputed?: string;
  /** The date on which the client promised to pay, in days from today. */
  promised?: number;
  /** Days until a payment in transit arrives. */
  arriving?: number;
  /** The client has started to pay, but has yet to verify the bank account. */
  unverified?: true;
  /** How many days ago approval was requested. */
  asked?: number;
  /** Who has approved the invoice so far. */
  approvedBy?: Colleague[];
  /** Finance's reason for sending the invoice back or rejecting it. */
  answer?: string;
};

/** A milestone and its invoice; `due` is in days from today. */
export type Milestone = [label: string, amount: number, status: InvoiceRecordStatus, due: number, more?: More];

/**
 * One work as the table states it. Values that follow from others, such as the start date, the
 * total value, the supplier cost and the margin, are left out here and worked out when the record
 * is built.
 */
type Row = {
  /**
   * Signature requests find a statement of work by this name followed by " SOW.pdf". For the works
   * that have such a request, the stored file must be named to match.
   */
  name: string;
  /**
   * Also decides when milestones are billed: the client's payment term is taken off each due date.
   */
  client: CompanyKey;
  type: 'project' | 'order' | 'engagement';
  /**
   * For a work with milestones, 'agreement' shows its agreement as sent; at any other stage it
   * shows as signed.
   */
  stage: WorkStage;
  /**
   * The same person becomes the owner of every step and the manager of the billing schedule.
   */
  owner: Colleague;
  /** The work's due date, in days from today. */
  due: number;
  summary: string;
  next: string;
  /**
   * Left out, the work is 'clear'.
   */
  attention?: 'attention' | 'blocked';
  /** The milestones add up to the work's value, and each becomes an invoice. */
  milestones: Milestone[];
  /** The recurring fee whose occurrences the milestones are. */
  monthlyFee?: [label: string, amount: number];
  /** The work's estimated value while nothing is agreed. */
  budget?: number;
  /**
   * Each step's `due` is in days from today too. The position in the list becomes part of the
   * step's id.
   */
  steps?: [name: string, status: FulfillmentStep['status'], due: number][];
  /**
   * Makes the work private to its owner and these people. Even an empty list does so, with the
   * owner alone; leave it out for a public work.
   */
  onlyFor?: Colleague[];
};

/**
 * `satisfies` checks each row against `Row` but keeps the exact keys, from which `WorkKey` is
 * made. Where a milestone has lines, they must add up to its amount: in `catalogue`, 96 × 85 + 3 ×
 * 1450 + 457.5 = 12,967.5. In `care`, the milestones are the months of one fee, 30 days apart and
 * 1200 each, and the work's due date is also the day on which the fee ends. Records are made in
 * the order of the rows, so moving a row changes the ids that works receive.
 */
const ROWS = {
  rooms: {
    name: 'Wayfinding for three hotels',
    client: 'marrowick',
    type: 'project',
    stage: 'fulfillment',
    owner: 'founder',
    due: 41,
    summary: 'Room numbers, floor maps and outside signs for the houses at Quay Street, Pier Road and Elm Park.',
    next: 'Check the floor maps on site',
    milestones: [
      ['Site survey', 7400, 'paid', -68],
      ['Sign system', 11_200, 'partially_paid', -6, { paid: 5000, promised: 5 }],
      ['Signs in production', 9800, 'sent', 12],
      ['Signs in place', 5600, 'scheduled', 41, { confirm: true }],
    ],
    steps: [
      ['Survey of all floors', 'done', -100],
      ['Sign system agreed', 'done', -40],
      ['Production', 'in-progress', 16],
      ['Installation', 'todo', 36],
    ],
  },
  care: {
    name: 'Design care, monthly',
    client: 'marrowick',
    type: 'engagement',
    stage: 'invoice',
    owner: 'business',
    due: 120,
    summary: 'Two days a month for menus, offers and small corrections.',
    next: 'Plan the coming month with Dara',
    monthlyFee: ['Design care', 1200],
    milestones: [
      ['Month 1', 1200, 'paid', -118],
      ['Month 2', 1200, 'paid', -88],
      ['Month 3', 1200, 'paid', -58],
      ['Month 4', 1200, 'paid', -28],
      ['Month 5', 1200, 'sent', 2],
      ['Month 6', 1200, 'scheduled', 32],
    ],
  },
  festival: {
    name: 'Book festival posters',
    client: 'osterby',
    type: 'order',
    stage: 'completed',
    owner: 'business',
    due: -40,
    summary: 'Four posters and a programme for three days of readings.',
    next: 'Ask for a reference',
    milestones: [
      ['Posters', 2400, 'paid', -40],
      ['Programme', 1850, 'paid', -21],
    ],
  },
  windows: {
    name: 'Window displays',
    client: 'osterby',
    type: 'project',
    stage: 'agreement',
    owner: 'business',
    due: 49,
    summary: 'One display a season for both shops, built so that the staff can change it.',
    next: 'Get the signed agreement from Joss',
    attention: 'attention',
    milestones: [
      ['Deposit', 2200, 'in_review', 11, { asked: 0.1 }],
      ['Displays', 4400, 'scheduled', 49],
    ],
  },
  site: {
    name: 'Website with online booking',
    client: 'tavrin',
    type: 'project',
    stage: 'fulfillment',
    owner: 'founder',
    due: 58,
    summary: 'A new website for five practices. Patients book and move appointments themselves.',
    next: 'Test booking with two practices',
    milestones: [
      ['Kickoff', 6500, 'paid', -75],
      ['Design', 6500, 'paid', -33],
      ['Booking', 9800, 'in_review', 27, { asked: 2, approvedBy: ['founder'] }],
      ['Launch', 6200, 'scheduled', 58, { confirm: true }],
    ],
    steps: [
      ['Pages and texts', 'done', -36],
      ['Booking', 'in-progress', 9],
      ['Move of the old pages', 'todo', 30],
      ['Launch', 'todo', 58],
    ],
  },
  report: {
    name: 'Patient report',
    client: 'tavrin',
    type: 'order',
    stage: 'invoice',
    owner: 'founder',
    due: 6,
    summary: 'Sixteen pages about the year, in print and for the website.',
    next: 'Decide about the invoice',
    milestones: [
      [
        'Layout',
        4300,
        'in_review',
        30,
        {
          lines: [
            ['Pages', 16, 250],
            ['Cover', 1, 300],
          ],
        },
      ],
      ['Rush fee', 650, 'rejected', 30, { answer: 'Not agreed with the client.' }],
    ],
    onlyFor: ['finance'],
  },
  catalogue: {
    name: 'Trail catalogue',
    client: 'kelluna',
    type: 'project',
    stage: 'invoice',
    owner: 'founder',
    due: 14,
    summary: 'Ninety-six pages with new photographs of the whole range.',
    next: 'Send the invoice for layout and photographs',
    attention: 'attention',
    milestones: [
      ['Concept', 4115.25, 'paid', -44],
      [
        'Layout and photographs',
        12_967.5,
        'issued',
        30,
        {
          approvedBy: ['founder', 'finance'],
          lines: [
            ['Pages laid out', 96, 85],
            ['Days of photography', 3, 1450],
            ['Retouching', 1, 457.5],
          ],
        },
      ],
      ['Print files', 1900, 'draft', 12],
    ],
  },
  labels: {
    name: 'Can labels for four beers',
    client: 'corvane',
    type: 'order',
    stage: 'payment',
    owner: 'business',
    due: -30,
    summary: 'A label for each beer, and a file that their printer can change.',
    next: 'Call Tobin about the open invoices',
    attention: 'blocked',
    milestones: [
      ['Labels', 5200, 'sent', -12, { promised: 4, lines: [['Label designs', 4, 1300]] }],
      ['Reprint', 850, 'sent', -3, { disputed: 'They say that the printer made the mistake.' }],
    ],
  },
  taproom: {
    name: 'Tap room boards',
    client: 'corvane',
    type: 'project',
    stage: 'fulfillment',
    owner: 'business',
    due: 52,
    summary: 'Menu boards and wall lettering for the new tap room.',
    next: 'Order the boards',
    milestones: [
      ['Deposit', 3000, 'issued', 15],
      ['Boards and lettering', 7200, 'scheduled', 52],
    ],
    steps: [
      ['Drawings', 'done', -8],
      ['Boards', 'in-progress', 20],
      ['Lettering', 'todo', 45],
    ],
  },
  bakery: {
    name: 'Shop sign and bags',
    client: 'brindlecot',
    type: 'project',
    stage: 'offer',
    owner: 'business',
    due: 70,
    summary: 'A hand-painted sign, paper bags and a stamp.',
    next: 'Send the offer',
    milestones: [],
    budget: 4600,
  },
  berths: {
    name: 'Berth map',
    client: 'marina',
    type: 'project',
    stage: 'request',
    owner: 'founder',
    due: 95,
    summary: 'A map of 140 berths for the pier and for phones.',
    next: 'Visit the harbour',
    milestones: [],
    budget: 8200,
  },
  letterhead: {
    name: 'Letterhead and cards',
    client: 'halverd',
    type: 'order',
    stage: 'completed',
    owner: 'finance',
    due: -52,
    summary: 'Letterhead, cards and a template for briefs.',
    next: '—',
    milestones: [
      ['Stationery', 1960, 'paid', -52],
      ['Second print run', 640, 'voided', -50],
    ],
    onlyFor: ['founder'],
  },
  stand: {
    name: 'Shared exhibition stand',
    client: 'fernhollow',
    type: 'project',
    stage: 'fulfillment',
    owner: 'founder',
    due: 20,
    summary: 'One stand for both studios at the design fair.',
    next: 'Correct the second invoice',
    attention: 'attention',
    milestones: [
      ['First half', 3900, 'paid', -15],
      ['Second half', 3900, 'changes_requested', 20, { asked: 5.1, answer: 'Take off the walls that we lent them.' }],
    ],
  },
  brochure: {
    name: 'Sales brochure',
    client: 'fennwick',
    type: 'order',
    stage: 'completed',
    owner: 'founder',
    due: -82,
    summary: 'A brochure for the houses at the river.',
    next: '—',
    milestones: [
      ['First half', 3200, 'paid', -110],
      ['Second half', 3200, 'paid', -82],
    ],
  },
  reading: {
    name: 'Signs for the reading room',
    client: 'osterby',
    type: 'order',
    stage: 'payment',
    owner: 'business',
    due: -10,
    summary: 'Shelf signs and a board with the opening hours.',
    next: 'Wait for the payment',
    milestones: [['Signs', 2750, 'sent', 3, { arriving: 2 }]],
  },
} satisfies Record<string, Row>;

/**
 * A new row extends this type by itself. Other tables that name works by key are then checked
 * against it, so a renamed or removed row shows up there as a type error.
 */
export type WorkKey = keyof typeof ROWS;
/**
 * The same rows under the wider type. Through `ROWS`, reading an optional field such as `budget`
 * for any key would be a type error, because some rows don't have it.
 */
export const WORKS: Record<WorkKey, Row> = ROWS;

/** Invoices that belong to no work. */
export const SINGLE_INVOICES: { client: CompanyKey; owner: Colleague; milestone: Milestone }[] = [
  { client: 'brindlecot', owner: 'business', milestone: ['Opening hours on the door', 180, 'paid', -64] },
  { client: 'brindlecot', owner: 'business', milestone: ['Price tags', 240, 'sent', 8, { unverified: true }] },
  { client: 'kelluna', owner: 'founder', milestone: ['Photo edits, rush', 380, 'draft', 30] },
  { client: 'marina', owner: 'founder', milestone: ['Workshop about signs', 950, 'paid', -25] },
  { client: 'fernhollow', owner: 'founder', milestone: ['Loan of exhibition walls', 520, 'sent', 6] },
];
