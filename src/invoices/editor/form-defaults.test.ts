import { expect, it } from 'vitest';
import { toPlatformCompany } from '../../companies/company-list';
import { PLATFORM_SEED } from '../../state/sample/seed';
import type { InvoiceTemplateRecord } from '../../templates/invoice-template-list';
import { defaultsOf } from './form-defaults';

const usual = { ...PLATFORM_SEED.invoiceTemplate, paymentTerms: 'net_15', currency: 'EUR' };
const chosen = { payment_terms: 'net_60', currency: 'GBP' } as InvoiceTemplateRecord;

it.each([
  ['that every client starts with', 'Net 30', 'USD', ['Net 60', 'GBP']],
  ['that the usual template fills in', 'Net 15', 'EUR', ['Net 60', 'GBP']],
  ['of which one was chosen for the client', 'Net 30', 'CAD', ['Net 60', 'CAD']],
  ['that were chosen for the client', 'net_45', 'CAD', ['Net 45', 'CAD']],
  ['that are not there', null, null, ['Net 60', 'GBP']],
])(
  'beside terms and a currency %s, the template of an invoice says the rest',
  (_, payment_terms, currency, expected) => {
    const customer = toPlatformCompany({ id: 9, name: 'Orvik', type: 'customer', payment_terms, currency });
    const data = { ...PLATFORM_SEED, invoiceTemplate: usual };
    const defaults = defaultsOf({ data, customer, accounts: [], template: chosen });
    expect([defaults.terms, defaults.currency]).toEqual(expected);
  },
);
