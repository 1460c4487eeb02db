import { type Sparse, withDefaults } from '../lib/sparse.ts';

export type FilePurpose =
  | 'library'
  | 'contract'
  | 'work_contract'
  | 'work_attachment'
  | 'attachment'
  | 'employee_document'
  | 'expense_receipt'
  | 'logo'
  | 'template_logo'
  | 'template_attachment';

export type FileVersion = {
  id: number;
  filename: string;
  content_type: string;
  /** In bytes. */
  size: number;
  signature_status: string | null;
  version_number: number;
  created_at: string;
  uploaded_by: string;
  can_delete: boolean;
};

export type StoredFile = FileVersion & {
  purpose: FilePurpose;
  /** The type of the record that the file belongs to, if any. */
  subject_type: string | null;
  subject_id: number | null;
  document_kind: string | null;
  /** Whether the file contains a taxpayer or bank account number. */
  sensitive: boolean;
  status?: string;
  /** The id that all versions of one document share. */
  version_group_id?: number;
};

export type LibraryDocument = StoredFile & {
  /** The name of the linked record. For an invoice it is the number, or "Draft". */
  subject_label: string;
  /** The kind of the linked record as people read it, such as "Client", or "Unattached". */
  subject_kind: string;
  /** The linked company, or the company that the linked record belongs to. */
  company_id?: number | null;
  company_name?: string | null;
  company_kind?: string | null;
  company_owner?: string | null;
  last_activity_at?: string | null;
  document_batch_id?: number | null;
  document_batch_name?: string | null;
  document_batch_visibility?: string | null;
  signature_batch_id?: number | null;
  signature_batch_name?: string | null;
  signature_batch_visibility?: string | null;
};

/** Warns before a record is deleted that may have documents. The server decides whether they go with it. */
export const DOCUMENTS_MAY_GO = 'Its documents may go too: first download those that you need.';

const NO_TEXTS = { filename: '', content_type: '', uploaded_by: '' };
const NO_SUBJECT = { subject_label: '', subject_kind: '' };

export type FileAnswer = Sparse<StoredFile, keyof typeof NO_TEXTS>;
export type VersionAnswer = Sparse<FileVersion, keyof typeof NO_TEXTS>;
export type DocumentAnswer = Sparse<LibraryDocument, keyof typeof NO_TEXTS | keyof typeof NO_SUBJECT>;

export const fileOf = (answer: FileAnswer): StoredFile => withDefaults(answer, NO_TEXTS);
export const versionOf = (answer: VersionAnswer): FileVersion => withDefaults(answer, NO_TEXTS);
export const documentOf = (answer: DocumentAnswer): LibraryDocument =>
  withDefaults(answer, { ...NO_TEXTS, ...NO_SUBJECT });

export type FileActivityItem = {
  id: number;
  label: string;
  detail: string | null;
  actor: string | null;
  /** The channel through which it happened. */
  via: string | null;
  created_at: string;
};

/** The purpose of an upload, and the record that it belongs to. */
export type UploadTarget = {
  purpose: FilePurpose;
  subjectType?: string | null;
  subjectId?: number | null;
  /** The file that the upload is a new version of. */
  versionOf?: number;
  documentBatchId?: number | null;
  documentKind?: string | null;
  /** Forces the upload through the API. */
  sensitive?: boolean;
  /** The attachments that the invoice template being edited has already. */
  draftAttachmentIds?: number[];
  /** Whether that template sends its invoice as a PDF. */
  draftSendAsPdf?: boolean;
};

/** Whether `versions`, newest first, begin with another one than `id`. */
export const hasNewerVersion = (id: number, [newest]: FileVersion[]) => newest !== undefined && newest.id !== id;

/** The target of a file's next version. The new version of a sensitive file never goes to the storage. */
export const newVersionOf = ({ id, purpose, subject_type, subject_id, sensitive }: StoredFile): UploadTarget => ({
  purpose,
  subjectType: subject_type,
  subjectId: subject_id,
  versionOf: id,
  sensitive,
});

/** A row of a company's documents. `copies` are the equal files at its projects, which have no row of their own. */
export type CompanyDocument = StoredFile & { copies: StoredFile[] };

/** An open copy is not hidden behind a marked file: the row would say that it is safe. */
const standsFor = (row: StoredFile, file: StoredFile) =>
  row.filename === file.filename && row.size === file.size && (file.sensitive || !row.sensitive);

function newestFirst(a: StoredFile, b: StoredFile) {
  if (a.created_at === b.created_at) return b.id - a.id;
  return a.created_at < b.created_at ? 1 : -1;
}

/** A company's own files and the contracts of its works, newest first. A contract stored at both is listed once. */
export function mergeCompanyDocuments(companyFiles: StoredFile[], workFiles: StoredFile[], extra: StoredFile[] = []) {
  const byId = new Map<number, CompanyDocument>();
  for (const file of companyFiles) {
    if (!byId.has(file.id)) byId.set(file.id, { ...file, copies: [] });
  }
  const rows = [...byId.values()];
  for (const file of [...extra, ...workFiles.filter(({ purpose }) => purpose === 'work_contract')]) {
    const row = rows.find((one) => standsFor(one, file));
    if (row) row.copies.push(file);
    else rows.push({ ...file, copies: [] });
  }
  return rows.sort(newestFirst);
}
