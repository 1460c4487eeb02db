import { createStore, type StoreApi } from 'zustand';
import { editsOf, isEqual } from '../../lib/is-equal';
import {
  cloneInvoiceTemplate,
  defaultInvoiceTemplate,
  type InvoiceTemplate,
  type SendFromSetting,
} from '../../state/invoice-template';
import {
  alreadyReported,
  type DefaultAttachment,
  type SendVia,
  type SharedEditorInputs,
  type TemplateEdits,
} from '../template-operations';
import { validateInvoiceTemplate } from '../template-rules';
import { attachmentsBeyond, changeLines, describeInvoiceTemplateChanges } from './describe-changes';
import { isRegionRequired, removeHiddenRegions } from './paper-layout';
import { applySampleMatch, matchRegions } from './sample-match';

export type EditorInputs = SharedEditorInputs & {
  value: InvoiceTemplate;
  /** Whether the person may only look at the template. */
  readOnly: boolean;
  /** Resolves to the template as it was saved. */
  onSave: (edits: TemplateEdits) => Promise<InvoiceTemplate>;
  /** Replaces the notice after a save. */
  savedMessage?: string;
  /** Whether the template has an HTML layout of its own. */
  customPaper: boolean;
  paperHtml?: string | null;
  paperDraftHtml?: string | null;
  paperLogoUrl?: string;
  paperFailed?: boolean;
  onRetryPaper?: () => void;
  onUpdatePaperDraft?: (change: (layout: string) => string) => Promise<unknown>;
  onSavePaper?: () => Promise<void>;
  onDiscardPaper?: () => Promise<void>;
  onUploadPaperLogo?: (file: File) => Promise<void>;
  onClearPaperLogo?: () => Promise<void>;
  onSetSendFrom?: (via: SendVia) => Promise<SendFromSetting>;
};

type EditorState = {
  draft: InvoiceTemplate;
  saved: InvoiceTemplate;
  /** The template that is on its way to the server. */
  saving: InvoiceTemplate | null;
  /** The ids of the stored files that are being deleted. */
  deleting: string[];
  /** The lines of the open confirmation. */
  review: string[] | null;
  /** Validation messages show only after a save was attempted. */
  isAttempted: boolean;
  /** The regions of a custom layout that are switched off and not yet saved. */
  hidden: string[];
};

/** The state is a store, so that an operation reads the edits that were made while it waited for the server. */
export type Editor = StoreApi<EditorState>;
export type Patch = (fields: Partial<InvoiceTemplate>) => void;

const AT_REST = { review: null, isAttempted: false };

export function createEditor(value: InvoiceTemplate): Editor {
  const saved = cloneInvoiceTemplate(value);
  return createStore<EditorState>(() => ({ ...AT_REST, draft: saved, saved, saving: null, deleting: [], hidden: [] }));
}

export const patchDraft = (editor: Editor, fields: Partial<InvoiceTemplate>) =>
  editor.setState(({ draft }) => ({ draft: { ...draft, ...fields } }));

/**
 * Takes the template as the server now has it. What was edited in the draft stays, and the rest follows. Under an edited
 * field, `saved` keeps what the person saw there, so that a save can tell that a colleague has changed it.
 */
export function takeSaved(editor: Editor, value: InvoiceTemplate) {
  const next = cloneInvoiceTemplate(value);
  editor.setState(({ draft, saved }) => ({
    saved: { ...next, ...editsOf(saved, draft) },
    draft: { ...next, ...editsOf(draft, saved) },
  }));
}

export const layoutOf = ({ paperDraftHtml, paperHtml }: EditorInputs) => paperDraftHtml || paperHtml || '';

const isLayoutPending = ({ hidden }: EditorState, { customPaper, paperDraftHtml }: EditorInputs) =>
  customPaper && (Boolean(paperDraftHtml) || hidden.length > 0);

export const isUnsaved = (state: EditorState, inputs: EditorInputs) =>
  isLayoutPending(state, inputs) || !isEqual(state.draft, state.saved);

export const isNumberingChanged = ({ draft, saved }: EditorState) =>
  draft.numberPrefix !== saved.numberPrefix || draft.nextNumber !== saved.nextNumber;

/** What is wrong with the draft. If invoices have taken an unchanged next number meanwhile, the save sends a new one. */
export const problemsOf = (state: EditorState, { usedInvoiceNumbers }: EditorInputs) =>
  validateInvoiceTemplate(state.draft, isNumberingChanged(state) ? usedInvoiceNumbers : []);

/** Validates the draft, and saves it at once unless a change has to be confirmed. */
export async function requestTemplateSave(editor: Editor, inputs: EditorInputs) {
  const email = inputs.currentUser.email.trim();
  if (email && !editor.getState().draft.replyToEmail.trim()) patchDraft(editor, { replyToEmail: email });
  editor.setState({ isAttempted: true });
  const { draft, saved } = editor.getState();
  if (Object.keys(problemsOf(editor.getState(), inputs)).length > 0) return;
  const review = changeLines(saved, draft);
  if (review.length > 0) editor.setState({ review });
  else await saveTemplate(editor, inputs);
}

/** Saves the settings, and then the custom layout if it has changed. */
export async function saveTemplate(editor: Editor, inputs: EditorInputs) {
  const state = editor.getState();
  if (state.saving || state.deleting.length > 0) return;
  const { draft: sent, saved: shown, hidden } = state;
  /** Fills the fields anew. What was edited since the save began stays. */
  const show = (template: InvoiceTemplate, saved: InvoiceTemplate) =>
    editor.setState(({ draft }) => ({ saved, draft: { ...template, ...editsOf(draft, sent) } }));
  editor.setState({ ...AT_REST, saving: sent });
  try {
    const saved = await inputs.onSave({ shown, typed: sent, show });
    // The server may have trimmed a text or rounded a number.
    show(saved, saved);
    if (layoutOf(inputs) && isLayoutPending(state, inputs)) {
      await inputs.onUpdatePaperDraft?.((layout) => removeHiddenRegions(layout, hidden));
      await inputs.onSavePaper?.();
      editor.setState({ hidden: [] });
    }
    inputs.onToast(inputs.savedMessage ?? (inputs.customPaper ? 'Template saved' : 'Invoice defaults saved'));
  } catch {
    // The request that failed has shown its notice.
  }
  editor.setState({ saving: null });
}

const fileIdOf = ({ id }: DefaultAttachment) => (/^\d+$/.test(id) && Number(id) > 0 ? Number(id) : null);

/** The draft's attachments that neither the saved template nor the one being saved refers to. */
const unsavedUploads = ({ draft, saved, saving }: EditorState) =>
  attachmentsBeyond(draft, saved).filter(({ id }) => !saving?.defaultAttachments.some((one) => one.id === id));

/** Deletes the stored files of attachments. Resolves to the attachments whose files are still there. */
async function removeUploadedAttachments(editor: Editor, inputs: EditorInputs, list: DefaultAttachment[]) {
  const { onDeleteAttachment, onToast } = inputs;
  if (!onDeleteAttachment) return list;
  const ids = list.map(({ id }) => id);
  editor.setState(({ deleting }) => ({ deleting: [...deleting, ...ids] }));
  const kept: DefaultAttachment[] = [];
  for (const attachment of list) {
    const fileId = fileIdOf(attachment);
    if (fileId === null) continue;
    await onDeleteAttachment(fileId).catch(() => {
      onToast('The file could not be removed');
      kept.push(attachment);
    });
  }
  editor.setState(({ deleting }) => ({ deleting: deleting.filter((id) => !ids.includes(id)) }));
  return kept;
}

export async function removeDefaultAttachment(editor: Editor, inputs: EditorInputs, id: string) {
  const uploads = unsavedUploads(editor.getState()).filter((one) => one.id === id);
  if (inputs.onDeleteAttachment && (await removeUploadedAttachments(editor, inputs, uploads)).length > 0) return;
  patchDraft(editor, { defaultAttachments: editor.getState().draft.defaultAttachments.filter((one) => one.id !== id) });
}

export async function discardTemplateChanges(editor: Editor, inputs: EditorInputs) {
  if (inputs.customPaper) {
    // After a failure, the layout is still there, and so are the settings that belong to it.
    const outcome = await inputs.onDiscardPaper?.().catch(alreadyReported);
    if (outcome === null) return;
  }
  const uploads = inputs.customPaper ? [] : unsavedUploads(editor.getState());
  const kept = await removeUploadedAttachments(editor, inputs, uploads);
  const { saved } = editor.getState();
  const draft = { ...saved, defaultAttachments: [...saved.defaultAttachments, ...kept] };
  editor.setState({ ...AT_REST, draft, hidden: [] });
}

export async function resetToRecommendedDefaults(editor: Editor, inputs: EditorInputs) {
  const defaultAttachments = await removeUploadedAttachments(editor, inputs, unsavedUploads(editor.getState()));
  // The organization's details and the mailbox are not set by "Save changes", so a reset must not seem to change them.
  const staying = Object.entries(editor.getState().draft).filter(([field]) =>
    /^(company|logoUrl|sendFrom)/.test(field),
  );
  const recommended = defaultInvoiceTemplate(inputs.companyName, inputs.currentUser.email);
  editor.setState({ ...AT_REST, draft: { ...recommended, ...Object.fromEntries(staying), defaultAttachments } });
}

const MAIL_LIMIT = 52_428_800;
const MAIL_OVERHEAD = 2_048;
const ROOM_FOR_PDF = 1_048_576;
const base64Length = (bytes: number) => 4 * Math.ceil(bytes / 3);

/** Uploads the files one after another, leaving out those that one e-mail could not carry as well. */
export async function addDefaultAttachments(editor: Editor, inputs: EditorInputs, files: File[]) {
  const { onUploadAttachment, onToast } = inputs;
  if (!onUploadAttachment) return onToast('File storage is not configured');
  for (const file of files) {
    const { defaultAttachments: before, sendAsPdf } = editor.getState().draft;
    const sizes = [...before.map(({ size }) => size), file.size, sendAsPdf ? ROOM_FOR_PDF : 0];
    if (sizes.reduce((sum, size) => sum + base64Length(size), MAIL_OVERHEAD) > MAIL_LIMIT) {
      onToast('These files would make the email too large');
      continue;
    }
    const ids = before.flatMap((one) => fileIdOf(one) ?? []);
    const added = await onUploadAttachment(file, ids, sendAsPdf).catch(alreadyReported);
    if (!added) continue;
    patchDraft(editor, { defaultAttachments: [...editor.getState().draft.defaultAttachments, added] });
    editor.setState({ review: null });
  }
}

/** Fills the draft from a sample invoice. Resolves to the lines that tell what happened. */
export async function matchTemplateSample(
  editor: Editor,
  inputs: EditorInputs,
  sample: { text?: string; file?: File },
) {
  const match = await inputs.onMatchSample(sample).catch(alreadyReported);
  if (!match) return ['The sample could not be matched.'];
  const before = editor.getState();
  const draft = applySampleMatch(before.draft, match);
  const { hidden, lines } = inputs.customPaper ? matchRegions(before.hidden, match) : { hidden: [], lines: [] };
  editor.setState({ draft, hidden, review: null });
  const all = new Set([...describeInvoiceTemplateChanges(before.draft, draft), ...lines]);
  return all.size > 0 ? [...all] : ['The sample matched fields you already had.'];
}

export const gmailAddressOf = (sendFrom?: SendFromSetting) =>
  sendFrom?.via === 'gmail' ? sendFrom.gmailSenderEmail.trim() : '';

/** The sender is saved at once, so both copies take it and it never counts as unsaved. */
export async function changeSendFrom(editor: Editor, inputs: EditorInputs, via: SendVia) {
  const sendFrom = await inputs.onSetSendFrom?.(via);
  if (!sendFrom) return;
  const replyToEmail = gmailAddressOf(sendFrom) || inputs.currentUser.email.trim();
  const fields = { sendFrom, ...(replyToEmail && { replyToEmail }) };
  editor.setState(({ draft, saved }) => ({ draft: { ...draft, ...fields }, saved: { ...saved, ...fields } }));
  inputs.onToast(`Invoices will be sent from ${sendFrom.via === 'gmail' ? sendFrom.gmailSenderEmail : 'Plovrin'}`);
}

export function togglePaperRegion(editor: Editor, inputs: EditorInputs, id: string, show: boolean) {
  if (!show && isRegionRequired(layoutOf(inputs), id)) return inputs.onToast('That region includes a required field');
  const others = editor.getState().hidden.filter((one) => one !== id);
  editor.setState({ hidden: show ? others : [...others, id] });
}
