import type { BillStatus } from '../../src/state/bill.ts';
import type { CompanyKey } from './companies.ts';
import type { Colleague } from './team.ts';
import type { WorkKey } from './works.ts';

type BillRow = {
  vendor: CompanyKey;
  number: string;
  status: BillStatus;
  /** The due date, in days from today. */
  due: number;
  work?: WorkKey;
  lines: [description: string, amount: number][];
  /** The bill's owner. Defaults to finance, or to the vendor if the vendor is a member. */
  owner?: Colleague;
  approver?: Colleague;
  /** The purchase order that the bill is matched against. */
  order?: string;
};

export const BILLS: BillRow[] = [
  {
    vendor: 'printWorks',
    number: 'SP-3381',
    status: 'Needs Approval',
    due: 27,
    work: 'rooms',
    lines: [
      ['Room signs, 84 pieces', 2940],
      ['Delivery to Quay Street', 120],
    ],
    order: 'PO-138',
  },
  {
    vendor: 'electric',
    number: 'HE-118',
    status: 'Needs Approval',
    due: 4,
    work: 'rooms',
    lines: [
      ['Lights for the outside signs', 1800],
      ['Second visit', 250],
    ],
    order: 'PO-136',
  },
  {
    vendor: 'moreau',
    number: 'MP-27',
    status: 'Needs Approval',
    due: 14,
    work: 'catalogue',
    lines: [['Photography, 3 days', 2700]],
    approver: 'finance',
  },
  {
    vendor: 'moreau',
    number: 'MP-26',
    owner: 'founder',
    status: 'Ready to Pay',
    due: 2,
    work: 'catalogue',
    lines: [['Photographs of the tents', 900]],
  },
  {
    vendor: 'hosting',
    number: 'DH-2210',
    owner: 'founder',
    status: 'Ready to Pay',
    due: -2,
    work: 'site',
    lines: [['Servers, one month', 140]],
  },
  { vendor: 'fernhollow', number: 'F-61', status: 'Needs Review', due: 17, work: 'stand', lines: [['Timber', 1130]] },
  { vendor: 'electric', number: 'HE-121', status: 'Bill Received', due: 12, work: 'taproom', lines: [['Wiring', 760]] },
  { vendor: 'printWorks', number: 'SP-3374', status: 'Scheduled', due: 5, work: 'reading', lines: [['Signs', 610]] },
  {
    vendor: 'printWorks',
    number: 'SP-3340',
    status: 'Payment Processing',
    due: 1,
    work: 'labels',
    lines: [['Proofs on film', 330]],
  },
  { vendor: 'moreau', number: 'MP-24', status: 'Paid', due: -20, work: 'catalogue', lines: [['Test shots', 450]] },
  {
    vendor: 'hosting',
    number: 'DH-2147',
    status: 'Paid',
    due: -32,
    work: 'site',
    lines: [['Servers, one month', 140]],
  },
  { vendor: 'printWorks', number: 'SP-3302', status: 'Paid', due: -47, work: 'festival', lines: [['Posters', 980]] },
  { vendor: 'electric', number: 'HE-109', status: 'Voided', due: -16, lines: [['Billed twice', 420]] },
];

/** Vendors who have been asked for a bill and have not sent it yet. */
export const BILL_REQUESTS: { vendor: CompanyKey; purpose: string; work?: WorkKey; expired: boolean }[] = [
  { vendor: 'moreau', purpose: 'Photographs of the tap room', work: 'taproom', expired: false },
  { vendor: 'printWorks', purpose: 'Second batch of room signs', work: 'rooms', expired: true },
];

/** Vendors with a monthly bill reminder; `next` is its date in days from today. */
export const BILL_SCHEDULES: { vendor: CompanyKey; next: number }[] = [
  { vendor: 'moreau', next: 5 },
  { vendor: 'hosting', next: 12 },
];
