import { expect, it } from 'vitest';
import { asked, openWorkspace, settled } from '../../../tests/open-workspace';
import { getOrganization, patchOrganization } from '../../lib/requests/organization-api';
import { getInvoiceTemplate, patchInvoiceTemplateSettings } from '../../templates/invoice-template-api';
import { getInvoiceTemplateSettings, listInvoiceTemplates } from '../../templates/invoice-template-list';
import { duplicateTemplate } from '../../templates/named-template-api';
import { reload } from '../lists/loader';
import { applyOrganization } from './organization';
import { saveDefaultTemplate, serverTemplateOperations } from './templates';

async function open() {
  const { w } = await openWorkspace('ana@x.co', '/app/settings/templates');
  const getToken = w.getState().server?.getToken;
  if (!getToken) throw new Error('There is no server');
  return { w, getToken, operations: serverTemplateOperations(w, getToken) };
}

it('saves the next number that invoices have reached meanwhile, unless the person has set one', async () => {
  const { w, getToken, operations } = await open();
  const before = w.getState().data.invoiceTemplate;
  const reached = before.nextNumber + 2;
  await patchInvoiceTemplateSettings({ next_number: reached }, getToken);
  await saveDefaultTemplate(w, { ...before, footerText: 'Registered in Oregon' });
  const stored = await getInvoiceTemplateSettings(getToken);
  expect(stored).toMatchObject({ next_number: reached, footer_text: 'Registered in Oregon' });
  expect(w.getState().data.invoiceTemplate.nextNumber).toBe(reached);
  await saveDefaultTemplate(w, { ...w.getState().data.invoiceTemplate, nextNumber: 5000 });
  expect((await getInvoiceTemplateSettings(getToken)).next_number).toBe(5000);

  const [first] = await listInvoiceTemplates(getToken);
  const { id } = await duplicateTemplate(first?.id ?? 0, 'Deposits', getToken);
  reload(w, 'templates');
  await settled();
  await operations.onLoadTemplate(id);
  const defaults = w.getState().lists.templates.value.find(({ templateId }) => templateId === id)?.defaults ?? before;
  const { nextNumber } = defaults;
  asked.length = 0;
  await operations.onSaveTemplate(id, { ...defaults, footerText: 'Deposit' });
  expect(asked[0]).toBe(`GET /invoice-templates/${id}`);
  expect(await getInvoiceTemplate(id, getToken)).toMatchObject({ next_number: nextNumber, footer_text: 'Deposit' });
});

it('gives a template the new name and logo of the organization, and leaves a hidden logo hidden', async () => {
  const { w, getToken, operations } = await open();
  await patchInvoiceTemplateSettings({ sender_name: 'Old', logo_url: '/old.png', show_logo: false }, getToken);
  await patchOrganization({ name: 'Lark Oy', logo_url: '/new.png' }, getToken);
  applyOrganization(w, await getOrganization(getToken));
  const [template] = await listInvoiceTemplates(getToken);
  const shown = { senderName: 'Lark Oy', logoUrl: '/new.png', showLogo: false };

  await operations.onLoadTemplate(template?.id ?? 0);
  expect(w.getState().data.invoiceTemplate).toMatchObject(shown);
  for (const list of ['invoiceDefaults', 'organization'] as const) {
    reload(w, list);
    await settled();
    expect(w.getState().data.invoiceTemplate).toMatchObject(shown);
  }
  await saveDefaultTemplate(w, w.getState().data.invoiceTemplate);
  const stored = { sender_name: 'Lark Oy', logo_url: '/new.png', show_logo: false };
  expect(await getInvoiceTemplateSettings(getToken)).toMatchObject(stored);
});
