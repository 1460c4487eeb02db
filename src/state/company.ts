/*
 * Describes the companies a workspace deals with and the people at them, as types only, so nothing
 * here is checked at run time. A contact points to its company through `companyId`, and the
 * company holds no list of contacts, so a company's people are found by filtering contacts on that
 * id.
 */
import type { Shared } from './sharing';

export type Address = {
  line1: string;
  line2?: string;
  city: string;
  state: string;
  postalCode: string;
  country: string;
};

/**
 * 'both' is a value of its own, so a filter for customers or for suppliers has to accept it too.
 */
export type CompanyType = 'customer' | 'supplier' | 'both';

/** A client, a vendor, or both. */
export type PlatformCompany = Shared & {
  id: string;
  name: string;
  type: CompanyType;
  industry: string;
  owner: string;
  openWork: number;
  totalRevenue: number;
  outstandingAr: number;
  overdueAmount: number;
  openPos: number;
  totalSpend: number;
  outstandingAp: number;
  lastActivity: string;
  nextAction: string;
  insights: string[];
  website?: string;
  description?: string;
  paymentTerms?: string;
  currency?: string;
  billingAddress?: Address;
  shippingAddress?: Address;
  /** Only false means inactive. */
  active?: boolean;
  /** Whether the company is tracked for 1099 reporting. */
  isContractor?: boolean;
  onTimeDeliveryRate?: number;
  avgLeadTimeDays?: number;
};

/** A person at a company. */
export type PlatformContact = {
  id: string;
  companyId: string;
  name: string;
  email: string;
  role: string;
  phone?: string;
  jobTitle?: string;
  department?: string;
  preferredMethod?: string;
  roles?: string[];
  notes?: string;
};
