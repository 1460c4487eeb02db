/*
 * Builds the yearly 1099-NEC worksheet from what each company was paid, as JSON, CSV or PDF.
 * summaryOf does the work for both routes, and the downloads contain only its recipients.
 */
import { Hono } from 'hono';
import type { Nec1099Summary } from '../../src/settings/tax/tax-api.ts';
import { demand } from '../data/rights.ts';
import { businessOf } from '../demo-data/make-business.ts';
import { pdf } from '../files/make-pdf.ts';
import { type Env, invalid } from '../routing/answers.ts';
import type { Call } from '../routing/records.ts';
import { NEC_THRESHOLD, paidIn } from './companies/vendors.ts';

function summaryOf(c: Call): Nec1099Summary {
  demand(c, 'view_bills', 'see 1099 worksheets');
  // A missing year, text and 0 all end up falsy here and are refused.
  const year = Number(c.req.query('year')) || invalid('year', 'Input should be a valid integer');
  const business = businessOf(c.var.organization);
  const paid = business.companies
    .map(({ id, name, currency, billing_line1, billing_city, billing_state, billing_postal_code }) => ({
      supplier_id: id,
      name,
      currency: currency || 'USD',
      paid_total: paidIn(business, id, year),
      address: [billing_line1, billing_city, billing_state, billing_postal_code].filter(Boolean).join(', '),
    }))
    .filter(({ paid_total }) => paid_total > 0);
  // Amounts are not converted. A USD vendor paid exactly the threshold is a recipient, one a cent
  // below appears in neither list, and a vendor in another currency is listed as skipped whatever
  // the amount.
  return {
    threshold: NEC_THRESHOLD,
    year,
    recipients: paid.filter(({ currency, paid_total }) => currency === 'USD' && paid_total >= NEC_THRESHOLD),
    skipped_non_usd: paid.filter(({ currency }) => currency !== 'USD'),
  };
}

/** The quote mark before a leading sign keeps a spreadsheet from running a name as a formula. */
const csvCell = (text: string) => `"${text.replace(/^[=+@-]/, "'$&").replaceAll('"', '""')}"`;

export const tax = new Hono<Env>()
  .get('/tax/1099-nec', (c) => c.json(summaryOf(c)))
  .get('/tax/1099-nec/:format{csv|pdf}', (c) => {
    // A download needs two rights: this one, and view_bills, which summaryOf demands.
    demand(c, 'manage_bills', 'download 1099 worksheets');
    const { year, recipients } = summaryOf(c);
    const rows = recipients.map(({ name, address, paid_total }) => [name ?? '', address ?? '', paid_total.toFixed(2)]);
    if (c.req.param('format') === 'pdf') {
      return pdf(c, [
        `# 1099-NEC worksheet ${year}`,
        ...rows.flatMap(([name, address, paid]) => [`## ${name}`, `${address}`, `Box 1: $${paid}`]),
      ]);
    }
    // The header passes through csvCell too. Quoting each cell keeps the commas inside an address
    // from splitting it into columns.
    const lines = [['Vendor', 'Address', 'Box 1'], ...rows].map((row) => row.map(csvCell).join(','));
    return c.body(`${lines.join('\r\n')}\r\n`, 200, { 'Content-Type': 'text/csv' });
  });
