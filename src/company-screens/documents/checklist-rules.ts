/*
 * Holds the rules that turn the server's checklist and the stored files into the texts of the
 * documents panel. They are pure functions without React, so the same rule serves the checklist,
 * the file table and the tests. A file's kind comes from `kindOf` throughout, which keeps the
 * select and the plain label in step.
 */
import type { ComplianceSlot, VendorCompliance } from '../../companies/vendor-compliance';
import type { StoredFile } from '../../files/stored-file';
import { pluralize } from '../../lib/formats/plural';

/**
 * A `Map` keeps its order of insertion, so this is also the order of the options in the select.
 */
const VENDOR_DOCUMENT_KIND_LABELS = new Map([
  ['w9', 'W-9'],
  ['insurance_certificate', 'Certificate of insurance'],
  ['business_license', 'Business license'],
  ['vendor_agreement', 'Vendor agreement'],
]);
export const VENDOR_DOCUMENT_KIND_OPTIONS = [
  { value: 'none', label: '—' },
  ...[...VENDOR_DOCUMENT_KIND_LABELS].map(([value, label]) => ({ value, label })),
];

/**
 * The lookarounds reject a letter or digit on either side, in place of `\b`, which would treat an
 * underscore as part of the word and miss "acme_w9_signed.pdf".
 */
export const detectW9FileName = (filename: string) =>
  /(?<![a-z\d])w[ -]?9(?![a-z\d])/i.test(filename) ? 'w9' : undefined;

type Kinded = Pick<StoredFile, 'id' | 'filename' | 'document_kind'>;
/**
 * A stored kind wins over the name. `||` lets an empty string fall through to the name, just like
 * null.
 */
const kindOf = ({ document_kind, filename }: Kinded) => document_kind || detectW9FileName(filename) || 'none';

/** The entry of `VENDOR_DOCUMENT_KIND_OPTIONS` that stands for a file. */
export const kindOptionOf = (file: Kinded) => (VENDOR_DOCUMENT_KIND_LABELS.has(kindOf(file)) ? kindOf(file) : 'none');

/** What a file counts toward, for a person who can't change that. */
export function countsTowardLabel(file: Kinded, slots: ComplianceSlot[]) {
  // The slot that holds this very file goes first, even if the file's kind names another slot.
  const slot = slots.find(({ file_id }) => file_id === file.id) ?? slots.find(({ id }) => id === kindOf(file));
  return slot?.label ?? VENDOR_DOCUMENT_KIND_LABELS.get(kindOf(file)) ?? '—';
}

export type SlotStatus = 'On file' | 'Awaiting signature' | 'Not on file';

/** Without `areFilesCurrent`, the list may lack the slot's file, so the checklist's status is trusted. */
export function slotStatus(
  { status }: Pick<ComplianceSlot, 'status'>,
  file: Pick<StoredFile, 'signature_status'> | undefined,
  areFilesCurrent: boolean,
): SlotStatus {
  if (status !== 'on_file' || (!file && areFilesCurrent)) return 'Not on file';
  // Without a file there is no signature to wait for, so the slot reads "On file".
  return file?.signature_status === 'pending' || file?.signature_status === 'opened' ? 'Awaiting signature' : 'On file';
}

const requiredCount = (slots: ComplianceSlot[]) => slots.filter(({ required }) => required).length;

/**
 * `required_missing` is a list and `recommended_missing` a count. With 5 slots, 2 of them
 * required, one required and two others missing, it reads "Required 1 of 2 · Recommended 1 of 3".
 */
export function checklistSummary({ slots, required_missing, recommended_missing }: VendorCompliance) {
  const required = requiredCount(slots);
  const others = slots.length - required;
  return `Required ${required - required_missing.length} of ${required} · Recommended ${others - recommended_missing} of ${others}`;
}

/** The line under a contractor's name. */
export function contractorLine({ slots, required_missing }: VendorCompliance) {
  if (required_missing.length === 0) return 'All required documents on file';
  const required = requiredCount(slots);
  return `${required_missing.length} of ${pluralize(required, 'required document')} missing`;
}
