import { expect, it, vi } from 'vitest';
import { asked, openWorkspace, settled, standIn } from '../../../tests/open-workspace';
import type { TokenGetter } from '../../lib/requests/api';
import { getOrganization, patchOrganization } from '../../lib/requests/organization-api';
import { cloneInvoiceTemplate, type InvoiceTemplate, type LineItemColumn } from '../../state/invoice-template';
import { removeHiddenRegions } from '../../templates/editor/paper-layout';
import { getInvoiceTemplate, patchInvoiceTemplateSettings } from '../../templates/invoice-template-api';
import {
  getInvoiceTemplateSettings,
  type InvoiceTemplateRecord,
  listInvoiceTemplates,
} from '../../templates/invoice-template-list';
import {
  duplicateTemplate,
  endPaperDraft,
  saveNamedTemplate,
  updatePaperDraft,
} from '../../templates/named-template-api';
import { reload } from '../lists/loader';
import type { Workspace } from '../state';
import { applyOrganization } from './organization';
import { saveDefaultTemplate, serverTemplateOperations } from './templates';

async function open() {
  const { w } = await openWorkspace('ana@x.co', '/app/settings/templates');
  const getToken = w.getState().server?.getToken;
  if (!getToken) throw new Error('There is no server');
  return { w, getToken, operations: serverTemplateOperations(w, getToken) };
}

const edits = (shown: InvoiceTemplate, changes: Partial<InvoiceTemplate>) => ({
  shown,
  typed: { ...shown, ...changes },
  show: vi.fn(),
});

/** Adds a named template whose layout has a note and a footer. */
async function addNamed(w: Workspace, getToken: TokenGetter) {
  const [first] = await listInvoiceTemplates(getToken);
  const { id } = await duplicateTemplate(first?.id ?? 0, 'Deposits', getToken);
  await updatePaperDraft(id, LAYOUT, getToken);
  await endPaperDraft(id, 'save', getToken);
  reload(w, 'templates');
  await settled();
  return id;
}
const LAYOUT = '<p data-region="note">Note</p><p data-region="logo">Logo</p><p>{{invoice_total}}</p>';

it.each(['default', 'named'])('saves a new footer of the %s template over a colleague’s bank details', async (kind) => {
  const { w, getToken, operations } = await open();
  const id = kind === 'named' ? await addNamed(w, getToken) : 0;
  if (id) await operations.onLoadTemplate(id);
  const entry = w.getState().lists.templates.value.find(({ templateId }) => templateId === id);
  const shown = entry?.defaults ?? w.getState().data.invoiceTemplate;
  const patch = (fields: Partial<InvoiceTemplateRecord>) =>
    id ? saveNamedTemplate(id, fields, getToken) : patchInvoiceTemplateSettings(fields, getToken);
  const save = (changes: ReturnType<typeof edits>) =>
    id ? operations.onSaveTemplate(id, changes) : saveDefaultTemplate(w, changes);

  await patch({ payment_instructions: 'New bank', payment_terms: 'net_60', footer_text: 'Theirs' });
  const mine = edits(shown, { footerText: 'Mine' });
  await expect(save(mine)).rejects.toThrow('A colleague has changed this template too.');
  const [merged, stored] = mine.show.mock.lastCall ?? [];
  expect([merged, stored]).toMatchObject([{ footerText: 'Mine' }, { footerText: 'Theirs' }]);
  const saved = await save({ shown: stored, typed: merged, show: vi.fn() });
  expect(saved).toMatchObject({ paymentInstructions: 'New bank', paymentTerms: 'net_60', footerText: 'Mine' });
});

it.each([
  { change: 'hides one column', typedColumns: hideAmount, stored: 'description qty price' },
  { change: 'changes the footer', typedColumns: (columns: LineItemColumn[]) => columns, stored: '' },
])(
  'where no columns are stored, a save that $change leaves the others as they are',
  async ({ typedColumns, stored }) => {
    const { w, getToken } = await open();
    await patchInvoiceTemplateSettings({ line_item_columns: [] }, getToken);
    reload(w, 'invoiceDefaults');
    await settled();
    const shown = cloneInvoiceTemplate(w.getState().data.invoiceTemplate);
    const typed = { footerText: 'Registered in Oregon', lineItemColumns: typedColumns(shown.lineItemColumns) };
    await saveDefaultTemplate(w, edits(shown, typed));
    const { line_item_columns } = await getInvoiceTemplateSettings(getToken);
    const visible = line_item_columns?.filter((column) => column.visible).map(({ kind }) => kind);
    expect(visible?.join(' ')).toBe(stored);
  },
);
function hideAmount(columns: LineItemColumn[]) {
  return columns.map((column) => (column.kind === 'amount' ? { ...column, visible: false } : column));
}

it('leaves a part of the layout hidden that a colleague has hidden', async () => {
  const { w, getToken, operations } = await open();
  const id = await addNamed(w, getToken);
  const hide = (region: string) =>
    operations
      .onUpdatePaperDraft(id, (layout) => removeHiddenRegions(layout, [region]))
      .then(() => operations.onSavePaper(id));
  await hide('note');
  await hide('logo');
  expect((await getInvoiceTemplate(id, getToken)).paper_html).toBe('<p>{{invoice_total}}</p>');
});

it('has one default template after another was chosen, and reports a layout that could not be saved', async () => {
  const { w, getToken, operations } = await open();
  const id = await addNamed(w, getToken);
  await operations.onSetDefault(id);
  const defaults = w.getState().lists.templates.value.filter(({ live }) => live);
  expect(defaults.map(({ templateId }) => templateId)).toEqual([id]);
  standIn.next(`POST /api/invoice-templates/${id}/save`, { status: 422, detail: 'Not now.' });
  await expect(operations.onSavePaper(id)).rejects.toThrow('Not now.');
});

it('saves the next number that invoices have reached meanwhile, unless the person has set one', async () => {
  const { w, getToken, operations } = await open();
  const before = w.getState().data.invoiceTemplate;
  const reached = before.nextNumber + 2;
  await patchInvoiceTemplateSettings({ next_number: reached }, getToken);
  await saveDefaultTemplate(w, edits(before, { footerText: 'Registered in Oregon' }));
  const stored = await getInvoiceTemplateSettings(getToken);
  expect(stored).toMatchObject({ next_number: reached, footer_text: 'Registered in Oregon' });
  expect(w.getState().data.invoiceTemplate.nextNumber).toBe(reached);
  await patchInvoiceTemplateSettings({ next_number: reached + 1 }, getToken);
  await saveDefaultTemplate(w, edits(w.getState().data.invoiceTemplate, { nextNumber: 5000 }));
  expect((await getInvoiceTemplateSettings(getToken)).next_number).toBe(5000);

  const [first] = await listInvoiceTemplates(getToken);
  const { id } = await duplicateTemplate(first?.id ?? 0, 'Deposits', getToken);
  reload(w, 'templates');
  await settled();
  await operations.onLoadTemplate(id);
  const defaults = w.getState().lists.templates.value.find(({ templateId }) => templateId === id)?.defaults ?? before;
  const { nextNumber } = defaults;
  asked.length = 0;
  await operations.onSaveTemplate(id, edits(defaults, { footerText: 'Deposit' }));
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
  await saveDefaultTemplate(w, edits(w.getState().data.invoiceTemplate, {}));
  const stored = { sender_name: 'Lark Oy', logo_url: '/new.png', show_logo: false };
  expect(await getInvoiceTemplateSettings(getToken)).toMatchObject(stored);
});
