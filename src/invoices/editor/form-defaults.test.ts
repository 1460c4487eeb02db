import { expect, it } from 'vitest';
import { toPlatformCompany } from '../../companies/company-list';
import type { PlatformInvoice } from '../../state/invoice';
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

it.each<[string, Partial<PlatformInvoice>, string]>([
  ['issued', { status: 'Approved', isIssued: true }, 'USD'],
  ['sent', { status: 'Sent' }, 'USD'],
  ['paid', { status: 'Paid' }, 'USD'],
  ['approved', { status: 'Approved' }, 'EUR'],
  ['only drafted', { status: 'Draft' }, 'EUR'],
  ['voided', { status: 'Void' }, 'EUR'],
  ['sent in another currency', { status: 'Sent', currency: 'EUR' }, 'EUR'],
  ['sent to another client', { status: 'Sent', companyId: 'live-8' }, 'EUR'],
])('after an invoice in dollars was %s, a client with USD on file gets the next one in', (_, invoice, expected) => {
  const customer = toPlatformCompany({ id: 9, name: 'Orvik', type: 'customer', currency: 'USD' });
  const sources = {
    data: { ...PLATFORM_SEED, invoiceTemplate: usual },
    customer,
    accounts: [],
    invoices: [{ companyId: customer.id, currency: 'USD', ...invoice } as PlatformInvoice],
  };
  expect(defaultsOf(sources).currency).toBe(expected);
  expect(defaultsOf({ ...sources, template: chosen, isTemplateChosen: true }).currency).toBe('GBP');
});
