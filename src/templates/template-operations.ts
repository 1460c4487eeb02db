import type { InvoiceTemplate, SendFromSetting } from '../state/invoice-template';
import type { TemplateSampleMatch } from './named-template-api';

export type DefaultAttachment = InvoiceTemplate['defaultAttachments'][number];
export type SendVia = SendFromSetting['via'];

/** What the list hands on to the editor as it is. A request reports its own failure and then rejects. */
export type SharedEditorInputs = {
  companyName: string;
  organizationLogoUrl: string;
  usedInvoiceNumbers: readonly string[];
  currentUser: { email: string };
  onToast: (message: string) => void;
  onOpenApprovals?: () => void;
  /** Resolves to null when the sample could not be read. */
  onMatchSample: (sample: { text?: string; file?: File }) => Promise<TemplateSampleMatch | null>;
  onUploadAttachment?: (file: File, draftAttachmentIds: number[], sendAsPdf: boolean) => Promise<DefaultAttachment>;
  /** Rejects without reporting the failure. */
  onDeleteAttachment?: (fileId: number) => Promise<void>;
};

/** A template as its fields were filled, and as they stand now. */
export type TemplateEdits = {
  shown: InvoiceTemplate;
  typed: InvoiceTemplate;
  /** Refills the fields when a colleague has changed the same. */
  show: (merged: InvoiceTemplate, stored: InvoiceTemplate) => void;
};

/** The operations on templates that the server keeps. Each reports its own failure and then rejects. */
export type ServerTemplateOperations = {
  onLoadTemplate: (templateId: number) => Promise<void>;
  /** Resolves to the template as it was saved. */
  onSaveTemplate: (templateId: number, edits: TemplateEdits) => Promise<InvoiceTemplate>;
  /** Changes the layout as the server has it now. */
  onUpdatePaperDraft: (templateId: number, change: (layout: string) => string) => Promise<unknown>;
  onSavePaper: (templateId: number) => Promise<void>;
  onDiscardPaper: (templateId: number) => Promise<void>;
  onUploadPaperLogo: (templateId: number, file: File) => Promise<void>;
  onClearPaperLogo: (templateId: number) => Promise<void>;
  /** A null id names the default template. Rejects without reporting the failure. */
  onSetSendFrom: (templateId: number | null, via: SendVia) => Promise<SendFromSetting>;
  onDeleteTemplate: (templateId: number) => Promise<void>;
  onSetDefault: (templateId: number) => Promise<void>;
  onDuplicateTemplate: (templateId: number, name: string) => Promise<{ id: string }>;
  /** Never rejects: resolves to null after a failure or an abort. */
  onUploadPdf: (name: string, file: File, signal: AbortSignal) => Promise<{ id: string } | null>;
};

/** For `catch` after a request that has shown its own notice. */
export const alreadyReported = () => null;
