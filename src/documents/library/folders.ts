import type { LibraryDocument } from '../../files/file-api';
import type { PlatformCompany } from '../../state/company';
import { isLiveId, liveNumber } from '../../state/ids';
import { isUnattachedDocument, lastActivityOf } from './document-labels';

// Folders are not stored anywhere: a folder exists while a document is linked to its record.

export type FolderKind = 'company' | 'work' | 'invoice' | 'bill' | 'employee' | 'employees' | 'templates';

/** One step of a folder path. Only a company has an `owner`. */
type FolderSegment = { id: string; name: string; kind: FolderKind; label: string; owner?: string };

/** `key` is the ids of a folder's path joined with "/", such as "company:12/work:7". */
export type FolderCrumb = { key: string; name: string };
export type LibraryFolder = FolderCrumb & Omit<FolderSegment, 'id'> & { count: number; lastActivity: string };
export type FolderListing = { crumbs: FolderCrumb[]; folders: LibraryFolder[]; documents: LibraryDocument[] };

export const ROOT_FOLDER: FolderCrumb = { key: '', name: 'All documents' };

const DOCUMENT_LINK_SUBJECTS = ['work', 'invoice', 'bill'] as const;
const RECORD_LABELS = { work: 'Project', invoice: 'Invoice', bill: 'Bill' };
const FOLDER_KIND_ORDER = { company: 0, work: 1, invoice: 2, bill: 3, employee: 4, employees: 5, templates: 6 };

/** The path of the folder that a document sits in. The root's path is empty. */
export function documentFolderPath(document: LibraryDocument): FolderSegment[] {
  const { purpose, subject_type, subject_id, subject_label } = document;
  if (isUnattachedDocument(document)) return [];
  if (purpose === 'template_attachment') {
    return [{ id: 'templates', name: 'Invoice templates', kind: 'templates', label: 'Templates' }];
  }
  if (subject_type === 'employee' && subject_id != null) {
    return [
      { id: 'employees', name: 'Employees', kind: 'employees', label: 'People' },
      { id: `employee:${subject_id}`, name: subject_label, kind: 'employee', label: 'Employee' },
    ];
  }
  const path: FolderSegment[] = [];
  const company = document.company_id ?? (subject_type === 'company' ? subject_id : null);
  if (company != null) {
    path.push({
      id: `company:${company}`,
      name: document.company_name || subject_label,
      kind: 'company',
      label: document.company_kind || document.subject_kind || 'Client',
      owner: document.company_owner ?? '',
    });
  }
  const kind = DOCUMENT_LINK_SUBJECTS.find((one) => one === subject_type);
  if (kind && subject_id != null) {
    const name = kind === 'invoice' ? invoiceFolderName(subject_label) : subject_label;
    path.push({ id: `${kind}:${subject_id}`, name, kind, label: RECORD_LABELS[kind] });
  }
  return path;
}

const invoiceFolderName = (label: string) => (label === 'Draft' ? 'Draft invoice' : `Invoice ${label}`);

/** Every folder by its key, and the documents that sit directly in each. */
type Tree = { folders: Map<string, LibraryFolder>; documents: Map<string, LibraryDocument[]> };
const trees = new WeakMap<readonly LibraryDocument[], Tree>();

/** The tree is built once for each list, so that opening a folder does not walk all documents again. */
function treeOf(documents: readonly LibraryDocument[]): Tree {
  const known = trees.get(documents);
  if (known) return known;
  const tree: Tree = { folders: new Map(), documents: new Map() };
  for (const document of documents) {
    const lastActivity = lastActivityOf(document);
    let key = ROOT_FOLDER.key;
    for (const segment of documentFolderPath(document)) {
      key = key ? `${key}/${segment.id}` : segment.id;
      const folder = tree.folders.get(key);
      if (folder) {
        folder.count += 1;
        if (lastActivity > folder.lastActivity) folder.lastActivity = lastActivity;
        if (segment.owner) folder.owner ||= segment.owner;
      } else {
        const { id: _, ...facts } = segment;
        tree.folders.set(key, { key, ...facts, count: 1, lastActivity });
      }
    }
    const siblings = tree.documents.get(key);
    if (siblings) siblings.push(document);
    else tree.documents.set(key, [document]);
  }
  trees.set(documents, tree);
  return tree;
}

const names = new Intl.Collator(undefined, { sensitivity: 'base' });
const byKindAndName = (a: LibraryFolder, b: LibraryFolder) =>
  FOLDER_KIND_ORDER[a.kind] - FOLDER_KIND_ORDER[b.kind] || names.compare(a.name, b.name);

const parentOf = (key: string) => key.slice(0, Math.max(0, key.lastIndexOf('/')));

export function listFolder(documents: readonly LibraryDocument[], key: string): FolderListing {
  const tree = treeOf(documents);
  const crumbs: FolderCrumb[] = [];
  for (let step = key; step; step = parentOf(step)) {
    crumbs.unshift({ key: step, name: tree.folders.get(step)?.name ?? 'Folder' });
  }
  return {
    crumbs: [ROOT_FOLDER, ...crumbs],
    folders: [...tree.folders.values()].filter((folder) => parentOf(folder.key) === key).sort(byKindAndName),
    documents: tree.documents.get(key) ?? [],
  };
}

/** Every folder, at every depth. */
export const searchFolders = (documents: readonly LibraryDocument[]) =>
  [...treeOf(documents).folders.values()].sort(byKindAndName);

/** The names of the companies' owners, by the company's server number. */
export function folderOwnerMap(companies: readonly Pick<PlatformCompany, 'id' | 'owner'>[]) {
  const owners = new Map<number, string>();
  for (const { id, owner } of companies) {
    const name = owner.trim();
    if (isLiveId(id) && name && name !== '—') owners.set(liveNumber(id), name);
  }
  return owners;
}

export function fillFolderOwners(folders: LibraryFolder[], owners: ReadonlyMap<number, string>): LibraryFolder[] {
  if (owners.size === 0) return folders;
  return folders.map((folder) => {
    const companyId = /company:(\d+)$/.exec(folder.key)?.[1];
    if (folder.owner || companyId === undefined) return folder;
    const owner = owners.get(Number(companyId));
    return owner ? { ...folder, owner } : folder;
  });
}
