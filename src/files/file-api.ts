import { apiGet, apiPost, apiPostFile, type TokenGetter } from '../lib/requests/api';
import { ApiError } from '../lib/requests/api-error';
import { apiCreate, writeOnce } from '../lib/requests/writes';

export type StoredFile = {
  id: number;
  filename: string;
  content_type: string;
  /** In bytes. */
  size: number;
  purpose: string;
  /** The type of the record that the file belongs to, if any. */
  subject_type: string | null;
  subject_id: number | null;
  document_kind: string | null;
  /** Whether the file contains a taxpayer or bank account number. */
  sensitive: boolean;
  signature_status: string | null;
  version_number: number;
  created_at: string;
  uploaded_by: string;
  can_delete: boolean;
};

/** The purpose of an upload, and the record that it belongs to. */
export type UploadTarget =
  | { purpose: 'library' }
  | { purpose: 'contract'; subjectType: 'company'; subjectId: number }
  | { purpose: 'work_attachment'; subjectType: 'work'; subjectId: number };

const CONTENT_TYPES: Record<string, string> = {
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  pdf: 'application/pdf',
  doc: 'application/msword',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  csv: 'text/csv',
  xls: 'application/vnd.ms-excel',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  ppt: 'application/vnd.ms-powerpoint',
  pptx: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  zip: 'application/zip',
};

/** A file's content type. Falls back to the extension, because some devices report no type. */
export function contentTypeOf({ name, type }: Pick<File, 'name' | 'type'>): string {
  const extension = name.includes('.') ? name.slice(name.lastIndexOf('.') + 1).toLowerCase() : '';
  return type || (Object.hasOwn(CONTENT_TYPES, extension) && CONTENT_TYPES[extension]) || 'application/octet-stream';
}

type UploadAddress = { upload_url: string; headers: Record<string, string>; file_id: number };

export const listFiles = (subjectType: string, subjectId: number, getToken: TokenGetter) =>
  apiGet<StoredFile[]>(`/files?subject_type=${subjectType}&subject_id=${subjectId}`, getToken);
/** The documents of the whole organization. */
export const listDocuments = (getToken: TokenGetter) => apiGet<StoredFile[]>('/files/library', getToken);

const listAt = (target: UploadTarget, getToken: TokenGetter) =>
  'subjectType' in target ? listFiles(target.subjectType, target.subjectId, getToken) : listDocuments(getToken);

/** Names one file at one target, so that the uploads of other files are not taken for edits of this one. */
const uploadName = ({ name, size, lastModified }: File, target: UploadTarget) =>
  JSON.stringify([name, size, lastModified, target]);

/** Stores a file. Its bytes go straight to the storage, unless the server finds that they must not. */
export function uploadFile(file: File, target: UploadTarget, getToken: TokenGetter): Promise<StoredFile> {
  // Only the last step stores the file, under an id that is known by then.
  let completedId: number | undefined;
  async function send() {
    const address = await askUploadAddress(file, target, getToken);
    if (!address) return uploadSensitive(file, target, getToken);
    await putBytes(file, address);
    completedId = address.file_id;
    return apiPost<StoredFile>(`/files/${completedId}/complete`, undefined, getToken);
  }
  async function check() {
    const answer = completedId && (await listAt(target, getToken)).find(({ id }) => id === completedId);
    return answer ? { answer } : 'missing';
  }
  return writeOnce({ place: uploadName(file, target), body: null, adds: true, prepare: () => check, send }, getToken);
}

/** Asks where to upload a file. Resolves to null for a file that must not go straight to the storage. */
async function askUploadAddress(file: File, target: UploadTarget, getToken: TokenGetter) {
  const subject = 'subjectType' in target ? target : null;
  const body = {
    purpose: target.purpose,
    filename: file.name,
    content_type: contentTypeOf(file),
    size: file.size,
    subject_type: subject?.subjectType ?? null,
    subject_id: subject?.subjectId ?? null,
    version_of: null,
    document_batch_id: null,
    document_kind: null,
  };
  try {
    return await apiPost<UploadAddress>('/files/upload-url', body, getToken);
  } catch (failure) {
    if (failure instanceof ApiError && failure.code === 'sensitive_upload') return null;
    throw failure;
  }
}

async function putBytes(file: File, { upload_url, headers }: UploadAddress) {
  // An untyped Blob keeps fetch from adding a Content-Type: storage accepts only the agreed headers.
  const ask = { method: 'PUT', headers, body: new Blob([file]) };
  const answer = await fetch(upload_url, ask).catch(() => {
    throw new ApiError(0, 'The upload could not reach storage');
  });
  if (!answer.ok) throw new ApiError(answer.status, `The upload failed (HTTP ${answer.status})`);
}

/** Uploads through the API: files with a taxpayer or bank account number must not go straight to storage. */
function uploadSensitive(file: File, target: UploadTarget, getToken: TokenGetter): Promise<StoredFile> {
  const fields = {
    purpose: target.purpose,
    ...('subjectType' in target && { subject_type: target.subjectType, subject_id: String(target.subjectId) }),
  };
  return apiCreate(uploadName(file, target), null, getToken, {
    send: () => apiPostFile<StoredFile>('/files/upload-sensitive', file, getToken, fields),
    read: () => listAt(target, getToken),
    isIt: ({ sensitive, size }) => sensitive && size === file.size,
  });
}
