// Starting a bill takes several requests. A retry after a failure goes on from what the earlier tries have created.
import type { BillLinkFile } from '../../bill-link/bill-link';
import { removeBillFile, uploadBillFiles } from '../../bill-link/bill-link-api';
import { createCompany, createContact, patchContact } from '../../companies/company-api';
import type { TokenGetter } from '../../lib/requests/api';
import { type CreatedBillRequest, createOwnBillRequest } from '../bill-request-api';

export function createBillAttempt(getToken: TokenGetter) {
  const vendors = new Map<string, { id: number; contact?: { id: number; email: string } }>();
  const ownRequests = new Map<number, CreatedBillRequest>();
  const uploads = new Map<string, Map<File, BillLinkFile>>();

  return {
    /** Creates a vendor and, with an e-mail address, its contact. Gives the vendor's id. */
    async addVendor(name: string, email: string, onCreated: () => void) {
      const vendor = vendors.get(name) ?? { id: (await createCompany({ name, type: 'supplier' }, getToken)).id };
      vendors.set(name, vendor);
      try {
        if (email && email !== vendor.contact?.email) {
          const { id } = await (vendor.contact
            ? patchContact(vendor.contact.id, { email }, getToken)
            : createContact(vendor.id, { name, email, roles: ['Billing'] }, getToken));
          vendor.contact = { id, email };
        }
      } finally {
        onCreated();
      }
      return vendor.id;
    },

    async ownRequestFor(company_id: number) {
      const request = ownRequests.get(company_id) ?? (await createOwnBillRequest({ company_id }, getToken));
      ownRequests.set(company_id, request);
      return request;
    },

    /**
     * Makes `files` the link's files: uploads the missing ones, and takes off those removed since the last try. Rejects
     * with the names of those that are still missing.
     */
    async attach(token: string, files: File[]) {
      const attached = uploads.get(token) ?? new Map<File, BillLinkFile>();
      uploads.set(token, attached);
      for (const [file, { id }] of attached) {
        if (files.includes(file)) continue;
        await removeBillFile(token, id);
        attached.delete(file);
      }
      const missing = files.filter((file) => !attached.has(file));
      await uploadBillFiles(token, missing, [...attached.values()], (stored, file) => attached.set(file, stored));
    },
  };
}
