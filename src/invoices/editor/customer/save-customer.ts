import { createCompany, patchCompany } from '../../../companies/company-api';
import { toPlatformCompany } from '../../../companies/company-list';
import { addressToApi, BLANK_COMPANY_ADDRESS } from '../../../records/address/address-fields';
import type { PlatformCompany } from '../../../state/company';
import { isLiveId, liveNumber } from '../../../state/ids';
import { addCompany, appendAudit } from '../../../state/updates';
import type { Editor } from '../editor';
import { chooseCustomer } from '../invoice-form';

export type Addresses = Pick<PlatformCompany, 'billingAddress' | 'shippingAddress'>;
export type NewCustomer = Addresses & { name: string };

/** Adds a customer and chooses it. */
export async function createCustomer({ host, getToken, change }: Editor, customer: NewCustomer) {
  const { name, billingAddress, shippingAddress } = customer;
  if (!getToken) {
    const { data, company } = addCompany(host.data, { ...customer, type: 'customer' });
    host.onApply(data, `${name} added`);
    return change(chooseCustomer(data, company.id));
  }
  const addresses = { ...addressToApi('billing', billingAddress), ...addressToApi('shipping', shippingAddress) };
  const company = toPlatformCompany(await createCompany({ name, type: 'customer', ...addresses }, getToken));
  host.onCompanyCreated(company);
  change(chooseCustomer(host.data, company.id));
  host.onToast(`${company.name} created`);
}

const SAVED = 'Customer addresses saved';

/** An absent address is cleared. */
export async function saveAddresses({ host, getToken }: Editor, company: PlatformCompany, addresses: Addresses) {
  if (getToken && isLiveId(company.id)) {
    const body = {
      ...addressToApi('billing', addresses.billingAddress ?? BLANK_COMPANY_ADDRESS),
      ...addressToApi('shipping', addresses.shippingAddress ?? BLANK_COMPANY_ADDRESS),
    };
    host.onCompanyCreated(toPlatformCompany(await patchCompany(liveNumber(company.id), body, getToken)));
    host.onLiveChanged();
    return host.onToast(SAVED);
  }
  const companies = host.data.companies.map((one) => (one.id === company.id ? { ...one, ...addresses } : one));
  const entry = {
    action: 'Company updated',
    objectType: 'company',
    objectLabel: company.name,
    source: 'user',
  } as const;
  host.onApply(appendAudit({ ...host.data, companies }, entry), SAVED);
}
