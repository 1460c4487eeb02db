import type { LibraryDocument } from '../../files/file-api';
import { pluralize } from '../../lib/formats/plural';
import { liveId } from '../../state/ids';

export {
  formatDateTime as documentDateTime,
  formatShortDate as shortDocumentDate,
} from '../../lib/formats/dates';

type FileFacts = Pick<LibraryDocument, 'filename' | 'content_type'>;

const SUBJECT_TYPES = ['company', 'work', 'bill', 'invoice'] as const;
/** The kinds of linked record that have a page to open. */
type OpenableSubject = (typeof SUBJECT_TYPES)[number];

export type SubjectOpeners = {
  onOpenCompany?: (companyId: string) => void;
  onOpenSubject?: (type: OpenableSubject, id: number) => void;
};

export const isUnattachedDocument = ({ purpose, subject_kind }: LibraryDocument) =>
  purpose === 'library' || subject_kind === 'Unattached';

/** The record that a document is linked to. */
export const documentSubject = (document: LibraryDocument) =>
  isUnattachedDocument(document) ? null : { name: document.subject_label, kind: document.subject_kind };

/** Opens a document's company, also when it is linked to one of that company's records; else the linked record. */
export function documentSubjectOpener(
  { company_id, subject_type, subject_id }: LibraryDocument,
  onOpenCompany?: SubjectOpeners['onOpenCompany'],
  onOpenSubject?: SubjectOpeners['onOpenSubject'],
): (() => void) | undefined {
  if (company_id != null && onOpenCompany) return () => onOpenCompany(liveId(company_id));
  const type = SUBJECT_TYPES.find((one) => one === subject_type);
  if (type && subject_id != null && onOpenSubject) return () => onOpenSubject(type, subject_id);
}

export const lastActivityOf = (document: LibraryDocument) => document.last_activity_at || document.created_at || '';

/** The id that all versions of a document share. */
export const versionGroupOf = ({ id, version_group_id }: LibraryDocument) => version_group_id ?? id;

export const documentCount = (count: number) => pluralize(count, 'document');

const FILE_TYPES = [
  { label: 'PDF', name: /\.pdf$/i, type: /pdf/i },
  { label: 'DOCX', name: /\.docx$/i, type: /wordprocessingml|msword/i },
  { label: 'DOC', name: /\.doc$/i },
  { label: 'PNG', name: /\.png$/i, type: /png/i },
  { label: 'JPG', name: /\.jpe?g$/i, type: /jpeg/i },
];

/** The text of a file's badge, at most four letters. */
export function fileTypeLabel({ filename, content_type }: FileFacts): string {
  const known = FILE_TYPES.find(({ name, type }) => name.test(filename) || type?.test(content_type ?? ''));
  if (known) return known.label;
  const ending = /\.([^.]+)$/.exec(filename)?.[1] ?? 'FILE';
  return ending.slice(0, 4).toUpperCase();
}
