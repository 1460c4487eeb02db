/*
 * Holds two lists of demo records, comments that people left on companies, works and bills, and
 * notices about events in the same demo business. Each entry points at its record with a tuple
 * whose first element names the kind of record and whose remaining elements identify it, so a
 * reader must check that first element before using the rest. Times are offsets in days instead of
 * dates, with negative values in the past, which keeps the data recent whenever it is loaded.
 * Names and amounts inside the texts are written out by hand and do not follow changes in the
 * other tables.
 */
import type { CompanyKey } from './companies.ts';
import type { Colleague } from './team.ts';
import type { WorkKey } from './works.ts';

/** The record that a comment is on. A bill is identified by its number. */
export type CommentAbout = readonly ['company', CompanyKey] | readonly ['work', WorkKey] | readonly ['bill', string];
/** An invoice, identified by its work and its milestone. */
export type InvoiceAbout = readonly ['invoice', WorkKey, string];

/** The demo comments; `at` is in days from now. */
export const COMMENTS: { about: CommentAbout; at: number; by: Colleague; body: string; to?: Colleague }[] = [
  { about: ['company', 'marrowick'], at: -34, by: 'founder', body: 'Ines wants one invoice for each house.' },
  {
    about: ['company', 'marrowick'],
    at: -2.2,
    by: 'finance',
    body: 'The rest of the sign system is promised for next week.',
  },
  { about: ['company', 'corvane'], at: -4, by: 'business', body: 'Tobin is at the brewery on Tuesdays and Thursdays.' },
  {
    about: ['company', 'moreau'],
    at: -9,
    by: 'founder',
    body: 'Ask for the insurance certificate before the next job.',
  },
  {
    about: ['work', 'rooms'],
    at: -6,
    by: 'business',
    body: 'The lift at Pier Road has its own floor names. See the plan.',
  },
  { about: ['work', 'rooms'], at: -1.1, by: 'founder', body: 'Could you order the lights again?', to: 'finance' },
  { about: ['work', 'site'], at: -3, by: 'admin', body: 'Two practices want to test booking next week.' },
  {
    about: ['work', 'labels'],
    at: -0.3,
    by: 'business',
    body: 'They will pay the labels first and talk about the reprint.',
  },
  { about: ['bill', 'HE-118'], at: -0.8, by: 'finance', body: 'The second visit was not in our order.', to: 'founder' },
];

type Notice = {
  /**
   * Days from now, negative for the past and fractional for hours: -0.2 is 4.8 hours ago, and
   * -0.02 is about 29 minutes ago.
   */
  at: number;
  /**
   * This is a plain string, so the compiler does not catch a misspelt kind.
   */
  kind: string;
  title: string;
  body: string;
  /**
   * An invoice needs two parts after its tag, the work and the milestone, as in 'labels' with
   * 'Reprint'. The work key is checked by the compiler, but the milestone and a bill number are
   * free strings.
   */
  about: CommentAbout | InvoiceAbout;
  /**
   * Either true or left out. Writing false does not compile, so a read notice simply omits the
   * field.
   */
  unread?: true;
  /** The recipients. Defaults to the founder, the other administrator and finance. */
  to?: Colleague[];
};

/**
 * The entries are not sorted by `at` throughout: -25 stands before -21, and -1.5 comes last. The
 * mention on HE-118 repeats the body and the -0.8 offset of the finance comment in COMMENTS, so
 * the two should change together.
 */
export const NOTICES: Notice[] = [
  {
    at: -0.02,
    kind: 'approval_requested',
    title: 'Approval requested',
    body: 'Bea Lindt asks for lamps above the menu boards, $860.00.',
    about: ['work', 'taproom'],
    unread: true,
  },
  {
    at: -0.2,
    kind: 'payment_received',
    title: 'Payment on its way',
    body: 'Osterby Books paid $2,750.00 by bank. It arrives in two days.',
    about: ['invoice', 'reading', 'Signs'],
    unread: true,
  },
  {
    at: -0.8,
    kind: 'mentioned',
    title: 'Finn Berg mentioned you',
    body: 'The second visit was not in our order.',
    about: ['bill', 'HE-118'],
    unread: true,
    to: ['founder'],
  },
  {
    at: -1,
    kind: 'supplier_reply',
    title: 'New bill',
    body: 'Moreau Photography sent MP-27 for $2,700.00.',
    about: ['bill', 'MP-27'],
    unread: true,
  },
  {
    at: -2,
    kind: 'invoice_overdue',
    title: 'Invoice overdue',
    body: 'Corvane Brewing has not paid the reprint, $850.00.',
    about: ['invoice', 'labels', 'Reprint'],
    unread: true,
  },
  {
    at: -3.5,
    kind: 'customer_reply',
    title: 'Corvane Brewing replied',
    body: 'They say that the printer made the mistake.',
    about: ['invoice', 'labels', 'Reprint'],
  },
  {
    at: -5,
    kind: 'approval_completed',
    title: 'Changes requested',
    body: 'Finn Berg sent back the second half of the exhibition stand.',
    about: ['invoice', 'stand', 'Second half'],
  },
  {
    at: -7,
    kind: 'assigned',
    title: 'Assigned to you',
    body: 'Berth map for Sorrelby Marina.',
    about: ['work', 'berths'],
    to: ['founder'],
  },
  {
    at: -8,
    kind: 'document_opened',
    title: 'Agreement opened',
    body: 'Joss Arden opened the agreement about the window displays.',
    about: ['work', 'windows'],
  },
  {
    at: -25,
    kind: 'document_signed',
    title: 'Agreement signed',
    body: 'Tobin Crane signed the agreement about the tap room.',
    about: ['work', 'taproom'],
  },
  {
    at: -21,
    kind: 'invitation_accepted',
    title: 'Vic Moreau joined',
    body: 'Moreau Photography can now send bills here.',
    about: ['company', 'moreau'],
  },
  {
    at: -1.5,
    kind: 'approval_completed',
    title: 'Bill approved',
    body: 'MP-26 is approved and will be paid soon.',
    about: ['bill', 'MP-26'],
    unread: true,
    to: ['vendor'],
  },
];
