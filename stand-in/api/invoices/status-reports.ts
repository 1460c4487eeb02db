import { Hono } from 'hono';
import type { InvoiceReportFilters, ReportSchedule } from '../../../src/invoices/list/report-api.ts';
import type { ApiStatusReport } from '../../../src/invoices/status-report-api.ts';
import type { Invoice } from '../../data/business.ts';
import { demand } from '../../data/rights.ts';
import { day, moment } from '../../demo-data/days.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { isInReport, statusReportFile } from '../../files/status-report.ts';
import { type Env, invalid, isObject, read, readBody, refuse } from '../../routing/answers.ts';
import { type Call, isOpenTo } from '../../routing/records.ts';
import { invoiceAnswer, listedInvoices } from './invoices.ts';

const PATH = '/invoices/status-report/ready';
const SCHEDULE = '/invoices/status-report/schedule';

async function readFilters(c: Call) {
  const { filters } = await readBody(c);
  return isObject(filters) ? (filters as InvoiceReportFilters) : invalid('filters', 'Field required');
}

const matching = (c: Call, filters: InvoiceReportFilters) =>
  listedInvoices(c).filter((row) => isInReport(invoiceAnswer(c, row), filters));

/** What a finished report holds for this person: colleagues' private invoices stay out of it. */
const openTo = (c: Call, invoices: Invoice[]) => invoices.filter((row) => isOpenTo(row, c.var.person));

/** The stand-in has no clock of its own, so a scheduled report is made when it is first asked for. */
function readyReports(c: Call) {
  demand(c, 'view_invoices', 'see invoices');
  const { statusReports, reportSchedule: schedule, nextId } = businessOf(c.var.organization);
  if (schedule?.settings.enabled && schedule.nextAt <= moment(0)) {
    const { format, filters, interval_days = 30 } = schedule.settings;
    const filename = `invoice-status-${day(0)}.${format}`;
    statusReports.push({ id: nextId(), filename, created_at: moment(0), format, invoices: matching(c, filters) });
    schedule.nextAt = moment(interval_days);
  }
  return statusReports;
}
const find = (c: Call) =>
  readyReports(c).find(({ id }) => id === Number(c.req.param('id'))) ??
  refuse(404, 'Somebody has already looked at this report.');

/** Routes that make and schedule status reports. A scheduled report stays listed until it is reviewed. */
export const statusReports = new Hono<Env>()
  .post('/invoices/status-report/generate', async (c) => {
    const { format } = await read(c, { format: 'string' });
    const rows = matching(c, await readFilters(c));
    return statusReportFile(
      c,
      format,
      rows.map((row) => invoiceAnswer(c, row)),
    );
  })
  .get(SCHEDULE, (c) => {
    demand(c, 'view_invoices', 'see invoices');
    const { reportSchedule } = businessOf(c.var.organization);
    return c.json(reportSchedule?.settings ?? refuse(404, 'No report is scheduled.'));
  })
  .put(SCHEDULE, async (c) => {
    demand(c, 'view_invoices', 'see invoices');
    const { interval_days } = await read(c, { enabled: 'boolean', interval_days: 'number' });
    if (!Number.isInteger(interval_days) || interval_days < 1 || interval_days > 365) {
      invalid('interval_days', 'Input should be a whole number from 1 to 365');
    }
    const settings = { ...(await c.req.json<ReportSchedule>()), filters: await readFilters(c) };
    businessOf(c.var.organization).reportSchedule = { settings, nextAt: moment(interval_days) };
    return c.json(settings);
  })
  .get(PATH, (c) =>
    c.json(
      readyReports(c).map(
        ({ invoices, ...row }): ApiStatusReport => ({ ...row, invoice_count: openTo(c, invoices).length }),
      ),
    ),
  )
  .get(`${PATH}/:id{\\d+}/download`, (c) => {
    const { format, invoices } = find(c);
    return statusReportFile(
      c,
      format,
      openTo(c, invoices).map((row) => invoiceAnswer(c, row)),
    );
  })
  .post(`${PATH}/:id{\\d+}/reviewed`, (c) => {
    const reports = readyReports(c);
    reports.splice(reports.indexOf(find(c)), 1);
    return c.body(null, 204);
  });
