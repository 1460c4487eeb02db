import { expect, it } from 'vitest';
import { toPlatformCompany } from '../../companies/company-list';
import { PLATFORM_SEED } from '../../state/sample/seed';
import { defaultsOf } from './form-defaults';

it.each([
  ['Net 30', 'USD', 'Net 30', 'USD'],
  [null, null, 'Net 15', 'EUR'],
])("a customer's own %s and %s hold, and the template's fill in for none", (payment_terms, currency, ...expected) => {
  const invoiceTemplate = { ...PLATFORM_SEED.invoiceTemplate, paymentTerms: 'net_15' as const, currency: 'EUR' };
  const customer = toPlatformCompany({ id: 9, name: 'Orvik', type: 'customer', payment_terms, currency });
  const defaults = defaultsOf({ data: { ...PLATFORM_SEED, invoiceTemplate }, customer, accounts: [] });
  expect([defaults.terms, defaults.currency]).toEqual(expected);
});
