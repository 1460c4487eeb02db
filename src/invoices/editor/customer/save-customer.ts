import { createCompany, getCompany, patchCompany } from '../../../companies/company-api';
import { toPlatformCompany } from '../../../companies/company-list';
import { termsOfNewClient } from '../../../companies/company-rules';
import { takeOut } from '../../../lib/filled-in';
import { editsOf } from '../../../lib/is-equal';
import { looksSame, saveOver } from '../../../lib/requests/same-record';
import { addressToApi, BLANK_COMPANY_ADDRESS } from '../../../records/address/address-fields';
import type { PlatformCompany } from '../../../state/company';
import { isLiveId, liveNumber } from '../../../state/ids';
import { addCompany, appendAudit } from '../../../state/updates';
import type { Editor } from '../editor';
import { chooseCustomer } from '../invoice-form';

export type Addresses = Pick<PlatformCompany, 'billingAddress' | 'shippingAddress'>;
/** A customer's addresses as the fields were filled, and as they stand now. `show` refills the fields. */
export type AddressEdits = {
  shown: Addresses;
  typed: Addresses;
  show: (merged: Addresses, stored: Addresses) => void;
};
/** What this person may do with customers. */
export type CustomerRights = { maySee: boolean; mayManage: boolean };
export type NewCustomer = Addresses & { name: string };

/**
 * Chooses a customer. A file that was read for another one is not this customer's business, nor are the terms, the PO
 * number and the message that were copied from the other's last invoice.
 */
export function chooseByHand({ host, customers, form, reading, change }: Editor, companyId: string) {
  const isOther = reading?.companyId && reading.companyId !== companyId;
  const dropped = isOther ? form.attachments.filter(({ file }) => file && reading.files.includes(file)) : [];
  const copied = companyId === form.companyId ? undefined : reading?.copied;
  change((now) => {
    const own = copied ? takeOut(now, copied) : now;
    const chosen = chooseCustomer(own, companyId);
    return { ...own, ...chosen, attachments: chosen.attachments.filter((entry) => !dropped.includes(entry)) };
  });
  if (dropped.length === 0) return;
  const owner = customers.find(({ id }) => id === reading?.companyId)?.name ?? 'another customer';
  host.onToast(`No longer attached: ${dropped.map(({ name }) => name).join(', ')} (${owner})`);
}

/** Adds a customer. Resolves to its id. */
export async function createCustomer({ host, getToken }: Editor, customer: NewCustomer) {
  const { name, billingAddress, shippingAddress } = customer;
  if (!getToken) {
    const { data, company } = addCompany(host.data, { ...customer, type: 'customer' });
    host.onApply(data, `${name} added`);
    return company.id;
  }
  const body = {
    name,
    type: 'customer' as const,
    ...termsOfNewClient(host.data.invoiceTemplate),
    ...addressToApi('billing', billingAddress),
    ...addressToApi('shipping', shippingAddress),
  };
  const company = toPlatformCompany(await createCompany(body, getToken));
  host.onCompanyCreated(company);
  host.onToast(`${company.name} created`);
  return company.id;
}

const SAVED = 'Customer addresses saved';

const addressesOf = ({ billingAddress, shippingAddress }: Addresses) => ({ billingAddress, shippingAddress });

/** The fields of the addresses that differ from the stored ones. An address that is undefined is cleared. */
function changesOf(addresses: Addresses, stored: Addresses) {
  const changes = editsOf(addresses, stored);
  const { billingAddress = BLANK_COMPANY_ADDRESS, shippingAddress = BLANK_COMPANY_ADDRESS } = changes;
  const billing = 'billingAddress' in changes ? addressToApi('billing', billingAddress) : {};
  const shipping = 'shippingAddress' in changes ? addressToApi('shipping', shippingAddress) : {};
  return { ...billing, ...shipping };
}

export async function saveAddresses({ host, getToken }: Editor, company: PlatformCompany, edits: AddressEdits) {
  if (looksSame(edits.typed, edits.shown)) return;
  if (getToken && isLiveId(company.id)) {
    const id = liveNumber(company.id);
    const saved = await saveOver({
      ...edits,
      read: async () => addressesOf(toPlatformCompany(await getCompany(id, getToken))),
      send: (merged, stored) => patchCompany(id, changesOf(merged, stored), getToken),
      what: 'these addresses',
    });
    host.onCompanyCreated(toPlatformCompany(saved));
    host.onLiveChanged();
    return host.onToast(SAVED);
  }
  const companies = host.data.companies.map((one) => (one.id === company.id ? { ...one, ...edits.typed } : one));
  const entry = {
    action: 'Company updated',
    objectType: 'company',
    objectLabel: company.name,
    source: 'user',
  } as const;
  host.onApply(appendAudit({ ...host.data, companies }, entry), SAVED);
}
