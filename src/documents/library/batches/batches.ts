import type { LibraryDocument } from '../../../files/file-api';
import type { Visibility } from '../../../state/sharing';
import { lastActivityOf } from '../document-labels';

/** Documents that were sent for signature or uploaded together. The kind "other" gathers all the rest. */
export type DocumentBatchGroup = {
  key: string;
  batchId: number | null;
  kind: 'signature' | 'upload' | 'other';
  title: string;
  visibility: Visibility | null;
  /** The signature status of the first document. */
  status: LibraryDocument['signature_status'];
  lastActivity: string;
  documents: LibraryDocument[];
};

type Batch = Pick<DocumentBatchGroup, 'key' | 'batchId' | 'kind' | 'title' | 'visibility'>;

const UNGROUPED: Batch = { key: 'ungrouped', batchId: null, kind: 'other', title: 'Other documents', visibility: null };

const known = (visibility: unknown) => (visibility === 'public' || visibility === 'private' ? visibility : null);

function batchOf(document: LibraryDocument): Batch {
  const { signature_batch_id: sendId, signature_batch_name: sendName } = document;
  if (sendId != null && sendName) {
    const visibility = known(document.signature_batch_visibility);
    return { key: `sig-${sendId}`, batchId: sendId, kind: 'signature', title: sendName, visibility };
  }
  const { document_batch_id: uploadId, document_batch_name: uploadName } = document;
  if (uploadId != null && uploadName) {
    const visibility = known(document.document_batch_visibility);
    return { key: `doc-${uploadId}`, batchId: uploadId, kind: 'upload', title: uploadName, visibility };
  }
  return UNGROUPED;
}

/** The batches, latest activity first, followed by the group of all other documents. */
export function groupIntoBatches(documents: readonly LibraryDocument[]): DocumentBatchGroup[] {
  const groups = new Map<string, DocumentBatchGroup>();
  for (const document of documents) {
    const batch = batchOf(document);
    const isBatch = batch !== UNGROUPED;
    const group = groups.get(batch.key);
    if (group) {
      group.documents.push(document);
      const activity = document.last_activity_at ?? '';
      if (isBatch && activity > group.lastActivity) group.lastActivity = activity;
    } else {
      const status = isBatch ? document.signature_status : null;
      groups.set(batch.key, { ...batch, status, lastActivity: lastActivityOf(document), documents: [document] });
    }
  }
  const rest = groups.get(UNGROUPED.key);
  groups.delete(UNGROUPED.key);
  const batches = [...groups.values()].sort(
    (a, b) => Number(a.lastActivity < b.lastActivity) - Number(a.lastActivity > b.lastActivity),
  );
  return rest ? [...batches, rest] : batches;
}

/** A batch that can be sent again without asking for its name and who may see it. */
export type NamedBatch = DocumentBatchGroup & { batchId: number; visibility: Visibility };

export const isNamedBatch = (group: DocumentBatchGroup): group is NamedBatch =>
  group.title.trim() !== '' && group.visibility !== null && group.batchId !== null;

/** The batch that all selected documents belong to, holding only those. */
export function batchOfSelection(selected: readonly LibraryDocument[]): NamedBatch | undefined {
  const [group, another] = groupIntoBatches(selected);
  return group && !another && isNamedBatch(group) ? group : undefined;
}

export function defaultBatchName(documents: readonly Pick<LibraryDocument, 'filename'>[]): string {
  const name = documents[0]?.filename.replace(/\.pdf$/i, '') ?? '';
  return documents.length > 1 ? `${name} + ${documents.length - 1} more` : name;
}
