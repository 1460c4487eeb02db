import type { LibraryDocument } from '../src/files/stored-file.ts';

/** A PDF in the library that is linked to nothing and was never sent, unless `fields` say otherwise. */
export const libraryDocument = (fields: Partial<LibraryDocument> = {}): LibraryDocument => ({
  id: 1,
  filename: `File ${fields.id ?? 1}.pdf`,
  content_type: 'application/pdf',
  size: 2048,
  purpose: 'library',
  subject_type: null,
  subject_id: null,
  subject_label: '',
  subject_kind: 'Unattached',
  document_kind: null,
  sensitive: false,
  signature_status: null,
  version_number: 1,
  created_at: '2026-01-01T10:00:00Z',
  uploaded_by: 'Ana Lee',
  can_delete: true,
  ...fields,
});
