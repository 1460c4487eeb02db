import type { BillRequest } from '../../src/bills/bill-request-list.ts';
import type { ApiAddressFields } from '../../src/records/address/address-fields.ts';
import type { KeptFile } from '../files/store.ts';
import type { Bill, Business } from './business.ts';
import { kept } from './kept.ts';
import type { Person } from './people.ts';

type BillLink = {
  request: BillRequest;
  /** The member who will own the bill. */
  owner: Person;
  isLogging: boolean;
  isRevising: boolean;
  billId?: number;
  files: Pick<KeptFile, 'id' | 'filename' | 'content_type' | 'bytes'>[];
};

/** A business's bill links, by token. */
export const billLinksOf = kept((_: Business) => new Map<string, BillLink>());

/** Bank connections by vendor id, or by link while it has no vendor. One without `last4` was left unfinished. */
export const vendorBanksOf = kept((_: Business) => new Map<number | BillLink, { last4?: string }>());

/** Makes a link and gives its token, which starts with the organization's id. */
export function addBillLink(business: Business, organizationId: number, link: Omit<BillLink, 'isRevising' | 'files'>) {
  const token = `${organizationId}-${crypto.randomUUID()}`;
  billLinksOf(business).set(token, { ...link, isRevising: false, files: [] });
  return token;
}

/** Opens a bill's link for a new version and gives its token. A demo bill gets its link now. */
export function reopenBillLink(business: Business, organizationId: number, bill: Bill, email: string) {
  const links = billLinksOf(business);
  const request = { id: bill.id, email, purpose: '', expired: false };
  const token =
    [...links].find(([, { billId }]) => billId === bill.id)?.[0] ??
    addBillLink(business, organizationId, { request, owner: bill.approver, isLogging: false, billId: bill.id });
  Object.assign(links.get(token) ?? {}, { isRevising: true, isLogging: false });
  return token;
}

/** Ends a revision that was opened and not sent: an approved bill takes no new version. */
export function closeBillLink(business: Business, bill: Bill) {
  bill.revise_link = null;
  for (const link of billLinksOf(business).values()) if (link.billId === bill.id) link.isRevising = false;
}

export const addressFieldsOf = (record: object): ApiAddressFields =>
  Object.fromEntries(
    Object.entries(record).filter(([field]) =>
      /^(?:billing|shipping)_(?:line[12]|city|state|postal_code|country)$/.test(field),
    ),
  );
