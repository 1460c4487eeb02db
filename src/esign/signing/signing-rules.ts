/*
 * Works out from a signing record and the current values what the signer may edit, what is still
 * to be filled in and how the request stands. The functions change neither record nor values.
 * Required fields are listed once for the whole request; the progress counts and the jump to the
 * next empty field both work on such a list.
 */
import { findFieldType, isRequired } from '../signature-fields';
import type { SignatureField, SigningDocument, SigningRecord } from '../signature-records';

export type StoredField = SignatureField & { id: number };
/** What the fields hold, by their id. */
export type FieldValues = Record<number, string>;
export type SigningEndState = 'signed' | 'waiting' | 'declined' | 'declined_by_other' | 'voided' | 'not_your_turn';

export const isStored = (field: SignatureField): field is StoredField => field.id != null;
export const allFields = (documents: SigningDocument[]) => documents.flatMap(({ fields }) => fields).filter(isStored);
export const typeLabel = ({ field_type }: SignatureField) => findFieldType(field_type)?.label ?? 'Field';
export const isSignedByHand = ({ field_type }: SignatureField) =>
  field_type === 'signature' || field_type === 'initial';
export const isImageDataUrl = (value: string) => value.startsWith('data:image/');

/** Undefined while the signer may sign. */
export function endStateOf({ status, active_signer }: SigningRecord): SigningEndState | undefined {
  if (status === 'completed') return 'signed';
  if (status === 'declined') return active_signer?.status === 'declined' ? 'declined' : 'declined_by_other';
  if (status === 'voided') return status;
  // Reached when the request itself has not ended. A signer who has signed gets 'waiting' while it
  // is 'sent'; one who has not falls through to undefined.
  if (active_signer?.status === 'signed') return status === 'sent' ? 'waiting' : 'signed';
}

/** As soon as one field of the request has a signer, each person edits only their own, in every document. */
export function signerMayEdit({ documents, active_signer }: SigningRecord) {
  const hasAssigned = documents.some(({ fields }) => fields.some(({ signer_id }) => signer_id != null));
  // Once any field has a signer, a field without one can be edited by nobody, and without an
  // active signer nothing can.
  return (field: SignatureField) => !hasAssigned || (active_signer?.id != null && field.signer_id === active_signer.id);
}

export const storedValues = ({ documents }: SigningRecord): FieldValues =>
  Object.fromEntries(allFields(documents).flatMap(({ id, value }) => (value ? [[id, value]] : [])));

/** An emptied value is sent too, since it replaces a stored one. */
export const valuesToSend = (record: SigningRecord, values: FieldValues): FieldValues =>
  Object.fromEntries(
    allFields(record.documents)
      .filter(signerMayEdit(record))
      .flatMap(({ id }) => (values[id] === undefined ? [] : [[id, values[id]]])),
  );

export type RequiredFieldEntry = {
  /**
   * Missing for a field that is not stored. Such an entry counts as empty, but `nextEmptyField`
   * skips it.
   */
  id?: number;
  documentId: number;
  documentIndex: number;
  filename: string;
  page: number;
  name: string;
  /**
   * A value of nothing but spaces does not count as filled.
   */
  filled: boolean;
};

/**
 * Cuts the filler at the end of a label: "Full  name: ____" becomes "Full name". If nothing is
 * left, the type's label is used.
 */
export const requiredFieldName = (field: SignatureField) =>
  (field.label ?? '')
    .replace(/[\s_.:]+$/, '')
    .replace(/\s+/g, ' ')
    .trim() || typeLabel(field);

/** The fields that the signer must fill, in reading order. */
export const requiredFields = (record: SigningRecord, values: FieldValues): RequiredFieldEntry[] =>
  record.documents.flatMap(({ id: documentId, filename, fields }, documentIndex) =>
    fields
      .filter(signerMayEdit(record))
      .filter(isRequired)
      .sort((a, b) => a.page - b.page || a.y - b.y || a.x - b.x)
      .map((field) => ({
        id: field.id ?? undefined,
        documentId,
        documentIndex,
        filename,
        page: field.page,
        name: requiredFieldName(field),
        filled: isStored(field) && Boolean(values[field.id]?.trim()),
      })),
  );

/** The first empty field after the one with `afterId`. The search wraps round. */
export function nextEmptyField(entries: RequiredFieldEntry[], afterId?: number) {
  // An unknown id gives -1 + 1, so the search starts at the top. For ids 5, 6, 7 and `afterId` 6
  // it looks at 7, 5, 6, 7, and so returns to 6 if that is the only empty one.
  const start = afterId === undefined ? 0 : entries.findIndex(({ id }) => id === afterId) + 1;
  return [...entries.slice(start), ...entries].find(({ id, filled }) => !filled && id !== undefined);
}

export type DocumentProgress = { filled: number; total: number; left: number };

export function progressOf(entries: RequiredFieldEntry[]): DocumentProgress {
  const filled = entries.filter((entry) => entry.filled).length;
  return { filled, total: entries.length, left: entries.length - filled };
}

export function progressLine({ filled, total, left }: DocumentProgress) {
  if (total === 0) return 'No required fields yet — add any you need below';
  if (left === 0) return `All ${total} required ${total === 1 ? 'field' : 'fields'} filled`;
  return `${filled} of ${total} required · ${left} left`;
}

export function documentProgressLine({ filled, total, left }: DocumentProgress) {
  // Tested first, because `left` is 0 here too and would read as 'Complete'. With 3 of 5 filled,
  // the line is "2 left · 3/5".
  if (total === 0) return 'No required fields';
  return left === 0 ? 'Complete' : `${left} left · ${filled}/${total}`;
}
