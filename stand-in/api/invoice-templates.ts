import { Hono } from 'hono';
import type { InvoiceTemplateRecord } from '../../src/templates/invoice-template-api.ts';
import { type Env, invalid } from '../answers.ts';
import { demand } from '../rights.ts';
import { businessOf } from '../season/season.ts';

/** The organization's invoice defaults and its named templates. */
export const invoiceTemplates = new Hono<Env>()
  .get('/invoice-template', (c) => c.json(businessOf(c.var.organization).template))
  .patch('/invoice-template', async (c) => {
    demand(c, 'manage_settings', 'change the invoice defaults');
    const { template } = businessOf(c.var.organization);
    const body = await c.req.json<Partial<InvoiceTemplateRecord>>();
    for (const [field, value] of Object.entries(body)) {
      const before = template[field as keyof InvoiceTemplateRecord];
      if (before === undefined) invalid(field, 'Extra inputs are not permitted');
      if (before !== null && value !== null && typeof before !== typeof value) {
        invalid(field, `Input should be a valid ${typeof before}`);
      }
    }
    return c.json(Object.assign(template, body));
  })
  .get('/invoice-templates', (c) => c.json(businessOf(c.var.organization).templates));
