/*
 * Serves the organization's invoice defaults and the named templates that build on them. A change
 * to the defaults is checked against field types derived from the current values, with two fields
 * set by hand, and is then written into the stored object itself.
 */
import { Hono } from 'hono';
import type { InvoiceTemplateRecord } from '../../src/templates/invoice-template-list.ts';
import { demand } from '../data/rights.ts';
import { businessOf } from '../demo-data/season.ts';
import { type Env, refuse } from '../routing/answers.ts';
import { type Fields, readChanges } from '../routing/changes.ts';

/** The expected type of each setting, taken from its current value. */
const fieldsOf = (template: InvoiceTemplateRecord): Fields<InvoiceTemplateRecord> => ({
  ...Object.fromEntries(
    Object.entries(template).map(([field, value]) => [field, Array.isArray(value) ? 'list' : typeof value]),
  ),
  default_approver_id: 'id',
  approval_threshold: 'id',
});

/** The organization's invoice defaults and its named templates. */
export const invoiceTemplates = new Hono<Env>()
  .get('/invoice-template', (c) => c.json(businessOf(c.var.organization).template))
  .patch('/invoice-template', async (c) => {
    demand(c, 'manage_settings', 'change the invoice defaults');
    const { template } = businessOf(c.var.organization);
    // readChanges finishes before Object.assign starts, so a body it refuses leaves the defaults
    // as they were.
    return c.json(Object.assign(template, await readChanges(c, fieldsOf(template))));
  })
  .get('/invoice-templates', (c) => c.json(businessOf(c.var.organization).templates))
  .get('/invoice-templates/:id{\\d+}', (c) => {
    const { template, templates } = businessOf(c.var.organization);
    const named = templates.find(({ id }) => id === Number(c.req.param('id')));
    // The named template is spread last: its own fields win, and those it lacks come from the
    // defaults. Changing a default therefore shows in each template that does not set that field.
    return c.json({ ...template, ...(named ?? refuse(404, 'This template does not exist any more.')) });
  });
