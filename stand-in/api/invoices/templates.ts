import { Hono } from 'hono';
import type { InvoiceTemplateRecord } from '../../../src/templates/invoice-template-list.ts';
import { connectionsOf } from '../../data/connections.ts';
import { demand } from '../../data/rights.ts';
import { mailboxOf, type NamedTemplate, settingsOf } from '../../data/templates.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { findFile } from '../../files/access.ts';
import { readText } from '../../files/pages.ts';
import { layoutHeaded, matchSample } from '../../files/template-reading.ts';
import { type Env, invalid, orNull, read, refuse } from '../../routing/answers.ts';
import { type Fields, readChanges } from '../../routing/changes.ts';
import type { Call } from '../../routing/records.ts';
import { demandGoogle } from '../connections/google.ts';
import { downloadAddress } from '../files/downloads.ts';
import { readUpload } from '../files/uploads.ts';
import { demandText, pastedText, uploadedText } from '../works/contracts.ts';

/** The expected type of each setting, taken from its current value. */
const fieldsOf = (template: InvoiceTemplateRecord): Fields<InvoiceTemplateRecord> => ({
  ...Object.fromEntries(
    Object.entries(template).map(([field, value]) => [field, Array.isArray(value) ? 'list' : typeof value]),
  ),
  default_approver_id: 'id',
  approval_threshold: 'id',
});

const business = (c: Call) => businessOf(c.var.organization);

function showSettings(c: Call, kept: InvoiceTemplateRecord): InvoiceTemplateRecord {
  const { owner } = mailboxOf(kept);
  const settings = {
    ...kept,
    footer_text: kept.footer_text || null,
    custom_reminders: orNull(kept.custom_reminders),
  };
  if (!owner) return { ...settings, send_via: 'plovrin' };
  return {
    ...settings,
    send_via: 'gmail',
    gmail_sender_id: owner.id,
    gmail_sender_name: owner.name,
    gmail_sender_email: owner.email,
    gmail_sender_ready: connectionsOf(c.var.organization).google(owner).has('gmail'),
  };
}

const show = (c: Call, { settings, ...named }: NamedTemplate) => ({
  ...showSettings(c, settings ?? business(c).template),
  ...named,
  has_draft: Boolean(named.paper_draft_html),
  has_paper: Boolean(named.paper_html),
});

const find = (c: Call) =>
  business(c).templates.find(({ id }) => id === Number(c.req.param('id'))) ??
  refuse(404, 'This template does not exist any more.');

/** A route that changes the template in its path, and answers with it. */
const changing = (change: (c: Call, named: NamedTemplate) => unknown) => async (c: Call) => {
  demand(c, 'manage_invoices', 'change invoice templates');
  const named = find(c);
  await change(c, named);
  return c.json(show(c, named));
};

const saveSettings = async (c: Call, settings: InvoiceTemplateRecord) =>
  Object.assign(settings, await readChanges(c, fieldsOf(settings)));

async function setSender(c: Call, settings: InvoiceTemplateRecord) {
  const { send_via } = await read(c, { send_via: 'string' });
  if (send_via === 'gmail') demandGoogle(c, 'gmail');
  mailboxOf(settings).owner = send_via === 'gmail' ? c.var.person : undefined;
  return Object.assign(settings, { reply_to_email: c.var.person.email });
}

function add(c: Call, name: string, from: Partial<NamedTemplate>) {
  demand(c, 'manage_invoices', 'create invoice templates');
  if (!name.trim()) invalid('name', 'Value error, a name is needed');
  const settings = structuredClone(settingsOf(business(c), from.id));
  const named = { ...from, id: business(c).nextId(), name: name.trim(), is_default: false, settings };
  business(c).templates.push(named);
  return c.json(show(c, named), 201);
}

function makeDefault(c: Call, chosen: NamedTemplate) {
  const all = business(c);
  const { template: before } = all;
  all.template = settingsOf(all, chosen.id);
  for (const named of all.templates) {
    named.is_default = named === chosen;
    named.settings = named.is_default ? undefined : (named.settings ?? before);
  }
}

const ONE = '/invoice-templates/:id{\\d+}';

/** The organization's invoice defaults and its named templates. */
export const invoiceTemplates = new Hono<Env>()
  .get('/invoice-template', (c) => c.json(showSettings(c, business(c).template)))
  .patch('/invoice-template', async (c) => {
    demand(c, 'manage_settings', 'change the invoice defaults');
    return c.json(showSettings(c, await saveSettings(c, business(c).template)));
  })
  .put('/invoice-template/send-from', async (c) => {
    demand(c, 'manage_settings', 'change the invoice defaults');
    return c.json(showSettings(c, await setSender(c, business(c).template)));
  })
  .post('/invoice-template/sample', async (c) => c.json(matchSample(demandText(await pastedText(c)))))
  .post('/invoice-template/sample-file', async (c) => c.json(matchSample(demandText(await uploadedText(c)))))
  .get('/invoice-templates', (c) => c.json(business(c).templates.map((named) => show(c, named))))
  .post('/invoice-templates', async (c) => {
    const { content, text } = await readUpload(c);
    const [heading = ''] = demandText(await readText(content.bytes))
      .trim()
      .split('\n');
    return add(c, text('name') ?? '', { paper_draft_html: layoutHeaded(heading) });
  })
  .get(ONE, (c) => c.json(show(c, find(c))))
  .post(`${ONE}/duplicate`, async (c) => add(c, (await read(c, { name: 'string' })).name, find(c)))
  .patch(
    ONE,
    changing((c, { id }) => saveSettings(c, settingsOf(business(c), id))),
  )
  .put(
    `${ONE}/send-from`,
    changing((c, { id }) => setSender(c, settingsOf(business(c), id))),
  )
  .post(`${ONE}/default`, changing(makeDefault))
  .patch(
    `${ONE}/draft`,
    changing(async (c, named) => Object.assign(named, await read(c, { paper_draft_html: 'string' }))),
  )
  .post(
    `${ONE}/save`,
    changing((_, named) =>
      Object.assign(named, { paper_html: named.paper_draft_html ?? named.paper_html, paper_draft_html: null }),
    ),
  )
  .post(
    `${ONE}/discard`,
    changing((_, named) => Object.assign(named, { paper_draft_html: null })),
  )
  .post(
    `${ONE}/logo`,
    changing(async (c, named) => {
      named.paper_logo_url = downloadAddress(c, findFile(c, (await read(c, { file_id: 'number' })).file_id));
    }),
  )
  .delete(
    `${ONE}/logo`,
    changing((_, named) => Object.assign(named, { paper_logo_url: null })),
  )
  .delete(
    ONE,
    changing((c, named) => {
      if (named.is_default) refuse(409, "The default template can't be deleted.");
      business(c).templates = business(c).templates.filter((other) => other !== named);
    }),
  );
