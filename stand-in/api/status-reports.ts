/*
 * Lists finished invoice status reports, turns one into a PDF, and drops it once reviewed. Each
 * route reaches the reports through readyReports, which checks the right to see invoices and hands
 * out the business's own array, so removing from it changes what the next listing shows.
 */
import { Hono } from 'hono';
import type { ApiStatusReport } from '../../src/invoices/status-report-api.ts';
import { nameOf, sumOf } from '../data/business.ts';
import { demand } from '../data/rights.ts';
import { businessOf } from '../demo-data/season.ts';
import { pdf } from '../files/make-pdf.ts';
import { type Env, refuse } from '../routing/answers.ts';
import type { Call } from '../routing/records.ts';

const PATH = '/invoices/status-report/ready';

function readyReports(c: Call) {
  demand(c, 'view_invoices', 'see invoices');
  return businessOf(c.var.organization).statusReports;
}
const find = (c: Call) =>
  readyReports(c).find(({ id }) => id === Number(c.req.param('id'))) ??
  refuse(404, 'Somebody has already looked at this report.');

/** Routes for finished status reports, which stay listed until they are reviewed. */
export const statusReports = new Hono<Env>()
  .get(PATH, (c) =>
    c.json(
      readyReports(c).map(({ invoices, ...row }): ApiStatusReport => ({ ...row, invoice_count: invoices.length })),
    ),
  )
  .get(`${PATH}/:id{\\d+}/download`, (c) => {
    const { companies } = businessOf(c.var.organization);
    const rows = find(c).invoices.map(
      ({ number, company_id, lines }) => `${number}   ${nameOf(companies, company_id)}   $${sumOf(lines).toFixed(2)}`,
    );
    return pdf(c, ['Invoice status report', ...rows]);
  })
  .post(`${PATH}/:id{\\d+}/reviewed`, (c) => {
    const reports = readyReports(c);
    // find refuses an unknown id before splice runs. Without that, indexOf would give -1 and
    // splice would remove the last report, for instance when two people review the same one.
    reports.splice(reports.indexOf(find(c)), 1);
    return c.body(null, 204);
  });
