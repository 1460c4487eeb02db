/*
 * Keeps documents and their versions in the business's list of files. Versions are separate
 * entries tied by version_group_id, and the order of the list matters: new entries go to the end,
 * and the lookups take the last one of a group as the latest. The versions share one activity
 * array, so a line added through one shows on all of them.
 */
import type { FileActivityItem, LibraryDocument, StoredFile } from '../../src/files/stored-file.ts';
import type { Business } from '../data/business.ts';

/** One version of a document, with its bytes. */
export type KeptFile = Omit<StoredFile, 'can_delete'> &
  Pick<
    LibraryDocument,
    'document_batch_id' | 'signature_batch_id' | 'signature_batch_name' | 'signature_batch_visibility'
  > & {
    /**
     * The id of the first version, unless the caller gives another.
     */
    version_group_id: number;
    bytes: Uint8Array;
    /** Newest first. All versions of a document share this list. */
    activity: FileActivityItem[];
  };

type NewVersion = Pick<KeptFile, 'bytes' | 'uploaded_by'> & Partial<Omit<KeptFile, 'size' | 'activity'>>;
type NewFile = NewVersion & Pick<KeptFile, 'filename' | 'content_type' | 'purpose'>;

export const isSensitiveKind = (kind?: string | null) =>
  ['w9', 'w4', 'i9', 'direct_deposit', 'tax_form'].includes(kind ?? '');

/** Adds a line to a document's history. */
export function addActivity(
  business: Business,
  { activity }: KeptFile,
  label: string,
  more: Partial<FileActivityItem> = {},
) {
  const created_at = new Date().toISOString();
  // A caller may pass an earlier created_at, so the list is sorted again after the insert. Both
  // steps change the array in place, because a new array would part the versions' shared history.
  // The sort is stable, so of two lines with the same time the newer stays first.
  activity.unshift({ id: business.nextId(), label, detail: null, actor: null, via: null, created_at, ...more });
  activity.sort((a, b) => b.created_at.localeCompare(a.created_at));
}

export function storeFile(business: Business, given: NewFile): KeptFile {
  const id = given.id ?? business.nextId();
  // The fields before the spread are defaults that the caller may override; those after it are set
  // here whatever was given.
  const file: KeptFile = {
    subject_type: null,
    subject_id: null,
    document_kind: null,
    signature_status: null,
    status: 'ready',
    version_number: 1,
    version_group_id: id,
    created_at: new Date().toISOString(),
    ...given,
    id,
    size: given.bytes.length,
    activity: [],
    sensitive: Boolean(given.sensitive) || isSensitiveKind(given.document_kind),
  };
  business.files.push(file);
  addActivity(business, file, 'Uploaded', { actor: file.uploaded_by, created_at: file.created_at });
  return file;
}

/** All versions of a document, newest first. */
export const versionsOf = ({ files }: Business, { version_group_id }: KeptFile) =>
  files.filter((file) => file.version_group_id === version_group_id).reverse();

/**
 * Falls back to the file itself when its group is no longer in the list.
 */
export const latestOf = (business: Business, file: KeptFile) => versionsOf(business, file)[0] ?? file;

/** Stores the next version of a document. It keeps the document's place, and has not been sent for signing. */
export function storeVersion(business: Business, of: KeptFile, given: NewVersion): KeptFile {
  // Starts from the latest version even if an older one is passed: with versions 1 and 2 stored, a
  // new one made from version 1 becomes number 3.
  const before = latestOf(business, of);
  const file: KeptFile = {
    ...before,
    signature_status: null,
    signature_batch_id: null,
    signature_batch_name: null,
    signature_batch_visibility: null,
    created_at: new Date().toISOString(),
    ...given,
    id: given.id ?? business.nextId(),
    size: given.bytes.length,
    version_number: before.version_number + 1,
    sensitive: before.sensitive || Boolean(given.sensitive),
  };
  business.files.push(file);
  // Comments hang on a version's id, so they move along to the new latest version.
  for (const comment of business.comments) if (comment.subject_id === before.id) comment.subject_id = file.id;
  const { uploaded_by: actor, created_at, version_number } = file;
  addActivity(business, file, 'New version', { detail: `Version ${version_number}`, actor, created_at });
  return file;
}

/** The latest version of every document, newest first. */
export const latestFiles = ({ files }: Business) =>
  [...new Map(files.map((file) => [file.version_group_id, file])).values()].sort(
    (a, b) => b.created_at.localeCompare(a.created_at) || b.id - a.id,
  );

/** The documents of one record, newest first. */
export const filesOf = (business: Business, type: string, id: number) =>
  latestFiles(business).filter(({ subject_type, subject_id }) => subject_type === type && subject_id === id);
