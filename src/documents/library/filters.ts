import { signatureStatusLabel } from '../../esign/signature-labels';
import type { LibraryDocument } from '../../files/file-api';
import { searchForm } from '../../kit/matches-query';
import { isUnattachedDocument } from './document-labels';

/** "pending" also matches opened requests, and "none" matches documents that were never sent. */
export type SignatureFilter = 'all' | 'pending' | 'signed' | 'voided' | 'declined' | 'none';
export type AttachmentFilter = 'all' | 'attached' | 'unattached';

export const SIGNATURE_FILTER_CHIPS = [
  { id: 'all', label: 'All', signature: 'all', attachment: 'all' },
  { id: 'needs', label: 'Needs signature', signature: 'pending', attachment: 'all' },
  { id: 'signed', label: 'Signed', signature: 'signed', attachment: 'all' },
  { id: 'unlinked', label: 'Not linked', signature: 'all', attachment: 'unattached' },
  { id: 'voided', label: 'Voided', signature: 'voided', attachment: 'all' },
] as const;
export type FilterChipId = (typeof SIGNATURE_FILTER_CHIPS)[number]['id'];

/** The chip to show as chosen. The address may name filters that no chip stands for; those show as "All". */
export const filterChipOf = (signature: SignatureFilter, attachment: AttachmentFilter): FilterChipId =>
  attachment === 'unattached'
    ? 'unlinked'
    : (SIGNATURE_FILTER_CHIPS.find((chip) => chip.signature === signature)?.id ?? 'all');

export function applyFilterChip(id: FilterChipId): [SignatureFilter, AttachmentFilter] {
  const { signature, attachment } = SIGNATURE_FILTER_CHIPS.find((chip) => chip.id === id) ?? SIGNATURE_FILTER_CHIPS[0];
  return [signature, attachment];
}

/** The search runs on every key, so each document's text is put together only once. */
const searchTexts = new WeakMap<LibraryDocument, string>();

function searchTextOf(document: LibraryDocument): string {
  const known = searchTexts.get(document);
  if (known !== undefined) return known;
  const parts = [
    document.filename,
    document.subject_label,
    document.subject_kind,
    document.company_name,
    document.uploaded_by,
    document.signature_batch_name,
    document.document_batch_name,
    signatureStatusLabel(document.signature_status),
  ];
  const text = searchForm(parts.filter(Boolean).join(' '));
  searchTexts.set(document, text);
  return text;
}

function hasSignature({ signature_status: status }: LibraryDocument, filter: SignatureFilter) {
  if (filter === 'none') return !status;
  return filter === 'all' || status === filter || (filter === 'pending' && status === 'opened');
}

export function filterDocuments(
  documents: readonly LibraryDocument[],
  search: string,
  signature: SignatureFilter,
  attachment: AttachmentFilter,
): LibraryDocument[] {
  const query = searchForm(search.trim());
  return documents.filter(
    (document) =>
      hasSignature(document, signature) &&
      (attachment === 'all' || isUnattachedDocument(document) === (attachment === 'unattached')) &&
      (!query || searchTextOf(document).includes(query)),
  );
}
