/*
 * Lists the demo's purchase orders and purchase requests as plain rows. They refer to companies,
 * works and colleagues by key, since ids exist only once the records are made, and the key types
 * let the compiler reject a misspelled one.
 */
import type { CompanyKey } from './companies.ts';
import type { Colleague } from './team.ts';
import type { WorkKey } from './works.ts';

type OrderRow = {
  vendor: CompanyKey;
  number: string;
  status: 'Draft' | 'Sent' | 'Confirmed' | 'Partial' | 'Received';
  items: string;
  /**
   * Text with its unit, such as '84 signs', so it can't be used for sums as it is.
   */
  quantity: string;
  cost: number;
  delivery: number;
  work?: WorkKey;
};

/**
 * The delivery numbers fit the statuses: they are above zero up to 'Confirmed' and below zero for
 * 'Partial' and 'Received'.
 */
export const PURCHASE_ORDERS: OrderRow[] = [
  {
    vendor: 'printWorks',
    number: '',
    status: 'Draft',
    items: 'Menu boards',
    quantity: '6 boards',
    cost: 1320,
    delivery: 24,
    work: 'taproom',
  },
  {
    vendor: 'fernhollow',
    number: 'PO-141',
    status: 'Sent',
    items: 'Exhibition walls',
    quantity: '4 walls',
    cost: 1680,
    delivery: 15,
    work: 'stand',
  },
  {
    vendor: 'printWorks',
    number: 'PO-139',
    status: 'Confirmed',
    items: 'Floor maps',
    quantity: '9 maps',
    cost: 1530,
    delivery: 10,
    work: 'rooms',
  },
  {
    vendor: 'printWorks',
    number: 'PO-138',
    status: 'Partial',
    items: 'Room signs',
    quantity: '84 signs',
    cost: 3060,
    delivery: -3,
    work: 'rooms',
  },
  {
    vendor: 'electric',
    number: 'PO-136',
    status: 'Received',
    items: 'Lights for the outside signs',
    quantity: '3 sets',
    cost: 1800,
    delivery: -12,
    work: 'rooms',
  },
];

type RequestRow = {
  vendor: CompanyKey;
  status: 'Pending' | 'Approved' | 'Rejected';
  by: Colleague;
  description: string;
  cost: number;
  reason: string;
  needed: number;
  /** How many days ago the purchase was requested. */
  asked: number;
  work?: WorkKey;
};

/**
 * The approved request and the draft order for the menu boards describe one purchase, with the
 * same vendor, work, cost of 1320 and 24 for needed and delivery. Change both together.
 */
export const PURCHASE_REQUESTS: RequestRow[] = [
  {
    vendor: 'printWorks',
    status: 'Approved',
    by: 'business',
    description: 'Menu boards',
    cost: 1320,
    reason: 'Agreed with Corvane',
    needed: 24,
    asked: 6,
    work: 'taproom',
  },
  {
    vendor: 'moreau',
    status: 'Rejected',
    by: 'founder',
    description: 'Film of the harbour',
    cost: 2400,
    reason: 'Would help the offer',
    needed: 30,
    asked: 13,
    work: 'berths',
  },
];
