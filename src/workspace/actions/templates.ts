import { deleteFile, uploadFile } from '../../files/file-api';
import { isEqual } from '../../lib/is-equal';
import type { TokenGetter } from '../../lib/requests/api';
import { ApiError, describeApiError } from '../../lib/requests/api-error';
import { type Parts, saveOver } from '../../lib/requests/same-record';
import type { InvoiceTemplate } from '../../state/invoice-template';
import {
  getInvoiceTemplate,
  invoiceTemplateToApi,
  patchInvoiceTemplateSettings,
  uploadTemplateSample,
} from '../../templates/invoice-template-api';
import {
  getInvoiceTemplateSettings,
  type InvoiceTemplateRecord,
  invoiceTemplateFromApi,
  type NamedInvoiceTemplateRecord,
  templateNameOf,
} from '../../templates/invoice-template-list';
import * as api from '../../templates/named-template-api';
import type { TemplateListEntry } from '../../templates/template-entry';
import {
  alreadyReported,
  type ServerTemplateOperations,
  type SharedEditorInputs,
  type TemplateEdits,
} from '../../templates/template-operations';
import { changeList } from '../lists/change-list';
import { reload } from '../lists/loader';
import { settingsIn } from '../lists/table';
import { mergeTemplates } from '../lists/templates';
import { showNotice } from '../notice';
import type { State, Workspace } from '../state';
import { changeSample, withFailureNotice } from './requests';

const reasonOr = (text: string) => (failure: unknown) => (failure instanceof ApiError && failure.message) || text;
const withReason = (text: string) => (failure: unknown) => `${text}: ${describeApiError(failure)}`;
const uploadReasonOr = (text: string) => (failure: unknown) =>
  failure instanceof ApiError && failure.status === 503 ? 'File storage is not configured' : reasonOr(text)(failure);
const whyUnread = reasonOr('The template could not be read');

export const changeTemplates = (w: Workspace, change: (list: TemplateListEntry[]) => TemplateListEntry[]) =>
  changeList(w, 'templates', change);

/** Equal defaults keep their identity, because the list of templates is loaded again whenever that changes. */
function changeDefaults(w: Workspace, change: (now: InvoiceTemplate) => InvoiceTemplate) {
  const before = w.getState().data.invoiceTemplate;
  const invoiceTemplate = change(before);
  if (!isEqual(invoiceTemplate, before)) changeSample(w, (data) => ({ ...data, invoiceTemplate }));
}

/** Takes the invoice defaults as the server has them. */
export const takeInvoiceDefaults = (w: Workspace, record: InvoiceTemplateRecord) =>
  changeDefaults(w, (now) => settingsIn(record, now, w.getState()));

const byId = ({ id }: { id: string }) => id;
const itself = (entry: string) => entry;
/** The lists in which each row is changed by itself. */
const PARTS: Parts<InvoiceTemplate> = {
  lineItemColumns: byId,
  customReminders: byId,
  defaultAttachments: byId,
  paymentMethods: itself,
  stopRemindersOn: itself,
};

/** Lays what the person has changed over the template as the server has it now. */
async function saveEdits<Row extends InvoiceTemplateRecord>(
  w: Workspace,
  { shown, typed, show }: TemplateEdits,
  read: () => Promise<Row>,
  write: (fields: Partial<InvoiceTemplateRecord>) => Promise<Row>,
) {
  const request = saveOver({
    shown,
    typed,
    show,
    parts: PARTS,
    what: 'this template',
    async read() {
      const stored = settingsIn(await read(), shown, w.getState());
      // Where no columns are stored, the editor shows the usual ones. Whoever changes one of them keeps the others.
      const hasNewColumns = !isEqual(typed.lineItemColumns, shown.lineItemColumns);
      if (hasNewColumns && stored.lineItemColumns.length === 0) stored.lineItemColumns = shown.lineItemColumns;
      // Invoices change the next number, not colleagues, so a typed one holds.
      return typed.nextNumber === shown.nextNumber ? stored : { ...stored, nextNumber: shown.nextNumber };
    },
    send: async (merged) => {
      const record = await write(invoiceTemplateToApi(merged));
      return { record, saved: invoiceTemplateFromApi(record, merged) };
    },
  });
  return withFailureNotice(w, request, withReason('Could not save invoice defaults'));
}

const withDetails = (
  entry: TemplateListEntry,
  record: NamedInvoiceTemplateRecord,
  state: State,
): TemplateListEntry => ({
  ...entry,
  name: templateNameOf(record),
  live: record.is_default,
  paperHtml: record.paper_html ?? null,
  paperDraftHtml: record.paper_draft_html ?? null,
  paperLogoUrl: record.paper_logo_url ?? '',
  hasPaper: Boolean(record.paper_html),
  hasDraft: Boolean(record.paper_draft_html),
  settingsReady: true,
  defaults: settingsIn(record, entry.defaults, state),
});

export async function saveDefaultTemplate(w: Workspace, edits: TemplateEdits) {
  const getToken = w.getState().server?.getToken;
  let template = edits.typed;
  if (getToken) {
    const read = () => getInvoiceTemplateSettings(getToken);
    const write = (fields: Partial<InvoiceTemplateRecord>) => patchInvoiceTemplateSettings(fields, getToken);
    const { saved } = await saveEdits(w, edits, read, write);
    template = saved;
  }
  changeDefaults(w, () => template);
  return template;
}

/** The editor's requests about files and samples. */
export function editorRequests(
  w: Workspace,
  getToken: TokenGetter | undefined,
): Pick<SharedEditorInputs, 'onMatchSample' | 'onUploadAttachment' | 'onDeleteAttachment'> {
  if (!getToken) return { onMatchSample: async () => null };
  return {
    onMatchSample({ text = '', file }) {
      const request = file
        ? uploadTemplateSample<api.TemplateSampleMatch>(file, getToken)
        : api.matchSampleText(text, getToken);
      return withFailureNotice(w, request, reasonOr('The sample could not be matched')).catch(alreadyReported);
    },
    async onUploadAttachment(file, draftAttachmentIds, draftSendAsPdf) {
      const upload = uploadFile(file, { purpose: 'template_attachment', draftAttachmentIds, draftSendAsPdf }, getToken);
      const { id, filename, size } = await withFailureNotice(
        w,
        upload,
        uploadReasonOr('The file could not be uploaded'),
      );
      return { id: String(id), name: filename, size };
    },
    onDeleteAttachment: (fileId) => deleteFile(fileId, getToken),
  };
}

export function serverTemplateOperations(w: Workspace, getToken: TokenGetter): ServerTemplateOperations {
  const take = (record: NamedInvoiceTemplateRecord) =>
    changeTemplates(w, (list) =>
      list.map((one) => (one.templateId === record.id ? withDetails(one, record, w.getState()) : one)),
    );
  /** Reads a template, once `write` has succeeded. */
  const readAfter = async (id: number, write: Promise<unknown>) => {
    await write;
    take(await getInvoiceTemplate(id, getToken));
  };
  const readDefaults = async () => takeInvoiceDefaults(w, await getInvoiceTemplateSettings(getToken));
  const load = async (id: number) => {
    const record = await getInvoiceTemplate(id, getToken);
    if (record.is_default) await readDefaults();
    take(record);
  };
  const saveNamed = async (id: number, edits: TemplateEdits) => {
    const { record, saved } = await saveEdits(
      w,
      edits,
      () => getInvoiceTemplate(id, getToken),
      (fields) => api.saveNamedTemplate(id, fields, getToken),
    );
    take(record);
    return saved;
  };
  const changeLayout = async (id: number, change: (layout: string) => string) => {
    const { paper_draft_html, paper_html } = await getInvoiceTemplate(id, getToken);
    await api.updatePaperDraft(id, change(paper_draft_html || paper_html || ''), getToken);
  };
  /** Lists a new template at once, so that it opens even if the list can't be read again. */
  const add = (record: NamedInvoiceTemplateRecord) => {
    const added = mergeTemplates([record], [], w.getState().data);
    changeTemplates(w, (list) => [...list.filter(({ templateId }) => templateId !== record.id), ...added]);
    reload(w, 'templates');
    return { id: String(record.id) };
  };
  const attachLogo = async (id: number, file: File) =>
    api.setPaperLogo(id, (await uploadFile(file, { purpose: 'template_logo' }, getToken)).id, getToken);

  return {
    onLoadTemplate: (id) => withFailureNotice(w, load(id), whyUnread),
    onSaveTemplate: saveNamed,
    onUpdatePaperDraft: (id, change) => withFailureNotice(w, changeLayout(id, change), whyUnread),
    onSavePaper: (id) => withFailureNotice(w, readAfter(id, api.endPaperDraft(id, 'save', getToken)), whyUnread),
    onDiscardPaper: (id) => withFailureNotice(w, readAfter(id, api.endPaperDraft(id, 'discard', getToken)), whyUnread),
    onUploadPaperLogo: (id, file) =>
      withFailureNotice(w, readAfter(id, attachLogo(id, file)), uploadReasonOr('The logo could not be uploaded')),
    onClearPaperLogo: (id) =>
      withFailureNotice(w, readAfter(id, api.clearPaperLogo(id, getToken)), reasonOr('The logo could not be removed')),
    async onSetSendFrom(id, via) {
      const sendFrom = await api.setSendFrom(id, via, getToken);
      if (id === null) changeDefaults(w, (now) => ({ ...now, sendFrom }));
      return sendFrom;
    },
    async onDeleteTemplate(id) {
      await withFailureNotice(w, api.deleteTemplate(id, getToken), withReason('Could not delete the template'));
      changeTemplates(w, (list) => list.filter(({ templateId }) => templateId !== id));
      showNotice(w, 'Template deleted', 'success');
    },
    async onSetDefault(id) {
      await withFailureNotice(
        w,
        api.setDefaultTemplate(id, getToken),
        withReason('Could not set the default template'),
      );
      changeTemplates(w, (list) => list.map((one) => ({ ...one, live: one.templateId === id })));
      await readDefaults().catch(() => {});
      showNotice(w, 'Default template updated', 'success');
    },
    async onDuplicateTemplate(id, name) {
      const request = api.duplicateTemplate(id, name, getToken);
      const copy = await withFailureNotice(w, request, withReason('Could not duplicate the template'));
      showNotice(w, `${templateNameOf(copy)} created`, 'success');
      return add(copy);
    },
    onUploadPdf: (name, file, signal) =>
      api.createTemplateFromPdf(name, file, getToken, signal).then(add, (failure) => {
        // A cancelled upload may have arrived all the same.
        if (signal.aborted) reload(w, 'templates');
        else showNotice(w, whyUnread(failure), 'error');
        return null;
      }),
  };
}
